// The base of every character in a battle: players, bots, monsters, puppets and those who don't fight. It
// finds the other components of its object, steps them in each tick, and keeps resilience, status effects and
// followers.
#pragma once

#include <optional>
#include <set>

#include "battle/data/CharacterTypes.h"
#include "battle/fighters/Orders.h"
#include "battle/fighters/VTCharacterMoveAgent.h"
#include "battle/fighters/ports/CharacterView.h"
#include "battle/fighters/ports/StatusHolder.h"
#include "lockstep/objects/NetObject.h"
#include "lockstep/states/BlackboardMemory.h"
#include "lockstep/states/Effects.h"

namespace battle {

// An additional collider on a bone of the model.
struct CharacterCollider {
  enum class Direction : int32_t { XAxis, YAxis, ZAxis };
  enum class Type : int32_t { Box, Capsule };
  static void Describe(engine::TypeBuilder<CharacterCollider>& type);

  Type colliderType = Type::Box;
  engine::Ref<engine::SceneObject> collider;  // template of the collider
  std::string colliderName;
  engine::Ref<engine::Transform> bindPoint;
  engine::Vector3 center;
  engine::Vector3 size;
  float radius = 0;
  float height = 0;
  Direction direction = Direction::XAxis;
};
void DescribeType(engine::TypeBuilder<CharacterCollider::Type>& type);

// A command that a character sends to its subordinates or its superior.
struct CharacterCommand {
  enum class Target : int32_t { Subordinates, Superior };
  static void Describe(engine::TypeBuilder<CharacterCommand>& type);
  Target target = Target::Subordinates;
  std::string command;
  bool IsValid() const { return !command.empty(); }
};

struct Dialogue3DOptions {
  static void Describe(engine::TypeBuilder<Dialogue3DOptions>& type);
  bool triggerOnce = false;
  float probability = 1;
};

struct OpenDialogueEventArgs {
  enum class TextType : int32_t { DialogueID, PlainText, RichText };
  static void Describe(engine::TypeBuilder<OpenDialogueEventArgs>& type);
  engine::Ref<engine::SceneObject> go;
  engine::Ref<Character> character;
  engine::Ref<engine::Transform> target;
  std::string text;
  TextType textType = TextType::DialogueID;
  std::vector<std::string> texts;  // lines of the speech bubble, shown in order
  bool isValid() const { return go && target && !text.empty(); }
};

class Character : public NetObject {
 public:
  using FXNames = std::set<std::string>;

  static void Describe(engine::TypeBuilder<Character>& type);

  // Set by designers.
  float resilience = 0;  // once used up, the character is thrown into `breakResilienceState`
  std::string breakResilienceState;
  std::vector<CharacterCollider> characterColliders;
  std::vector<CharacterCollider> characterDefenceColliders;
  engine::Ref<engine::SceneObject> shadowPrefab;
  engine::Ref<engine::SceneObject> attackRangePrefab;
  engine::Ref<engine::SceneObject> skillRangePrefab;
  engine::Vector3 shadowOffset;
  float shadowScale = 1;
  bool enablePlanarShadow = true;
  engine::Ref<VTTransform> projectileLaunchPoint;

  // Set during a battle.
  std::string inPoolName;  // key of the object pool; empty if not pooled
  float bodyRadius = 0;
  LFloat bodyLRadius;
  engine::Ref<engine::SceneObject> atkRange;
  engine::Ref<engine::SceneObject> sklRange;
  engine::Ref<engine::SceneObject> factionEffect;
  engine::Event<> onSpawned;
  engine::Event<const std::string&> onCharacterCommand;
  float maxResilience = 0;
  float revertResilienceTime = 0;  // seconds counted towards the next refill of resilience
  bool inChangeResilienceState = false;
  bool canGoOnResilienceState = true;
  float resilienceChangeFactor = 0;
  bool locked = false;  // the room or a status effect keeps the character idle
  bool isHeldByRoom = false;
  int32_t freezeCount = 0;  // number of status effects that lock the character

  // The layer on which the simulation finds the character; empty: that of its scene object.
  std::optional<int32_t> ownLayer;
  std::string fxClass;
  bool shadowAvaiable = true;
  std::optional<LVector3> initialPosition;
  LFloat movementSpeed;
  LFloat rotationSpeed;
  bool simulateMove = false;  // moves forward in each tick at `movementSpeed`
  BloackboardMemoryNoGC sharedData;
  Orders orders{*this};

  // Components of the character. Null if its object lacks them.
  VTCharacterMoveAgent* moveAgent() const { return moveAgent_.Get(); }
  StatusHolder* statusController() const { return statusController_.Get(); }
  FaceAnimation* faceController() const { return faceController_.Get(); }
  CharacterShadow* shadow() const { return shadow_.Get(); }
  // Position at the character's first tick; before that the current one.
  LVector3 InitialPosition() const { return initialPosition ? *initialPosition : transform3D()->position(); }
  // Where the character's projectiles start.
  VTTransform& LaunchPoint() const { return projectileLaunchPoint ? *projectileLaunchPoint : *transform3D(); }
  // The simulated position as floats, for geometric tests. The rendered pose lags behind it.
  engine::Vector3 SimulatedPosition() const;

  // Whether other objects can interact with the character. False for fighters outside a battle and for
  // avatars on pages.
  virtual bool interactive() const { return !IsOnlyShown(); }
  bool autoMovable() const { return true; }
  virtual engine::Vector3 fxScale() const { return fxScale_; }
  void fxScale(engine::Vector3 scale) { fxScale_ = scale; }
  virtual int32_t effectRepositoryFlag() const {
    return EffectTemplates::Common | EffectTemplates::ForPuppet;
  }

  void OnFixedUpdate() override;
  // False once the character was destroyed or has returned to its pool. Test it after calls that may release
  // it.
  bool Lives() const { return IsAlive() && GetSceneObject().GetLife() != 0; }
  void SimulateMove();
  // Whether `locked` forbids other states: after the match, whoever was locked at its end may pose.
  bool IsHeldIdle() const;
  // Whether an order to enter `state` waits for the character's first step or the end of a lock. Walks of the
  // dead also wait; their next step drops them.
  virtual bool MustWaitFor(const BaseState& /*state*/) const { return false; }
  // Called by a state that has done what a script awaits.
  void FinishOrder() { orders.Finish(); }
  // Lets a status effect lock or unlock the character; a locked character stands idle. Locks are counted:
  // each effect unlocks once.
  void LockCharacter(bool lock);
  // Lets the room lock or unlock the character, for instance during dialogues. These locks aren't counted:
  // one unlock ends them all.
  virtual void LockCharacterAI(bool lock);
  // Sets the layer on which the simulation finds the body; empty restores `ownLayer`. The scene object's
  // layer is for rendering and differs between devices.
  void OverrideLayer(std::optional<int32_t> layer);
  // Makes the object's present layer `ownLayer`, unless there is one. Scripts may change the object's layer
  // later, for one of this device's cameras.
  void KeepLayer();
  // Gives `ownLayer` to the colliders of an attached object, if they are on the same layer as the character's
  // object.
  void ShareLayer(engine::SceneObject& part);
  // Returns the character to its pool, or destroys it.
  virtual void Release();

  void CheckResilienceRevertInterval();
  void StratChangeResilienceState(float factor);
  void EndChangeResilienceState();
  void ExitChangeResilienceState();
  void ResetResilience();
  // Ends the loss of balance that followed when the resilience was used up.
  void RestoreResilience();
  void ResetResilienceRevertTime() { revertResilienceTime = 0; }
  virtual void OnResilienceChanged(float /*change*/) {}

  bool AddStatusEffect(const std::string& effectName, LFloat effectTime, StatusEffectData* data,
                       engine::SceneObject* maker, std::string_view triggerBuffName = {},
                       BuffType type = BuffType::None);
  bool AddStatusEffect(const std::string& effectName, engine::SceneObject* maker,
                       std::string_view triggerBuffName = {}) {
    return AddStatusEffect(effectName, LFloat::zero, nullptr, maker, triggerBuffName);
  }
  // Adds the status effect of that name and level as the data table defines it. If the table lacks it,
  // `loosely` adds the effect for `time` seconds; otherwise the call fails.
  bool AddBuff(const std::string& name, int32_t level, LFloat time, BuffType type, engine::SceneObject* maker,
               std::string_view triggerBuffName, bool loosely);
  void RemoveStatusEffect(std::string_view effectName, bool removeRemotely = false);
  void RemoveAllStatusEffects();
  void RemoveAllDebuffs();
  void RemoveBuffs(BuffType type);
  CharacterEffect* GetStatusEffect(std::string_view effectName) const;
  bool ContainsStatusEffect(std::string_view effectName) const { return GetStatusEffect(effectName); }
  bool ContainsDebuff() const;
  bool IsStatusTextAvailabled(std::string_view buffName) const;
  // `maker` is the object whose action gives the effect.
  virtual void OnBuffAdded(engine::SceneObject* /*maker*/, const std::string& /*buffName*/,
                           StatusEffectType /*type*/, std::string_view /*triggerBuffName*/,
                           bool /*availableFloatingText*/) {}
  virtual void OnBuffAdding(engine::SceneObject* /*maker*/, const std::string& /*buffName*/,
                            StatusEffectType /*type*/, std::string_view /*triggerBuffName*/) {}

  // The character that this one follows, or itself.
  Character* GetSuperior() const { return superior_.Get(); }
  virtual void SetSuperior(Character* character);
  virtual void AddSubordinate(Character* character);
  void RemoveSubordinate(Character* character);
  int32_t GetSubordinateCount() const { return static_cast<int32_t>(subordinates.size()); }
  void SendCharacterCommand(const CharacterCommand& command);

  void EnableCharacterColliders(bool enabled) { EnableCharacterColliders(characterColliderObjs_, enabled); }
  void EnableCharacterColliders(std::span<const engine::Ref<engine::SceneObject>> objects, bool enabled);

  void ShowOnScreen(bool shown) override;
  using NetObject::IsCarried;
  void IsCarried(bool carried) override;
  // Lets a state switch the blob shadow, which never shows below a hidden character.
  void EnableShadow(bool enabled);
  void SetShadowAvailable(bool available);
  virtual void UpdatePlannerShadow() {}
  // Shows on which side the character is. Call it again when the sides have changed.
  void CreateFactionEffect();

  virtual void InitUI();
  virtual void UnintUI();
  // Opens the speech bubble with the dialogue `dialogueID`, if `options` (may be null) allow it.
  void OpenDiagloue3D(const std::string& dialogueID, const Dialogue3DOptions* options);
  // Opens the speech bubble with any `text`, which is a dialogue's id or the words themselves.
  void OpenDialouge3D(const std::string& text, OpenDialogueEventArgs::TextType textType);
  void OpenDialogue3DWithText(const std::string& text, bool isRichText);
  engine::Transform& GetFloatingPivot(std::string_view name);
  std::string GetStateDialogueText(const std::string& /*stateName*/) const { return {}; }

  void PlayFX(const std::string& fxName, FXBindType bindType, const std::string& boneName,
              engine::Vector3 offset, engine::Vector3 rotation, engine::Vector3 scale);
  void PlayFX(const std::string& fxName);

  // Preload or collect what the character's states will need, while a battle loads.
  void PreloadProjectileInfos() const;
  void CollectPreloadFXInfos(FXNames& names) const;

  virtual void OnCastSkill(const std::string& /*skillStateName*/, bool /*castManually*/) {}
  // Frames by which the current state's animation advanced in this tick.
  int32_t GetCurrentStateAnimationFrameDiff() const;

  // Hides the blob shadow and the ring of the faction while a cloak hides the character.
  void CloakGroundMarks(bool cloaked);

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;
  void OnSpawned(engine::ObjectPool& pool) override;
  void OnDespawned(engine::ObjectPool& pool) override;

  // ---- Nothing in the program calls these.
  bool IsBuffAvailable(std::string_view buffName) const;
  void GetAllStatusEffectNames(std::vector<std::string>& names) const;
  bool IsStatusEffectValidInScene() const;
  std::span<const engine::Ref<Character>> GetSubordinates() const { return subordinates; }
  void CreateCharacterCollider();
  void CreateDefenceCollider();
  void CreateCharacterColliderCore(std::span<const CharacterCollider> infos,
                                   std::vector<engine::Ref<engine::SceneObject>>& objects);
  void EnableCharacterColliders(std::span<const std::string> names, bool enabled);
  void UpdateRenderingRelevant();
  void CloseDialogue3D();
  void CollectPreloadPuppetInfos(std::set<int32_t>& puppetIDs) const;
  int32_t GetCurrentFuryIncReqID() const { return 0; }
  int32_t GetCurrentHitsIncReqID() const { return 0; }

 protected:
  void OnStateChanged(BaseState* newState, BaseState* previousState) override;
  virtual void OnLocked() {}
  virtual void OnUnlocked() {}
  // Also moves children that share the object's layer or are on layer 0.
  void MoveToLayer(int32_t layer);

  std::vector<engine::Ref<Character>> subordinates;

 private:
  void CreateShadowAndRanges();
  void ShowFaction();
  void UpdateGroundMarks();
  // Replaces the effect of the faction by another one. Does nothing if `name` is shown or loading already.
  void LoadFactionEffect(const std::string& name);
  void UpdateLock();
  engine::SceneObject* AttachCopy(const engine::SceneObject* original);

  engine::Vector3 fxScale_ = engine::Vector3::One();
  engine::Ref<VTCharacterMoveAgent> moveAgent_;
  engine::Ref<StatusHolder> statusController_;
  engine::Ref<FaceAnimation> faceController_;
  engine::Ref<CharacterShadow> shadow_;
  bool isShadowEnabled_ = true;
  std::optional<std::string> factionEffectName_;  // shown or still loading; none before `ShowFaction`
  bool areGroundMarksCloaked_ = false;
  std::shared_ptr<CharacterEffects> effectRepository_;
  engine::Ref<Character> superior_;
  std::vector<std::string> triggeredDialogue3Ds_;
  std::vector<engine::Ref<engine::SceneObject>> characterColliderObjs_;
  std::vector<engine::Ref<engine::SceneObject>> defenceColliderObjs_;
};

}  // namespace battle
