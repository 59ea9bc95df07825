// Shows short texts over one place of the battle. Each appears, rises and fades, and later texts push it up.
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
    float movementStart() const { return time + stay; }
    float time = 0;    // start, in seconds since the program's start, also counted while the game is paused
    float stay = 0;    // seconds until the text moves and fades
    float offset = 0;  // pixels that the text has risen
    float val = 0;     // the number shown; 0 for a text without a number
    engine::Ref<Label> label;
    engine::Vector3 targetPosition;  // the text's place in the world
    engine::Vector3 spread;          // random distance from the followed place
    bool hasJumped = false;          // the target has jumped to another place since the text appeared
  };

  static void Describe(engine::TypeBuilder<CombatTextStack>& type);
  CombatTextStack();

  engine::Ref<engine::ui::BitmapFont> font;  // set by older templates; moved to `bitmapFont`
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
  // Pixels and opacity by the time since the movement began, size by the time since the text appeared.
  engine::Curve offsetCurve;
  engine::Curve alphaCurve;
  engine::Curve scaleCurve;
  engine::Ref<UIFollowTarget> followTarget;
  engine::Vector2 randomOffsetToTarget;  // largest distance to either side, in the world

  // Creates the first labels; does nothing after the first call.
  void InitObjectsPool();
  void Add(const std::string& value, std::optional<Color> color, float stayDuration,
           std::optional<int32_t> size = {});
  // Adds `value` to a number of the same sign from the last second, if there is one. Ignores 0.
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
  static float NowSeconds();
  void Show(std::string text, float number, std::optional<Color> color, float stayDuration,
            std::optional<int32_t> size);
  engine::Vector3 ChooseSpread() const;
  // Texts stay where they appeared, unless the target jumps right after: a revived player is moved just after
  // the number was sent.
  void FollowJump(Entry& entry, float now) const;
  Entry Take();
  Entry CreateNewEntry();
  float GetDuration() const;
  // False when the text's time is over.
  bool Move(Entry& entry, float now, float duration) const;
  void Stack();

  std::vector<Entry> mList_;  // texts in the order in which they move
  std::vector<Entry> mUnused_;
  int32_t counter_ = 0;
};

}  // namespace interface
