// An attack: by the frames of its animation it opens hit windows, launches projectiles, gives status effects
// and moves or turns its fighter. Whatever it changed is put back when it ends, however it ends.
#pragma once

#include "battle/combat/CharacterRecoverAmmoState.h"
#include "battle/combat/projectiles/ProjectileLauncher.h"
#include "battle/data/AttackScopeInfo.h"
#include "battle/data/AttackStateInfo.h"
#include "battle/data/PuppetInfo.h"
#include "battle/data/SkillInitiativeData.h"
#include "battle/data/StateLoopInfo.h"
#include "battle/fighters/PreAttackContext.h"

namespace battle {

enum class AttackScopeType : int32_t { None, Sector, Parabola, Line, MultipleLine };

class AttackStateEx : public CharacterRecoverAmmoState {
 public:
  static void Describe(engine::TypeBuilder<AttackStateEx>& type);

  SkillShowInfo skillShow;
  AssistSkillShowInfo assistSkillShow;
  std::vector<AttackInfo> attackInfos;
  std::vector<AttackBuffInfo> attackBuffInfos;
  std::vector<ProjectileInfo> projectiles;
  std::vector<BatchProjectileInfo> batchProjectiles;
  std::vector<PuppetInfo> puppets;
  std::vector<BattleCameraInfo> battleCameraInfos;
  bool enableFreeMove = false;
  FreeMove freeMove;
  bool enableRecoil = false;
  Recoil recoil;
  bool overrideLayer = false;
  LayerInfo layerInfo;
  bool autoLockTarget = false;
  AutoLockInfo lockInfo;
  FaceTargetInfo faceToTarget;
  bool fixDirOnLoop = false;
  std::vector<StateLoopInfo> stateLoopInfos;
  // The area to show while a stick aims the attack.
  AttackScopeType attackScopeType = AttackScopeType::None;
  std::vector<LineInfo> lineInfos;
  LineInfo lineInfo;
  SectorInfo sectorInfo;
  ParabolaInfo parabolaInfo;
  bool hideWeapon = false;
  int32_t hideWeaponStartFrame = 0;
  int32_t hideWeaponEndFrame = 0;
  bool collisionSize = false;
  LFloat overrideScale = LFloat::one;

  // True while a skill takes this attack's place. The player has aimed it already, so the attack's end must
  // not clear the aim.
  bool leavesAim = false;

  StateKind GetKind() const override { return StateKind::Attack; }
  void SetAutoLockTarget(bool autoLock) override { autoLockTarget = autoLock; }
  void InitLockInfo();
  virtual FightableCharacter* GetAttackTarget() const;
  virtual LVector3 GetAttackTargetInitPos() const;
  static void ShowWeapon(AIBehaviors& fsm, bool active);

  void PreloadProjectileInfo() const override;
  void CollectPreloadFXs(Character::FXNames& names) const override;
  void CollectPreloadPuppets(std::set<int32_t>& puppetIDs) const override;

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void StateEnded(AIBehaviors& fsm) override;
  void BeforeSwitchState(AIBehaviors& fsm, BaseState& newState) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;
  void OnStateFinished(AIBehaviors& fsm) override;
  void Dump(engine::JsonObject& json) override;

 protected:
  // True from entry to exit, if the object is a fighter.
  bool IsAttacking() const { return attacking_; }
  // Undoes changes that would outlast the attack.
  virtual void UndoAttack();
  void CloseWindows();

  // The parts of DoAction.
  void UpdateLayer();
  void UpdateRecoil();
  void UpdateFacing();
  void UpdateSkillShows();
  void HandleAttackBuffInfo(AttackBuffInfo& info);
  void DoMeleeAttack(std::span<AttackInfo> infos);
  void UpdateWindow(AttackInfo& info);
  void CreateProjectile(std::span<const ProjectileInfo> infos);
  void LaunchBatchProjectile(std::span<const BatchProjectileInfo> infos);
  void UpdateStateLoopInfo(std::vector<StateLoopInfo>& infos);

  engine::Ref<CharacterAttackController> attackController;

 private:
  void MakeDoubleAttack();
  void ChooseProjectileFollow();
  void ReadCharge();
  LVector3 GetAim() const;
  void ClearAttackBuffs();
  ProjectileController::Launch MakeLaunch() const;
  // The settings of the current loop pass; null if it has none.
  StateLoopInfo* GetStateLoopInfo(std::vector<StateLoopInfo>& infos) const;
  void UninitStateLoopInfo();

  PreAttackContext context_;
  bool faceToDirection_ = false;  // the attack stick sets the direction
  LFloat charge_;                 // from 0 to 1; 0 for attacks that don't charge
  LFloat maxStoreMultiple_;
  ShotCharge shotCharge_;
  SkillInitiativeData skillData_;
  // Copies of projectiles, launched a second time while a status effect doubles the player's shots.
  std::vector<ProjectileInfo> doubleProjectiles_;
  std::vector<StateLoopInfo> doubleStateLoopInfos_;
  bool isSkill_ = false;       // the state's name up to its first 0 is "Skill", as in "Skill01"
  bool attacking_ = false;     // true between entry and exit
  int32_t genProjectile_ = 0;  // for desync dumps: adds 2 for each projectile, 1 for each failure
};

}  // namespace battle
