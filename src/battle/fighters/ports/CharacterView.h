// Display parts of a character. The presentation derives its components from these; nothing simulated depends
// on whether they are there.
#pragma once

#include <functional>

#include "engine/Component.h"

namespace battle {

class Character;
class FightableCharacter;

// The round shadow below a character.
class CharacterShadow : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CharacterShadow>& type);
  virtual void Setup(Character& owner, engine::Vector3 offset, float baseScale) = 0;

 protected:
  CharacterShadow() = default;
};

class FaceAnimation : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<FaceAnimation>& type);
  virtual void Play(int32_t index, bool playDefaultOnEnd) = 0;
  virtual void PlayDefault() = 0;
  virtual void SetDefault(int32_t index) = 0;
  virtual void SetMouthAnimSpeed(float speed) = 0;  // 1 is the designed speed

 protected:
  FaceAnimation() = default;
};

// Visual effects in a row above a fighter's head, such as marks of status effects.
class HeadEffects : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<HeadEffects>& type);
  virtual void Play(const std::string& effectName) = 0;
  virtual void Stop(const std::string& effectName) = 0;

 protected:
  HeadEffects() = default;
};

// The bars and names over a head.
class HeadInfo : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<HeadInfo>& type);
  bool ignoreLvFmt = false;
  engine::Ref<engine::Component> bearer;  // the fighter shown last; bosses share one bar

  // Finds the widget's parts, even before it was first shown.
  virtual void Load() = 0;
  virtual void SetName(const std::string& name) = 0;
  virtual void SetTitleName(const std::string& titleName) = 0;
  virtual void SetHeadIcon(const std::string& icon) = 0;
  virtual void SetLevel(int32_t level) = 0;
  virtual void SetHP(double current, double max, FightableCharacter& character) = 0;
  virtual void SetTP(double current, double max) = 0;
  virtual void SetResilience(double current, double max) = 0;
  // Shows the widget and fills one bar, "HP" or "Resilience", up to a fraction.
  virtual void StartOpenAnimation(float targetValue, std::string_view openType) = 0;

 protected:
  HeadInfo() = default;
};

// Adds missing display parts to characters, and shows effects that need no component.
class CharacterView {
 public:
  // Null in programs that display nothing.
  static inline CharacterView* current = nullptr;

  virtual ~CharacterView() = default;
  // Makes the model glow for a moment.
  virtual void OnDamaged(FightableCharacter& character) = 0;
  virtual HeadEffects* GetHeadEffects(FightableCharacter& character, bool add) = 0;
  virtual HeadInfo* GetLoadedHeadInfo(engine::SceneObject& object) = 0;
  // Makes the model see-through while the returned handle lives; the handle may be null.
  virtual std::shared_ptr<void> Cloak(engine::SceneObject& object, int32_t priority,
                                      const std::string& shader, float alpha) = 0;
  // Takes cloaks and fades off `object` and all below it until the result is released. Hold the result while
  // changing materials or adding parts: a cloak shows changed copies of the materials.
  static std::shared_ptr<void> Uncover(engine::SceneObject& object) {
    return current ? current->UncoverMaterials(object) : nullptr;
  }
  // Switches the shadows of the model's active renderers, but not of its range marks.
  virtual void CastShadows(engine::SceneObject& object, bool active) = 0;
  // Shows the fighter on the minimap.
  virtual void AddMiniMapMark(FightableCharacter& character) = 0;
  // Calls `clicked` at each click on the character's model.
  virtual void ListenClick(engine::SceneObject& object, std::function<void()> clicked) = 0;

 protected:
  virtual std::shared_ptr<void> UncoverMaterials(engine::SceneObject& /*object*/) { return nullptr; }
};

}  // namespace battle
