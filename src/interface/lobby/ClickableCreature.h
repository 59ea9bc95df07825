// A creature in a scene outside battles. A tap moves the camera to the creature and stops its AI until the
// message ON_CANCEL_CREATURE_CLICKED.
#pragma once

#include "battle/fighters/Character.h"
#include "interface/widgets/UIClickableCollider.h"
#include "view/camera/GameMainCamera.h"

namespace interface {

class ClickableCreature final : public UIClickableCollider {
 public:
  static void Describe(engine::TypeBuilder<ClickableCreature>& type);

  int32_t creatureID = 0;
  int32_t treeID = 0;
  engine::Vector3 offest{0, 0, 2};  // from the creature to the camera's target
  bool enableRotate = false;        // the camera turns to the creature's face

  // `levelUpTipFxInLand` is the effect that offers a level-up; may be empty.
  void Init(int32_t newTreeID, int32_t newCreatureID, const std::string& levelUpTipFxInLand);
  void Execute() override { OnClickCreature({}); }
  // An empty id means this creature.
  void OnClickCreature(std::string toCreatureID);

  void OnCreated() override;

 private:
  using Text = std::string;
  bool IsMeant(const Text& id) const;
  void TakePose(battle::Character& character) const;
  void OnCancleClick(Text id);
  void OnCreatureLevelUp(Text id);
  void OnEnableLevelUpTip(Text id, bool enable);
  void LookIntoCamera();

  engine::Ref<battle::Character> character_;
  engine::Ref<engine::SceneObject> selectEffect_;
  engine::Ref<engine::SceneObject> levelUpEffect_;
  battle::GameMainCamera::FreeMoveInfo freeMoveInfo_;
};

}  // namespace interface
