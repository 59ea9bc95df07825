#include "battle/fighters/AIBehaviorManager.h"

#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/Weapon.h"
#include "battle/fighters/ports/CareerAnimations.h"
#include "core/UtilExRandom.h"
#include "engine/As.h"
#include "engine/Instantiate.h"
#include "engine/World.h"
#include "engine/base/Log.h"

namespace battle {
namespace {

void Call(const AIBehaviorManager::Callback& callback) {
  if (callback) callback();
}

BaseState* FindState(std::span<const engine::Ref<BaseState>> states, std::string_view name) {
  const auto found =
      std::ranges::find_if(states, [&](const auto& state) { return state && state->name == name; });
  return found == states.end() ? nullptr : found->Get();
}

bool IsBelow(const engine::Component& part, const engine::SceneObject& object) {
  const engine::Transform* at = &part.GetTransform();
  while (at && &at->GetSceneObject() != &object) at = at->GetParent();
  return at != nullptr;
}

}  // namespace

void AIBehaviorManager::Describe(engine::TypeBuilder<AIBehaviorManager>& type) {
  engine::Registry::Add<AnimCurveLoader>();
  type.Name("AIBehaviorManager").Base<Component>();
}

void AIBehaviorManager::DoAwake() {
  anim = GetComponent<engine::LayeredAnimation>();
  ai = GetComponent<AIBehaviors>();
  curveMgr = GetComponent<AnimCurveManager>();
  fightableCharacter = GetComponent<FightableCharacter>();
  player = engine::As<Player>(fightableCharacter.Get());
}

void AIBehaviorManager::OnSpawned(engine::ObjectPool&) {
  if (!original_ && ai) {
    original_ = {cooperatedAiDetails.size(), ai->states, ai->initialState, addedClips_.size()};
  }
}

// Which pooled object is used again differs between clients, so none may bring a weapon's states along.
void AIBehaviorManager::OnDespawned(engine::ObjectPool&) {
  isDirty = readyToRefresh = false;
  onCompleted.clear();
  if (!original_ || !ai) return;
  while (cooperatedAiDetails.size() > original_->templates) {
    Retire(*cooperatedAiDetails.back());
    cooperatedAiDetails.pop_back();
  }
  ai->states = original_->states;
  ai->initialState = original_->initialState;
  // The next life may be that of another career, with other clips of the same names.
  while (addedClips_.size() > original_->clips) {
    if (anim) anim->RemoveState(addedClips_.back().first, addedClips_.back().second);
    addedClips_.pop_back();
  }
  if (curveMgr) curveMgr->ResetCurveData(curveMgr->lCurveItemsJsonData.Get());
}

// ---- The templates

std::shared_ptr<AIDetail> AIBehaviorManager::SetExclusiveAi(const engine::SceneObject* templateObject,
                                                            std::span<const AnimOverrideInfo> overrideInfos,
                                                            Callback callback, bool clearData) {
  if (!templateObject) {
    engine::Log::Warning("Cannot set exclusive ai with a null ai object");
    Call(callback);
    return exclusiveAiDetail;
  }
  if (!exclusiveAiDetail || exclusiveAiDetail->name != templateObject->GetName()) {
    if (exclusiveAiDetail && clearData) Retire(*exclusiveAiDetail);
    exclusiveAiDetail = Load(*templateObject, false, 0);
  }
  animOverrideInfos.assign(overrideInfos.begin(), overrideInfos.end());
  SetDirty(std::move(callback));
  return exclusiveAiDetail;
}

std::shared_ptr<AIDetail> AIBehaviorManager::AddCooperatedAi(const engine::SceneObject* templateObject,
                                                             bool randomState, int32_t priority,
                                                             Callback callback) {
  if (!templateObject) {
    engine::Log::Warning("Cannot add cooperated ai with a null ai object");
    Call(callback);
    return std::make_shared<AIDetail>();
  }
  std::shared_ptr<AIDetail> detail = GetCooperatedAi(templateObject->GetName());
  if (!detail) {
    detail = Load(*templateObject, randomState, priority);
    cooperatedAiDetails.push_back(detail);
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
    Call(callback);
  }
}

bool AIBehaviorManager::RemoveCooperatedAi(std::string_view name) {
  const auto found =
      std::ranges::find_if(cooperatedAiDetails, [&](const auto& detail) { return detail->name == name; });
  if (found == cooperatedAiDetails.end()) return false;
  Retire(**found);
  cooperatedAiDetails.erase(found);
  return true;
}

std::shared_ptr<AIDetail> AIBehaviorManager::GetCooperatedAi(std::string_view name) const {
  for (const auto& detail : cooperatedAiDetails) {
    if (detail->name == name) return detail;
  }
  return nullptr;
}

std::shared_ptr<AIDetail> AIBehaviorManager::Load(const engine::SceneObject& original, bool randomState,
                                                  int32_t priority) {
  auto detail = std::make_shared<AIDetail>();
  detail->name = original.GetName();
  detail->priority = priority;
  detail->randomState = randomState;
  engine::SceneObject& copy = engine::Instantiate(original, &GetTransform());
  copy.SetActive(false);
  detail->aiObj = &copy;
  auto* const loader = player ? copy.GetComponent<CareerAnimations>() : nullptr;
  if (loader) {
    loader->Load(player->playerData.careerID, [self = engine::Ref<AIBehaviorManager>(this), detail] {
      if (self && detail->isValid()) self->OnReady(*detail);
    });
  } else {
    OnReady(*detail);
  }
  return detail;
}

void AIBehaviorManager::OnReady(AIDetail& detail) {
  if (const auto* const curves = detail.aiObj->GetComponent<AnimCurveLoader>()) {
    detail.animCurve = curves->animCurve;
  }
  if (const auto* const machine = detail.aiObj->GetComponent<AIBehaviors>()) {
    detail.initialState = machine->initialState;
    if (detail.initialState) detail.initialStateName = detail.initialState->name;
    if (machine->statesGameObject) {
      for (BaseState* const state : machine->statesGameObject->GetComponents<BaseState>()) {
        if (KindOf(state) == StateKind::Run) detail.runStateName = state->name;
        if (KindOf(state) == StateKind::Idle) detail.idleStateName = state->name;
        if (!detail.randomState && FindState(detail.states, state->name)) {
          engine::Log::Warning("Duplicated state name [{0}] in AI prefab [{1}]", state->name, detail.name);
          continue;
        }
        detail.states.push_back(state);
      }
      for (BaseTrigger* const trigger : machine->statesGameObject->GetComponents<BaseTrigger>()) {
        detail.triggers.push_back(trigger);
        detail.triggerTransStates.push_back(trigger->transitionState ? trigger->transitionState->name : "");
      }
    }
  }
  detail.isReady = true;
}

void AIBehaviorManager::Retire(AIDetail& detail) {
  if (detail.aiObj) retired_.push_back(detail.aiObj);
  detail = AIDetail();
}

void AIBehaviorManager::DestroyRetired() {
  std::erase_if(retired_, [&](const engine::Ref<engine::SceneObject>& copy) {
    if (!copy) return true;
    const auto isOfCopy = [&](const auto& state) { return state && IsBelow(*state, *copy); };
    if (ai && (isOfCopy(ai->GetCurrentState()) || std::ranges::any_of(ai->states, isOfCopy))) return false;
    engine::World::Get().Destroy(*copy);
    return true;
  });
}

// ---- When to merge

void AIBehaviorManager::SetDirty(Callback callback) {
  isDirty = true;
  readyToRefresh = false;
  if (callback) onCompleted.push_back(std::move(callback));
}

void AIBehaviorManager::GoRefresh() {
  if (isDirty) readyToRefresh = true;
  DoUpdate();
}

void AIBehaviorManager::DoUpdate() {
  if (isDirty && readyToRefresh && IsAllDetailReady()) {
    // What is asked for from here on belongs to the next merge.
    isDirty = readyToRefresh = false;
    const auto callbacks = std::exchange(onCompleted, {});
    Refresh();
    for (const Callback& callback : callbacks) callback();
  }
  if (!retired_.empty()) DestroyRetired();
}

bool AIBehaviorManager::IsAllDetailReady() const {
  const auto isReady = [](const auto& detail) { return !detail || !detail->isValid() || detail->isReady; };
  return isReady(exclusiveAiDetail) && std::ranges::all_of(cooperatedAiDetails, isReady);
}

// ---- The merge

void AIBehaviorManager::Refresh() {
  if (!anim || !ai) return;
  ai->SetEnabled(false);
  States states;
  const std::string initialName = MergeTemplates(states);
  ai->states = std::move(states);
  BaseState* target = FindState(ai->states, initialName);
  if (!target && !ai->states.empty()) target = ai->states.front().Get();
  EnterAfterMerge(target);
  if (ai) ai->SetEnabled(true);
}

std::string AIBehaviorManager::MergeTemplates(States& states) {
  std::string initialName = ai->initialState ? ai->initialState->name : std::string();
  if (ai->statesGameObject) {
    for (BaseState* const state : ai->statesGameObject->GetComponents<BaseState>()) states.push_back(state);
  }
  if (exclusiveAiDetail && exclusiveAiDetail->isValid()) {
    initialName = exclusiveAiDetail->initialStateName;
    if (curveMgr && exclusiveAiDetail->animCurve)
      curveMgr->ResetCurveData(exclusiveAiDetail->animCurve.Get());
    IntegrateAI(*exclusiveAiDetail, states);
    auto* const own = GetComponent<engine::Animator>();
    const auto* const given = exclusiveAiDetail->aiObj->GetComponent<engine::Animator>();
    if (own && given && given->GetController()) own->SetController(given->GetController());
  }
  for (const auto& detail : cooperatedAiDetails) {
    if (!detail->isValid()) continue;
    if (curveMgr && detail->animCurve) curveMgr->MergeCurveData(detail->animCurve.Get());
    IntegrateAI(*detail, states);
  }
  if (player && player->weapon && player->weapon->aiDetail) IntegrateAI(*player->weapon->aiDetail, states);
  return initialName;
}

void AIBehaviorManager::IntegrateAI(AIDetail& detail, States& states) {
  if (!player) return;
  DrawState(detail);
  if (!player->isMount) IntegrateAnimations(detail);
  for (const auto& state : detail.states) {
    if (!state) continue;
    BaseState* same = FindState(states, state->name);
    if (same && same != state.Get() && KindOf(same) == StateKind::Storage) {
      std::erase(states, same);
      same = nullptr;
    }
    if (!same) states.push_back(state);
    // An earlier merge may have led them to a state that is gone by now.
    for (size_t i = 0; i < detail.triggers.size(); ++i) {
      if (detail.triggers[i] && detail.triggerTransStates[i] == state->name) {
        detail.triggers[i]->transitionState = same ? same : state.Get();
      }
    }
  }
}

// In the merge, so that every client draws at the same place.
void AIBehaviorManager::DrawState(AIDetail& detail) {
  if (!std::exchange(detail.randomState, false) || detail.states.empty()) return;
  const int32_t drawn = UtilEx::RandomRange(0, static_cast<int32_t>(detail.states.size()) - 1);
  detail.states = {detail.states[static_cast<size_t>(drawn)]};
}

void AIBehaviorManager::IntegrateAnimations(AIDetail& detail) {
  const auto* const given = detail.aiObj ? detail.aiObj->GetComponent<engine::LayeredAnimation>() : nullptr;
  if (!given) return;
  for (int32_t layer = 0; layer < given->GetLayerCount(); ++layer) {
    const auto& source = given->m_Layers[static_cast<size_t>(layer)];
    for (const auto& controller : source.animControllers) {
      if (controller.animController) anim->AddController(*controller.animController, controller.name, layer);
    }
    for (const auto& state : source.states) {
      if (state.name == engine::LayeredAnimation::kDefaultStateName || !state.clip) continue;
      const auto over = std::ranges::find(animOverrideInfos, state.name, &AnimOverrideInfo::name);
      engine::AnimationClip* clip = state.clip.Get();
      if (over != animOverrideInfos.end()) {
        if (auto* const other = given->GetAnimationClipByName(over->clip)) clip = other;
      }
      if (!anim->FindClip(state.name, layer) && anim->AddState(*clip, state.name, layer)) {
        addedClips_.emplace_back(state.name, layer);
      }
    }
  }
}

// The dead stay in their state; what they hold is merged all the same.
void AIBehaviorManager::EnterAfterMerge(BaseState* target) {
  const EquipObj* const equipment = player ? player->equipObj.Get() : nullptr;
  const AIDetail* const held = equipment && !player->isMount ? equipment->aiDetail.get() : nullptr;
  BaseState* const wanted = held && held->isValid() ? FindState(ai->states, held->initialStateName) : target;
  if (!ai->InitStated) {
    ai->initialState = wanted;
  } else if (!fightableCharacter || !fightableCharacter->isDead) {
    ai->ChangeActiveState(wanted, nullptr);
  }
}

}  // namespace battle
