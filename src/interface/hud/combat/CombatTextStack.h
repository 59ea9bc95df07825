// Shows short texts over one place of the battle: each pops in, rises, fades out and gives way to later ones.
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
    float time = 0;    // seconds since the program began, even while the game is paused
    float stay = 0;    // before it moves and fades
    float offset = 0;  // how far it has risen
    float val = 0;     // of a number, else 0
    engine::Ref<Label> label;
    engine::Vector3 targetPosition;  // where in the world it belongs
    engine::Vector3 spread;          // from the followed place
    bool hasJumped = false;          // that place, since
  };

  static void Describe(engine::TypeBuilder<CombatTextStack>& type);
  CombatTextStack();

  engine::Ref<engine::ui::BitmapFont> font;  // older templates have this one; it becomes the next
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
  // Pixels and opacity by the time since it moves, size by the time since it appeared.
  engine::Curve offsetCurve;
  engine::Curve alphaCurve;
  engine::Curve scaleCurve;
  engine::Ref<UIFollowTarget> followTarget;
  engine::Vector2 randomOffsetToTarget;  // in the world, to either side

  // Makes the first labels ahead, once.
  void InitObjectsPool();
  void Add(const std::string& value, std::optional<Color> color, float stayDuration,
           std::optional<int32_t> size = {});
  // Numbers of one sign within a second add up in one text; 0 shows nothing.
  void Add(float value, std::optional<Color> color, float stayDuration, std::optional<int32_t> size = {});
  void AddLocalized(const std::string& key, std::optional<Color> color, float stayDuration,
                    std::optional<int32_t> size = {});
  bool isVisible() const { return !mList_.empty(); }
  const std::vector<Entry>& entries() const { return mList_; }
  engine::Object* ambigiousFont() const;
  void ambigiousFont(engine::Object* value);

  void OnEnabled() override;
  void OnLateFrame() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  static float Now();
  void Show(std::string text, float number, std::optional<Color> color, float stayDuration,
            std::optional<int32_t> size);
  engine::Vector3 ChooseSpread() const;
  // Texts stay where they appeared. But whoever is revived is put elsewhere just after his number was told.
  void FollowJump(Entry& entry, float now) const;
  Entry Take();
  Entry CreateNewEntry();
  float GetDuration() const;
  // False when its time is over.
  bool Move(Entry& entry, float now, float duration) const;
  void Stack();

  std::vector<Entry> mList_;  // by the start of their movement
  std::vector<Entry> mUnused_;
  int32_t counter_ = 0;
};

}  // namespace interface
