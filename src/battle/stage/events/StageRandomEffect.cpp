#include "battle/stage/events/StageRandomEffect.h"

#include "battle/data/StatusEffectDataManager.h"
#include "battle/fighters/FactionManager.h"
#include "battle/room/Room.h"
#include "engine/As.h"
#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "lockstep/loop/Tick.h"
#include "script_bridge/slots/LuaFunctionHelper.h"

namespace battle {

// ---- The server's command

void StageRandomEffectSpawner::Execute(const RoomCommandData& cmdData, RoomCommandHandler&) {
  spawnedCount = triggedCount = 0;
  if (cmdData.commandType != RoomCommandType::SpawnRandomEffect) return;
  Player* const player = World::Get().GetPlayer(cmdData.randomEffectData.playerID);
  if (player && EffectTemplates::current) {
    EffectTemplates::current->BuildRepository(player->GetSceneObject(), EffectTemplates::StageRandom);
  }
}

void StageRandomEffectSpawner::Destroy() {
  engine::World::Get().Destroy(GetSceneObject());
}

// ---- The offer

void StageRandomEffectObject::Init(StageRandomEffectSpawner* owner, RandomEventType type,
                                   const Effects& effects) {
  constexpr int32_t kHighestLevel = 6;
  spawner = owner;
  eventType = type;
  for (const StatusEffectEx* const effect : effects) {
    if (!effect) continue;
    // Other clients offer nothing, so the simulation's generator must not know of it.
    const int32_t level = engine::Service<engine::Random>().Between(1, kHighestLevel);
    offers_.push_back({effect->name, level});
    effectDataForLua += engine::Format("{0}-{1};", effect->name, level);
  }
  StartRoutine(UpdateStatus());
}

engine::Routine StageRandomEffectObject::UpdateStatus() {
  constexpr float kPause = 0.1f;
  while (!isTrigged) {
    co_await engine::Seconds(kPause);
    if (Player* const self = World::Get().GetSelfPlayer()) Update(*self);
  }
}

void StageRandomEffectObject::Update(Player& player) {
  const bool isInside = IsPlayerInTriggerZone(player);
  if (isInside == isPlayerDetected) return;
  isPlayerDetected = isInside;
  if (isInside) {
    OnPlayerEnterZone(player);
  } else {
    currentObj = nullptr;
  }
}

bool StageRandomEffectObject::IsPlayerInTriggerZone(const Player& player) const {
  const engine::Vector3 way = player.GetTransform().GetPosition() - GetTransform().GetPosition();
  return way.Length() <= detectionRadius;
}

void StageRandomEffectObject::OnPlayerEnterZone(Player& player) {
  triggedCha = &player;
  if (eventType != RandomEventType::Effect) return;
  if (LuaFunctionHelper::OpenStageRandomEffectSelect) {
    LuaFunctionHelper::OpenStageRandomEffectSelect(effectDataForLua);
  }
  currentObj = this;
}

// ---- The choice

void StageRandomEffectObject::OnTrigged(const TriggerData& data) {
  const engine::Ref<StageRandomEffectObject> chosen = currentObj;
  if (!chosen) return;
  if (chosen->eventType == RandomEventType::Effect && !chosen->SendChoice(data.triggedIdx)) return;
  if (std::exchange(chosen->isTrigged, true)) return;
  if (chosen->spawner) ++chosen->spawner->triggedCount;
  chosen->GetSceneObject().SetActive(false);
}

bool StageRandomEffectObject::SendChoice(int32_t index) {
  auto* const player = engine::As<Player>(triggedCha.Get());
  const bool known = index >= 0 && index < static_cast<int32_t>(offers_.size());
  const Offer* const offer = known ? &offers_[static_cast<size_t>(index)] : nullptr;
  if (!player || !offer || !Room::current ||
      !StatusEffectDataManager::GetStageRandomEffectData(offer->name, offer->level) ||
      !StatusEffectDataManager::GetStatusEffectData(offer->name, offer->level)) {
    engine::Log::Error("[{0}] offers no stage effect [{1}]", GetSceneObject().GetName(), index);
    return false;
  }
  const std::string key =
      engine::Format("{0},{1},{2}", player->playerID(), GetSceneObject().GetName(), ++choices_);
  Room::current->SendStageChange(
      StageRandomEffectLogic::kChange, key,
      engine::Json::Object({{"player", player->playerID()}, {"name", offer->name}, {"level", offer->level}}));
  return true;
}

// ---- Its effect

void StageRandomEffectLogic::Start(const engine::Json& values) {
  Player* const player = World::Get().GetPlayer(values["player"].ToInt32());
  const Data* const data =
      StatusEffectDataManager::GetStageRandomEffectData(values["name"].ToText(), values["level"].ToInt32());
  if (!player || !data || !Room::current) return;
  auto& logic = player->GetSceneObject().AddComponent<StageRandomEffectLogic>();
  logic.triggedCharacter = player;
  logic.data_ = data;
  logic.goOnLogic = true;
  Room::current->AddStageObject(BattleObjectRef(logic));
}

void StageRandomEffectLogic::OnFixedUpdate() {
  if (!goOnLogic || !triggedCharacter) return;
  const bool loops = data_->isLoop == Data::ExecutionMode::Loop;
  if (loops) interval -= kTick;
  if (interval > LFloat::zero) return;
  AddEffectToValidTargets();
  interval = LFloat(data_->interval);
  goOnLogic = loops;
}

void StageRandomEffectLogic::AddEffectToValidTargets() {
  constexpr LFloat kReach = LFloat::one;
  FactionManager::Fighters targets;
  FightableCharacter* const self = triggedCharacter.Get();
  if (data_->targetType == Data::TargetType::OnlySelf) targets.push_back(self);
  if (data_->targetType == Data::TargetType::Opponent) {
    FactionManager::Instance().GetLOpponents(self, targets, false);
  }
  if (data_->targetType == Data::TargetType::Friend) {
    FactionManager::Instance().GetLFriends(self, targets, true);
  }
  const LVector3 center = self->transform3D()->position();
  const std::vector<engine::Ref<FightableCharacter>> candidates(targets.begin(), targets.end());
  for (const auto& target : candidates) {
    if (!target || target->isDead ||
        std::ranges::find(affectedCharacters, target) != affectedCharacters.end() ||
        (target->transform3D()->position() - center).sqrMagnitude() > kReach * kReach) {
      continue;
    }
    StatusEffectData* const row = StatusEffectDataManager::GetStatusEffectData(data_->name, data_->level);
    if (target->AddStatusEffect(data_->name, LFloat::zero, row, &target->GetSceneObject())) {
      affectedCharacters.push_back(target);
    }
  }
}

// ---- Description

void DescribeType(engine::TypeBuilder<RandomEventType>& type) {
  type.Name("RandomEventType").Enumerator("Chest", RandomEventType::Chest);
  type.Enumerator("Effect", RandomEventType::Effect).Enumerator("Reward", RandomEventType::Reward);
}

void TriggerData::Describe(engine::TypeBuilder<TriggerData>& type) {
  type.Name("TriggerData").Constructor(+[] { return TriggerData(); });
  type.Property("triggedIdx", &TriggerData::triggedIdx);
}

void StageRandomEffectSpawner::Describe(engine::TypeBuilder<StageRandomEffectSpawner>& type) {
  type.Name("StageRandomEffectSpawner").Base<Component>();
}

void StageRandomEffectObject::Describe(engine::TypeBuilder<StageRandomEffectObject>& type) {
  using Self = StageRandomEffectObject;
  type.Name("StageRandomEffectObject").Base<Component>().Field("detectionRadius", &Self::detectionRadius);
  type.StaticMethod("OnTrigged", &OnTrigged).Method("Init", &Self::Init);
  type.Property("eventType", &Self::eventType).Property("detectionRadius", &Self::detectionRadius);
  type.Property("isTrigged", &Self::isTrigged).Property("effectDataForLua", &Self::effectDataForLua);
  type.StaticProperty(
      "currentObj", +[] { return currentObj.Get(); });
}

}  // namespace battle
