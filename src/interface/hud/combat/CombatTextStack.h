// Shows short texts over a fighter or a place of the battle. Each text appears, rises and fades. Later texts
// push it up.
#pragma once

#include <optional>

#include "engine/base/Curve.h"
#include "engine/ui/Label.h"
#include "interface/followers/UIFollowTarget.h"

namespace interface {

class CombatTextStack final : public engine::Component {
 public:
  using Label = engine::ui::Label;
  using Color = engine::Color;
  static constexpr int32_t DEFAULT_POOL_SIZE = 10;

  struct Entry {
    double movementStart() const { return time + static_cast<double>(stay); }
    // When the text appeared, in seconds since the program's start; this clock also runs while the game is
    // paused.
    double time = 0;
    float stay = 0;    // seconds until the text moves and fades
    float offset = 0;  // pixels that the text has risen
    float val = 0;     // the number shown; 0 for a text without a number
    engine::Ref<Label> label;
    engine::Vector3 targetPosition;  // the text's place in the world
    engine::Vector3 spread;          // random offset of the text from its target
    bool hasJumped = false;          // the target was moved to another place just after the text appeared
  };

  static void Describe(engine::TypeBuilder<CombatTextStack>& type);
  CombatTextStack();

  engine::Ref<engine::ui::BitmapFont> font;  // older templates set this; it is moved to `bitmapFont`
  engine::Ref<engine::ui::BitmapFont> bitmapFont;
  engine::Ref<engine::Font> trueTypeFont;
  int32_t fontSize = 20;
  Label::Pivot pivot = Label::Pivot::TopLeft;
  Label::FontStyle fontStyle = Label::FontStyle::Normal;
  bool applyGradient = false;
  Color gradientTop;
  Color gradienBottom{0.7f, 0.7f, 0.7f, 1};
  Label::Effect effect = Label::Effect::None;
  Color effectColor{0, 0, 0, 1};
  // How far a text has risen in pixels, its opacity, and its size. The first two begin when the text starts
  // to move, the size begins when the text appears.
  engine::Curve offsetCurve;
  engine::Curve alphaCurve;
  engine::Curve scaleCurve;
  engine::Ref<UIFollowTarget> followTarget;
  // Largest random distance of a text from its target, in units of the world.
  engine::Vector2 randomOffsetToTarget;

  // Creates the labels that the first texts use. Later calls do nothing.
  void InitObjectsPool();
  void Add(const std::string& value, std::optional<Color> color, float stayDuration,
           std::optional<int32_t> size = {});
  // Shows a number. If a number of the same sign appeared less than a second ago, `value` is added to it
  // instead. Does nothing for 0.
  void Add(float value, std::optional<Color> color, float stayDuration, std::optional<int32_t> size = {});
  void AddLocalized(const std::string& key, std::optional<Color> color, float stayDuration,
                    std::optional<int32_t> size = {});
  bool isVisible() const { return !mList_.empty(); }
  const std::vector<Entry>& GetEntries() const { return mList_; }
  engine::Object* ambigiousFont() const;
  void ambigiousFont(engine::Object* value);

  void OnEnabled() override;
  void OnLateFrame() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  static double NowSeconds();
  void Show(std::string text, float number, std::optional<Color> color, float stayDuration,
            std::optional<int32_t> size);
  engine::Vector3 ChooseSpread() const;
  // Moves the text along if its target is moved to another place right after the text appeared, as when a
  // player is revived. Otherwise a text stays where it appeared.
  void FollowJump(Entry& entry, double now) const;
  Entry Take();
  Entry CreateNewEntry();
  float GetDuration() const;
  // Moves and fades one text. Returns false when its time is over.
  bool Move(Entry& entry, double now, float duration) const;
  void Stack();

  std::vector<Entry> mList_;  // visible texts, in the order in which they start to move
  std::vector<Entry> mUnused_;
  int32_t counter_ = 0;
};

}  // namespace interface
