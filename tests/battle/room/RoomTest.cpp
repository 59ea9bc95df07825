/*
 * Opens small battle rooms and checks what has to be the same on all devices, such as the order of
 * fighters, locks, cutscenes, loading, pickups, puppets and the end of a match. A test usually
 * adds fighters and places, calls Open and moves the match on with Tick. Where a LockstepManager
 * runs, a cutscene of this device holds the match once ApplyChanges hands back what was queued,
 * while HearCutscene plays the part of another device. Item tables and script hooks are static, so
 * tests that fill them also clear them.
 */
#include "battle/actors/Puppet.h"
#include "battle/data/DialogueManager.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/data/PuppetCheckCondition.h"
#include "battle/data/PuppetInfo.h"
#include "battle/effects/StatusEffectEx.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/ports/LocalControls.h"
#include "battle/room/Preloaders.h"
#include "battle/room/ports/LocalClient.h"
#include "core/TimeInfoManager.h"
#include "engine/As.h"
#include "engine/ObjectPool.h"
#include "lockstep/loop/LockstepManager.h"
#include "lockstep/states/CustomizedCamera.h"
#include "script_slots/LuaFunctionHelper.h"
#include "tests/VTPackSystem/BundleFixture.h"
#include "tests/battle/RoomArena.h"

namespace battle {
namespace {

using testing::ElementsAre;

// Counts the visual effects that are playing.
class Effects final : public EffectPlayer {
 public:
  Effects() { current = this; }
  ~Effects() override { current = nullptr; }
  // Reports the effect as started before Play returns, so no test has to wait for it. The handle
  // isn't empty, which is how Stop tells it from an effect that never played.
  void Play(const BaseFX&, engine::SceneObject& owner, ReadyCallback ready) override {
    ++playing;
    ready({&owner, 1});
  }
  void Stop(const PlayedFX& played) override { playing -= played ? 1 : 0; }
  int32_t playing = 0;
};

// A machine of the stage, which counts its simulation steps.
class Bell final : public StageMachine {
 public:
  static void Describe(engine::TypeBuilder<Bell>& type) { type.Name("Bell").Base<StageMachine>(); }
  void OnFixedUpdate() override { ++steps; }
  int32_t steps = 0;
};

// A node of the stage, which counts its simulation steps.
class Pacer final : public RoomNode {
 public:
  static void Describe(engine::TypeBuilder<Pacer>& type) { type.Name("Pacer").Base<RoomNode>(); }
  void BeginRaw() override {}
  void OnFixedUpdate() override { ++steps; }
  int32_t steps = 0;
};

class Rooms : public RoomArena {
 protected:
  Rooms() { engine::Registry::Add<engine::CutscenePlayer>(); }
  // Gives the names in the order in which the room walks the list, since that order has to agree
  // between devices.
  std::vector<std::string> Names(BattleList list) const {
    std::vector<BattleObjectRef> objects;
    room->GetObjects(list, objects);
    std::vector<std::string> names;
    for (const auto& entry : objects) names.push_back(entry.component->GetSceneObject().GetName());
    return names;
  }
  // Applies a cutscene's change as coming from 2, where ApplyChanges uses 1 for this device. The
  // id holds the cutscene's number, then 1 for its begin or 0 for its end. Text after the second
  // comma merely makes another key of the same change.
  static void HearCutscene(LockstepManager& loop, const std::string& id) {
    loop.changes.Apply(engine::Json::Object({{"cutscene:" + id, "{}"}}).Members(), 2);
  }
  // What this device has queued takes effect when it comes back in a frame, and this stands for
  // that frame. If nothing is due, nothing is applied.
  static void ApplyChanges(LockstepManager& loop) {
    engine::Json changes = loop.changes.TakeDue(1);
    if (changes.IsObject()) loop.changes.Apply(changes.Members(), 1);
  }
};

}  // namespace

TEST_F(Rooms, AllClientsWalkTheSameOrderWhoeverCameFirst) {
  ArenaFighter& wolf = AddFighter("Wolf", V(1, 0, 0), 2);
  Player& ann = AddPlayer("Ann", V(2, 0, 0), 1);
  // Wolf is added first, but Ann comes first both by name and by network ID. An ID of 0 finds
  // nobody.
  wolf.networkID(7);
  ann.networkID(3);
  Open();
  EXPECT_THAT(Names(BattleList::Fighters), ElementsAre("Ann", "Wolf"));
  EXPECT_EQ(room->GetCharacterByNetworkID(7), &wolf);
  EXPECT_EQ(room->GetCharacterByNetworkID(0), nullptr);
  // A second one of that name is refused, and its going takes nobody else along.
  engine::LogCapture log;
  ArenaFighter& other = AddFighter("Wolf", V(3, 0, 0), 2);
  room->AddCharacter(other);
  EXPECT_TRUE(log.Contains("Duplicated character registration for [Wolf]"));
  room->RemoveCharacter(other);
  EXPECT_THAT(Names(BattleList::Fighters), ElementsAre("Ann", "Wolf"));
  room->RemoveCharacter(wolf);
  EXPECT_THAT(Names(BattleList::Fighters), ElementsAre("Ann"));
}

TEST_F(Rooms, ARenamedFighterIsStillTheSame) {
  ArenaFighter& wolf = AddFighter("Wolf", V(1, 0, 0), 2);
  Open();
  wolf.GetSceneObject().SetName("Fang");
  room->AddCharacter(wolf);
  EXPECT_THAT(Names(BattleList::Fighters), ElementsAre("Fang"));
  for (const char* const name : {"Wolf", "Fang"}) EXPECT_EQ(room->GetCharacter(name), &wolf);
  // Only this device may have renamed it.
  ArenaFighter& next = AddFighter("Wolf", V(3, 0, 0), 2);
  // The name under which wolf was registered stays taken along with its new one, so next is
  // refused until wolf has left. The same call succeeds afterwards.
  room->AddCharacter(next);
  EXPECT_THAT(Names(BattleList::Fighters), ElementsAre("Fang"));
  room->RemoveCharacter(wolf);
  room->AddCharacter(next);
  EXPECT_THAT(Names(BattleList::Fighters), ElementsAre("Wolf"));
}

// Pages may read them at any time, on one device alone.
TEST_F(Rooms, RandomTextsAreDrawnForTheMatchOnlyInItsTicks) {
  DialogueManager::InitDialogue3D(Table("{{dialogueID = 'one', randomly = true, text1 = 'a', text2 = 'b'}}"));
  LockstepManager& loop = AddLoop();
  Open();
  // Tells how many random numbers one reading costs. One of the two texts is picked in either
  // case, but outside a tick that must not use up a number of the match, as other devices wouldn't
  // draw it.
  const auto countDraws = [](int32_t) {
    const int32_t before = UtilEx::rndCalls;
    EXPECT_EQ(DialogueManager::GetDialogue3DData("one")->texts().size(), 1u);
    return UtilEx::rndCalls - before;
  };
  EXPECT_EQ(countDraws(0), 0);
  int32_t draws = 0;
  // Kept in a variable because Remove needs the same delegate. onTick is static and would
  // otherwise go on calling into this test.
  const engine::Delegate<void(int32_t)> read = [&](int32_t frame) { draws = countDraws(frame); };
  LockstepManager::onTick.Add(read);
  loop.ExecuteOneDefaultFrame();
  LockstepManager::onTick.Remove(read);
  EXPECT_EQ(draws, 1);
  DialogueManager::Clear();
}

// A page may put anything before the camera of its own.
TEST_F(Rooms, LayersOfPicturesChangeNothingInTheMatch) {
  AddFighter("Wolf", V(1, 0, 0), 2).GetSceneObject().SetLayer(GameLayer::ID::Monster());
  engine::SceneObject& wall = world.CreateBlank("Wall", &stage->GetTransform());
  wall.SetLayer(GameLayer::ID::Wall());
  wall.AddComponent<VTTransform>();
  wall.AddComponent<VTColliderProxy>().allColliderInfos = {Lockstep::Collision::SphereInfo(LFloat::one)};
  Open();
  Character& wolf = *room->GetCharacter("Wolf");
  const auto layerOf = [](const engine::SceneObject& object) {
    return object.GetComponent<VTColliderProxy>()->Layer();
  };
  // The objects get another layer while the match runs. Their colliders must keep the layers they
  // had when the room opened.
  for (engine::SceneObject* const object : {&wolf.GetSceneObject(), &wall}) object->SetLayer(5);
  EXPECT_EQ(layerOf(wall), GameLayer::ID::Wall());
  EXPECT_EQ(layerOf(wolf.GetSceneObject()), GameLayer::ID::Monster());
  // States change layers in ticks.
  wolf.OverrideLayer(GameLayer::ID::Float());
  EXPECT_EQ(layerOf(wolf.GetSceneObject()), GameLayer::ID::Float());
  // An empty override brings back the layer of the match, not the 5 that the object has by now.
  wolf.OverrideLayer({});
  EXPECT_EQ(layerOf(wolf.GetSceneObject()), GameLayer::ID::Monster());
}

TEST_F(Rooms, RingsShowTheSidesOnceThisDevicesPlayerIsThere) {
  namespace Pack = VTPackSystem;
  Pack::RegisterTypes();
  const TestFolder folder;
  engine::Folders folders;
  folders.shippedAssets = folder.path;
  // The replacements last until the test ends. What they refer to is declared before them and so
  // outlives them.
  const engine::ServiceStandIn<engine::Folders> replaceFolders{folders};
  Pack::TestOpener opener;
  const engine::ServiceStandIn<Pack::BundleOpener> replaceOpener{opener};
  const auto write = [&](const std::string& name, const Pack::BundleAsset& asset) {
    engine::WriteFile(folder.path / "android/effect" / name, Pack::MakeBundle(std::vector{asset}));
  };
  write("effect", {engine::ContentKind::Text, "AssetBundleManifest", "{}"});
  for (const std::string name : {"Own", "Friend", "Foe"}) {
    write(Pack::ResourcePathUtil::GetResAssetBundleName(name),
          {engine::ContentKind::Template, name, engine::Format(R"({{"name": "{0}"}})", name)});
  }
  Pack::ResourceConfigData rule;
  rule.resType = Pack::ResourceType::Effect;
  rule.bundleFolder = "effect";
  Pack::ResourceConfig config;
  config.configs = {rule};
  Pack::ResourcePathUtil::Init(config);
  world.CreateObject("GameManager").AddComponent<Pack::ResourceManager>();
  settings->characterOptions.factionEffects = {true, "Own", "Friend", "Foe"};

  const std::vector<Player*> all = {&AddPlayer("Ann", V(1, 0, 0), 1), &AddPlayer("Bob", V(2, 0, 0), 1),
                                    &AddPlayer("Cid", V(3, 0, 0), 2)};
  all[2]->playerData.fxScale = {};  // as of a monster whose row says nothing
  // Nobody has this ID, so the rings asked for below can't be told apart as own, friend and foe
  // yet. They have to appear once the real ID is set and the room is open.
  battleValues.selfPlayerID = 99;
  all[1]->EnableRender(false);
  const FightableCharacter& guard = AddFighter("Guard", V(4, 0, 0), 1);  // a monster of this player's side
  for (Player* const player : all) player->CreateFactionEffect();
  battleValues.selfPlayerID = all[0]->playerID();
  Open();
  // The rings are loaded over several frames, so a few must pass before one can look at them.
  for (int i = 0; i < 5; ++i) world.Frame(0.02);
  const auto rings = [&] {
    std::vector<std::string> names;
    for (const Player* const player : all) {
      names.push_back(player->factionEffect ? player->factionEffect->GetName() : "");
    }
    return names;
  };
  EXPECT_THAT(rings(), ElementsAre("Own(Clone)", "Friend(Clone)", "Foe(Clone)"));
  ASSERT_TRUE(guard.factionEffect);
  EXPECT_EQ(guard.factionEffect->GetName(), "Friend(Clone)");
  // An empty scale must not shrink the ring to nothing.
  EXPECT_EQ(all[2]->factionEffect->GetTransform().GetLocalScale(), engine::Vector3::One());
  EXPECT_FALSE(all[1]->factionEffect->IsActiveSelf()) << "its player is hidden";

  const auto changeSide = [](Player& player, int32_t faction) {
    player.faction(faction);
    player.CreateFactionEffect();
  };
  // Bob changes to side 2 and back to 1 before a frame runs. The foe's ring, asked for first, must
  // not win over the friend's, whichever is loaded first.
  changeSide(*all[1], 2);
  changeSide(*all[1], 1);  // while the other ring loads
  changeSide(*all[2], 1);
  for (int i = 0; i < 5; ++i) world.Frame(0.02);
  EXPECT_THAT(rings(), ElementsAre("Own(Clone)", "Friend(Clone)", "Friend(Clone)"));
  Puppet& puppet = MakeFighter<Puppet>("Imp");
  world.Place(puppet.GetSceneObject());
  const PuppetData data;
  puppet.Setup(&data, all[0], false, {});
  ArenaFighter& cub = AddFighter("Cub", V(6, 0, 0), 2);
  room->AddCharacter(cub);
  // Ann's side decides how the others look. With her on side 2, Bob, Cid and the guard turn from
  // friends into foes, though nobody asks for new rings on their behalf.
  changeSide(*all[0], 2);
  for (int i = 0; i < 5; ++i) world.Frame(0.02);
  EXPECT_THAT(rings(), ElementsAre("Own(Clone)", "Foe(Clone)", "Foe(Clone)"));
  EXPECT_EQ(guard.factionEffect->GetName(), "Foe(Clone)");
  EXPECT_FALSE(puppet.factionEffect) << "its owner's puppet is no foe";
  EXPECT_FALSE(cub.factionEffect) << "monsters that others call have no ring";

  // Without a name for the friend's ring the guard loses its own while Ann is on side 1. Her next
  // change must make a ring anew, as there is none left to replace.
  settings->characterOptions.factionEffects.friendFactionEffect.clear();
  changeSide(*all[0], 1);
  EXPECT_FALSE(guard.factionEffect);
  changeSide(*all[0], 2);
  for (int i = 0; i < 5; ++i) world.Frame(0.02);
  EXPECT_TRUE(guard.factionEffect) << "a foe again, after a time without a ring";
  Pack::ResourcePathUtil::Reset();
}

// A display may fail on one device alone; fighters are set up and taken away between ticks, too.
TEST_F(Rooms, WhoeverFailsToListenStopsNoFighter) {
  const core::Callback<FightableCharacter*> fails = [](FightableCharacter*) {
    throw std::runtime_error("no display");
  };
  core::Messenger::AddListener(MessengerEvents::ON_REMOVE_FLOATING_TEXT, fails);
  Player& ann = AddPlayer("Ann", V(2, 0, 0), 1);
  // Without an open room the exception of a listener reaches the caller. An open room sets
  // Messenger::onError, so that the exception is logged instead, and takes the handler away when
  // it goes.
  EXPECT_THROW(ann.UnintUI(), std::runtime_error);
  Open();
  engine::LogCapture log;
  ann.UnintUI();
  EXPECT_TRUE(log.Contains("no display"));
  world.DestroyNow(room->GetSceneObject());
  EXPECT_EQ(core::Messenger::onError, nullptr);
}

TEST_F(Rooms, LocksCountAndHoldWhoComesLater) {
  ArenaFighter& wolf = AddFighter("Wolf", V(1, 0, 0), 2);
  Open();
  EXPECT_FALSE(wolf.locked);
  room->LockAllCharactersAI();
  room->LockAllCharactersAI();
  ArenaFighter& late = AddFighter("Late", V(3, 0, 0), 2);
  room->AddCharacter(late);
  // Two locks need two unlocks. Late has joined after both and must be held by the one that is
  // left.
  room->UnlockAllCharactersAI();
  EXPECT_TRUE(wolf.locked);
  EXPECT_TRUE(late.locked);
  room->UnlockAllCharactersAI();
  EXPECT_FALSE(wolf.locked);
  EXPECT_FALSE(late.locked);
  // As a rider does whose mount was called during a lock.
  room->LockAllCharactersAI();
  room->RemoveCharacter(late);
  // Late is out of the room now and hears nothing of the unlock, so AddCharacter has to go by the
  // locks that the room has at that moment.
  room->UnlockAllCharactersAI();
  room->AddCharacter(late);
  EXPECT_FALSE(late.locked);
}

// In either order, whichever ends first.
TEST_F(Rooms, APauseFreesNoPlayerWhomAnotherLockHolds) {
  ArenaFighter& wolf = AddFighter("Wolf", V(1, 0, 0), 2);
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  Open();
  std::shared_ptr<void> pause;
  struct Step {
    char what;  // P and R begin and end a pause, L and U a lock
    bool wolfIsLocked, annIsLocked;
  };
  // A pause holds the wolf but not the player; a lock holds both. If the pause ends first, nothing
  // changes for either. If the lock ends first, Ann is free while the wolf still waits for the
  // pause.
  for (const Step& step : {Step{'P', true, false},
                           {'L', true, true},
                           {'R', true, true},
                           {'U', false, false},
                           {'L', true, true},
                           {'P', true, true},
                           {'U', true, false},
                           {'R', false, false}}) {
    // The pause lives as long as the pointer from HoldPlay, so setting it to null ends it.
    if (step.what == 'P') pause = room->HoldPlay();
    if (step.what == 'R') pause = nullptr;
    if (step.what == 'L') room->LockAllCharactersAI();
    if (step.what == 'U') room->UnlockAllCharactersAI();
    EXPECT_EQ(wolf.locked, step.wolfIsLocked) << step.what;
    EXPECT_EQ(ann.locked, step.annIsLocked) << step.what;
  }
  // A player who returns during a pause, from a mount for instance, is free as well.
  room->RemoveCharacter(ann);
  pause = room->HoldPlay();
  room->AddCharacter(ann);
  EXPECT_FALSE(ann.locked);
}

TEST_F(Rooms, APauseHoldsABotThatTakesOverAndFreesAPlayerWhoReturns) {
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  Open();
  const std::shared_ptr<void> pause = room->HoldPlay();
  // Under the same pause Ann is held while a bot steers her and free once she steers herself. The
  // lock is read after a tick, which may be when the change arrives.
  for (const bool isBot : {true, false}) {
    ann.EnableAI(isBot);
    Tick();
    EXPECT_EQ(ann.locked, isBot);
  }
}

TEST_F(Rooms, NobodyFightsWhileAStateShowsAViewOfItsOwn) {
  ArenaFighter& wolf = AddFighter("Wolf", V(1, 0, 0), 2);
  ArenaFighter& bear = AddFighter("Bear", V(3, 0, 0), 2);
  Open();
  CustomizedCamera camera;
  camera.Play(world.CreateBlank("View"), wolf);
  Tick(30);
  EXPECT_TRUE(bear.locked);
  camera.Stop();
  // The state may take a while to give the view back, so the lock is read 16 ticks after Stop and
  // not at once.
  Tick(16);
  EXPECT_FALSE(bear.locked);
}

TEST_F(Rooms, ADialogueThatEndsTwiceEndsNoOtherPause) {
  auto& cutscene = AddPlace<engine::CutscenePlayer>("Cutscene", V(0, 0, 0));
  ArenaFighter& wolf = AddFighter("Wolf", V(1, 0, 0), 2);
  Open();
  room->PlayCutscene();
  core::Messenger::Broadcast(MessengerEvents::ON_START_DIALOGUE, std::string("Hello"));
  // The first finish ends the dialogue's pause and the second finds none. If it took away another
  // one, the cutscene's pause would be gone and the wolf free too early.
  for (int32_t i = 0; i < 2; ++i) {
    core::Messenger::Broadcast(MessengerEvents::ON_FINISH_DIALOGUE, std::string("Hello"));
    EXPECT_TRUE(wolf.locked);
  }
  cutscene.Stop();
  EXPECT_FALSE(wolf.locked);
}

TEST_F(Rooms, TheLastWhoHoldsTheControlsGivesThemBack) {
  Open();
  const auto dialogue = [](const auto& event) { core::Messenger::Broadcast(event, std::string("Hello")); };
  // Four holds are open after the next calls: this one, the cutscene's and two dialogues with the
  // same text. Three end in mixed order, and the controls stay held until the last dialogue is
  // finished.
  std::shared_ptr<void> play = room->HoldPlay();
  room->PauseForCutscene(true);
  dialogue(MessengerEvents::ON_START_DIALOGUE);
  dialogue(MessengerEvents::ON_START_DIALOGUE);
  dialogue(MessengerEvents::ON_FINISH_DIALOGUE);
  play.reset();
  room->PauseForCutscene(false);
  EXPECT_TRUE(LocalControls::AreHeld());
  dialogue(MessengerEvents::ON_FINISH_DIALOGUE);
  EXPECT_FALSE(LocalControls::AreHeld());
  // With their room.
  dialogue(MessengerEvents::ON_START_DIALOGUE);
  play = room->HoldPlay();
  // The room goes while a dialogue and a hold are still open. The hold is dropped after its room,
  // which must do no harm, and neither may keep the controls.
  world.DestroyNow(room->GetSceneObject());
  world.Frame(0);
  play.reset();
  EXPECT_FALSE(LocalControls::AreHeld());
}

// Each client reads and watches at its own pace, but only the cutscene's first end may count, and for all.
TEST_F(Rooms, WhatIsShownWhileLoadingFreezesNoOnlineMatch) {
  LockstepManager& loop = AddLoop();
  auto& cutscene = AddPlace<engine::CutscenePlayer>("Cutscene", V(0, 0, 0));
  ArenaFighter& wolf = AddFighter("Wolf", V(1, 0, 0), 2);
  // Both begin before the match does. Online neither locks anybody by itself: the cutscene's begin
  // is queued, and the wolf is held once ApplyChanges brings it. The same goes for its end.
  Open([&] {
    core::Messenger::Broadcast(MessengerEvents::ON_START_DIALOGUE, std::string("Hello"));
    room->PlayCutscene();
  });
  ASSERT_TRUE(Room::IsOnline());
  // Others may see neither of them, or not yet.
  EXPECT_FALSE(wolf.locked);
  ApplyChanges(loop);
  EXPECT_TRUE(wolf.locked);
  cutscene.Stop();
  EXPECT_TRUE(wolf.locked);
  ApplyChanges(loop);
  EXPECT_FALSE(wolf.locked);
  // The dialogue was still open when the wolf became free, so it held nobody here, and its end
  // must not upset the count of locks.
  core::Messenger::Broadcast(MessengerEvents::ON_FINISH_DIALOGUE, std::string("Hello"));
  EXPECT_FALSE(room->IsLockingCharactersAI());
}

// A recording of the match repeats its frames only, so the pause must be in them.
TEST_F(Rooms, TheFramesOfAMatchWithoutOthersHoldItsCutscenes) {
  LockstepManager& loop = AddLoop(false);
  auto& cutscene = AddPlace<engine::CutscenePlayer>("Cutscene", V(0, 0, 0));
  ArenaFighter& wolf = AddFighter("Wolf", V(1, 0, 0), 2);
  Open([&] { room->PlayCutscene(); });
  ASSERT_TRUE(loop.isLocalPlaying);
  // In the first round the wolf is free until the queued begin is applied, then held, and the
  // cutscene stops. In the second it stays held until the queued end is applied.
  for (const bool isPaused : {true, false}) {
    EXPECT_EQ(wolf.locked, !isPaused);
    ApplyChanges(loop);
    EXPECT_EQ(wolf.locked, isPaused);
    if (isPaused) cutscene.Stop();
  }
}

// Whoever has seen a cutscene while loading holds nobody up, whenever others begin it.
TEST_F(Rooms, ACutsceneIsOverOnceSomebodyHasSeenIt) {
  LockstepManager& loop = AddLoop();
  auto& cutscene = AddPlace<engine::CutscenePlayer>("Cutscene", V(0, 0, 0));
  ArenaFighter& wolf = AddFighter("Wolf", V(1, 0, 0), 2);
  Open([&] {
    for (int32_t i = 0; i < 2; ++i) {
      room->PlayCutscene();
      cutscene.Stop();
    }
  });
  ApplyChanges(loop);
  // Tells a change of another device and gives the wolf's lock after it. The begins of 1 and 3
  // leave the wolf free, while that of 2 holds it until the end of 2 is heard.
  const auto hear = [&](const char* id) {
    HearCutscene(loop, id);
    return wolf.locked;
  };
  EXPECT_FALSE(hear("1,1,"));
  EXPECT_FALSE(hear("3,1,"));
  EXPECT_TRUE(hear("2,1,"));
  EXPECT_FALSE(hear("2,0,"));
}

// The client that began it may have left, or may have invented it: this stage has no cutscene.
TEST_F(Rooms, ACutscenesPauseEndsByItself) {
  LockstepManager& loop = AddLoop();
  ArenaFighter& wolf = AddFighter("Wolf", V(1, 0, 0), 2);
  Open();
  const auto hear = [&](const char* id) {
    HearCutscene(loop, id);
    return wolf.locked;
  };
  // An end without a begin, even one with a negative number, locks nobody and doesn't disturb what
  // follows.
  EXPECT_FALSE(hear("-7,0,"));
  EXPECT_TRUE(hear("1,1,"));
  // The pause lasts 2400 ticks, so after 2399 the wolf is still held. If the repeated begin
  // started the time anew, the single tick after it would not free the wolf.
  Tick(2399);
  // The same change under another key must not prolong the pause.
  EXPECT_TRUE(hear("1,1,again"));
  Tick();
  EXPECT_FALSE(wolf.locked);
  // The real end comes after the pause has run out and changes nothing. A later cutscene can hold
  // the match again.
  EXPECT_FALSE(hear("1,0,"));
  EXPECT_TRUE(hear("2,1,"));
}

TEST_F(Rooms, ACutsceneEndsOnAllDevicesWithTheFirst) {
  LockstepManager& loop = AddLoop();
  auto& cutscene = AddPlace<engine::CutscenePlayer>("Cutscene", V(0, 0, 0));
  ArenaFighter& wolf = AddFighter("Wolf", V(1, 0, 0), 2);
  Open();
  room->PlayCutscene();
  ASSERT_TRUE(cutscene.IsPlaying() && LocalControls::AreHeld());
  // Another device ends cutscene 1, the one that is playing here. It has to stop and give the
  // controls back, although nobody on this device has stopped it.
  HearCutscene(loop, "1,0,");
  EXPECT_FALSE(cutscene.IsPlaying() || LocalControls::AreHeld());
  // A cutscene that still waits for the dark screen ends, too.
  engine::Delegate<void()> dark;
  script_slots::LuaFunctionHelper::FadeInBlackScreen = [&](engine::Delegate<void()> done) { dark = done; };
  room->PlayCutscene();
  HearCutscene(loop, "2,0,");
  // The screen gets dark after the end was heard. The late callback must not start a cutscene that
  // is over.
  dark();
  EXPECT_FALSE(cutscene.IsPlaying());
  script_slots::LuaFunctionHelper::Clear();
  // A missed cutscene counts, too: the next one of this device has the number that others await.
  HearCutscene(loop, "3,0,");
  // Cutscene 3 has never played here. If this one were numbered 3 as well, it would count as ended
  // before it began, and the wolf would stay free. It has to be 4.
  room->PlayCutscene();
  ApplyChanges(loop);
  EXPECT_TRUE(wolf.locked);
}

// Another device has ended the first cutscene before its scripts played the second.
TEST_F(Rooms, TheEndOfACutsceneSparesTheOneThatReplacedIt) {
  LockstepManager& loop = AddLoop();
  auto& cutscene = AddPlace<engine::CutscenePlayer>("Cutscene", V(0, 0, 0));
  ArenaFighter& wolf = AddFighter("Wolf", V(1, 0, 0), 2);
  Open();
  engine::Delegate<void()> dark;
  script_slots::LuaFunctionHelper::FadeInBlackScreen = [&](engine::Delegate<void()> done) { dark = done; };
  struct Case {
    bool hasBegun;  // whether the first cutscene was visible here
    const char *firstEnds, *secondEnds;
  };
  // PlayCutscene takes the next number with each call, so the first round has 1 and 2, the second
  // 3 and 4. The first of each pair is replaced once while it is visible and once while the screen
  // still darkens.
  for (const Case& test : {Case{true, "1,0,", "2,0,"}, {false, "3,0,", "4,0,"}}) {
    room->PlayCutscene();
    if (test.hasBegun) dark();
    room->PlayCutscene();
    // This end belongs to the cutscene that was replaced. It may neither stop the newer one, which
    // still waits for the dark screen, nor take away its pause.
    HearCutscene(loop, test.firstEnds);
    dark();
    EXPECT_TRUE(cutscene.IsPlaying()) << test.firstEnds;
    ApplyChanges(loop);
    EXPECT_TRUE(wolf.locked) << test.firstEnds;
    HearCutscene(loop, test.secondEnds);
    EXPECT_FALSE(cutscene.IsPlaying() || wolf.locked) << test.firstEnds;
  }
  // No device has ended the first.
  room->PlayCutscene();
  dark();
  room->PlayCutscene();
  dark();
  ApplyChanges(loop);
  // The last two cutscenes are 5 and 6. No end of 5 was ever told, so the end of 6 has to release
  // both pauses.
  HearCutscene(loop, "6,0,");
  EXPECT_FALSE(cutscene.IsPlaying() || wolf.locked);
  script_slots::LuaFunctionHelper::Clear();
}

TEST_F(Rooms, ACharacterTurnsWithItsCharge) {
  LockstepManager& loop = AddLoop();
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  Open();
  // As it travels, and as somebody may forge it.
  for (const auto& [x, z] : {std::pair("7071", "7071"), std::pair("2147483647", "2147483647")}) {
    // Turns her away in both rounds, so that a message without effect would be noticed in the
    // second one, too.
    ann.moveAgent()->LookTo(LVector3::back);
    // The numbers are fixed-point values as text: 7071 means 0.7071. The second pair is the
    // greatest signed 32-bit number, whose square needs twice the bits, and must still give the
    // same diagonal of length 1.
    loop.InvokeInputNetEvent(10002,
                             engine::Json::Array({engine::Json::Object({{"name", "dirX"}, {"value", x}}),
                                                  engine::Json::Object({{"name", "dirZ"}, {"value", z}})}),
                             static_cast<uint32_t>(ann.playerID()));
    EXPECT_NEAR(ann.transform3D()->forward().x.ToFloat(), 0.7071f, 0.001f);
    EXPECT_NEAR(ann.transform3D()->forward().z.ToFloat(), 0.7071f, 0.001f);
  }
}

TEST_F(Rooms, TheStagesClockMayBeSetBack) {
  LockstepManager& loop = AddLoop();
  Open();
  // The list goes back, repeats a value and returns to one that was told before. A change must get
  // through even if an equal one was applied earlier.
  for (const float time : {2.0f, 1.0f, 1.0f, 2.0f, 1.0f, 12.34567f}) {
    room->OnStageTimeChanged(time);
    ApplyChanges(loop);
    EXPECT_EQ(room->status.stageTime, LFloat(time));
  }
  // 12.34567 is cut after the fourth decimal digit; rounding would give 123457.
  EXPECT_EQ(room->status.stageTime.RawValue(), 123456);
}

// Its scripts set everything up again, with what the server says of the match by now.
TEST_F(Rooms, WhoComesBackKeepsWhatTheFramesHaveTold) {
  LockstepManager& loop = AddLoop();
  Open();
  // With a frame behind it the match is under way, so the server's time of 90000, which means 9,
  // must not replace the 7 that the frames have told. isFullMapBattle is refused likewise, while
  // isMinimapEnabled is still taken.
  loop.frameID = 1;
  room->status.stageTime = F(7);
  room->status.isBattleEnded = true;
  room->SetStatusRawData(Table("{stageTime = 90000, isFullMapBattle = 1, isMinimapEnabled = 1}"));
  EXPECT_EQ(room->status.stageTime, F(7));
  EXPECT_TRUE(room->status.isBattleEnded);
  EXPECT_FALSE(room->status.isFullMapBattle);
  EXPECT_TRUE(room->status.isMinimapEnabled);
}

// Its scripts set everything up again, while other clients go on waiting.
TEST_F(Rooms, WhoReconnectsBeforeTheFirstTickBeginsLikeTheOthers) {
  engine::AddTypes<Pacer>();
  const auto& node = AddPlace<Pacer>("Pacer", V(0, 0, 0));
  AddLoop();
  Open();
  // Scripts may draw once the match has begun.
  UtilEx::RandomValue();
  const auto seed = UtilEx::intSeed;
  room->InitRoom(Table("{battleConfig = 'Stage'}"));
  room->FirstLoadBegin({});
  battleValues.reConnectRoom = true;
  room->Begin();
  // One step in all, although the room has begun twice. A second step would put this device ahead
  // of those that went on waiting.
  EXPECT_EQ(node.steps, 1);
  EXPECT_EQ(UtilEx::intSeed, seed);
}

TEST_F(Rooms, MissedStatusEffectsKeepNoVisualEffects) {
  engine::Registry::Add<StatusEffectEx>();
  Effects effects;
  AddLoop();
  Open();
  auto& poison = world.CreateObject("Poison").AddComponent<StatusEffectEx>();
  poison.owner = &poison.GetSceneObject();
  poison.statusFX.stateFXName = "glow";
  poison.statusFX.keepOnEnd = true;
  // keepOnEnd lets the effect outlast OnFinish, so the first round leaves one playing. In the
  // second the device is reconnecting, and the same status effect must leave none.
  for (const bool isMissed : {false, true}) {
    battleValues.reConnectRoom = isMissed;
    if (isMissed) core::Messenger::Broadcast(MessengerEvents::ON_STAGE_START);
    // The effect kept from the first round is still counted, hence the reset.
    effects.playing = 0;
    poison.OnStart();
    poison.OnFinish();
    EXPECT_EQ(effects.playing, isMissed ? 0 : 1);
  }
}

// A client that was started anew knows nothing of the match, and runs all of its frames.
TEST_F(Rooms, WhoJoinsARunningMatchBeginsWithItsFirstFrame) {
  AddLoop();
  ArenaFighter& wolf = AddFighter("Wolf", V(1, 0, 0), 2);
  // No frame has run here, unlike in WhoComesBackKeepsWhatTheFramesHaveTold. The server tells the
  // present state of the match, which would be wrong for its first frame, so the time begins at
  // zero and the match isn't ended.
  Open([&] {
    room->SetStatusRawData(Table("{stageTime = 90000, isBattleEnded = 1}"));
    battleValues.reConnectRoom = true;
  });
  EXPECT_EQ(room->status.stageTime, LFloat::zero);
  EXPECT_FALSE(room->status.isBattleEnded || wolf.locked);
}

// A fast device may load all of it in the frame that brings the scene.
TEST_F(Rooms, WhatTheSceneBringsIsThereWhenItsScriptsBeginAtOnce) {
  engine::AddTypes<Bell, CloakGrass>();
  engine::SceneObject& tower = world.CreateBlank("Tower");
  const engine::Ref<Bell> bell = &tower.AddComponent<Bell>();
  // The two are created in the reverse of the order that GetGrasses has to give.
  for (const char* const name : {"Reed", "Fern"}) {
    world.CreateBlank(name, &root->GetTransform()).AddComponent<CloakGrass>();
  }
  root->AddComponent<Room>();
  world.Place(*root);
  // The tower is placed after the room, and no frame passes before Begin, yet the bell must be
  // known to the room by its first step.
  world.Place(tower);
  room = Room::current;
  room->InitRoom(Table("{}"));
  room->FirstLoadBegin({});
  std::vector<std::string> grasses;
  for (const auto& grass : room->GetGrasses()) grasses.push_back(grass->GetSceneObject().GetName());
  EXPECT_THAT(grasses, ElementsAre("Fern", "Reed"));
  room->Begin();
  room->OnFixedUpdate();
  EXPECT_EQ(bell->steps, 1);
}

// What scripts answer wrongly, or fail to answer, must not hold up the loading.
TEST_F(Rooms, LoadingEndsWhateverScriptsAnswer) {
  Open();
  // The answers are a number, a table with a field of the wrong type, a list of mixed values and
  // an error that the script raises.
  for (const std::string answer : {"5", "{resultPrefabs = 7}", "{{}, 'Fog', 3}", "error('no')"}) {
    engine::LogCapture log;
    const engine::Delegate<engine::Value()> tell = [&] {
      return lua.DoString("return " + answer, "test").at(0);
    };
    script_slots::LuaFunctionHelper::GetCreaturePreloadInfo = tell;
    script_slots::LuaFunctionHelper::GetCreatureFxs = tell;
    // Answers within the request itself, so the room has to be ready for the data before it asks
    // for them.
    script_slots::LuaFunctionHelper::PreloadRoomData = [&](std::string, engine::Json, auto) {
      room->OnReceiveRoomPreloadData(Table("{}"));
    };
    bool loaded = false;
    room->Preload({});
    // The request before this one has no callback and must not swallow this one's. No frame runs
    // here, so loaded has to be set before Preload returns.
    room->Preload([&] { loaded = true; });
    EXPECT_TRUE(loaded) << answer;
  }
  script_slots::LuaFunctionHelper::Clear();
}

// An AI that lends its states to others needn't list them.
TEST_F(Rooms, WhatAWeaponShowsIsLoadedAhead) {
  using VTPackSystem::ResourceType;
  VTPackSystem::BattleBundles bundles(world);
  bundles.Add(ResourceType::Equipment, "Axe", R"({"name": "Axe"})");
  // The "." makes the AI's own object the place of its states. The state Hack is named in no list
  // of AIBehaviors, and its effect Chips has to be found all the same.
  bundles.Add(ResourceType::WeaponAI, "AxeAI", R"({"name": "AxeAI", "components": [
    {"type": "AIBehaviors", "fields": {"statesGameObject": "."}},
    {"type": "Test.ArenaIdle", "fields": {"name": "Hack", "stateFXs": [{"stateFXName": "Chips"}]}},
    {"type": "PlayerAnimationLoader", "fields": {"animationInfos": [
      {"careerID": 0, "animPrefab": "Steps"}, {"careerID": 7, "animPrefab": "Hops"}]}}]})");
  for (const char* const name : {"Steps", "Hops"}) {
    bundles.Add(ResourceType::Animation, name, engine::Format(R"({{"name": "{0}"}})", name));
  }
  AddPlayer("Ann", V(0, 0, 0), 1);
  Open();
  WeaponDataManager::InitWeaponDataMap(Table("{{weaponID = 4, prefab = 'Axe', aiName = 'AxeAI'}}"));
  auto& manager = *VTPackSystem::ResourceManager::Instance;
  manager.GetPreloaded("Axe", ResourceType::Equipment);
  manager.GetPreloaded("AxeAI", ResourceType::WeaponAI);
  // Shared with the loaders, which fill it in while the frames below run.
  const auto names = std::make_shared<Preloaders::FXNames>();
  bool loaded = false;
  Preloaders::LoadWeapons(names, [&] { loaded = true; });
  for (int32_t i = 0; i < 5; ++i) world.Frame(0.02);
  ClearItemTables();
  EXPECT_TRUE(loaded);
  EXPECT_THAT(*names, ElementsAre("Chips"));
  // Of those careers that play.
  for (const char* const name : {"Steps", "Hops"}) {
    const engine::LogCapture log;
    manager.GetPreloaded(name, ResourceType::Animation);
    // Steps belongs to career 0 and is there. Hops belongs to career 7, which nobody plays here,
    // so asking for it logs the warning.
    EXPECT_EQ(log.Contains("was not preloaded"), name == std::string("Hops"));
  }
}

TEST_F(Rooms, AnimationsOfACharactersOwnAIsAreLoadedAhead) {
  using VTPackSystem::ResourceType;
  VTPackSystem::BattleBundles bundles(world);
  // Each character has two sources of animations: its own AI in the child Own and that of its
  // subordinate in Young/Play. Doubled braces become single ones in Format.
  for (const char* const name : {"Hero", "Boar"}) {
    bundles.Add(ResourceType::Character, name,
                engine::Format(R"({{"name": "{0}",
      "components": [{{"type": "ExternalAILoader", "fields": {{"cooperatedAIProviders": ["Own"]}}}},
        {{"type": "SubordinateLoader", "fields": {{"subordiantes": [{{"prefab": "Young"}}]}}}}],
      "children": [
        {{"name": "Own", "components": [{{"type": "PlayerAnimationLoader",
          "fields": {{"animationInfos": [{{"careerID": 0, "animPrefab": "{0}Steps"}}]}}}}]}},
        {{"name": "Young",
          "components": [{{"type": "ExternalAILoader", "fields": {{"exclusiveAIProvider": "Young/Play"}}}}],
          "children": [{{"name": "Play", "components": [{{"type": "PlayerAnimationLoader",
            "fields": {{"animationInfos": [{{"careerID": 0, "animPrefab": "{0}Hops"}}]}}}}]}}]}}]}})",
                               name));
    for (const char* const animation : {"Steps", "Hops"}) {
      bundles.Add(ResourceType::Animation, std::string(name) + animation, R"({"name": "Steps"})");
    }
  }
  Open();
  MonsterDataManager::InitMonsterData(Table("{{monsterID = 7, tag = 'A', prefab = 'Boar'}}"));
  auto& manager = *VTPackSystem::ResourceManager::Instance;
  int32_t loaded = 0;
  // Hero is asked for by its prefab, Boar by the monster ID 7, which the table above leads to a
  // prefab. Both ways must bring the animations of the character and of its subordinate.
  Preloaders::LoadCreatures({{"Hero", 1}}, "", [&] { ++loaded; });
  Preloaders::LoadMonsters({{7, 1}}, [&] { ++loaded; });
  for (int32_t i = 0; i < 10; ++i) world.Frame(0.02);
  MonsterDataManager::Clear();
  EXPECT_EQ(loaded, 2);
  const engine::LogCapture log;
  for (const char* const name : {"HeroSteps", "HeroHops", "BoarSteps", "BoarHops"}) {
    EXPECT_TRUE(manager.GetPreloaded(name, ResourceType::Animation));
  }
  EXPECT_FALSE(log.Contains("was not preloaded"));
}

TEST_F(Rooms, PlayersAreBornWhereTheirSidePlacesThem) {
  auto& first = AddPlace<RoomPlayerPlacer>("First", V(10, 0, 0));
  first.limitedFaction = 1;
  auto& second = AddPlace<RoomPlayerPlacer>("Second", V(-10, 0, 0));
  second.limitedFaction = 2;
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  Player& bob = AddPlayer("Bob", V(0, 0, 0), 2);
  Player& cid = AddPlayer("Cid", V(5, 0, 5), 3);
  Open();
  // Ann's side and Bob's have a placer each. Cid's side 3 has none, so he stays where he was put.
  EXPECT_EQ(At(ann).x, F(10));
  EXPECT_EQ(At(bob).x, F(-10));
  EXPECT_EQ(At(cid).x, F(5));
}

TEST_F(Rooms, WhoIsRevivedTakesAFreePlace) {
  auto& placer = AddPlace<RoomPlayerPlacer>("Places", V(0, 0, 0));
  placer.randomBornPoint = true;
  for (const int32_t x : {10, 20, 30}) {
    engine::SceneObject& place = world.CreateBlank("Place", &placer.GetTransform());
    place.GetTransform().SetPosition({static_cast<float>(x), 0, 0});
    place.AddComponent<VTTransform>();
    place.AddComponent<VTColliderProxy>().allColliderInfos = {Lockstep::Collision::SphereInfo(LFloat::one)};
  }
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  Player& bob = AddPlayer("Bob", V(0, 0, 0), 2);
  Player& cid = AddPlayer("Cid", V(0, 0, 0), 3);
  ann.playerData.randomSlotIndex = 9;  // the last one
  Open();
  // There are three places, so the index 9 has to be held to the last one, at 30.
  EXPECT_EQ(At(ann).x, F(30));
  bob.moveAgent()->Teleport(V(10, 0, 0));
  cid.moveAgent()->Teleport(V(30, 0, 0));
  // Bob stands at 10 and Cid at 30, which leaves the place at 20. A single revival might hit it by
  // chance, so there are five.
  for (int i = 0; i < 5; ++i) {
    ann.isDead = true;
    ann.moveAgent()->Teleport(V(0, 0, 5));
    room->RelivePlayer(ann.playerID());
    EXPECT_FALSE(ann.isDead);
    EXPECT_EQ(At(ann).x, F(20));
  }
}

TEST_F(Rooms, TheNearestPlayerGetsTheFood) {
  // The radius of 20000 means 2. Ann at 1.5 and Bob at 1.9 both reach the food, and the nearer one
  // gets it. Cid is nearest, at 1, but -9 takes the radius below zero, and a negative radius must
  // not reach anything, as its square would.
  FoodDataManager::InitFoodDataMap(Table("{{foodID = 1, foodType = 1, foodPickRadius = 20000}}"));
  Player& ann = AddPlayer("Ann", V(1.5, 0, 0), 1);
  AddPlayer("Bob", V(-1.9, 0, 0), 2);
  // Cursed to reach nothing.
  AddPlayer("Cid", V(0, 0, 1), 2).enhancement.foodAutoPickRadiusEnh = F(-9);
  Open();
  std::vector<int32_t> eaters;
  const core::Callback<int32_t, int32_t, int32_t> eaten = [&](int32_t eater, int32_t, int32_t) {
    eaters.push_back(eater);
  };
  core::Messenger::AddListener(MessengerEvents::ON_CREATURE_EAT_FOOD, eaten);
  const engine::Ref<Food> food = &PlaceFood(V(0, 0, 0), 11);
  EXPECT_EQ(room->GetFood(11), food.Get());
  Tick(40);
  EXPECT_THAT(eaters, ElementsAre(ann.playerID()));
  EXPECT_EQ(room->GetFood(11), nullptr);
  ClearItemTables();
}

TEST_F(Rooms, DroppedFoodIsDrawnWhereItsFallBegins) {
  Food& food = PlacePickup<Food>("Food", V(4, 0, 0));
  Open();
  food.Init(static_cast<Character*>(nullptr), {1, 11});
  EXPECT_GT(food.transform3D()->position().y, LFloat::zero);
  // The drawn transform must follow the simulated one within Init. Otherwise the first picture
  // would show the food in a place where it never was.
  EXPECT_EQ(food.GetTransform().GetPosition(), food.transform3D()->FloatPosition());
}

// Clients compare this text's hash, but only some write dumps.
TEST_F(Rooms, TheTextOfFoodIsTheSameWithoutDumps) {
  // This radius means 0.001, so Ann at 9 doesn't take the food, and it is still there for the
  // second text.
  FoodDataManager::InitFoodDataMap(Table("{{foodID = 1, foodType = 1, foodPickRadius = 10}}"));
  AddPlayer("Ann", V(9, 0, 0), 1);
  LockstepManager& loop = AddLoop();
  Open();
  Food& food = PlaceFood(V(0, 0, 0), 11);
  std::string texts[2];
  // The flag is also the index of the text. The first text is made without dumps and must hold the
  // field resRadiRes already.
  for (const bool dumps : {false, true}) {
    loop.dumpObjs = dumps;
    Tick();
    food.DumpBuffer(texts[dumps]);
  }
  EXPECT_EQ(texts[0], texts[1]);
  EXPECT_NE(texts[0].find("resRadiRes:"), std::string::npos);
  loop.dumpObjs = false;
  ClearItemTables();
}

TEST_F(Rooms, AWeaponWhoseBuyerLeavesStaysForOthers) {
  WeaponDataManager::InitWeaponDataMap(Table("{{weaponID = 1, pickRadius = 20000}}"));
  Player& ann = AddPlayer("Ann", V(1, 0, 0), 1);
  Player& bob = AddPlayer("Bob", V(9, 0, 0), 2);
  Open();
  std::vector<int32_t> offered;
  const core::Callback<int32_t, int32_t, int32_t> offer = [&](int32_t player, int32_t, int32_t) {
    offered.push_back(player);
  };
  core::Messenger::AddListener(MessengerEvents::ON_AUTO_PICK_WEAPON, offer);
  std::vector<std::string> taken;
  DropWeapon& weapon = PlacePickup<DropWeapon>("Weapon", V(0, 0, 0));
  weapon.Init(&ann, {1, 11});
  Tick(150);
  // Ann leaves while her purchase is under way. Her callback must not run any more, and the weapon
  // has to be offered to Bob once he is within the radius of 2.
  room->PickWeapon(ann.playerID(), 11, [&](int32_t) { taken.emplace_back("Ann"); });
  room->RemoveCharacter(ann);
  bob.transform3D()->position(V(1, 0, 0));
  Tick(100);
  EXPECT_THAT(offered, ElementsAre(ann.playerID(), bob.playerID()));
  EXPECT_EQ(room->GetWeapon(11), &weapon);
  room->PickWeapon(bob.playerID(), 11, [&](int32_t) { taken.emplace_back("Bob"); });
  Tick(100);
  EXPECT_THAT(taken, ElementsAre("Bob"));
  ClearItemTables();
}

TEST_F(Rooms, AReservedWeaponIsOfferedToItsBuyerAlthoughOthersStandNearer) {
  WeaponDataManager::InitWeaponDataMap(Table("{{weaponID = 1, pickRadius = 20000}}"));
  Player& ann = AddPlayer("Ann", V(90, 0, 0), 1);
  Player& bob = AddPlayer("Bob", V(90, 0, 0), 2);
  Open();
  std::string offered;
  const core::Callback<int32_t, int32_t, int32_t> offer = [&](int32_t player, int32_t, int32_t) {
    offered += player == ann.playerID() ? "Ann " : "Bob ";
  };
  core::Messenger::AddListener(MessengerEvents::ON_AUTO_PICK_WEAPON, offer);
  DropWeapon& weapon = PlacePickup<DropWeapon>("Weapon", V(0, 0, 0));
  weapon.Init(&ann, {1, 11});
  // Gives the dropped weapon time to come to rest, as the offsets below are measured from where it
  // lies.
  Tick(20);
  const LVector3 place = weapon.transform3D()->position();
  constexpr int32_t kReserved = 100;
  // An offer is made to somebody who comes near, not to one who stays. Bob stands at 0.5 from the
  // first step on but is passed over while the weapon is reserved. After those 100 ticks he has to
  // leave and return to be asked, and Ann's coming nearer then brings no further offer.
  const struct {
    Player& player;
    LVector3 offset;
    int32_t ticks;
    const char* offered;
  } steps[] = {{bob, V(0.5, 0, 0), 2, ""},
               {ann, V(1, 0, 0), 2, "Ann "},
               {ann, V(90, 0, 0), 2, ""},
               {ann, V(1, 0, 0), 2, "Ann "},
               {ann, V(90, 0, 0), kReserved, ""},  // Bob was turned away and
                                                   // still stands there
               {bob, V(90, 0, 0), 2, ""},
               {bob, V(1, 0, 0), 2, "Bob "},
               {ann, V(0.5, 0, 0), 2, ""}};
  for (const auto& step : steps) {
    step.player.transform3D()->position(place + step.offset);
    Tick(step.ticks);
    // Empties the text for the next step. The difference of the pointers is the index of the row
    // that failed.
    EXPECT_EQ(std::exchange(offered, {}), step.offered) << &step - steps;
  }
  ClearItemTables();
}

TEST_F(Rooms, TheFoodOfARuneLiesWhereItWasThoughItsTakerRides) {
  VTPackSystem::BattleBundles bundles(world);
  bundles.Add(VTPackSystem::ResourceType::Reward, "Apple", R"({"name": "Apple"})");
  FoodDataManager::InitFoodDataMap(
      Table("{{foodID = 1, foodType = 1, prefab = 'Apple'}, {foodID = 2, foodType = 4}}"));
  Player& ann = AddPlayer("Ann", V(1, 0, 0), 1);
  Player& boar = AddPlayer("Boar", V(9, 0, 0), 1);
  Open();
  VTTransform& rune = world.CreateObject("Rune").AddComponent<VTTransform>();
  rune.position(V(5, 0, 0));
  ann.OnEatFood(rune, 2);
  EXPECT_EQ(ann.lastGetRunePos(), rune.position());
  room->RemoveCharacter(ann);
  // Boar now has Ann's ID, as a mount has its rider's. The food must still fall at 5, where the
  // rune lay, and not at 9, where Boar stands.
  boar.playerData.playerID = ann.playerID();
  room->DropRuneFood(Table("{getedPlayerID = 1, foodInfos = {{foodID = 1, networkID = 12}}}"));
  const Food* const apple = room->GetFood(12);
  ASSERT_TRUE(apple);
  EXPECT_EQ(apple->transform3D()->position().x, F(5));
  ClearItemTables();
}

TEST_F(Rooms, ACapturePointTellsWhoHoldsIt) {
  AddPlace<CaptureCenter>("Capture", V(0, 0, 0)).detectionRadius = F(2);
  Player& ann = AddPlayer("Ann", V(9, 0, 0), 1);
  Player& bob = AddPlayer("Bob", V(9, 0, 0), 2);
  Open();
  std::vector<std::pair<int32_t, bool>> told;
  const core::Callback<int32_t, bool> tell = [&](int32_t side, bool contested) {
    told.emplace_back(side, contested);
  };
  core::Messenger::AddListener(MessengerEvents::ON_PLAYER_CAPTURE_CENTER, tell);
  Tick(2);
  EXPECT_TRUE(told.empty());
  // Height and the edge don't matter.
  ann.transform3D()->position(V(2, 5, 0));
  Tick(2);
  bob.transform3D()->position(V(0, 0, 0));
  Tick();
  ann.isDead = true;
  Tick();
  // Ann alone holds the point for side 1. With Bob it is contested, which is told as side 3 with
  // true. Once Ann is dead it is Bob's.
  EXPECT_THAT(told, ElementsAre(std::pair(1, false), std::pair(3, true), std::pair(2, false)));
}

// Of a player without a side the place in that order decides.
TEST_F(Rooms, ACapturePointCountsSidesInTheOrderOfEntering) {
  AddPlace<CaptureCenter>("Capture", V(0, 0, 0)).detectionRadius = F(2);
  Player& ann = AddPlayer("Ann", V(9, 0, 0), 0);
  Player& bob = AddPlayer("Bob", V(9, 0, 0), 1);
  // By ID Ann would come before Bob, but below she enters after him. So the test notices if the
  // point counts by ID instead.
  ASSERT_LT(ann.playerID(), bob.playerID());
  Open();
  std::pair<int32_t, bool> told;
  const core::Callback<int32_t, bool> tell = [&](int32_t side, bool contested) { told = {side, contested}; };
  core::Messenger::AddListener(MessengerEvents::ON_PLAYER_CAPTURE_CENTER, tell);
  for (Player* const player : {&bob, &ann}) {
    player->transform3D()->position(V(0, 0, 0));
    Tick();
  }
  EXPECT_EQ(told, std::pair(3, true));
}

// A stage may have one after the other.
TEST_F(Rooms, ACapturePointThatIsHiddenIsHeldByNobody) {
  auto& hill = AddPlace<CaptureCenter>("Hill", V(0, 0, 0));
  hill.selfCapturingFX.stateFXName = "Ring";
  auto& lake = AddPlace<CaptureCenter>("Lake", V(20, 0, 0));
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  battleValues.selfPlayerID = ann.playerID();
  std::vector<int32_t> told;
  const core::Callback<int32_t, bool> tell = [&](int32_t side, bool) { told.push_back(side); };
  core::Messenger::AddListener(MessengerEvents::ON_PLAYER_CAPTURE_CENTER, tell);
  Effects effects;
  Open();
  lake.GetSceneObject().SetActive(false);
  Tick(2);
  // The 1 is the side of this device's own player, for whom selfCapturingFX is played. Hiding the
  // point has to stop it at once, without waiting for a tick.
  hill.PlayCapturingFX(1);
  EXPECT_EQ(effects.playing, 1);
  hill.GetSceneObject().SetActive(false);
  EXPECT_EQ(effects.playing, 0);
  Tick();
  EXPECT_THAT(told, ElementsAre(1, 0));
  // Of two that are there the newest counts.
  hill.GetSceneObject().SetActive(true);
  Tick(2);
  // Lake is at 20, far from Ann, so nobody holds the point that counts now and 0 is told. When
  // lake is hidden, it is hill's turn again, and 1 is told once more.
  lake.GetSceneObject().SetActive(true);
  Tick(2);
  lake.GetSceneObject().SetActive(false);
  Tick(2);
  EXPECT_THAT(told, ElementsAre(1, 0, 1, 0, 1));
}

TEST_F(Rooms, WhatAPlayerWasComesBack) {
  Player& ann = AddPlayer("Ann", V(1, 0, 0), 1);
  Open();
  ann.curHP(40);
  ann.movable = true;
  InputManager& input = ann.GetInputManager();
  input.SetBattleKey(BattleKeyType::Attack, BattleKeyState::KeyDown);
  // Attack is down at this moment but let go before the reset. It must still be up afterwards, or
  // the player would go on attacking without a finger on the key.
  room->SavePlayerState(ann.playerID());
  input.SetBattleKey(BattleKeyType::Attack, BattleKeyState::KeyUp);
  ann.transform3D()->position(V(8, 0, 0));
  ann.movable = false;
  ann.curHP(90);
  room->ResetPlayerState(ann.playerID());
  EXPECT_EQ(At(ann).x, F(1));
  EXPECT_EQ(ann.GetTransform().GetPosition().x, 1) << "the camera follows the rendered player";
  EXPECT_TRUE(ann.movable);
  EXPECT_EQ(ann.curHP(), 40);
  EXPECT_TRUE(input.IsBattleKeyUp(BattleKeyType::Attack));
}

// The rider's object is somebody else's by then, or nobody's.
TEST_F(Rooms, WhoGetsOffAMountIsAsWellAsBefore) {
  Open();
  engine::ObjectPool& pool = *engine::ObjectPool::Find(PoolKey::CREATURE);
  const engine::SceneObject& hero = MakeFighter<Player>("Hero").GetSceneObject();
  const engine::SceneObject& boar = MakeFighter<Player>("Boar").GetSceneObject();
  engine::Ref<Player> player;
  // Gives player 1 another body. The old object goes back to the pool before the next one is
  // spawned, so what was saved can't rely on that object. The ID stays the same.
  const auto become = [&](const engine::SceneObject& original, int32_t hp) {
    if (player) pool.Despawn(player->GetSceneObject());
    player = pool.Spawn(&original)->GetComponent<Player>();
    player->playerData.playerID = 1;
    player->playerData.maxHP = 100;
    player->curHP(hp);
    room->AddCharacter(*player);
  };
  become(hero, 40);
  player->isMount = true;
  player->lastPlayer = player;
  player->GetInputManager().SetBattleKey(BattleKeyType::Move, BattleKeyState::KeyDown);
  room->SavePlayerState(1);
  become(boar, 90);
  room->ResetPlayerState(1);
  // The move key was pressed on the hero's object, and the boar has to go on with it.
  EXPECT_TRUE(player->GetInputManager().IsDirectionArrowDown());
  player->isMount = false;
  // The boar has 5 points left when the ride ends, and they are saved as well. The hero must still
  // get back the 40 from before the ride.
  player->curHP(5);
  room->SavePlayerState(1);
  become(hero, 100);
  room->ResetPlayerState(1);
  EXPECT_EQ(player->curHP(), 40);
  // Nor does the ride count for what it changes into later.
  player->curHP(70);
  // This change has nothing to do with a ride, so the 70 saved here must win over the 40 from
  // earlier.
  room->SavePlayerState(1);
  become(hero, 100);
  room->ResetPlayerState(1);
  EXPECT_EQ(player->curHP(), 70);
}

TEST_F(Rooms, InATestSceneAPuppetEntersByItself) {
  struct Developer final : LocalClient {
    bool IsTestScene() const override { return true; }
  } developer;
  Open();
  LocalClient::current = &developer;
  Puppet& puppet = MakeFighter<Puppet>("Shadow");
  // The puppet is placed without a call to AddCharacter, so the next frame has to make it a
  // fighter.
  world.Place(puppet.GetSceneObject());
  world.Frame(0.02);
  // developer is a local object, so the static pointer must not outlive this test.
  LocalClient::current = nullptr;
  std::vector<BattleObjectRef> fighters;
  room->GetObjects(BattleList::Fighters, fighters);
  EXPECT_TRUE(std::ranges::any_of(fighters, [&](const auto& one) { return one.component.Get() == &puppet; }));
}

TEST_F(Rooms, APlayersPuppetsAreFoundByKindSideAndDistance) {
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  Player& bob = AddPlayer("Bob", V(1, 0, 0), 2);
  Open();
  PuppetData data;
  data.puppetID = 3;
  for (const char* const name : {"Imp", "Imp2", "FarImp"}) {
    Puppet& puppet = MakeFighter<Puppet>(name);
    world.Place(puppet.GetSceneObject());
    // Two puppets stand at 2 and one at 9, beyond the radius of 5 that is checked.
    puppet.transform3D()->position(V(puppet.GetSceneObject().GetName() == "FarImp" ? 9 : 2, 0, 0));
    puppet.Setup(&data, &ann, false, {});
    // Even one that no attack finds counts.
    puppet.AddStatus(CharacterStatusMask::IgnoreAttackDetection);
  }
  using Condition = PuppetCheckCondition;
  const auto check = [&](std::vector<int32_t> ids, Condition::CheckOption option,
                         Condition::PuppetFactionType side, Player& self) {
    Condition condition;
    condition.puppetIDs = std::move(ids);
    condition.checkType = option;
    condition.faction = side;
    condition.checkRadius = 5;
    return room->CheckPuppets(condition, self);
  };
  using Option = Condition::CheckOption;
  using Side = Condition::PuppetFactionType;
  EXPECT_TRUE(check({}, Option::Any, Side::Myself, ann));
  EXPECT_FALSE(check({}, Option::Any, Side::Myself, bob));
  EXPECT_TRUE(check({}, Option::Any, Side::Opponent, bob));
  EXPECT_FALSE(check({4}, Option::Any, Side::Any, ann));
  // By their number.
  EXPECT_TRUE(check({3, 4}, Option::All, Side::Friend, ann));
  // All compares how many there are. The two IDs above match the two puppets near Ann, although
  // none of them is a 4, while a single ID doesn't.
  EXPECT_FALSE(check({3}, Option::All, Side::Friend, ann));
}

// Each device has loaded something else by then, and has it in another order.
TEST_F(Rooms, ABattleBeginsWithAllFightersThatWereAskedFor) {
  using VTPackSystem::ResourceType;
  VTPackSystem::BattleBundles bundles(world);
  bundles.game.battleRuns = false;
  AddLoop();
  for (const char* const name : {"Ann", "Bob", "Cid"}) {
    bundles.Add(ResourceType::Character, name, engine::Format(R"({{"name": "{0}"}})", name));
  }
  const auto ask = [&](const char* name, int32_t id) {
    // The callback may run after ask has returned, so it takes the name and the ID by value.
    VTPackSystem::ResourceManager::Instance->LoadForBattle(name, ResourceType::Character,
                                                           [&, name, id](engine::SceneObject*) {
                                                             Player& player = AddPlayer(name, V(id, 0, 0), 1);
                                                             player.networkID(id);
                                                             room->AddCharacter(player);
                                                           });
  };
  root->AddComponent<Room>();
  world.Place(*root);
  room = Room::current;
  room->InitRoom(Table("{}"));
  ask("Cid", 3);
  // The fighters are asked for before and after this call, in the reverse of the expected order.
  // Cid is there by now, but no frame runs before Begin, which therefore has to bring in Bob and
  // Ann itself.
  room->FirstLoadBegin({});
  EXPECT_THAT(Names(BattleList::Fighters), ElementsAre("Cid"));
  ask("Bob", 2);
  ask("Ann", 1);
  room->Begin();
  EXPECT_THAT(Names(BattleList::Fighters), ElementsAre("Ann", "Bob", "Cid"));
}

// What a stage says of its bots holds for all that are made later: the same ones on every device.
TEST_F(Rooms, WhoWasAskedForComesBeforeTheRestIsLoaded) {
  using VTPackSystem::ResourceType;
  VTPackSystem::BattleBundles bundles(world);
  bundles.game.battleRuns = false;
  for (const char* const name : {"Ann", "Bob"}) {
    bundles.Add(ResourceType::Character, name, engine::Format(R"({{"name": "{0}"}})", name));
  }
  root->AddComponent<Room>();
  world.Place(*root);
  room = Room::current;
  std::string story;
  script_slots::LuaFunctionHelper::GetCreaturePreloadInfo = [&] {
    story += "creatures ";
    return engine::Value();
  };
  script_slots::LuaFunctionHelper::PreloadRoomData = [&](std::string, engine::Json, auto) {
    room->OnReceiveRoomPreloadData(Table("{}"));
  };
  auto& resources = *VTPackSystem::ResourceManager::Instance;
  // Bob is asked for in Ann's callback, so one load grows out of another. Preload must wait for
  // both before it asks scripts for the creatures.
  resources.LoadForBattle("Ann", ResourceType::Character, [&](engine::SceneObject*) {
    story += "Ann ";
    resources.LoadForBattle("Bob", ResourceType::Character, [&](engine::SceneObject*) { story += "Bob "; });
  });
  room->Preload([&] { story += "all"; });
  for (int32_t i = 0; i < 10; ++i) world.Frame(0.02);
  script_slots::LuaFunctionHelper::Clear();
  EXPECT_EQ(story, "Ann Bob creatures all");
}

TEST_F(Rooms, WhoAskedForPuppetsIsToldWhenAllHaveCome) {
  VTPackSystem::BattleBundles bundles(world);
  bundles.Add(VTPackSystem::ResourceType::Character, "Imp", R"({"name": "Imp", "components": [
    {"type": "Lockstep.Collision.VTTransform"},
    {"type": "Lockstep.Collision.VTColliderProxy", "fields": {"allColliderInfos": [{"colType": "Sphere"}]}},
    {"type": "SCharacterController"}, {"type": "VTCharacterMoveAgent"}, {"type": "AIBehaviors"},
    {"type": "Puppet"}]})");
  PuppetDataManager::Init(Table("{{puppetID = 3, prefab = 'Imp', hpOfOwner = 0.35, attackOfOwner = 1}}"));
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  Open();
  int32_t arrivals = 0;
  ann.onReceivePuppetGenerated.Add([&] { ++arrivals; });
  std::vector<std::string> shown;
  const auto note = [&](auto event, const char* what) {
    core::Messenger::AddListener(event, core::Callback<FightableCharacter*, engine::Transform*>(
                                            [&shown, what](FightableCharacter* fighter, engine::Transform*) {
                                              // Ann's own bar and numbers use the same events and
                                              // are left out here.
                                              if (engine::As<Puppet>(fighter)) shown.push_back(what);
                                            }));
  };
  note(MessengerEvents::ON_ADD_FLOATING_CHAR_INFO, "bar");
  note(MessengerEvents::ON_ADD_FLOATING_TEXT, "numbers");

  PuppetInfo info;
  info.puppetID = 3;
  info.isGhost = true;
  engine::Json request;
  // The same request is made twice, so two puppets are awaited under the ID 7. Of the two vectors
  // the first is the position and the second the direction.
  for (int32_t i = 0; i < 2; ++i) {
    request = room->RequestPuppet(
        info, 7, ann, [] { return 5; },
        [] {
          return std::vector<engine::Vector3>{{1, 0, 2.5f}, {0, 0, 1}};
        },
        4);
  }
  EXPECT_EQ(request.Write(),
            R"({"puppetRequestID":7,"ownerNetworkID":1,"puppetID":3,"targetNetworkID":5,"ownerBuffLevel":4,)"
            R"("dieWithOwner":0,"isGhost":1,"attackDetailState":"","posX":1,"posY":0,"posZ":2.5,)"
            R"("dirX":0,"dirY":0,"dirZ":1})");
  const auto arrive = [&](int32_t requestID, int32_t networkID) {
    room->OnReceivePuppetRequest(
        Table("{ownerNetworkID = 1, puppetID = 3, posX = 1, posZ = 2.5, " +
              engine::Format("puppetRequestID = {0}, puppetNetworkID = {1}", requestID, networkID) + "}"));
  };
  // The puppet of an unknown request still enters, as the four pairs in shown tell, but completes
  // nothing. 101 and 102 complete request 7, and 103 must not report it again.
  arrive(8, 100);  // nobody's
  arrive(7, 101);
  EXPECT_EQ(arrivals, 0);
  arrive(7, 102);
  arrive(7, 103);
  ClearItemTables();
  EXPECT_EQ(arrivals, 1);
  EXPECT_THAT(shown, ElementsAre("numbers", "bar", "numbers", "bar", "numbers", "bar", "numbers", "bar"));
  const auto* const puppet = engine::As<Puppet>(room->GetCharacterByNetworkID(102));
  ASSERT_TRUE(puppet);
  EXPECT_EQ(At(*puppet).x, F(1));
  EXPECT_EQ(At(*puppet).z, F(2.5));
}

TEST_F(Rooms, TheFirstEndOfAMatchCounts) {
  Open();
  std::string ends;
  const core::Callback<> won = [&] { ends += "complete "; };
  const core::Callback<> lost = [&] { ends += "fail "; };
  core::Messenger::AddListener(MessengerEvents::ON_STAGE_COMPLETE, won);
  core::Messenger::AddListener(MessengerEvents::ON_STAGE_FAIL, lost);
  // A fail and a finish after it are both told, but neither is told a second time.
  room->Fail();
  room->Finish();
  room->Finish();
  room->Fail();
  EXPECT_EQ(ends, "fail complete ");
}

TEST_F(Rooms, AMatchThatEndsInACutsceneShowsItsResult) {
  auto& cutscene = AddPlace<engine::CutscenePlayer>("Cutscene", V(0, 0, 0));
  Open();
  room->PlayCutscene();
  std::string seen;
  room->WaitCutscene([&] {
    seen += cutscene.IsPlaying() ? "playing" : "over";
    room->Finish();
  });
  // Scripts may show the victory by a cutscene, even if they began to listen before the room did.
  const core::Callback<> won = [&] { room->PlayCutscene(); };
  core::Messenger::AddListener(MessengerEvents::ON_STAGE_COMPLETE, won);
  // Finish ends the running cutscene, whose waiting callback calls Finish again from within. The
  // old cutscene must be over before ON_STAGE_COMPLETE goes out, or the one that starts in won
  // would be stopped with it.
  room->Finish();
  EXPECT_EQ(seen, "over");
  EXPECT_TRUE(cutscene.IsPlaying());
}

// ---- Several rooms, one after the other

// A connection may come back while the result is shown.
TEST_F(Rooms, AMatchIsPlayedOnceAndItsEndIsToldOnce) {
  LockstepManager& loop = AddLoop();
  int32_t left = 0;
  const core::Callback<> leave = [&] { ++left; };
  core::Messenger::AddListener(MessengerEvents::ON_EXIT_STAGE, leave);
  Open();
  EXPECT_TRUE(loop.HasStarted());
  room->Finish();
  // The match is finished when the connection returns. The room may be set up anew, but Begin must
  // not start the loop again, and it has to use up the flag for reconnecting.
  battleValues.reConnectRoom = true;
  room->InitRoom(Table("{battleConfig = 'Stage'}"));
  room->FirstLoadBegin({});
  room->Begin();
  EXPECT_FALSE(loop.HasStarted() || loop.running || battleValues.reConnectRoom);
  EXPECT_FALSE(room->IsLockingCharactersAI());
  // The match has been finished, so the end of its room isn't told as an exit. The count rises
  // with the second room alone.
  world.DestroyNow(*root);
  EXPECT_EQ(left, 0);
  // Those that wait for a battle, such as locked controls, hear of the end of one that never began.
  engine::SceneObject& second = world.CreateBlank("Second");
  second.AddComponent<Room>();
  world.Place(second);
  world.DestroyNow(second);
  EXPECT_EQ(left, 1);
}

TEST_F(Rooms, CloaksEndWithTheMatch) {
  Player& foe = AddPlayer("Foe", V(1, 0, 0), 2);
  // A plain object serves as the ring, so nothing has to be loaded.
  foe.factionEffect = &world.CreateObject("Ring");
  Open();
  foe.cloaking = true;
  foe.stealth.StartCloak(0);
  EXPECT_FALSE(foe.factionEffect->IsActiveSelf());
  room->Finish();
  EXPECT_TRUE(foe.factionEffect->IsActiveSelf());
  // The match is over, so a cloak that starts now must not hide the ring again.
  foe.stealth.StartCloak(0);
  EXPECT_TRUE(foe.factionEffect->IsActiveSelf()) << "in a later tick";
}

TEST_F(Rooms, AnOlderRoomTakesNothingFromTheNext) {
  auto& cutscene = AddPlace<engine::CutscenePlayer>("Cutscene", V(0, 0, 0));
  Open();
  room->PlayCutscene();
  bool seen = false;
  room->WaitCutscene([&] { seen = true; });
  auto& marked = AddFighter("Marked", V(0, 0, 0), 1);
  marked.AddStateGlobalMark("Flood", GameplayObject::MarkScope::World);
  SkillDataManager::GetSkillCacheByPlayerID(1).passiveSkillInfos = {{5, 1}};
  auto& hero = MakeFighter<Player>("Hero");
  hero.robotAIRes = "Own";
  // The AI is replaced twice. What the room has to put back is the value from before the first
  // change, Own, and not Brave.
  for (const char* const ai : {"Brave", "Shy"}) room->UseRobotAI(hero, ai);
  engine::SceneObject& second = world.CreateBlank("Second");
  world.CreateBlank("BattleConfigs", &second.GetTransform());
  second.AddComponent<Room>();
  // The second room becomes the current one while the first still exists. What the first has left
  // in shared state, from its cutscene to the skill cache, must be gone at this point, not when
  // its object is destroyed.
  world.Place(second);
  EXPECT_FALSE(cutscene.IsPlaying());
  EXPECT_TRUE(seen);
  EXPECT_FALSE(marked.ContainsStateGlobalMark("Flood", GameplayObject::MarkScope::World));
  EXPECT_TRUE(SkillDataManager::GetSkillCacheByPlayerID(1).passiveSkillInfos.empty());
  EXPECT_EQ(hero.robotAIRes, "Own");
  // What stood in the old one stops nobody in the next.
  const auto makeWall = [&](engine::SceneObject& parent) {
    engine::SceneObject& wall = world.CreateObject("Wall", &parent.GetTransform());
    wall.AddComponent<VTTransform>();
    wall.AddComponent<VTColliderProxy>().allColliderInfos = {Lockstep::Collision::BoxInfo(V(1, 1, 1))};
    return wall.GetComponent<VTColliderProxy>();
  };
  const auto* const oldWall = makeWall(*root);
  const auto* const newWall = makeWall(second);
  Room::current->FirstLoadBegin({});
  const auto& bodies = collision::VTPhysicsManager::instance->collisionSystem;
  EXPECT_EQ(bodies.GetCollider(newWall->ID()), newWall);
  // The old wall's ID may belong to another body by now, so the check is whether it leads to the
  // old wall, not whether it leads to nothing.
  EXPECT_NE(bodies.GetCollider(oldWall->ID()), oldWall);
  marked.AddStateGlobalMark("Alarm", GameplayObject::MarkScope::World);
  // The first room goes last. It must not take along the current room, the mark set since then or
  // the food pool, which the second one needs.
  world.DestroyNow(*root);
  ASSERT_TRUE(Room::current);
  EXPECT_EQ(&Room::current->GetSceneObject(), &second);
  EXPECT_EQ(Battlefield::current.Get(), Room::current.Get());
  EXPECT_TRUE(marked.ContainsStateGlobalMark("Alarm", GameplayObject::MarkScope::World));
  EXPECT_TRUE(engine::ObjectPool::Find(PoolKey::FOOD));
  world.DestroyNow(second);
  EXPECT_FALSE(Battlefield::current);
}

}  // namespace battle
