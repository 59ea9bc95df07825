/*
 * Loads AI templates as inactive copies below a character and merges their states, triggers,
 * curves and animations into its state machine. Setting, adding or removing a template by object
 * only changes the list of templates and marks the machine as dirty. `GoRefresh` then allows the
 * merge, and `DoUpdate` carries it out once no valid template is still loading, so that several
 * changes in a row cost a single merge. Callbacks wait for that merge and run after it. Copies of
 * removed templates outlive their removal until the machine has let go of their states.
 */
#include "battle/fighters/AIBehaviorManager.h"

#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/Weapon.h"
#include "battle/fighters/ports/CareerAnimations.h"
#include "core/UtilExRandom.h"
#include "engine/As.h"
#include "engine/Instantiate.h"
#include "engine/LifeRef.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "lockstep/loop/StepGuard.h"

namespace battle {
namespace {

// Calling an empty `std::function` throws, so callbacks that may be missing go through here.
void Call(const AIBehaviorManager::Callback& callback) {
  if (callback) callback();
}

// Returns the first state of that name, so the order of `states` decides between equal names.
// Empty references are skipped, and the result is null if nothing matches.
BaseState* FindState(std::span<const engine::Ref<BaseState>> states, std::string_view name) {
  const auto found =
      std::ranges::find_if(states, [&](const auto& state) { return state && state->name == name; });
  return found == states.end() ? nullptr : found->Get();
}

// Climbs from the part towards the root. A part that sits directly on `object` counts as below it,
// too.
bool IsBelow(const engine::Component& part, const engine::SceneObject& object) {
  const engine::Transform* at = &part.GetTransform();
  while (at && &at->GetSceneObject() != &object) at = at->GetParent();
  return at != nullptr;
}

}  // namespace

void AnimCurveLoader::Describe(engine::TypeBuilder<AnimCurveLoader>& type) {
  type.Base<Component>().Fields<&AnimCurveLoader::animCurve>();
}

void AIBehaviorManager::Describe(engine::TypeBuilder<AIBehaviorManager>& type) {
  engine::Registry::Add<AnimCurveLoader>();
  type.Base<Component>();
}

// Each of these may be missing, and `player_` stays empty for characters that aren't players.
// `Refresh` needs both `anim_` and `ai_`, and `IntegrateAI` adds nothing without a player.
void AIBehaviorManager::DoAwake() {
  anim_ = GetComponent<engine::LayeredAnimation>();
  ai_ = GetComponent<AIBehaviors>();
  curveMgr_ = GetComponent<AnimCurveManager>();
  fightableCharacter_ = GetComponent<FightableCharacter>();
  player_ = engine::As<Player>(fightableCharacter_.Get());
}

// ---- AI templates

std::shared_ptr<AIDetail> AIBehaviorManager::SetExclusiveAi(const engine::SceneObject* templateObject,
                                                            std::span<const AnimOverrideInfo> overrideInfos,
                                                            Callback callback) {
  // No merge is requested here, so the callback has to run at once. The present template stays in
  // force and is returned; it may be null.
  if (!templateObject) {
    engine::Log::Warning("Cannot set exclusive ai with a null ai object");
    Call(callback);
    return exclusiveAiDetail_;
  }
  // A template of the same name keeps its loaded copy. Only another name retires the old copy and
  // loads a new one.
  if (!exclusiveAiDetail_ || exclusiveAiDetail_->name != templateObject->GetName()) {
    if (exclusiveAiDetail_) Retire(*exclusiveAiDetail_);
    exclusiveAiDetail_ = Load(*templateObject, false, 0);
  }
  // Replaced even if the template stays the same, as the clips may differ. The infos are copied,
  // so the caller's span needn't outlive the call.
  animOverrideInfos_.assign(overrideInfos.begin(), overrideInfos.end());
  SetDirty(std::move(callback));
  return exclusiveAiDetail_;
}

std::shared_ptr<AIDetail> AIBehaviorManager::AddCooperatedAi(const engine::SceneObject* templateObject,
                                                             bool randomState, int32_t priority,
                                                             Callback callback) {
  if (!templateObject) {
    engine::Log::Warning("Cannot add cooperated ai with a null ai object");
    Call(callback);
    // An empty detail instead of null: callers can use the result without a test, and its
    // `isValid` is false.
    return std::make_shared<AIDetail>();
  }
  // If a template of this name is present already, its detail is shared and the given
  // `randomState` and `priority` are ignored. A merge is requested all the same, so that the
  // callback runs.
  std::shared_ptr<AIDetail> detail = GetCooperatedAi(templateObject->GetName());
  if (!detail) {
    detail = Load(*templateObject, randomState, priority);
    cooperatedAiDetails_.push_back(detail);
  }
  SetDirty(std::move(callback));
  return detail;
}

void AIBehaviorManager::RemoveCooperatedAi(const engine::SceneObject* templateObject, Callback callback) {
  if (!templateObject) {
    engine::Log::Warning("Cannot remove cooperated ai with a null ai object");
    Call(callback);
  } else if (RemoveCooperatedAi(templateObject->GetName())) {
    SetDirty(std::move(callback));
  } else {
    // Nothing was removed, so no merge will come that could run the callback.
    Call(callback);
  }
}

// Doesn't request a merge, unlike the overload above. Until the caller does so through `SetDirty`
// and `GoRefresh`, the state machine keeps the states of the removed template.
bool AIBehaviorManager::RemoveCooperatedAi(std::string_view name) {
  const auto found =
      std::ranges::find_if(cooperatedAiDetails_, [&](const auto& detail) { return detail->name == name; });
  if (found == cooperatedAiDetails_.end()) return false;
  // Retire before erasing: the iterator is needed to reach the detail. `name` may be a view of the
  // detail's own name, which is cleared here, so don't read it afterwards.
  Retire(**found);
  cooperatedAiDetails_.erase(found);
  return true;
}

std::shared_ptr<AIDetail> AIBehaviorManager::GetCooperatedAi(std::string_view name) const {
  for (const auto& detail : cooperatedAiDetails_) {
    if (detail->name == name) return detail;
  }
  return nullptr;
}

// Returns the detail at once, but it may become ready only later, when the player's career
// animations have loaded. Until then `IsAllDetailReady` holds back the merge.
std::shared_ptr<AIDetail> AIBehaviorManager::Load(const engine::SceneObject& original, bool randomState,
                                                  int32_t priority) {
  auto detail = std::make_shared<AIDetail>();
  detail->name = original.GetName();
  detail->priority = priority;
  detail->randomState = randomState;
  // Stays set until `PickStates` has run with all templates ready.
  mustPick_ = mustPick_ || randomState;
  // Attach the copy only afterwards: below a dead character, which is inactive, its states wouldn't be
  // created.
  engine::SceneObject& copy = engine::Instantiate(original);
  copy.SetActive(false);
  copy.GetTransform().SetParent(&GetTransform(), false);
  detail->aiObj = &copy;
  auto* const loader = player_ ? copy.GetComponent<CareerAnimations>() : nullptr;
  if (loader) {
    // The load may finish after the manager is gone or the template was removed. `LifeRef` covers
    // the first case. For the second, the closure shares the detail, and `Retire` empties its
    // `aiObj`, so `isValid` fails.
    loader->Load(player_->playerData.careerID, [self = engine::LifeRef<AIBehaviorManager>(this), detail] {
      if (!self || !detail->isValid()) return;
      self->OnReady(*detail);
      // Merge the AI templates now, not in the next tick: clients that already had the animations in memory
      // didn't wait for them and have merged the templates.
      self->DoUpdate();
    });
  } else {
    OnReady(*detail);
  }
  return detail;
}

// Collects what the merge needs from the copy. `isReady` is set last, and also for a template
// without a state machine, which would otherwise block each merge.
void AIBehaviorManager::OnReady(AIDetail& detail) {
  if (const auto* const curves = detail.aiObj->GetComponent<AnimCurveLoader>()) {
    detail.animCurve = curves->animCurve;
  }
  if (const auto* const machine = detail.aiObj->GetComponent<AIBehaviors>()) {
    detail.initialState = machine->initialState;
    if (detail.initialState) detail.initialStateName = detail.initialState->name;
    if (machine->statesGameObject) {
      for (BaseState* const state : machine->statesGameObject->GetComponents<BaseState>()) {
        // If several states are of the same kind, the last one gives its name.
        if (KindOf(state) == StateKind::Run) detail.runStateName = state->name;
        if (KindOf(state) == StateKind::Idle) detail.idleStateName = state->name;
        // Names must be unique within a template, as states are looked up by name. Only with
        // `randomState` may several states share a name, since just one of them is merged.
        if (!detail.randomState && FindState(detail.states, state->name)) {
          engine::Log::Warning("Duplicated state name [{0}] in AI prefab [{1}]", state->name, detail.name);
          continue;
        }
        detail.states.push_back(state);
      }
      for (BaseTrigger* const trigger : machine->statesGameObject->GetComponents<BaseTrigger>()) {
        // Both lists grow together: `IntegrateAI` restores the target of trigger `i` from entry
        // `i` of `triggerTargets`.
        detail.triggers.push_back(trigger);
        detail.triggerTargets.push_back(trigger->transitionState);
      }
    }
  }
  detail.isReady = true;
}

// Resets the shared detail in place, so that everyone who still holds it sees it as invalid. The
// copy is noted first, because the state machine may still be in one of its states.
void AIBehaviorManager::Retire(AIDetail& detail) {
  if (detail.aiObj) retired_.push_back(detail.aiObj);
  detail = AIDetail();
}

void AIBehaviorManager::DestroyRetired() {
  std::erase_if(retired_, [&](const engine::Ref<engine::SceneObject>& copy) {
    // The copy is gone already, for instance together with its parent, so only the entry is
    // dropped.
    if (!copy) return true;
    const auto isOfCopy = [&](const auto& state) { return state && IsBelow(*state, *copy); };
    // Keep the copy while its states are current or listed. The current state needs its own test:
    // a dead character stays in it even after a merge has replaced the list.
    if (ai_ && (isOfCopy(ai_->GetCurrentState()) || std::ranges::any_of(ai_->states, isOfCopy))) return false;
    engine::Service<engine::World>().Destroy(*copy);
    return true;
  });
}

// ---- When to merge the AI templates into the state machine

void AIBehaviorManager::SetDirty(Callback callback) {
  isDirty_ = true;
  // A new change withdraws an earlier permission. If a template is added while the merge requested
  // by `GoRefresh` still waits for loading, `GoRefresh` must be called again.
  readyToRefresh_ = false;
  if (callback) onCompleted_.push_back(std::move(callback));
}

void AIBehaviorManager::GoRefresh() {
  if (isDirty_) readyToRefresh_ = true;
  DoUpdate();
}

void AIBehaviorManager::DoUpdate() {
  if (isDirty_ && readyToRefresh_ && IsAllDetailReady()) {
    // Reset the flags before the callbacks run: a callback may request the next merge.
    isDirty_ = readyToRefresh_ = false;
    // Take the list before merging, so that callbacks added from now on wait for the next merge.
    const auto callbacks = std::exchange(onCompleted_, {});
    Refresh();
    // A script's error must not lose the other callbacks: some complete a change of weapons.
    for (const Callback& callback : callbacks) GuardStep(*this, callback);
  }
  // Comes after the merge, which may have freed the copies. Later calls try again for those still
  // in use.
  if (!retired_.empty()) DestroyRetired();
}

bool AIBehaviorManager::IsAllDetailReady() const {
  // Missing and retired templates count as ready, or they would block the merge for good.
  const auto isReady = [](const auto& detail) { return !detail || !detail->isValid() || detail->isReady; };
  return isReady(exclusiveAiDetail_) && std::ranges::all_of(cooperatedAiDetails_, isReady);
}

// ---- Merging the AI templates into the state machine

void AIBehaviorManager::Refresh() {
  // Without animations or a state machine nothing is merged, yet `DoUpdate` still runs the
  // callbacks.
  if (!anim_ || !ai_) return;
  ai_->SetEnabled(false);
  States states;
  const std::string initialName = MergeTemplates(states);
  ai_->states = std::move(states);
  BaseState* target = FindState(ai_->states, initialName);
  // Fall back to the first state if the initial name is empty or unknown. Without states the
  // target stays null.
  if (!target && !ai_->states.empty()) target = ai_->states.front().Get();
  EnterAfterMerge(target);
  if (ai_) ai_->SetEnabled(true);
}

// The order decides which state wins a name: the character's own states, the main template, the
// additional ones in the order of their addition, then the weapon's. `priority` plays no part
// here. Returns the name of the state to begin with.
std::string AIBehaviorManager::MergeTemplates(States& states) {
  std::string initialName = ai_->initialState ? ai_->initialState->name : std::string();
  if (ai_->statesGameObject) {
    for (BaseState* const state : ai_->statesGameObject->GetComponents<BaseState>()) states.push_back(state);
  }
  if (exclusiveAiDetail_ && exclusiveAiDetail_->isValid()) {
    initialName = exclusiveAiDetail_->initialStateName;
    if (curveMgr_ && exclusiveAiDetail_->animCurve)
      curveMgr_->ResetCurveData(exclusiveAiDetail_->animCurve.Get());
    IntegrateAI(*exclusiveAiDetail_, states);
    auto* const own = GetComponent<engine::Animator>();
    const auto* const given = exclusiveAiDetail_->aiObj->GetComponent<engine::Animator>();
    // Without a controller in the template, the character keeps the one it has.
    if (own && given && given->GetController()) own->SetController(given->GetController());
  }
  for (const auto& detail : cooperatedAiDetails_) {
    if (!detail->isValid()) continue;
    if (curveMgr_ && detail->animCurve) curveMgr_->MergeCurveData(detail->animCurve.Get());
    IntegrateAI(*detail, states);
  }
  // No `isValid` test is needed: a retired detail has empty lists, and `IntegrateAnimations`
  // checks for the copy.
  if (player_ && player_->weapon && player_->weapon->aiDetail)
    IntegrateAI(*player_->weapon->aiDetail, states);
  return initialName;
}

void AIBehaviorManager::IntegrateAI(AIDetail& detail, States& states) {
  if (!player_) return;
  if (!player_->isMount) IntegrateAnimations(detail);
  // Restore the original target state of each trigger: an earlier merge may have redirected it.
  for (size_t i = 0; i < detail.triggers.size(); ++i) {
    if (detail.triggers[i]) detail.triggers[i]->transitionState = detail.triggerTargets[i];
  }
  std::span<const engine::Ref<BaseState>> given = detail.states;
  // Narrows the span to a single state: with three states and `pickedState` 2, only the third is
  // merged. Before the draw it is the first.
  if (detail.randomState && !given.empty()) given = given.subspan(detail.pickedState.value_or(0), 1);
  for (const auto& state : given) {
    if (!state) continue;
    BaseState* same = FindState(states, state->name);
    // A state of kind `Storage` gives way to a template's state of the same name. Any other state
    // keeps its place, and the template's state is left out.
    if (same && same != state.Get() && KindOf(same) == StateKind::Storage) {
      std::erase(states, same);
      same = nullptr;
    }
    if (!same) states.push_back(state);
    // Compare names, not states: a template with `randomState` may hold alternative states of one name.
    // Triggers to any of them must lead to the one that the state machine has.
    for (const auto& trigger : detail.triggers) {
      if (trigger && trigger->transitionState && trigger->transitionState->name == state->name) {
        trigger->transitionState = same ? same : state.Get();
      }
    }
  }
}

// Chooses the random states in the character's first tick, not on its creation: clients create characters at
// different times.
void AIBehaviorManager::PickStates() {
  // If a template is still loading, `mustPick_` stays set and a later call draws.
  if (!mustPick_ || !IsAllDetailReady()) return;
  mustPick_ = false;
  bool isDrawn = false;
  for (const auto& detail : cooperatedAiDetails_) {
    // Draw only where a choice is open, since each draw advances the random sequence.
    if (!detail->randomState || detail->pickedState || detail->states.empty()) continue;
    isDrawn = true;
    // The bounds are indices: with three states they are 0 and 2.
    detail->pickedState =
        static_cast<size_t>(UtilEx::RandomRange(0, static_cast<int32_t>(detail->states.size()) - 1));
  }
  if (!isDrawn || !ai_) return;
  const engine::Ref<BaseState> initial = ai_->initialState;
  Refresh();
  // `Refresh` has replaced `initialState`. Restore the earlier one, which scripts may have set, if the state
  // machine hasn't started yet.
  const bool isStillThere = initial && std::ranges::find(ai_->states, initial) != ai_->states.end();
  if (isStillThere && !ai_->InitStated) ai_->initialState = initial;
}

// Only adds: clips that a layer already has under a name stay, so the first template to bring one
// wins. `anim_` needs no test, as `Refresh` has made it.
void AIBehaviorManager::IntegrateAnimations(AIDetail& detail) {
  const auto* const given = detail.aiObj ? detail.aiObj->GetComponent<engine::LayeredAnimation>() : nullptr;
  if (!given) return;
  for (int32_t layer = 0; layer < given->GetLayerCount(); ++layer) {
    const auto& source = given->m_Layers[static_cast<size_t>(layer)];
    for (const auto& controller : source.animControllers) {
      if (controller.animController) anim_->AddController(*controller.animController, controller.name, layer);
    }
    for (const auto& state : source.states) {
      if (state.name == engine::LayeredAnimation::kDefaultStateName) continue;
      // The overrides come with the main template but apply to the animations of each merged
      // template. An override without a clip is ignored.
      const auto over = std::ranges::find(animOverrideInfos_, state.name, &AnimOverrideInfo::name);
      const bool isReplaced = over != animOverrideInfos_.end() && over->clip;
      engine::AnimationClip* const clip = isReplaced ? over->clip.Get() : state.clip.Get();
      if (clip && !anim_->FindClip(state.name, layer)) anim_->AddState(*clip, state.name, layer);
    }
  }
}

// Dead characters stay in their current state.
void AIBehaviorManager::EnterAfterMerge(BaseState* target) {
  // The template of held equipment decides the state to enter, unless the player is a mount.
  const EquipObj* const equipment = player_ ? player_->equipObj.Get() : nullptr;
  const AIDetail* const held = equipment && !player_->isMount ? equipment->aiDetail.get() : nullptr;
  BaseState* const wanted = held && held->isValid() ? FindState(ai_->states, held->initialStateName) : target;
  // Before the machine has started, it is enough to set where it begins. Afterwards the active
  // state must be changed.
  if (!ai_->InitStated) {
    ai_->initialState = wanted;
  } else if (!fightableCharacter_ || !fightableCharacter_->isDead) {
    if (fightableCharacter_) fightableCharacter_->orders.Repeat();
    ai_->ChangeActiveState(wanted, nullptr);
  }
}

}  // namespace battle
