// The ammunition bar over a player's head. It consists of pieces, each for several rounds, or for one round
// if the weapon recovers its rounds one by one.
#pragma once

#include "battle/fighters/Player.h"
#include "interface/heads/SliderTable.h"

namespace interface {

class AmmoTable final : public SliderTable {
 public:
  explicit AmmoTable(engine::SceneObject& go);

  engine::Ref<battle::Player> player;

  void Update();
  // Shows how far the next round has recovered, from 0 to 1. A negative `value` stands for the value of the
  // last call, or for 0 if that call has completed a round.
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
