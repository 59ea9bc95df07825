/*
 * Runs what the states of a character have in common, from entry through each tick to the exit.
 * `Init` binds the state to its character and applies speeds, shadow and effects. `DoAction` then
 * compares animation frames with the designers' frame ranges, moves the character along a curve or
 * a walk, and sends dialogues and commands. `StateEnded` takes back the lasting changes, as they
 * sit on the shared character and would leak into the next state. `Bind` must succeed before
 * anything else touches `character`; walks also depend on the character's `orders`, which tell
 * whether a script awaits them.
 */
#include "battle/fighters/CharacterBaseState.h"

#include "battle/data/GameGlobalSettings.h"
#include "battle/fighters/CharacterCommonStates.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/VTMoveAgentAI.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/FixedPointFields.h"
#include "engine/As.h"
#include "engine/base/Log.h"
#include "lockstep/loop/Tick.h"
#include "math/LMathExtension.h"
#include "navigation/NavMeshManager.h"

namespace battle {

using Lockstep::Math::LMathExtension;

namespace {

// Null for characters that don't find their way by themselves.
navigation::PathFollower* FindFollower(VTCharacterMoveAgent* agent) {
  // The follower belongs to the agent, so callers look it up anew each time and don't keep the
  // pointer.
  auto* const legs = engine::As<VTMoveAgentAI>(agent);
  return legs ? &legs->GetFollower() : nullptr;
}

}  // namespace

// States that aren't derived from `CharacterBaseState` count as `Other`.
StateKind KindOf(const BaseState* state) {
  const auto* const own = engine::As<CharacterBaseState>(state);
  return own ? own->GetKind() : StateKind::Other;
}

// Collects the states from the machine's list, then from its separate states object, then from the
// prefab of common states. The result is empty if the object has no state machine, and that also
// holds for the prefab, which is searched by the same function.
std::vector<const CharacterBaseState*> GetCharacterStates(const engine::SceneObject& object) {
  std::vector<const CharacterBaseState*> found;
  const auto* const machine = object.GetComponent<AIBehaviors>();
  if (!machine) return found;
  const auto add = [&](const BaseState* state) {
    const auto* const own = engine::As<CharacterBaseState>(state);
    // The same state may be in the list and on the states object; comparing pointers keeps one
    // entry.
    if (own && std::ranges::find(found, own) == found.end()) found.push_back(own);
  };
  for (const auto& state : machine->states) add(state.Get());
  if (machine->statesGameObject) {
    for (const BaseState* const state : machine->statesGameObject->GetComponents<BaseState>()) add(state);
  }
  const auto* const common = object.GetComponent<CharacterCommonStates>();
  if (common && common->commonStatesPrefab) {
    for (const CharacterBaseState* const state : GetCharacterStates(*common->commonStatesPrefab)) {
      // The prefab's states are compared by name, so that a character's own state replaces the
      // common one. With own states Idle and Run and common ones Idle and Hit, the result is Idle,
      // Run, Hit.
      if (std::ranges::find(found, state->name, &CharacterBaseState::name) == found.end())
        found.push_back(state);
    }
  }
  return found;
}

void CharacterBaseState::FaceAnimationInfo::Describe(engine::TypeBuilder<FaceAnimationInfo>& type) {
  using Self = FaceAnimationInfo;
  type.Fields<&Self::enabled, &Self::animationIndex, &Self::playDefaultAnimOnEnd>();
}

void CharacterBaseState::InvincibleFrameInfo::Describe(engine::TypeBuilder<InvincibleFrameInfo>& type) {
  using Self = InvincibleFrameInfo;
  type.Fields<&Self::startFrame, &Self::endFrame>();
}

void CharacterBaseState::Diagloue3DInfo::Describe(engine::TypeBuilder<Diagloue3DInfo>& type) {
  using Self = Diagloue3DInfo;
  type.Fields<&Self::dialogueID, &Self::delayFrame, &Self::options>();
}

void CharacterBaseState::CharacterCommandContext::Describe(
    engine::TypeBuilder<CharacterCommandContext>& type) {
  using Self = CharacterCommandContext;
  type.Fields<&Self::command, &Self::delayFrame>();
}

void CharacterBaseState::IgnoreAttackDetectionInfo::Describe(
    engine::TypeBuilder<IgnoreAttackDetectionInfo>& type) {
  using Self = IgnoreAttackDetectionInfo;
  type.Fields<&Self::beginFrame, &Self::endFrame>();
}

void CharacterBaseState::ChangeBaseFXStatus::Describe(engine::TypeBuilder<ChangeBaseFXStatus>& type) {
  using Self = ChangeBaseFXStatus;
  type.Fields<&Self::modeOnStart, &Self::modeOnEnd>();
}

void CharacterBaseState::ChangeResilienceStateData::Describe(
    engine::TypeBuilder<ChangeResilienceStateData>& type) {
  using Self = ChangeResilienceStateData;
  type.Fields<&Self::enabled, &Self::startFrame, &Self::endFrame, &Self::changeFactor>();
}

void CharacterBaseState::Describe(engine::TypeBuilder<CharacterBaseState>& type) {
  using Self = CharacterBaseState;
  type.Base<CooldownBaseState>();
  type.Fields<&Self::faceAnimation, &Self::overrideInvincibleStatus, &Self::invincibleStatus,
              &Self::invincibleFrameInfo, &Self::curveID, &Self::lookToCurveDirOnEnd, &Self::disableShadow,
              &Self::dialogue3D, &Self::characterCommands, &Self::ignoreAttackDetectionInfos,
              &Self::changeBaseFXStatus, &Self::enableGlobalAction, &Self::startGlobalAction,
              &Self::stopGlobalAction, &Self::globalMarkActions, &Self::changeResilienceStateData>()
      .InertFields<&Self::characterColliders, &Self::isRidingState, &Self::overridedRidingStateName>();
}

// Keeps the designed speed, because `Init` overwrites `movementSpeed` with the adjusted one. Each
// entry must start from the original: a speed of 4 that was once halved to 2 would otherwise be
// adjusted from 2 the next time.
void CharacterBaseState::OnCreated() {
  CooldownBaseState::OnCreated();
  originMoveSpeed = movementSpeed;
}

// ---- Entry

// Finds the character that the state controls. Searches the object of the state machine, as the state itself
// may sit on a child object.
bool CharacterBaseState::Bind(AIBehaviors& fsm) {
  // The search is done once and repeated only if it failed. Success means just that `character` is
  // set: `player`, `fightableCharacter` and `curveMgr` may still be null.
  if (character) return true;
  character = fsm.GetComponent<Character>();
  if (!character) return false;
  player = engine::As<Player>(character.Get());
  fightableCharacter = engine::As<FightableCharacter>(character.Get());
  curveMgr = character->GetComponent<AnimCurveManager>();
  return true;
}

void CharacterBaseState::Init(AIBehaviors& fsm, const InitParam* param) {
  CooldownBaseState::Init(fsm, param);
  if (!Bind(fsm)) {
    engine::Log::Error("{0} is needed for {1} of game object [{2}]", "Character", GetType().GetName(),
                       fsm.GetSceneObject().GetName());
    // `character` stays null here, so `PreAction` returns false.
    return;
  }
  // Undo what the state changed the last time: a looping state starts again without a call of StateEnded.
  ShowToAttacks();
  if (fightableCharacter) {
    // Restoring comes before the updates below; the other way round it would cancel a range that
    // begins right at the entry.
    if (overrideInvincibleStatus && isInitialized()) fightableCharacter->RestoreInvinbleStatus();
    UpdateInvincible();
    UpdateIgnoreAttackDetectionInfos();
  }
  if (disableShadow) character->EnableShadow(false);
  UpdateBaseFXStatus(changeBaseFXStatus.modeOnStart);
  movementSpeed = GetRealTimeSpeed();
  character->movementSpeed = movementSpeed;
  character->rotationSpeed = rotationSpeed;
  // Otherwise `StateEnded` could turn the character to a direction left from an earlier run that
  // moved by the curve.
  lastCurveDir = {};
  mustWalkOn_ = false;
  TryTriggerStateTextDialogue();
  if (faceAnimation.enabled && character->faceController()) {
    character->faceController()->Play(faceAnimation.animationIndex, false);
  }
}

LFloat CharacterBaseState::GetRealTimeSpeed() const {
  // Starts from `originMoveSpeed` and not from `movementSpeed`, which already contains an
  // adjustment. Characters that can't fight keep the designed speed.
  return fightableCharacter ? fightableCharacter->GetAdjustedMoveSpeed(originMoveSpeed) : originMoveSpeed;
}

void CharacterBaseState::TryTriggerStateTextDialogue() {
  // A dialogue set by the designers takes precedence; `ShowDialogue3D` opens it at its frame.
  if (dialogue3D.isValid()) return;
  const std::string text = character->GetStateDialogueText(name);
  if (text.empty() || !GameGlobalSettings::Instance) return;
  if (GameGlobalSettings::Instance->CanTriggerStateTextDialogue(name)) {
    character->OpenDialouge3D(text, OpenDialogueEventArgs::TextType::PlainText);
  }
}

// ---- Each tick

bool CharacterBaseState::PreAction(AIBehaviors& fsm) {
  // Call the base first: it also advances the state's time.
  const bool goesOn = CooldownBaseState::PreAction(fsm);
  // A walk that a script awaits outlasts its animation.
  return character && (goesOn || (HasGoal() && character->orders.IsWalking()));
}

// Uses `character` without a test, so it may run only after `PreAction` has returned true.
void CharacterBaseState::DoAction(AIBehaviors& fsm) {
  CooldownBaseState::DoAction(fsm);
  UpdateChangeResilienceState();
  if (fightableCharacter) {
    UpdateInvincible();
    UpdateIgnoreAttackDetectionInfos();
  }
  MoveByCurve();
  WalkOn();
  ShowDialogue3D();
  SendCharacterCommmands();
  // The calls above may end this step, for instance when a walk completes or a command is sent.
  // The actions below must not run for a step that is over.
  if (IsStepOver()) return;
  if (enableGlobalAction) {
    startGlobalAction.Execute(*character, prevAnimFrame, curAnimFrame);
    stopGlobalAction.Execute(*character, prevAnimFrame, curAnimFrame);
  }
  for (const GlobalMarkAction& action : globalMarkActions) {
    action.Execute(*character, prevAnimFrame, curAnimFrame);
  }
}

// The change covers both end frames: with 10 to 20 it starts at frame 10, still holds at 20 and
// ends at 21. Frame 22 satisfies the first condition again, so the change would restart unless
// `canGoOnResilienceState` is false by then. Ranges that are empty or end at 0 or below are
// ignored, as are factors that aren't positive.
void CharacterBaseState::UpdateChangeResilienceState() {
  const ChangeResilienceStateData& data = changeResilienceStateData;
  if (!data.enabled || !character->canGoOnResilienceState || data.changeFactor <= 0 || data.endFrame <= 0 ||
      data.startFrame >= data.endFrame) {
    return;
  }
  if (curAnimFrame >= data.startFrame && !character->inChangeResilienceState) {
    character->StratChangeResilienceState(data.changeFactor);
  }
  if (curAnimFrame > data.endFrame && character->inChangeResilienceState) {
    character->EndChangeResilienceState();
  }
}

// Callers must have tested `fightableCharacter`. A range whose end isn't after its start, such as
// 5 to 5, has no end of its own: the override then lasts until `StateEnded` or the next `Init`.
void CharacterBaseState::UpdateInvincible() {
  if (!overrideInvincibleStatus) return;
  const InvincibleFrameInfo& frames = invincibleFrameInfo;
  if (IsFrameJustMatched(frames.startFrame)) fightableCharacter->OverrideInvincibleStatus(invincibleStatus);
  if (frames.startFrame < frames.endFrame && IsFrameJustMatched(frames.endFrame)) {
    fightableCharacter->RestoreInvinbleStatus();
  }
}

// All ranges share one bit of the mask, so they shouldn't overlap: with 5 to 20 and 10 to 15, the
// bit is cleared at 15. A range without a later end frame leaves the bit set until the state ends
// or starts again.
void CharacterBaseState::UpdateIgnoreAttackDetectionInfos() {
  for (const IgnoreAttackDetectionInfo& info : ignoreAttackDetectionInfos) {
    if (IsFrameJustMatched(info.beginFrame)) {
      fightableCharacter->stateStatusMask |= CharacterStatusMask::IgnoreAttackDetection;
    }
    if (info.beginFrame < info.endFrame && IsFrameJustMatched(info.endFrame)) ShowToAttacks();
  }
}

void CharacterBaseState::ShowToAttacks() {
  // `Init` also calls this for characters that can't fight, hence the test. The other bits of the
  // mask stay as they are.
  if (fightableCharacter) fightableCharacter->stateStatusMask &= ~CharacterStatusMask::IgnoreAttackDetection;
}

// Moves by the part of the curve between the previous and the current animation time. Ticks
// without movement return early, so `lastCurveDir` keeps the last real direction for `StateEnded`.
// That direction is relative to the character.
void CharacterBaseState::MoveByCurve() {
  LVector3 way;
  if (!IsCurveValid() || !moveAgent() ||
      !curveMgr->GetDeltaMoveByFrame(curveID, prevAnimTime, curAnimTime, kFrameRate, way) ||
      way == LVector3()) {
    return;
  }
  moveAgent()->MoveRelatively(way);
  lastCurveDir = way;
}

void CharacterBaseState::ShowDialogue3D() {
  if (dialogue3D.isValid() && IsFrameJustMatched(dialogue3D.delayFrame)) {
    character->OpenDiagloue3D(dialogue3D.dialogueID, &dialogue3D.options);
  }
}

void CharacterBaseState::SendCharacterCommmands() {
  for (const CharacterCommandContext& context : characterCommands) {
    // Tested before each command, as the previous one may have ended this step.
    if (IsStepOver()) return;
    if (context.command.IsValid() && IsFrameJustMatched(context.delayFrame)) {
      character->SendCharacterCommand(context.command);
    }
  }
}

// Starts a walk and decides at its end whether it is complete. The flags are set before `MoveTo`,
// so that they can't overwrite what the callback reports.
void CharacterBaseState::WalkTo(const LVector3& goal) {
  if (!moveAgent()) return;
  walking_ = true;
  mustWalkOn_ = false;
  walkGoal_ = goal;
  moveAgent()->MoveTo(goal, GetWalkSpeed(), rotationSpeed, [this, course = GetCourse()](bool reached) {
    // Ignores the report of a walk that began in another course of the state.
    if (course != GetCourse()) return;
    const bool isAwaited = character->orders.IsWalking();
    // A walk that a script awaits and that ended short is repeated if it was stopped, or if the
    // goal is neither taken nor cut off. The callback just sets the flag; `WalkOn` starts the new
    // walk in a tick. Asking `IsWalkStopped` first avoids the warning of `IsGoalCutOff` for a mere
    // stop.
    mustWalkOn_ = isAwaited && !reached && (IsWalkStopped() || !(IsGoalTaken() || IsGoalCutOff()));
    // An awaited walk that isn't repeated counts as reached even if it ended short, because its
    // goal was taken or cut off.
    if (!mustWalkOn_) OnMoveToCompleted(reached || isAwaited);
  });
}

void CharacterBaseState::WalkOn() {
  if (!walking_ || !moveAgent()) return;
  // The flag stays set while the character must wait, for instance during a lock, so the walk
  // resumes later to the same goal.
  if (mustWalkOn_ && !character->MustWaitFor(*this)) WalkTo(walkGoal_);
  // A status effect may have slowed or rooted the character when the walk began.
  moveAgent()->ResetMoveSpeed(GetWalkSpeed());
  if (auto* const follower = FindFollower(moveAgent())) {
    const bool isBot = player && player->robotAI();
    // Bots give way all the time, others only on an awaited walk whose goal is still free. The
    // order of the tests also spares bots the search in `IsGoalTaken`.
    follower->givesWay = isBot || (character->orders.IsWalking() && !IsGoalTaken());
  }
}

// Whether the character has arrived if it can't get closer, as something stands on the goal or others around
// it. A closed door on the way may still open.
bool CharacterBaseState::IsGoalTaken() const {
  // Within `kBeside` the character has arrived, whoever stands around. `kAround` is the wider
  // limit that applies beside someone who still walks.
  constexpr LFloat kBeside = LFloat::FromRaw(15000), kAround(3);
  // The goal may lie beside the navigation mesh or high above it; the walk leads to the closest place on it.
  LVector3 end;
  LFloat distance;
  // A negative result means that no node was found; the goal itself then serves as the end.
  if (navigation::NavMeshManager::GetClosetNode(walkGoal_, end, distance) < 0) end = walkGoal_;
  const auto getWayLeft = [&](const Character& one) {
    // Height is ignored, so a goal high above the ground can still be reached.
    return LMathExtension::ToLVector2XZ(one.transform3D()->position() - end).magnitude();
  };
  const LFloat left = getWayLeft(*character);
  if (left <= kBeside) return true;
  return std::ranges::any_of(Battlefield::current->GetFightableCharacters(), [&](const auto& other) {
    if (!other || other.Get() == fightableCharacter.Get()) return false;
    // Large bodies keep each other further away. But one that still walks may only wait at a closed door.
    const LFloat around =
        other->orders.IsWalking() ? kAround : character->bodyLRadius + other->bodyLRadius + LFloat::two;
    // The other one must be strictly closer to the end and right beside this character. With two
    // bodies of radius 1, the limit is 1 + 1 + 2 = 4 if the other stands: at distance 3.5 the goal
    // is taken. If the other still walks, the limit is 3 and the character goes on.
    return left <= around && getWayLeft(*other) < left &&
           UtilEx::IsLCharacterInRadius(other.Get(), character->transform3D()->position(),
                                        character->bodyLRadius + LFloat::half);
  });
}

// The script that awaits the walk would wait for ever.
bool CharacterBaseState::IsGoalCutOff() const {
  const auto* const follower = FindFollower(moveAgent());
  // Without a follower nothing is known about routes, so the goal doesn't count as cut off.
  if (!follower || !follower->HasNoRoute()) return false;
  engine::Log::Warning("The navigation mesh has no route for [{0}] to {1}: the walk ends here",
                       character->GetSceneObject().GetName(), walkGoal_);
  return true;
}

bool CharacterBaseState::IsWalkStopped() const {
  const auto* const follower = FindFollower(moveAgent());
  return follower && follower->WasStopped();
}

void CharacterBaseState::StopWalk() {
  // The flag is cleared before `Stop`, and a second call does nothing. A state that started no
  // walk leaves the agent's movement alone.
  if (std::exchange(walking_, false) && moveAgent()) moveAgent()->Stop();
}

void CharacterBaseState::UpdateBaseFXStatus(ChangeBaseFXStatus::Mode mode) {
  if (mode == ChangeBaseFXStatus::Mode::None || !fightableCharacter) return;
  fightableCharacter->EnableBaseFXs(mode == ChangeBaseFXStatus::Mode::Enabled);
}

// ---- Exit

void CharacterBaseState::BeforeSwitchState(AIBehaviors& fsm, BaseState& newState) {
  CooldownBaseState::BeforeSwitchState(fsm, newState);
  // A state that loops into itself keeps its global action. `character` is null if `Init` failed.
  if (enableGlobalAction && &newState != this && character) startGlobalAction.OnSwitchToNewState(*character);
}

void CharacterBaseState::OnStateFinished(AIBehaviors& fsm) {
  CooldownBaseState::OnStateFinished(fsm);
  // If the base call has ended the step, the walk is left alone, since it may already belong to a
  // new run of this state.
  if (!IsStepOver()) StopWalk();
}

// Counterpart of `Init`, but also runs if no character was found. The base comes last, after the
// character has been restored.
void CharacterBaseState::StateEnded(AIBehaviors& fsm) {
  StopWalk();
  if (character) {
    if (faceAnimation.enabled && faceAnimation.playDefaultAnimOnEnd && character->faceController()) {
      character->faceController()->PlayDefault();
    }
    if (!characterColliders.empty()) {
      // The order matters: the character's usual colliders come back first, then those of the
      // state go off, so that an object in both lists ends up disabled.
      character->EnableCharacterColliders(true);
      character->EnableCharacterColliders(characterColliderObjs_, false);
    }
    UpdateBaseFXStatus(changeBaseFXStatus.modeOnEnd);
    if (disableShadow) character->EnableShadow(true);
    if (fightableCharacter) {
      ShowToAttacks();
      if (overrideInvincibleStatus) fightableCharacter->RestoreInvinbleStatus();
    }
    if (lookToCurveDirOnEnd && lastCurveDir != LVector3() && moveAgent()) {
      // The curve's direction is relative to the character and must be turned into a world
      // direction before the character looks there. A zero vector has no direction, hence the test
      // above.
      moveAgent()->LookTo(character->transform3D()->TransformDirection(lastCurveDir));
    }
  }
  CooldownBaseState::StateEnded(fsm);
}

// ---- Searches and preloading

FightableCharacter* CharacterBaseState::FindLOpponent(
    const std::function<bool(const FightableCharacter&)>& predicate, std::optional<LFloat> radius,
    CharacterFindMode mode) const {
  // Characters that can't fight have no opponents, so callers must expect null.
  if (!fightableCharacter) return nullptr;
  return FactionManager::Instance->FindLOpponent(fightableCharacter.Get(), predicate, radius, mode);
}

FightableCharacter* CharacterBaseState::FindOpponent(
    const std::function<bool(const FightableCharacter&)>& predicate, float radius,
    CharacterFindMode mode) const {
  if (!fightableCharacter) return nullptr;
  return FactionManager::Instance->FindOpponent(fightableCharacter.Get(), predicate, radius, mode);
}

// Adds to `names` without clearing it, so the effects of several states can be gathered in one
// set, which drops duplicates.
void CharacterBaseState::CollectPreloadFXs(Character::FXNames& names) const {
  for (const StateFX& fx : stateFXs) {
    if (fx.IsValid()) names.insert(fx.stateFXName);
  }
}

}  // namespace battle
