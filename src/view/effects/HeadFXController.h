// Shows effects in a row over a character's head, such as marks of status effects. They face the camera.
#pragma once

#include "battle/fighters/ports/CharacterView.h"
#include "lockstep/states/Effects.h"

namespace battle {

class HeadFXController final : public HeadEffects {
 public:
  static void Describe(engine::TypeBuilder<HeadFXController>& type) { type.Base<HeadEffects>(); }

  void Play(const std::string& effectName) override;
  // Stops one copy of the effect, even if several are shown.
  void Stop(const std::string& effectName) override;

  void OnCreated() override;
  void OnFrame() override;

 private:
  struct Slot {
    int32_t slotIndex = 0;  // number that grows with each use, so the oldest effect has the lowest
    engine::Ref<engine::SceneObject> slotGo;
    BaseFX fx;
    PlayedFX played;
  };
  Slot& TakeSlot();
  void SortSlots();

  engine::Ref<engine::Transform> root_;
  float fxSpace_ = 0;
  std::vector<Slot> slots_;  // all slots, including free ones
  int32_t nextSlotIndex_ = 0;
};

}  // namespace battle
