/*
 * Collects the scene's bodies once, in the order of their names, and gives them out by kind
 * through GetObjects. A recorder component, given out as the capture centre, turns the fighters'
 * state into a hash for OnTick. Inputs reach a body by its player's number, where 0 marks a body
 * that nobody steers. Begin or Resume announces the stage, and OnFrame ends it once the tick count
 * reaches length.
 */
#include "app/battle/SampleBattle.h"

#include <algorithm>

#include "app/battle/RandomPlayer.h"
#include "collision/VTPhysicsManager.h"
#include "core/Messenger.h"
#include "core/MessengerEvents.h"
#include "core/UtilExRandom.h"
#include "engine/ValueArray.h"
#include "lockstep/loop/LockstepManager.h"

namespace app {

using battle::BattleList;
using core::Messenger;
using core::MessengerEvents;

// The same text gives the same number everywhere.
static uint64_t HashText(std::string_view text) {
  // FNV-1a with 64 bits. The cast matters: char is signed on some platforms only, and bytes above
  // 127 would otherwise change the result there.
  uint64_t hash = 14695981039346656037u;
  for (const char c : text) hash = (hash ^ static_cast<uint8_t>(c)) * 1099511628211u;
  return hash;
}

// Stands where a battle's capture point does, which is stepped last.
class TickRecorder final : public engine::Component, public battle::BattleObject {
 public:
  static void Describe(engine::TypeBuilder<TickRecorder>& type) {
    type.Name("Sample.TickRecorder").Base<Component>();
  }
  void OnFixedUpdate() override {
    text_.clear();
    objects_.clear();
    // GetObjects appends, hence the clearing above; the members are kept between ticks to reuse
    // their memory.
    battle::Battle::current->GetObjects(BattleList::Fighters, objects_);
    for (const auto& entry : objects_) entry.object->DumpBuffer(text_);
    // With the seed in the text, clients whose seeds differ get different hashes even while their
    // fighters agree.
    text_ += engine::Format("seed:{0}", UtilEx::intSeed);
    SampleBattle::OnTick(battle::battleValues.frameID, HashText(text_));
  }

 private:
  std::string text_;
  std::vector<battle::BattleObjectRef> objects_;
};

void SampleBattle::Describe(engine::TypeBuilder<SampleBattle>& type) {
  engine::Registry::Add<TickRecorder>();
  type.Name("Sample.Battle").Base<engine::Component>().Field("length", &SampleBattle::length);
  type.Property("length", &SampleBattle::length);
  type.Method("Begin", &SampleBattle::Begin).Method("Resume", &SampleBattle::Resume);
  type.Method("GetPlayers", &SampleBattle::GetPlayers);
  type.Method(
      "GetPlayer", +[](SampleBattle& self) { return self.GetComponent<RandomPlayer>(); });
  // Gives null when there is no current battle or it is of another class.
  type.StaticMethod(
      "Find", +[] { return dynamic_cast<SampleBattle*>(battle::Battle::current); });
}

void SampleBattle::OnCreated() {
  current = this;
  for (Body* body : engine::World::Get().FindComponents<Body>()) bodies_.emplace_back(body);
  // The order of bodies_ decides the order in GetObjects and thus the hashed text, so it must not
  // depend on how the world finds them. Bodies of the same name keep the order in which they were
  // found.
  std::ranges::stable_sort(bodies_, {}, [](const auto& body) { return body->GetSceneObject().GetName(); });
  GetSceneObject().AddComponent<TickRecorder>();
}

void SampleBattle::OnDestroyed() {
  // Another battle may have become the current one already; it must stay.
  if (current == this) current = nullptr;
}

void SampleBattle::Begin(int32_t selfPlayerID) {
  // Set before the broadcast, so that whoever hears of the start can read it.
  // LockstepManager::Instance must exist by now.
  battle::battleValues.selfPlayerID = selfPlayerID;
  VTPhysicsManager::New().Init();
  battle::LockstepManager::Instance->RegisterFrameReceiver();
  Messenger::Broadcast(MessengerEvents::ON_STAGE_START);
}

void SampleBattle::Resume() {
  // Listeners get the same message as from Begin; this flag, set first, tells them apart.
  battle::battleValues.reConnectRoom = true;
  Messenger::Broadcast(MessengerEvents::ON_STAGE_START);
}

void SampleBattle::OnFrame() {
  // Several ticks may pass between two frames, so frameID can jump past length: with 400, both 400
  // and 403 end the battle. over_ lets that happen once.
  if (over_ || battle::battleValues.frameID < length) return;
  over_ = true;
  Messenger::Broadcast(MessengerEvents::ON_STAGE_COMPLETE);
  OnEnd();
}

Body* SampleBattle::FindPlayer(int32_t playerID) const {
  for (const auto& body : bodies_) {
    // Asking for player 0 finds nobody, though bodies with that number exist.
    if (body && playerID != 0 && body->playerID == playerID) return body.Get();
  }
  return nullptr;
}

std::vector<engine::Ref<Body>> SampleBattle::GetPlayers() const {
  std::vector<engine::Ref<Body>> players;
  std::ranges::copy_if(bodies_, std::back_inserter(players),
                       [](const auto& body) { return body && body->playerID != 0; });
  return players;
}

int32_t SampleBattle::GetRealPlayerCount() const {
  return static_cast<int32_t>(GetPlayers().size());
}

bool SampleBattle::ApplyInputs(int32_t playerID, std::span<const battle::LockstepInput> inputs) {
  Body* const player = FindPlayer(playerID);
  if (!player) return false;
  for (const auto& input : inputs) player->ApplyInput(input);
  return true;
}

// Appends to objects in the order of bodies_. A body with playerID 2 is listed under Fighters and
// Players, one with 0 under Fighters and Monsters.
void SampleBattle::GetObjects(BattleList list, std::vector<battle::BattleObjectRef>& objects) const {
  if (list == BattleList::CaptureCenter) {
    if (auto* recorder = GetComponent<TickRecorder>()) objects.emplace_back(*recorder);
    return;
  }
  for (const auto& body : bodies_) {
    if (!body) continue;
    const BattleList kind = body->playerID != 0 ? BattleList::Players : BattleList::Monsters;
    if (list == BattleList::Fighters || list == kind) objects.emplace_back(*body);
  }
}

}  // namespace app
