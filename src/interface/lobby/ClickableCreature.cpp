/*
 * Connects a creature in the scene with the camera, the level-up effects and the messages about
 * it. `OnCreated` subscribes to messages, and `Init` then sets the IDs, aligns the simulated
 * character with the scene object and requests the effect. A click moves the camera to the
 * creature and pauses its behaviour, which a cancel message resumes. As messages carry the
 * creature's ID as text, the handlers compare it through `IsMeant` before they act.
 */
#include "interface/lobby/ClickableCreature.h"

#include "VTPackSystem/ResourceManager.h"
#include "battle/fighters/VTCharacterMoveAgent.h"
#include "core/MessengerEvents.h"
#include "core/SceneOperations.h"
#include "engine/Instantiate.h"
#include "interface/lobby/CreatureLandUI.h"
#include "lockstep/states/AIBehaviors.h"
#include "math/LMathExtension.h"

namespace interface {

using battle::AIBehaviors;
using battle::GameMainCamera;
using core::Messenger;
using engine::SceneObject;
using Lockstep::Math::LMathExtension;

void ClickableCreature::Describe(engine::TypeBuilder<ClickableCreature>& type) {
  using Self = ClickableCreature;
  type.Base<UIClickableCollider>();
  type.Fields<&Self::creatureID, &Self::treeID, &Self::offest, &Self::enableRotate>();
  type.Methods<&Self::Init>();
}

void ClickableCreature::OnCreated() {
  character_ = GetComponent<battle::Character>();
  if (const auto* const effect = GetTransform().Find("SelectEffect")) {
    selectEffect_ = &effect->GetSceneObject();
    selectEffect_->SetActive(false);
  }
  Listen(MessengerEvents::ON_CANCEL_CREATURE_CLICKED, &ClickableCreature::OnCancleClick);
  Listen(MessengerEvents::ON_CLICK_CREATURE_LEVELUP_UI, &ClickableCreature::OnClickCreature);
  Listen(MessengerEvents::ON_CREATURE_LEVEL_UP, &ClickableCreature::OnCreatureLevelUp);
  Listen(MessengerEvents::ON_ENABLE_LEVELUPTIP, &ClickableCreature::OnEnableLevelUpTip);
}

void ClickableCreature::Init(int32_t newTreeID, int32_t newCreatureID,
                             const std::string& levelUpTipFxInLand) {
  treeID = newTreeID;
  creatureID = newCreatureID;
  if (battle::Character* const character = character_.Get()) {
    TakePose(*character);
    if (CreatureLandUI::Instance) {
      const auto pivot = [&](const char* name) { return &character->GetFloatingPivot(name); };
      CreatureLandUI::Instance->InitCreatureTipsUI(treeID, creatureID, pivot("CreatureLevelUpTipPivot"),
                                                   pivot("CreatureHangUpTipPivot"),
                                                   pivot("TutorialCreaturePivot"));
    }
  }
  if (auto* const agent = GetComponent<battle::VTCharacterMoveAgent>()) agent->DoInit();
  // Without an effect name the creature works as usual, and `OnEnableLevelUpTip` finds nothing to
  // switch.
  if (levelUpTipFxInLand.empty() || !VTPackSystem::ResourceManager::isValid()) return;
  const auto arrived = [this](SceneObject* effect) {
    if (!effect) return;
    // A repeated `Init` loads the effect again. The copy from the earlier call is destroyed first,
    // or both would stay attached.
    if (levelUpEffect_) engine::Service<engine::World>().Destroy(*levelUpEffect_);
    levelUpEffect_ = &engine::Instantiate(*effect);
    // Stays hidden until `OnEnableLevelUpTip` shows it.
    levelUpEffect_->SetActive(false);
    CommonExtern::AttachToParent(levelUpEffect_->GetTransform(), GetTransform(),
                                 core::AttachScaleMode::KeepSelfScale);
  };
  VTPackSystem::ResourceManager::Instance->LoadEffect(levelUpTipFxInLand, {this, arrived});
}

// Designers or scripts place the object in the rendered scene. Copies that pose to the simulated character.
void ClickableCreature::TakePose(battle::Character& character) const {
  const auto position = LMathExtension::ToLVector3(GetTransform().GetPosition());
  character.transform3D()->position(position);
  character.transform3D()->rotation(LMathExtension::ToLQuaternion(GetTransform().GetRotation()));
  // Uses the same converted value as the position above, so that the two agree exactly.
  character.initialPosition = position;
}

bool ClickableCreature::IsMeant(const Text& id) const {
  try {
    return engine::ParseInt32(id) == creatureID;
  } catch (const engine::ConversionError&) {
    // Text that isn't a number can't name this creature. Catching the error here keeps it out of
    // the message handlers.
    return false;
  }
}

void ClickableCreature::OnClickCreature(std::string toCreatureID) {
  // Unlike in the other handlers, an empty ID is accepted here and selects the creature.
  if (!toCreatureID.empty() && !IsMeant(toCreatureID)) return;
  Messenger::Broadcast(MessengerEvents::ON_CREATURE_CLICKED, creatureID);
  GameMainCamera& camera = *GameMainCamera::Instance;
  const engine::Vector3 place = GetTransform().GetPosition();
  // `enableRotate` also decides on which side the camera's target lies. For a creature at (5, 0,
  // 5) and an offset of (0, 0, 2), it is (5, 0, 7) with rotation and (5, 0, 3) without. The
  // rotation is worked out from the direction opposite to the creature's forward axis, so that the
  // camera faces it.
  freeMoveInfo_.targetPos = enableRotate ? place + offest : place - offest;
  freeMoveInfo_.incrementRot =
      enableRotate ? camera.GetFromToRotation(-GetTransform().GetForward()) : engine::Quaternion();
  freeMoveInfo_.moveDuration = 0.4f;
  freeMoveInfo_.toTargetFixDis = 25;
  camera.FreeMoveToTarget(freeMoveInfo_, {this, &ClickableCreature::LookIntoCamera});
  if (selectEffect_) selectEffect_->SetActive(true);
  // Returns the state machine to its initial state before stopping it, so that the creature isn't
  // held in the middle of another behaviour while selected. `OnCancleClick` starts the machine
  // again.
  if (auto* const machine = GetComponent<AIBehaviors>()) {
    machine->ChangeInitState();
    machine->SetActive(false);
  }
}

void ClickableCreature::LookIntoCamera() {
  engine::Vector3 point = GameMainCamera::Instance->GetSccreenCenter();
  // A point at the origin is taken to mean that there is no screen centre to look at, and the
  // creature keeps its direction.
  if (!character_ || point == engine::Vector3()) return;
  // Puts the point at height 0, so that a creature standing at that height turns without tilting.
  point.y = 0;
  character_->transform3D()->LookAt(LMathExtension::ToLVector3(point));
}

void ClickableCreature::OnCancleClick(Text id) {
  if (!IsMeant(id)) return;
  if (selectEffect_) selectEffect_->SetActive(false);
  if (auto* const machine = GetComponent<AIBehaviors>()) machine->SetActive(true);
}

void ClickableCreature::OnCreatureLevelUp(Text id) {
  // For another creature's ID `machine` is null, which skips the change of state just as a missing
  // component does.
  auto* const machine = IsMeant(id) ? GetComponent<AIBehaviors>() : nullptr;
  if (machine) machine->ChangeActiveStateByName("Win", nullptr);
}

void ClickableCreature::OnEnableLevelUpTip(Text id, bool enable) {
  if (levelUpEffect_ && IsMeant(id)) levelUpEffect_->SetActive(enable);
}

}  // namespace interface
