// Puts a player's state machine together from templates: its main behaviour, others that join it, and that of
// its weapon. The merge happens inside a tick, once everything is loaded.
#pragma once

#include <functional>
#include <optional>

#include "battle/data/AttackStateInfo.h"
#include "engine/stage/animation/LayeredAnimation.h"
#include "lockstep/objects/AnimCurveManager.h"
#include "lockstep/states/AIBehaviors.h"

namespace battle {

class FightableCharacter;
class Player;

// On a template: the ways that its animations move the character.
class AnimCurveLoader final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AnimCurveLoader>& type);
  engine::Ref<LCurveItems> animCurve;
};

// A template that equipment asks for.
struct AILoadInfo {
  std::string aiName;
  bool isMainAI = false;
  int32_t priority = 0;
  std::vector<AnimOverrideInfo> animOverrideInfos;
};

// A loaded template, as long as its copy lives.
struct AIDetail {
  bool isReady = false;
  std::string name;
  int32_t priority = 0;
  bool randomState = false;          // gives one of its states, drawn in the first tick of each life
  std::optional<size_t> drawnState;  // until then it is the first
  std::string initialStateName;
  std::string runStateName;
  std::string idleStateName;
  engine::Ref<BaseState> initialState;
  engine::Ref<LCurveItems> animCurve;
  std::vector<engine::Ref<BaseState>> states;
  std::vector<engine::Ref<BaseTrigger>> triggers;
  std::vector<engine::Ref<BaseState>> triggerTargets;  // where each of them led when it was loaded
  engine::Ref<engine::SceneObject> aiObj;              // the copy, inactive below the character

  bool isValid() const { return static_cast<bool>(aiObj); }
};

class AIBehaviorManager final : public engine::Component {
 public:
  using Callback = std::function<void()>;
  using Details = std::vector<std::shared_ptr<AIDetail>>;

  static void Describe(engine::TypeBuilder<AIBehaviorManager>& type);

  // The callbacks come once, after the next merge; at once when there is nothing to merge.
  std::shared_ptr<AIDetail> SetExclusiveAi(const engine::SceneObject* templateObject,
                                           std::span<const AnimOverrideInfo> overrideInfos,
                                           Callback callback);
  std::shared_ptr<AIDetail> AddCooperatedAi(const engine::SceneObject* templateObject, bool randomState,
                                            int32_t priority, Callback callback);
  void RemoveCooperatedAi(const engine::SceneObject* templateObject, Callback callback);
  bool RemoveCooperatedAi(std::string_view name);
  bool ContainsCooperatedAi(std::string_view name) const { return GetCooperatedAi(name) != nullptr; }
  std::shared_ptr<AIDetail> GetCooperatedAi(std::string_view name) const;

  void SetDirty(Callback callback);
  // Merges in this call when everything is loaded, else in the first tick in which it is.
  void GoRefresh();
  void DoUpdate();
  // As a tick begins. Who never steps, such as a portrait, draws nothing from the match.
  void DrawStates();
  bool IsAllDetailReady() const;
  bool isBuilding() const { return isDirty_; }

  void OnCreated() override { DoAwake(); }
  void DoAwake();
  void OnSpawned(engine::ObjectPool& pool) override;
  void OnDespawned(engine::ObjectPool& pool) override;

 private:
  // Collects the states of the new machine.
  using States = std::vector<engine::Ref<BaseState>>;

  std::shared_ptr<AIDetail> Load(const engine::SceneObject& original, bool randomState, int32_t priority);
  void OnReady(AIDetail& detail);
  void Retire(AIDetail& detail);
  void DestroyRetired();
  void Refresh();
  std::string MergeTemplates(States& states);
  void IntegrateAI(AIDetail& detail, States& states);
  void IntegrateAnimations(AIDetail& detail);
  void EnterAfterMerge(BaseState* target);

  engine::Ref<engine::LayeredAnimation> anim_;
  engine::Ref<AIBehaviors> ai_;
  engine::Ref<AnimCurveManager> curveMgr_;
  engine::Ref<FightableCharacter> fightableCharacter_;
  engine::Ref<Player> player_;
  std::shared_ptr<AIDetail> exclusiveAiDetail_;
  Details cooperatedAiDetails_;
  std::vector<AnimOverrideInfo> animOverrideInfos_;
  bool isDirty_ = false;
  bool readyToRefresh_ = false;
  std::vector<Callback> onCompleted_;
  // Copies of removed templates. The machine may still be in one of their states.
  std::vector<engine::Ref<engine::SceneObject>> retired_;
  std::vector<std::pair<std::string, int32_t>>
      addedClips_;  // to the character's animation, with their layers
  bool mustDraw_ = false;
  // What a pooled character had before its first life, and has again for each.
  struct Original {
    size_t templates;
    size_t clips;
  };
  std::optional<Original> original_;
};

}  // namespace battle
