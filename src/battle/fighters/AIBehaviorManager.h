// Builds a player's state machine from AI templates: one main template, additional ones, and that of the
// player's weapon. Their states are merged inside a tick, once all templates are loaded.
#pragma once

#include <functional>
#include <optional>

#include "battle/data/AttackStateInfo.h"
#include "engine/scene/animation/LayeredAnimation.h"
#include "lockstep/objects/AnimCurveManager.h"
#include "lockstep/states/AIBehaviors.h"

namespace battle {

class FightableCharacter;
class Player;

// Component of an AI template: the movement curves of its animations.
class AnimCurveLoader final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AnimCurveLoader>& type);
  engine::Ref<LCurveItems> animCurve;
};

// An AI template that a piece of equipment asks for.
struct AILoadInfo {
  std::string aiName;
  bool isMainAI = false;
  int32_t priority = 0;
  std::vector<AnimOverrideInfo> animOverrideInfos;
};

// A loaded AI template; valid while its copy `aiObj` exists.
struct AIDetail {
  bool isReady = false;
  std::string name;
  int32_t priority = 0;
  // True: the character gets only one of `states`, chosen at random in the first tick after each spawn.
  bool randomState = false;
  std::optional<size_t> pickedState;  // index in `states`; unset: the first
  std::string initialStateName;
  std::string runStateName;
  std::string idleStateName;
  engine::Ref<BaseState> initialState;
  engine::Ref<LCurveItems> animCurve;
  std::vector<engine::Ref<BaseState>> states;
  std::vector<engine::Ref<BaseTrigger>> triggers;
  // The original target of each trigger: merging the templates redirects triggers.
  std::vector<engine::Ref<BaseState>> triggerTargets;
  engine::Ref<engine::SceneObject> aiObj;  // the template's inactive copy, a child of the character

  bool isValid() const { return static_cast<bool>(aiObj); }
};

class AIBehaviorManager final : public engine::Component {
 public:
  using Callback = std::function<void()>;
  using Details = std::vector<std::shared_ptr<AIDetail>>;

  static void Describe(engine::TypeBuilder<AIBehaviorManager>& type);

  // `callback` runs once: after the next merge of the AI templates into the state machine, or at once when
  // there is nothing to merge.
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
  // Merges the AI templates into the state machine: at once if all of them are loaded, otherwise in the first
  // tick after the last one has loaded.
  void GoRefresh();
  void DoUpdate();
  // Chooses the random states of the AI templates. Called only in ticks: characters shown in menus don't
  // tick, so they draw none of the match's random numbers.
  void PickStates();
  bool IsAllDetailReady() const;
  bool isBuilding() const { return isDirty_; }

  void OnCreated() override { DoAwake(); }
  void DoAwake();

 private:
  // The states of the merged state machine, in the order in which they were added.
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
  // Copies of removed AI templates; destroyed once the state machine no longer uses their states.
  std::vector<engine::Ref<engine::SceneObject>> retired_;
  bool mustPick_ = false;
};

}  // namespace battle
