// The base of every state of a character. It sets the character's speed on entry, runs the actions that
// designers placed at frames of its animation, and on exit undoes what the state changed.
#pragma once

#include "battle/fighters/FightableCharacter.h"
#include "battle/fighters/GlobalActions.h"
#include "lockstep/objects/AnimCurveManager.h"
#include "lockstep/states/CooldownBaseState.h"

namespace battle {

class Player;

// Kinds of states that other battle code asks for.
enum class StateKind : int32_t { Other, Attack, GotHit, Thrown, Idle, Run, Dead, Patrol, Storage };

class CharacterBaseState : public CooldownBaseState {
 public:
  struct FaceAnimationInfo {
    static void Describe(engine::TypeBuilder<FaceAnimationInfo>& type);
    bool enabled = false;
    int32_t animationIndex = 0;
    bool playDefaultAnimOnEnd = true;
  };
  struct InvincibleFrameInfo {
    static void Describe(engine::TypeBuilder<InvincibleFrameInfo>& type);
    int32_t startFrame = 0;
    int32_t endFrame = 0;
  };
  struct Diagloue3DInfo {
    static void Describe(engine::TypeBuilder<Diagloue3DInfo>& type);
    std::string dialogueID;
    int32_t delayFrame = 0;
    Dialogue3DOptions options;
    bool isValid() const { return !dialogueID.empty(); }
  };
  struct CharacterCommandContext {
    static void Describe(engine::TypeBuilder<CharacterCommandContext>& type);
    CharacterCommand command;
    int32_t delayFrame = 0;
  };
  struct IgnoreAttackDetectionInfo {
    static void Describe(engine::TypeBuilder<IgnoreAttackDetectionInfo>& type);
    int32_t beginFrame = 0;
    int32_t endFrame = 0;
  };
  // Switches the character's permanent visual effects on or off at entry and exit.
  struct ChangeBaseFXStatus {
    enum class Mode : int32_t { None, Enabled, Disabled };
    static void Describe(engine::TypeBuilder<ChangeBaseFXStatus>& type);
    Mode modeOnStart = Mode::None;
    Mode modeOnEnd = Mode::None;
  };
  struct ChangeResilienceStateData {
    static void Describe(engine::TypeBuilder<ChangeResilienceStateData>& type);
    bool enabled = false;
    int32_t startFrame = 10;
    int32_t endFrame = 20;
    float changeFactor = 0;
  };

  static void Describe(engine::TypeBuilder<CharacterBaseState>& type);

  std::vector<CharacterCollider> characterColliders;
  FaceAnimationInfo faceAnimation;
  bool overrideInvincibleStatus = false;
  InvincibleStatusMask invincibleStatus = InvincibleStatusMask::None;
  InvincibleFrameInfo invincibleFrameInfo;
  std::string curveID;  // the curve by which the animation moves the character
  bool lookToCurveDirOnEnd = false;
  bool disableShadow = false;
  Diagloue3DInfo dialogue3D;
  std::vector<CharacterCommandContext> characterCommands;
  std::vector<IgnoreAttackDetectionInfo> ignoreAttackDetectionInfos;
  ChangeBaseFXStatus changeBaseFXStatus;
  bool enableGlobalAction = false;
  StartGlobalAction startGlobalAction;
  StopGlobalAction stopGlobalAction;
  std::vector<GlobalMarkAction> globalMarkActions;
  ChangeResilienceStateData changeResilienceStateData;
  bool isRidingState = false;
  std::string overridedRidingStateName;

  virtual StateKind GetKind() const { return StateKind::Other; }
  // Attack states only: whether the attack looks for a target by itself.
  virtual void SetAutoLockTarget(bool /*autoLock*/) {}
  // Fills the pool with the projectiles that the state launches, and with those that they launch.
  virtual void PreloadProjectileInfo() const {}
  // Add what the state will need to the argument, so that it can be loaded before the battle: names of visual
  // effects, puppet ids.
  virtual void CollectPreloadFXs(Character::FXNames& names) const;
  virtual void CollectPreloadPuppets(std::set<int32_t>& /*puppetIDs*/) const {}

  virtual LFloat GetRealTimeSpeed() const;
  // Whether the state moves the character from place to place. A locked character leaves it for "Idle".
  virtual bool IsWalk() const { return HasGoal() || GetKind() == StateKind::Run; }
  // Whether the state walks to a place and ends there.
  virtual bool HasGoal() const { return false; }
  bool IsCurveValid() const { return curveMgr && !curveID.empty(); }

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void StateEnded(AIBehaviors& fsm) override;
  void BeforeSwitchState(AIBehaviors& fsm, BaseState& newState) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;
  void OnStateFinished(AIBehaviors& fsm) override;
  void OnCreated() override;

 protected:
  void MoveByCurve();
  bool logOnMissAnim() const override { return !character; }

  // Walks to `goal` until the state ends; call again when the goal moves. Arriving or giving up calls
  // OnMoveToCompleted. Characters don't give up a walk that a script awaits.
  void WalkTo(const LVector3& goal);
  virtual LFloat GetWalkSpeed() const { return GetRealTimeSpeed(); }
  virtual void OnMoveToCompleted(bool /*reached*/) {}
  // Only valid inside OnMoveToCompleted: whether a lock or a teleport has stopped the walk.
  bool IsWalkStopped() const;

  VTCharacterMoveAgent* moveAgent() const { return character ? character->moveAgent() : nullptr; }
  StatusHolder* statusController() const { return character ? character->statusController() : nullptr; }
  // Search the opponents of the state's character. Null if there is no match, or if the character is no
  // fighter.
  FightableCharacter* FindLOpponent(const std::function<bool(const FightableCharacter&)>& predicate,
                                    std::optional<LFloat> radius, CharacterFindMode mode) const;
  FightableCharacter* FindOpponent(const std::function<bool(const FightableCharacter&)>& predicate,
                                   float radius, CharacterFindMode mode) const;

  // Set at the first entry. `fightableCharacter` and `player` are the same character, or null if it is not of
  // that type.
  engine::Ref<Character> character;
  engine::Ref<FightableCharacter> fightableCharacter;
  engine::Ref<Player> player;
  engine::Ref<AnimCurveManager> curveMgr;
  LFloat originMoveSpeed;  // the speed that designers set
  LVector3 lastCurveDir;   // last move by the animation's curve, in local space; zero on entry

 private:
  bool Bind(AIBehaviors& fsm);
  void UpdateInvincible();
  void UpdateIgnoreAttackDetectionInfos();
  void ShowToAttacks();
  void UpdateBaseFXStatus(ChangeBaseFXStatus::Mode mode);
  void UpdateChangeResilienceState();
  void TryTriggerStateTextDialogue();
  void ShowDialogue3D();
  void SendCharacterCommmands();
  void WalkOn();
  bool IsGoalTaken() const;
  bool IsGoalCutOff() const;
  void StopWalk();

  std::vector<engine::Ref<engine::SceneObject>> characterColliderObjs_;
  bool walking_ = false;
  bool mustWalkOn_ = false;  // to `walkGoal_`
  LVector3 walkGoal_;
};

// `Other` for null and for states of objects that are no characters.
StateKind KindOf(const BaseState* state);

// Returns all states of the state machine on `object`, which may be a template. The states in the machine's
// list come first. Then come the others on its `statesGameObject`, which join the list when AI templates are
// merged, and those that `CharacterCommonStates` will add.
std::vector<const CharacterBaseState*> GetCharacterStates(const engine::SceneObject& object);

}  // namespace battle
