/*
 * Runs whole fights with the real battle code but sample content, driven by random inputs. The
 * constructor sets up what all fights share. `Begin` loads a room and fills it, each `Tick`
 * presses keys, meddles and runs one frame, and `End` clears up and reports what was left behind.
 * The choices made here come from one seeded generator, so the order of the draws is part of a
 * fight: moving one changes all that follow.
 */
#include "digest/Brawl.h"

#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/Types.h"
#include "battle/actors/PlayerResourceCache.h"
#include "battle/actors/Types.h"
#include "battle/actors/WeaponManager.h"
#include "battle/bots/Types.h"
#include "battle/combat/Types.h"
#include "battle/data/DataTypes.h"
#include "battle/data/GameGlobalSettings.h"
#include "battle/data/GameLayer.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/data/SkillDataManager.h"
#include "battle/data/StatusEffectDataManager.h"
#include "battle/effects/StatusEffects.h"
#include "battle/effects/Types.h"
#include "battle/fighters/Types.h"
#include "battle/pickups/Types.h"
#include "battle/room/Types.h"
#include "battle/stage/Types.h"
#include "collision/Types.h"
#include "collision/VTPhysicsManager.h"
#include "core/Messenger.h"
#include "core/MessengerEvents.h"
#include "core/ScriptTypes.h"
#include "engine/Instantiate.h"
#include "engine/ObjectPool.h"
#include "engine/ProjectSettings.h"
#include "engine/base/JsonText.h"
#include "engine/scene/SceneTypes.h"
#include "lockstep/Types.h"
#include "math/LMathExtension.h"
#include "navigation/Types.h"

namespace digest {

using namespace battle;

namespace {

constexpr int32_t kPeopleFaction = 1;  // faction of every second player; the others have 2
constexpr int32_t kMonsterFaction = 9;
constexpr int32_t kReach = 15;  // half the arena's width
// `End` searches these pools for objects that weren't given back.
constexpr const char* kPools[] = {PoolKey::MONSTER, PoolKey::PUPPET, PoolKey::CREATURE, PoolKey::PROJECTILE,
                                  PoolKey::AttackBox};
// The dead players return at every 60th tick.
constexpr int32_t kRelivePeriodTicks = 60;
// Ticks after a fight until the dead are removed and all arrows have landed.
constexpr int32_t kSettleTicks = 120;

void RegisterTypes() {
  core::RegisterScriptTypes();
  engine::RegisterSceneTypes();
  Lockstep::Collision::RegisterTypes();
  navigation::RegisterTypes();
  RegisterLockstepTypes();
  VTPackSystem::RegisterTypes();
  RegisterDataTypes();
  RegisterFighterTypes();
  RegisterCombatTypes();
  RegisterEffectTypes();
  RegisterActorTypes();
  RegisterPickupTypes();
  RegisterRoomTypes();
  battle::RegisterStageTypes();
  RegisterBotTypes();
}

// Reads only the object "Room" of a scene, without the scene's own battles.
std::string ReadRoom(const std::string& path) {
  const engine::Json scene = engine::ParseReadable(engine::ReadFile(path));
  for (const engine::Json& object : scene["objects"].Elements()) {
    if (object["name"].ToText() != "Room") continue;
    for (const engine::Json& child : object["children"].Elements()) {
      // Empties the list of battles; `MakeArena` later adds its own as the only one.
      if (child["name"].ToText() == "BattleConfigs") child.Members().Set("children", engine::Json::Array());
    }
    DropUnknown(object);
    // Wraps the room again as a scene with a single object, the form that `ReadScene` gets in
    // `Begin`.
    return engine::Json::Object({{"objects", engine::Json::Array({object})}}).Write();
  }
  throw std::runtime_error(path + " has no room");
}

}  // namespace

// ---- Set-up shared by all fights

Brawl::Brawl() : loop_((RegisterTypes(), world_.CreateObject("Lockstep").AddComponent<LockstepManager>())) {
  // Throws no error of its own if the settings aren't found: the result is used without a check,
  // so the content must have them.
  static_cast<const engine::ProjectSettings&>(
      *content_.Find("ProjectSettings", engine::TypeOf<engine::ProjectSettings>()))
      .Apply();
  collision::VTPhysicsManager::New().Clear();
  world_.CreateObject("Scripts").AddComponent<VTPackSystem::LuaManager>();
  LoadSampleTables();
  auto& settings = world_.CreateObject("Settings").AddComponent<GameGlobalSettings>();
  // This and the managers below are reached through static members, so they must be in place
  // before a fight begins.
  GameGlobalSettings::Instance = &settings;
  settings.characterOptions.attackBoxCube = &content_.Template("AttackBoxCube");
  settings.characterOptions.attackBoxSphere = &content_.Template("AttackBoxSphere");
  settings.characterOptions.allowedStatesOnLock = {"Idle", "Dead"};
  engine::Instantiate(content_.Template("Managers"));

  // Bundles can't be loaded here, so the characters' equipment comes from this cache.
  CustomizationData kept;
  // Slot 0 holds the sword and slot 1 the bow. The templates belong to `content_`; the cache gets
  // pointers to them.
  kept.head = {"", "SwordStates", &content_.Template("SwordStates"), nullptr};
  kept.body = {"", "BowStates", &content_.Template("BowStates"), nullptr};
  kept.weapons[0].resName = "Sword";
  kept.weapons[0].prefab = &content_.Template("Sword");
  kept.weapons[1].resName = "Bow";
  kept.weapons[1].prefab = &content_.Template("Bow");
  PlayerResourceCache::RegisterCache(-1, kept);
}

Brawl::~Brawl() {
  // Ending a fight still runs frames, so it comes before the tables and caches are cleared.
  if (room_) End();
  PlayerResourceCache::ClearAll();
  SkillDataManager::Clear();
  MonsterDataManager::Clear();
  // These tables are static and would outlive this object, so each is cleared by hand.
  StatusEffectDataManager::Clear();
  ClearItemTables();
  core::Messenger::Cleanup();
}

// The expression is Lua code, such as "{battleConfig = 'Brawl'}". It must yield a table as its
// first value.
engine::ScriptTable Brawl::Table(const std::string& expression) {
  return engine::LuaState::current->DoString("return " + expression, "brawl").at(0).As<engine::ScriptTable>();
}

// ---- A fight

void Brawl::Begin(uint32_t seed, int32_t players, int32_t monsters,
                  const std::function<void(engine::Transform&)>& furnish) {
  // Resets all that the last fight changed here, so that its draws and IDs don't affect this one.
  random_.seed(seed);
  monsters_ = monsters;
  // Wolves and puppets count up from 1001, away from the players, whose IDs start at 1.
  nextID_ = 1000;
  tick_ = 0;
  engine::Scene& scene =
      engine::ReadScene("fight", ReadRoom(content_.PathOf("fight")), "fight.json", content_);
  world_.SetActiveScene(scene);
  // Read only after the scene is loaded, since the room comes from that scene.
  room_ = Room::current;
  engine::Transform& configs = *room_->GetTransform().Find("BattleConfigs");
  // The arena must exist before `InitRoom`, which is told to use the battle "Brawl". `furnish` can
  // add to it in between.
  MakeArena(configs, players);
  if (furnish) furnish(*configs.Find("Brawl"));
  world_.Settle();
  room_->InitRoom(Table("{battleConfig = 'Brawl'}"));
  for (int32_t id = 1; id <= players; ++id) AddPlayer(id);
  room_->FirstLoadBegin({});
  room_->Begin();
  // Not counted among `monsters`, and kept in a member because `Dump` and `End` need it.
  cub_ = Spawn<NPC>(PoolKey::MONSTER, "Cub", {});
  for (int32_t i = 0; i < monsters; ++i) AddMonster();
}

// Creates the players' starting points, and crates as obstacles.
void Brawl::MakeArena(engine::Transform& configs, int32_t players) {
  // The name must match the one given to `InitRoom` and the one `Begin` searches for.
  engine::SceneObject& config = world_.CreateObject("Brawl", &configs);
  engine::SceneObject& places = world_.CreateObject("Places", &config.GetTransform());
  const auto place = [&](engine::SceneObject& object, int32_t x, int32_t z) {
    object.GetTransform().SetPosition({static_cast<float>(x), 0, static_cast<float>(z)});
    object.AddComponent<VTTransform>();
  };
  for (int32_t i = 0; i < players; ++i) {
    // A line along x, 3 units apart, with z alternating between -2 and 2. Four players stand at x
    // = -6, -3, 0 and 3.
    place(world_.CreateObject("Place", &places.GetTransform()), i * 3 - players * 3 / 2, i % 2 * 4 - 2);
  }
  // Added once all places exist below this object.
  places.AddComponent<RoomPlayerPlacer>();
  for (int32_t i = 0; i < 20; ++i) {
    engine::SceneObject& crate = world_.CreateObject("Crate", &config.GetTransform());
    crate.SetLayer(GameLayer::ID::Wall());
    // Five columns 6 units apart and four rows 8 units apart. Crate 7 stands at x = 2 * 6 - 12 = 0
    // and z = 1 * 8 - 12 = -4.
    place(crate, i % 5 * 6 - 12, i / 5 * 8 - 12);
    auto& body = crate.AddComponent<VTColliderProxy>();
    body.allColliderInfos = {{{}, {}, LVector3::one, {}, Lockstep::Collision::EColType::AABB}};
    body.IsStatic(true);
  }
}

template <class T>
T* Brawl::Spawn(const char* pool, const char* name, const Position& at) {
  // The template must have a component `T`, because the result is used without a check.
  engine::SceneObject* const object = engine::ObjectPool::Find(pool)->Spawn(
      &content_.Template(name), Lockstep::Math::LMathExtension::ToVector3(at), {});
  T* const fighter = object->GetComponent<T>();
  room_->NameSpawned(*object);
  // Sets the position from `at` itself, since the pool got only a converted one. The rotation is
  // set too, as a pooled object may have been used before.
  fighter->transform3D()->position(at);
  fighter->transform3D()->rotation(Lockstep::Math::LQuaternion::identity);
  return fighter;
}

// `Pick(30)` gives 0 to 29, so both coordinates lie between -15 and 14.
Brawl::Position Brawl::RandomPlace() {
  const int32_t x = Pick(2 * kReach) - kReach;
  const int32_t z = Pick(2 * kReach) - kReach;
  return {LFloat(x), LFloat::zero, LFloat(z)};
}

void Brawl::AddPlayer(int32_t id) {
  // The skills are stored under the player's ID before the player is initialized. Doubled braces
  // in the text below are `Format`'s way to write single ones.
  SkillDataManager::InitPlayerSkillCache(id, Table("{skillIDs = {}, attackIDs = {{skillID = 101, level = 1, "
                                                   "isAttack = true}, {skillID = 102, level = 1}}}"));
  Player& player = *Spawn<Player>(PoolKey::CREATURE, "Hero", {});
  player.Initialize(
      Table(engine::Format("{{playerID = {0}, faction = {1}, slotIndex = {2}, maxHP = 400, maxSP = 100, "
                           "attack = 30, moveSpeed = 40000}}",
                           id, kPeopleFaction + id % 2, id - 1)),
      {});
  // The order of the weapons depends on the ID: player 1 gets {2, 1}, player 2 gets {1, 2}.
  player.SetupComstomization({"", "", "", {1 + id % 2, 2 - id % 2}, 0}, {});
  for (const int32_t slot : {0, 1}) WeaponManager::InitWeaponSkills(id, slot);
}

void Brawl::AddMonster() {
  Monster& wolf = *Spawn<Monster>(PoolKey::MONSTER, "Wolf", RandomPlace());
  wolf.faction(kMonsterFaction);
  // The second number is 1, 2 or 3. The sample tables must have an entry for each, as the result
  // is dereferenced.
  wolf.InitLocally(*MonsterDataManager::GetMonsterData(1, 1 + Pick(3)), 1, 0, ++nextID_);
  wolf.InitController();
}

// The puppet starts where its owner stands. It takes its ID from the same counter as the wolves,
// so the two never share one.
void Brawl::AddPuppet(Player& owner) {
  Puppet& shadow = *Spawn<Puppet>(PoolKey::PUPPET, "Shadow", owner.transform3D()->position());
  shadow.networkID(++nextID_);
  shadow.Setup(PuppetDataManager::GetPuppetData(1), &owner, true, "Attack1");
  shadow.InitController();
}

// ---- Actions of players, server and scripts

void Brawl::Press(Player& player) {
  using Key = BattleKeyType;
  using State = BattleKeyState;
  std::vector<LockstepInput> inputs;
  const auto press = [&](Key key, State state, const LVector3& dir = {}, LFloat charge = {}) {
    inputs.push_back({key, state, dir, charge, 0, {}});
  };
  const int32_t turn = Pick(8);
  const LVector3 ways[] = {LVector3::forward, LVector3::right, LVector3::back, LVector3::left};
  // Adds two of the four directions. Turn 0 gives forward, and turn 1 gives right plus forward, a
  // diagonal. Turns 3 and 4 add opposite ones, whose sum is zero.
  press(Key::ChangeDir, State::KeyNone, (ways[turn % 4] + ways[turn / 2]).normalized());
  press(Key::Move, Pick(4) != 0 ? State::KeyDown : State::KeyUp);
  // 0 and 1 press the attack key, 2 releases it with a charge of 0, 0.5 or 1, and 3 leaves it
  // alone.
  const int32_t attack = Pick(4);
  if (attack < 2) press(Key::Attack, State::KeyDown);
  if (attack == 2) press(Key::Attack, State::KeyUp, {}, LFloat::half * Pick(3));
  room_->ApplyInputs(player.playerID(), inputs);
  if (Pick(16) == 0) WeaponManager::ChangeWeapon(player.playerID());
  // The draw comes first, so it happens whether or not the player has a puppet.
  if (Pick(32) == 0 && player.GetSubordinateCount() == 0) AddPuppet(player);
}

// Does what the server and scripts would do during a match.
void Brawl::Meddle() {
  const auto fighters = room_->GetFightableCharacters();
  int32_t wolves = 0;
  // A dead wolf counts as long as the room still lists it, so its replacement comes only after
  // that.
  for (const auto& fighter : fighters) wolves += fighter && fighter->isMonster() ? 1 : 0;
  for (; wolves < monsters_; ++wolves) AddMonster();
  // Effects are given at every fourth tick only: 0, 4, 8 and so on.
  if (fighters.empty() || tick_ % 4 != 0) return;
  const auto& lucky = fighters[static_cast<size_t>(Pick(static_cast<int32_t>(fighters.size())))];
  const auto& effects = content_.Template("Effects").GetComponent<StatusEffectManager>()->statusEffects;
  const std::string& effect = effects[static_cast<size_t>(Pick(static_cast<int32_t>(effects.size())))]->name;
  // The chosen entry may be null or dead. Then nobody gets an effect, but the draws are made all
  // the same.
  if (lucky && !lucky->isDead) lucky->AddBuff(effect, 1, LFloat::zero, BuffType::None, nullptr, {}, true);
}

void Brawl::Tick() {
  // Loops over a copy, so that the loop stays valid if the room's list changes meanwhile.
  for (const auto& player : std::vector(room_->GetRealPlayers())) {
    if (!player->isDead && Pick(6) == 0) Press(*player);
    if (player->isDead && tick_ % kRelivePeriodTicks == 0) room_->RelivePlayer(player->playerID());
  }
  Meddle();
  loop_.ExecuteOneDefaultFrame();
  ++tick_;
}

// Describes the fight's state as text, so that two runs can be compared. Call it between `Begin`
// and `End`, as it uses the room and the cub.
std::string Brawl::Dump() const {
  std::string text;
  std::vector<BattleObjectRef> objects;
  for (const BattleList list : {BattleList::Fighters, BattleList::Projectiles})
    room_->GetObjects(list, objects);
  for (const BattleObjectRef& entry : objects) {
    entry.object->DumpBuffer(text);
    if (auto* const machine = entry.component->GetComponent<AIBehaviors>()) machine->DumpBuffer(text);
    text += '\n';
  }
  text += cub_->GetCurrentStateName() + '\n';
  // The seed shows a difference in the number of random draws even if all objects still look
  // alike.
  return text + std::to_string(UtilEx::intSeed) + '\n';
}

// Returns the pool and name of each object that is still spawned after the fight; an empty list
// means that all were given back.
std::vector<std::string> Brawl::End() {
  monsters_ = 0;
  for (const auto& fighter : std::vector(room_->GetFightableCharacters())) {
    if (fighter) fighter->Kill(false);
  }
  // Runs the loop directly instead of `Tick`, so no keys are pressed, no wolves are added and
  // nobody is revived.
  for (int32_t i = 0; i < kSettleTicks; ++i) loop_.ExecuteOneDefaultFrame();
  // Players and the cub are given back by hand, to the pools they were spawned from. Otherwise
  // they would be listed as missing.
  for (const auto& player : std::vector(room_->GetRealPlayers())) {
    engine::ObjectPool::Release(PoolKey::CREATURE, player->GetSceneObject());
  }
  engine::ObjectPool::Release(PoolKey::MONSTER, cub_->GetSceneObject());
  std::vector<std::string> missing;
  for (const char* const key : kPools) {
    for (const auto& object : engine::ObjectPool::Find(key)->GetSpawned()) {
      missing.push_back(std::string(key) + ": " + object->GetName());
    }
  }
  // Comes after the search above, which needs the objects as the fight left them.
  room_->Finish();
  world_.UnloadScene(*world_.FindScene("fight"));
  world_.Settle();
  return missing;
}

}  // namespace digest
