// Shows a row of effects over a character's head, such as the signs of status effects. The row faces the
// camera.
#pragma once

#include "battle/fighters/ports/CharacterView.h"
#include "lockstep/states/Effects.h"

namespace battle {

class HeadFXController final : public HeadEffects {
 public:
  static void Describe(engine::TypeBuilder<HeadFXController>& type) { type.Base<HeadEffects>(); }

  void Play(const std::string& effectName) override;
  // Stops one effect of this name. If several are playing, the others go on.
  void Stop(const std::string& effectName) override;

  void OnCreated() override;
  void OnFrame() override;

 private:
  struct Slot {
    int32_t slotIndex = 0;  // a new, higher number each time the slot is used
    engine::Ref<engine::SceneObject> slotGo;
    BaseFX fx;
    PlayedFX played;
  };
  Slot& TakeSlot();
  void SortSlots();

  engine::Ref<engine::Transform> root_;
  float fxSpace_ = 0;
  std::vector<Slot> slots_;  // free slots stay in this list
  int32_t nextSlotIndex_ = 0;
};

}  // namespace battle
