// A creature in a scene outside battles. A tap on the creature moves the camera to it and stops its AI, until
// the message ON_CANCEL_CREATURE_CLICKED is sent.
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
  engine::Vector3 offest{0, 0, 2};  // offset between the creature and the point to which the camera moves
  bool enableRotate = false;        // after a tap the camera also turns, to face the creature

  // `levelUpTipFxInLand` names the effect that shows that the creature can level up. It may be empty.
  void Init(int32_t newTreeID, int32_t newCreatureID, const std::string& levelUpTipFxInLand);
  void Execute() override { OnClickCreature({}); }
  // Handles a tap on the creature with this id. An empty id means this creature itself.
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
