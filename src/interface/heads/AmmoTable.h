// The ammunition bar over a head. One piece stands for several rounds, or for one round if the weapon
// recovers them one by one.
#pragma once

#include "battle/fighters/Player.h"
#include "interface/heads/SliderTable.h"

namespace interface {

class AmmoTable final : public SliderTable {
 public:
  explicit AmmoTable(engine::SceneObject& go);

  engine::Ref<battle::Player> player;

  void Update();
  // Charge of the next round, from 0 to 1; below 0 repeats the last value.
  void UpdateCharingSlider(float value);

 private:
  struct Round : Control {
    bool isGray = false;
    void SetGray(bool gray);
  };
  Round& UseRound(size_t index);
  void UpdateRecover(const battle::Weapon& weapon);

  engine::Ref<engine::SceneObject> tableRecoverGO_;
  engine::Ref<engine::SceneObject> recoverTemplate_;
  engine::Ref<engine::ui::Table> uiRecoverTable_;
  std::vector<Round> ctrlRecoverList_;
  engine::RoutineHandle later_;
  float lastValue_ = 0;
};

}  // namespace interface
