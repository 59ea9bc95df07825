/*
 * Takes a player's choice of a status effect from a place in the stage to the fighters who receive
 * it. `Init` rolls the offer and starts `UpdateStatus`, which polls the distance to this device's
 * player and opens the selection on entry. The script answers through `OnTrigged`, which finds the
 * place by the shared `currentObj` and sends the choice as a change. Up to there the code runs on
 * one device, with float positions and its own random numbers. `StageRandomEffectLogic::Start`
 * then checks the change in a tick and adds a component to the player, whose `OnFixedUpdate` hands
 * out the buff in simulation time.
 */
#include "battle/stage/events/StageRandomEffect.h"

#include "battle/data/StatusEffectDataManager.h"
#include "battle/fighters/FactionManager.h"
#include "battle/room/Room.h"
#include "battle/stage/RoomCommandImplementerManager.h"
#include "engine/As.h"
#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "lockstep/loop/StepGuard.h"
#include "lockstep/loop/Tick.h"
#include "script_slots/LuaFunctionHelper.h"

namespace battle {
namespace {

// Ends the key of a choice at a numbered place. Without a number the key holds the frame instead.
constexpr std::string_view kAtPlace = "offer";

}  // namespace

void TriggerData::Describe(engine::TypeBuilder<TriggerData>& type) {
  type.Copied().Constructor([] { return TriggerData(); });
  type.Properties<&TriggerData::triggedIdx>();
}

void StageRandomEffectSpawner::Describe(engine::TypeBuilder<StageRandomEffectSpawner>& type) {
  type.Base<Component>();
}

void StageRandomEventObject::Describe(engine::TypeBuilder<StageRandomEventObject>& type) {
  using Self = StageRandomEventObject;
  type.Base<Component>().Fields<&Self::detectionRadius>();
  type.StaticMethods<&OnTrigged>().StaticProperties<&currentObj>();
  type.Methods<&Self::Init>()
      .Properties<&Self::triggedIdx, &Self::spawner, &Self::eventType, &Self::detectionRadius,
                  &Self::isTrigged, &Self::isPlayerDetected, &Self::triggedCha>();
}

void StageRandomEffectObject::Describe(engine::TypeBuilder<StageRandomEffectObject>& type) {
  type.Base<StageRandomEventObject>();
  type.Properties<&StageRandomEffectObject::effectDataForLua>();
}

// ---- The server's command

void StageRandomEffectSpawner::Execute(const RoomCommandData& cmdData, RoomCommandHandler&) {
  // With both counts at 0, `IsFinished` is true as soon as this has run, even if a check below
  // returns early.
  spawnedCount = triggedCount = 0;
  if (cmdData.commandType != RoomCommandType::SpawnRandomEffect) return;
  const int32_t playerID = cmdData.randomEffectData.playerID;
  Player* const player = Battlefield::current->GetPlayer(playerID);
  if (!player || !EffectTemplates::current) return;
  auto* const manager = RoomCommandImplementerManager::Instance.Get();
  // `insert` returns false in `second` if the player is already in the set, so a repeated command
  // doesn't build the repository again. A command that failed the check above has not marked the
  // player, so a later one can still load the effects.
  if (manager && !manager->playersWithEffects.insert(playerID).second) return;
  EffectTemplates::current->BuildRepository(player->GetSceneObject(), EffectTemplates::StageRandom);
}

void StageRandomEffectSpawner::Destroy() {
  engine::Service<engine::World>().Destroy(GetSceneObject());
}

// ---- The offer

void StageRandomEventObject::Init(StageRandomEffectSpawner* owner, RandomEventType type, const Effects&) {
  // `UpdateStatus` is not started here. A derived class must do that, or the place never notices
  // the player.
  spawner = owner;
  eventType = type;
}

// Can be called again: the old offer is cleared first, so that indices count from the new first
// effect.
void StageRandomEffectObject::Init(StageRandomEffectSpawner* owner, RandomEventType type,
                                   const Effects& effects) {
  constexpr const char* kRoutine = "UpdateStatus";
  constexpr int32_t kHighestLevel = 6;
  StageRandomEventObject::Init(owner, type, effects);
  offers_.clear();
  randomEffects.clear();
  effectDataForLua.clear();
  for (StatusEffectEx* const effect : effects) {
    // A null effect is skipped in all three lists, so index i means the same effect in the
    // script's text and in `offers_`.
    if (!effect) continue;
    randomEffects.emplace_back(effect);
    // Only this client makes the offer, so it must not draw from the simulation's random numbers.
    const int32_t level = engine::Service<engine::Random>().Between(1, kHighestLevel);
    offers_.push_back({effect->name, level});
    // Effects "a" at level 3 and "b" at level 5 give "a-3;b-5;". Index 1 from the script then
    // stands for "b" at level 5.
    effectDataForLua += engine::Format("{0}-{1};", effect->name, level);
  }
  // Stopped first, as two running routines would both flip `isPlayerDetected`.
  StopRoutine(kRoutine);
  StartRoutine(UpdateStatus(), kRoutine);
}

// ---- Players in the zone

engine::Routine StageRandomEventObject::UpdateStatus() {
  constexpr float kPause = 0.1f;
  while (!isTrigged) {
    co_await engine::Seconds(kPause);
    Player* const self = Battlefield::current->GetSelfPlayer();
    // Goes on only when the player has crossed the border since the last check, so enter and exit
    // calls alternate. While there is no player, the last state is kept.
    if (!self || IsPlayerInTriggerZone(*self) == isPlayerDetected) continue;
    isPlayerDetected = !isPlayerDetected;
    if (isPlayerDetected) {
      OnPlayerEnterZone(*self);
    } else {
      OnPlayerExitZone(*self);
    }
  }
}

bool StageRandomEventObject::IsPlayerInTriggerZone(const Player& player) const {
  const engine::Vector3 way = player.GetTransform().GetPosition() - GetTransform().GetPosition();
  // Height counts as well, and the border is inside: with a radius of 3, a player exactly 3 away
  // is detected.
  return way.Length() <= detectionRadius;
}

void StageRandomEffectObject::OnPlayerEnterZone(Player& player) {
  triggedCha = &player;
  if (eventType != RandomEventType::Effect) return;
  if (script_slots::LuaFunctionHelper::OpenStageRandomEffectSelect) {
    GuardStep(*this, [&] { script_slots::LuaFunctionHelper::OpenStageRandomEffectSelect(effectDataForLua); });
  }
  // The script passes back only an index, so `OnTrigged` needs this to know which offer is meant.
  currentObj = this;
}

// ---- The choice

void StageRandomEventObject::OnTrigged(const TriggerData& data) {
  const engine::Ref<StageRandomEventObject> chosen = currentObj;
  if (!chosen) return;
  // Sending comes before marking: if the choice is refused, the place stays active and the player
  // can choose again.
  if (chosen->eventType == RandomEventType::Effect && !chosen->SendChoice(data.triggedIdx)) return;
  // Returns the old flag, so a second call doesn't raise `triggedCount` again. The flag also ends
  // the loop in `UpdateStatus`.
  if (std::exchange(chosen->isTrigged, true)) return;
  if (chosen->spawner) ++chosen->spawner->triggedCount;
  chosen->GetSceneObject().SetActive(false);
}

bool StageRandomEffectObject::SendChoice(int32_t index) {
  auto* const player = engine::As<Player>(triggedCha.Get());
  // The index comes from a script. With three offers, 0 to 2 are accepted; for -1 or 3, `offer`
  // stays null and the choice is refused below.
  const bool known = index >= 0 && index < static_cast<int32_t>(offers_.size());
  const Offer* const offer = known ? &offers_[static_cast<size_t>(index)] : nullptr;
  if (!player || !offer || !Room::current ||
      !StatusEffectDataManager::GetStageRandomEffectData(offer->name, offer->level) ||
      !StatusEffectDataManager::GetStatusEffectData(offer->name, offer->level)) {
    engine::Log::Error("[{0}] offers no stage effect [{1}]", GetSceneObject().GetName(), index);
    return false;
  }
  engine::Json chosen = engine::Json::Object({{"name", offer->name}, {"level", offer->level}});
  const int32_t number = Room::current->NumberOf(*this);
  if (number < 0) {
    Room::current->SendOwnChange(StageRandomEffectLogic::kChange, std::move(chosen));
  } else {
    // After a reconnect the player is offered the effects again: the id lets clients ignore a second choice.
    const std::string place = engine::Format("{0},{1}", player->playerID(), number);
    // For player 7 at place 2 with a count of 0 the id is "7,2,0,offer". `Start` takes the numbers
    // off in this order, so change both together.
    Room::current->SendStageChange(
        StageRandomEffectLogic::kChange,
        engine::Format("{0},{1},{2}", place, Room::current->CountChange(place), kAtPlace), std::move(chosen));
  }
  return true;
}

// ---- StageRandomEffectLogic

bool StageRandomEffectLogic::Start(ChangeID id, const engine::Json& values, int32_t sender) {
  // All checks come before `AddComponent`, so a refused change leaves nothing on the player.
  constexpr size_t kMostChoices = 50;  // limit for each player
  const int32_t playerID = id.TakeNumber();
  id.TakeNumber();  // place or frame
  id.TakeNumber();  // count
  if (!id.GetName().empty() && id.GetName() != kAtPlace) return false;
  Player* const player = Battlefield::current->GetPlayer(playerID);
  // Rejects a choice sent in another player's name.
  if (!player || playerID != sender) return false;
  // Finished choices count, too, since `OnFixedUpdate` only clears `goOnLogic_` and leaves the
  // component in place.
  if (player->GetSceneObject().GetComponents<StageRandomEffectLogic>().size() >= kMostChoices) return false;
  const Data* const data =
      StatusEffectDataManager::GetStageRandomEffectData(values["name"].ToText(), values["level"].ToInt32());
  if (!data || !Room::current) return false;
  auto& logic = player->GetSceneObject().AddComponent<StageRandomEffectLogic>();
  logic.triggedCharacter_ = player;
  logic.data_ = *data;
  logic.goOnLogic_ = true;
  Room::current->AddStageObject(BattleObjectRef(logic));
  return true;
}

// The countdown also rests while the player is dead, as the check comes before it.
void StageRandomEffectLogic::OnFixedUpdate() {
  // A choice made just before the player's death waits for the revival.
  if (!goOnLogic_ || !triggedCharacter_ || triggedCharacter_->isDead) return;
  const bool loops = data_.isLoop == Data::ExecutionMode::Loop;
  if (loops) interval_ -= kTick;
  if (interval_ > LFloat::zero) return;
  AddEffectToValidTargets();
  // Set anew rather than added to, so the overshoot is dropped. With an interval of 1 and ticks of
  // 0.3, the fourth tick reaches -0.2, gives the effect and starts again from 1. Outside loop
  // mode, the first pass is the last.
  interval_ = LFloat(data_.interval);
  goOnLogic_ = loops;
}

void StageRandomEffectLogic::AddEffectToValidTargets() {
  constexpr LFloat kReach = LFloat::one;
  FactionManager::Fighters targets;
  FightableCharacter* const self = triggedCharacter_.Get();
  if (data_.targetType == Data::TargetType::OnlySelf) targets.push_back(self);
  if (data_.targetType == Data::TargetType::Opponent) {
    FactionManager::Instance->GetLOpponents(self, targets, false);
  }
  if (data_.targetType == Data::TargetType::Friend) {
    FactionManager::Instance->GetLFriends(self, targets, true);
  }
  const LVector3 center = self->transform3D()->position();
  // Holds references instead of the raw pointers, so that the loop can test each fighter again
  // after earlier `AddBuff` calls have run.
  const std::vector<engine::Ref<FightableCharacter>> candidates(targets.begin(), targets.end());
  for (const auto& target : candidates) {
    // Compares squares, which saves the root. Offsets of 0.6 on two axes give 0.72, which is
    // within 1; offsets of 0.8 give 1.28, which is not.
    if (!target || target->isDead ||
        (target->transform3D()->position() - center).sqrMagnitude() > kReach * kReach) {
      continue;
    }
    // Only a successful `AddBuff` is remembered, so in loop mode a fighter who didn't get the buff
    // is tried again in the next pass.
    const bool isAffected = std::ranges::find(affectedCharacters_, target.Get()) != affectedCharacters_.end();
    if (!isAffected && target->AddBuff(data_.name, data_.level, LFloat::zero, BuffType::None,
                                       &target->GetSceneObject(), {}, false)) {
      affectedCharacters_.emplace_back(target);
    }
  }
}

}  // namespace battle
