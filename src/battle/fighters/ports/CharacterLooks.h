// Parts of a character that are only seen. The presentation derives its components from these; nothing
// simulated depends on whether they are there.
#pragma once

#include <functional>

#include "engine/Component.h"

namespace battle {

class Character;
class FightableCharacter;

// The blob below a character.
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
  virtual void SetMouthAnimSpeed(float speed) = 0;  // 1 as designed

 protected:
  FaceAnimation() = default;
};

// Effects in a row over a head.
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
  engine::Ref<engine::Component> bearer;  // whoever was given it last; bosses have one bar in turn
  // Finds its parts, also when nobody has seen it yet.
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

// What adds such parts where they are missing, and looks that need no component of their own.
class CharacterView {
 public:
  // Null where nobody watches.
  static inline CharacterView* current = nullptr;

  virtual ~CharacterView() = default;
  // The model glows for a moment.
  virtual void OnDamaged(FightableCharacter& character) = 0;
  virtual HeadEffects* GetHeadEffects(FightableCharacter& character, bool add) = 0;
  virtual HeadInfo* GetLoadedHeadInfo(engine::SceneObject& object) = 0;
  // Makes the model see-through; ends with the returned operator, of which there may be none.
  virtual std::shared_ptr<void> Cloak(engine::SceneObject& object, int32_t priority,
                                      const std::string& shader, float alpha) = 0;
  // The active renderers of the model, but not those of its ranges.
  virtual void CastShadows(engine::SceneObject& object, bool active) = 0;
  // On the small map.
  virtual void AddMiniMapMark(FightableCharacter& character) = 0;
  // A click on the character's model.
  virtual void ListenClick(engine::SceneObject& object, std::function<void()> clicked) = 0;
};

}  // namespace battle
