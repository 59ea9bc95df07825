/*
 * Uses the manager as the game does: it asks for characters, effects, panels, scenes, atlases and
 * packages and checks when and with what the callbacks come. A template that is not in memory goes
 * through the loader and arrives frames later, while a known one is handed over within the call. A
 * battle changes this path: what it needs is finished at once or served in the order of the
 * requests, and pending loads pause it. The last tests go through scripts and the whole start of
 * the game.
 */
#include "VTPackSystem/ConfigLoader.h"
#include "VTPackSystem/LuaManager.h"
#include "core/Async.h"
#include "engine/ObjectPool.h"
#include "tests/VTPackSystem/BundleFixture.h"

namespace VTPackSystem {
namespace {

using engine::ContentKind;
using engine::LogCapture;
using engine::Object;
using engine::SceneObject;
using testing::ElementsAre;

class ResourceManagerTest : public BundleTest {
 protected:
  // What the callback got; the flag tells whether it ran at all.
  struct Answer {
    bool came = false;
    engine::Ref<SceneObject> object;
  };
  TemplateLoaded Into(Answer& answer) {
    // Clears the answer before the request, so an old result cannot pass for a new one. The
    // callback refers to the answer, which must therefore outlive the load.
    answer = {};
    return [&answer](SceneObject* object) { answer = {true, object}; };
  }
  Answer answer;
};

TEST_F(ResourceManagerTest, AKnownTemplateComesWithinTheCall) {
  WriteTemplate("character", "Hero");
  // The returned resource tells that a load is under way. A known template gives null instead, as
  // nothing is left to follow.
  EXPECT_TRUE(manager->LoadCharacter("Hero", Into(answer)));
  EXPECT_FALSE(answer.came);
  Frames(3);
  const engine::Ref<SceneObject> hero = answer.object;
  ASSERT_TRUE(hero);
  EXPECT_FALSE(manager->LoadCharacter("Hero", Into(answer)));
  EXPECT_EQ(answer.object, hero);

  // One that is gone is loaded again.
  world.Destroy(*hero);
  // Destroy takes effect with the frame; until then the manager might still know the template.
  Frames(1);
  EXPECT_TRUE(manager->LoadCharacter("Hero", Into(answer)));
  Frames(3);
  EXPECT_TRUE(answer.object);
  EXPECT_FALSE(manager->LoadCharacter("Hero", Into(answer)));
}

// The first entry of the pack is a text, yet the template Wolf is found by name. Texts are not
// offered as templates, nor are templates of other bundles, and while the bundle is loading there
// is no answer.
TEST_F(ResourceManagerTest, ALoadedBundleGivesEachOfItsTemplates) {
  Write("character/pack.ab", {{ContentKind::Text, "pack", "words"}, {ContentKind::Template, "Wolf", "{}"}});
  WriteTemplate("character", "Hero");
  const ResourcePtr pack = manager->LoadResource("pack", ResourceType::Character, {});
  EXPECT_FALSE(pack->FindTemplate("Wolf")) << "it is still loading";
  const ResourcePtr hero = manager->LoadResource("Hero", ResourceType::Character, {});
  Frames(3);
  EXPECT_TRUE(pack->FindTemplate("Wolf"));
  EXPECT_FALSE(pack->FindTemplate("pack"));
  EXPECT_FALSE(pack->FindTemplate("Hero"));
}

TEST_F(ResourceManagerTest, ASimulationGetsAnyTemplateWithinTheCall) {
  // The real opener takes the place of the test's, so GetPreloaded has to wait for actual work. It
  // is declared before its replacement and so outlives it.
  const auto thread = BundleOpener::Make();
  const engine::ServiceStandIn<BundleOpener> replace(*thread);
  WriteTemplate("character", "Hero");
  WriteTemplate("character", "Foe");
  Write("character/arm.ab", {{ContentKind::Text, "arm", "strong"}});
  WriteManifest("character", R"({"hero.ab": ["arm.ab"]})");
  const engine::Ref<SceneObject> hero = manager->GetPreloaded("Hero", ResourceType::Character);
  EXPECT_TRUE(hero);
  // One that is on its way already comes too, and whoever waited for it gets it once.
  int calls = 0;
  manager->LoadCharacter("Foe", [&](SceneObject*) { ++calls; });
  // This completes the load that LoadCharacter began. The waiting callback must not run a second
  // time in the frames that follow.
  EXPECT_TRUE(manager->GetPreloaded("Foe", ResourceType::Character));
  Frames(3);
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(manager->GetPreloaded("Hero", ResourceType::Character), hero);
  const LogCapture log;
  EXPECT_FALSE(manager->GetPreloaded("Nobody", ResourceType::Character));
}

TEST_F(ResourceManagerTest, WhatARunningBattleNeedsIsOpenedBeforeAllThatWaits) {
  class QueuingOpener final : public TestOpener {
   public:
    // Finishes just the bundle the caller is waiting for. The request is found by its address, as
    // no name is passed.
    void OpenNext(const BundleRequest& needed) override {
      for (const auto& [name, request] : requests) {
        if (request.get() == &needed) Finish(name);
      }
    }
  } queue;
  queue.atOnce = false;
  const engine::ServiceStandIn<BundleOpener> replace(queue);
  for (const char* name : {"Hero", "Foe"}) WriteTemplate("character", name);
  manager->LoadCharacter("Foe", TemplateLoaded());
  Frames(1);
  EXPECT_TRUE(manager->GetPreloaded("Hero", ResourceType::Character));
  // Foe was requested first but is still pending: the battle's need for Hero did not wait for it.
  EXPECT_FALSE(queue.requests.at("foe")->done);
  queue.Finish("foe");
}

// A text is no template and is not remembered as one. Each request starts a load and calls back
// with null, which the flag tells apart from no call at all.
TEST_F(ResourceManagerTest, WhatIsNoTemplateReadsAsNoneEachTime) {
  Write("character/text.ab", {{ContentKind::Text, "text", "words"}});
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(manager->LoadCharacter("text", Into(answer)));
    Frames(3);
    EXPECT_TRUE(answer.came);
    EXPECT_FALSE(answer.object);
  }
}

class Holder final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Holder>& type) { type.Name("Test.Holder").Base<Component>(); }
  engine::Ref<SceneObject> held;
};

TEST_F(ResourceManagerTest, AClearedSceneTakesItsTemplatesButNotGlobalOnes) {
  WriteTemplate("effect", "spark");
  WriteTemplate("effect", "glow");
  Write("scene/fight.ab", {{ContentKind::Scene, "fight", "{\"objects\": []}"}});
  const ResourcePtr scene = manager->LoadScene("fight", {});
  Answer spark, glow;
  manager->LoadEffect("spark", Into(spark));
  manager->LoadGlobalEffect("glow", Into(glow));
  Frames(3);
  engine::Registry::Add<Holder>();
  // New objects belong to the active scene, so Lamp, which refers to spark, goes when the fight is
  // cleared.
  world.SetActiveScene(*scene->scene());
  world.CreateObject("Lamp").AddComponent<Holder>().held = spark.object;
  // The test gives up its own reference, so that Lamp's is the one left.
  spark = {};
  const auto templates = [&] { return manager->GetLoader().GetAssets().GetContent().Size(); };
  EXPECT_EQ(templates(), 2u);
  manager->ClearScene(scene);
  Frames(2);
  EXPECT_EQ(templates(), 1u) << "only the scene held the other one";
  // Null shows that glow is still known, while spark on the next lines has to be loaded anew.
  EXPECT_FALSE(manager->LoadEffect("glow", Into(glow)));
  EXPECT_TRUE(glow.object);
  EXPECT_TRUE(manager->LoadEffect("spark", Into(spark)));
}

// Each client's disk has its own pace, but a character joins the battle in one tick.
TEST_F(ResourceManagerTest, WhoJoinsARunningBattleIsThereAtOnce) {
  WriteTemplate("character", "Hero");
  WriteTemplate("character", "Foe");
  manager->CreateCharacter(7, "Hero", false, Into(answer));
  EXPECT_FALSE(answer.came);
  game.battleRuns = true;
  Answer foe;
  manager->CreateCharacter(8, "Foe", false, Into(foe));
  EXPECT_TRUE(foe.object);
}

// Whatever a device had loaded earlier, and however slow its disk.
TEST_F(ResourceManagerTest, WhatABattleAwaitsComesInOneOrderBeforeItBegins) {
  for (const char* const name : {"Hero", "Sword", "Wolf"}) WriteTemplate("character", name);
  std::string came;
  const auto load = [&](const char* name, const std::function<void()>& then) {
    manager->LoadForBattle(name, ResourceType::Character, [&came, then](SceneObject* original) {
      came += original->GetName();
      if (then) then();
      came += " ";
    });
  };
  const auto loadAll = [&] {
    load("Hero", [&] { load("Sword", {}); });
    load("Wolf", {});
  };
  opener.atOnce = false;
  loadAll();
  Frames(2);
  // Wolf is finished first, but Hero stands before it, so nothing may come yet.
  opener.Finish("wolf");
  Frames(2);
  EXPECT_EQ(came, "");
  opener.Finish("hero");
  // Sword is requested only when Hero's callback runs inside CompleteForBattle, where the test has
  // no chance to finish it by hand.
  opener.atOnce = true;
  EXPECT_TRUE(manager->CompleteForBattle());
  EXPECT_EQ(came, "Hero Sword Wolf ");
  // The result tells whether anything was left to complete.
  EXPECT_FALSE(manager->CompleteForBattle());
  // The templates are known now. The order must be the same as on a device that had to load them.
  loadAll();
  EXPECT_EQ(came, "Hero Sword Wolf Hero Sword Wolf ");
}

TEST_F(ResourceManagerTest, ADroppedLoadDoesNotHoldUpThoseBehindIt) {
  for (const char* const name : {"Hero", "Wolf"}) WriteTemplate("character", name);
  opener.atOnce = false;
  std::string came;
  const auto create = [&](const char* name) {
    return manager->CreateCharacter(7, name, false, [&came, name](SceneObject*) { came += name; });
  };
  const ResourcePtr preview = create("Hero");
  create("Wolf");
  // This runs once the requests made before it are answered or dropped.
  manager->AfterLoadsForBattle([&] { came += " all"; });
  Frames(2);
  opener.Finish("wolf");
  Frames(2);
  EXPECT_EQ(came, "");
  // Wolf has long been finished and waited just for Hero. Dropping Hero must release Wolf and then
  // the final step, without a call for Hero.
  manager->ClearScene(preview);
  Frames(2);
  EXPECT_EQ(came, "Wolf all");
  EXPECT_FALSE(manager->CompleteForBattle());
}

// InThisRoom remembers the room at the time of the request and passes the answer on if the same
// room is there when it comes. The nine pairs include no room at all, which matches only no room.
TEST_F(ResourceManagerTest, WhatLoadsForARoomIsMadeForThatRoomOrNotAtAll) {
  WriteTemplate("character", "Hero");
  std::vector<engine::Ref<SceneObject>> rooms = {nullptr, &world.CreateObject("First"),
                                                 &world.CreateObject("Second")};
  for (size_t asked = 0; asked < rooms.size(); ++asked) {
    for (size_t then = 0; then < rooms.size(); ++then) {
      game.room = rooms[asked];
      const TemplateLoaded create = ResourceManager::InThisRoom(Into(answer));
      game.room = rooms[then];
      create(nullptr);
      EXPECT_EQ(answer.came, asked == then) << asked << then;
    }
  }
  game.room = rooms[1];
  manager->CreateCharacter(7, "Hero", false, Into(answer));
  // With its room destroyed, the request gets neither a callback nor a character. A room that is
  // gone is not the same as having had none.
  world.DestroyNow(*rooms[1]);
  Frames(3);
  EXPECT_FALSE(answer.came);
  EXPECT_FALSE(world.Find("Hero(7)"));
}

// The battle is held by each load that began while it ran, and by none after that.
TEST_F(ResourceManagerTest, ALoadHoldsTheRunningBattle) {
  game.battleRuns = true;
  WriteTemplate("character", "Hero");
  WriteTemplate("character", "Foe");
  opener.atOnce = false;
  // The value -1 would show that the callback did not run.
  int64_t pausedInCallback = -1;
  manager->LoadCharacter("Hero", [&](SceneObject*) { pausedInCallback = game.CountPauses(); });
  // An empty name starts no load and so must not hold the battle.
  manager->LoadCharacter("", TemplateLoaded());
  EXPECT_EQ(game.CountPauses(), 1);
  game.battleRuns = false;
  manager->LoadCharacter("Foe", Into(answer));
  // The count stays 1: Foe was requested when no battle ran, so it holds nothing.
  EXPECT_EQ(game.CountPauses(), 1);
  Frames(2);
  opener.Finish("foe");
  Frames(2);
  EXPECT_TRUE(answer.came);
  EXPECT_EQ(game.CountPauses(), 1) << "it was not the one that holds the battle";
  opener.Finish("hero");
  Frames(2);
  // The pause ends before the callback runs, so the callback finds the battle free to go on.
  EXPECT_EQ(pausedInCallback, 0);

  game.battleRuns = true;
  manager->LoadCharacter("Gone", TemplateLoaded());
  EXPECT_EQ(game.CountPauses(), 1);
  // Gone is still loading. Its pause must end with the manager, since no later frame will complete
  // it.
  world.Destroy(manager->GetSceneObject());
  Frames(1);
  EXPECT_EQ(game.CountPauses(), 0) << "a load that never completes holds nobody for ever";
  EXPECT_THAT([] { ResourceManager::Instance->OnLogout(); },
              testing::ThrowsMessage<std::runtime_error>("resource manager is not started or deleted"));
}

TEST_F(ResourceManagerTest, PanelsComeAsCopies) {
  WriteTemplate("ui", "Panel");
  manager->LoadUI("Panel", Into(answer));
  Frames(3);
  EXPECT_EQ(answer.object, world.Find("Panel(Clone)"));
  // The panel's bundle is open already, so the callback runs before PreloadUI returns. It gets a
  // second copy, different from the first, which the resource also offers as its gameObject.
  const ResourcePtr held = manager->PreloadUI("Panel", [&](const ResourcePtr& resource, SceneObject* copy) {
    EXPECT_EQ(resource->resName, "Panel");
    EXPECT_NE(answer.object, copy);
    answer.object = copy;
  });
  EXPECT_EQ(answer.object, held->gameObject);

  const LogCapture log;
  manager->Unload(answer.object.Get(), true);
  EXPECT_FALSE(answer.object);
  EXPECT_TRUE(log.Contains("-----ResourceManger.Unload resourceName:Panel"));
  // A panel that does not exist still gets its callback, without an object, so whoever waits can
  // go on.
  manager->LoadUI("None", Into(answer));
  Frames(3);
  EXPECT_TRUE(answer.came);
  EXPECT_TRUE(log.Contains("-----ResourceManger.CreateGameObject Failed to load resourceName: None"));
}

TEST_F(ResourceManagerTest, ATemplateEndsWhenItsLastCopyWasDestroyed) {
  WriteTemplate("ui", "Panel");
  manager->LoadUI("Panel", Into(answer));
  Frames(3);
  world.Destroy(*answer.object);
  // The copy refers to its template. Only after it is destroyed can the search for unused assets
  // let the template go, and that takes further frames.
  manager->UnloadUnusedAssets();
  Frames(2);
  EXPECT_EQ(manager->GetLoader().GetAssets().GetContent().Size(), 0u);
}

// No bundle is closed while load requests are queued, and an open bundle keeps its template.
TEST_F(ResourceManagerTest, ATemplateEndsThoughAnotherIsRequestedMeanwhile) {
  WriteTemplate("ui", "Panel");
  WriteTemplate("ui", "Lobby");
  manager->LoadUI("Panel", Into(answer));
  Frames(3);
  world.Destroy(*answer.object);
  // The manager is a parameter because a coroutine keeps its parameters, whereas captures would
  // live in the lambda object.
  const auto request = [](ResourceManager& resources) -> engine::Routine {
    // Two frames put the request for Lobby into the middle of the unloading that was started
    // outside.
    for (int i = 0; i < 2; ++i) co_await engine::NextFrame();
    resources.LoadUI("Lobby", {});
  };
  manager->StartRoutine(request(*manager));
  manager->UnloadUnusedAssets();
  Frames(4);
  // The one left is Lobby. Panel went although a request was queued in the meantime.
  EXPECT_EQ(manager->GetLoader().GetAssets().GetContent().Size(), 1u);
}

TEST_F(ResourceManagerTest, CharactersComeFromThePoolAndStandInTheRoom) {
  SceneObject& room = world.CreateObject("Room");
  game.room = &room;
  WriteTemplate("character", "Hero");
  manager->CreateCharacter(7, "Hero", false, Into(answer));
  Frames(3);
  EXPECT_EQ(answer.object->GetName(), "Hero(7)");
  EXPECT_EQ(answer.object->GetTransform().GetParent(), &room.GetTransform());
  // The pool is created after Hero(7), so the first character is made without it and the next one
  // comes from it, in the same call because the template is known.
  engine::ObjectPool& pool = engine::ObjectPool::Create("Creature");
  manager->CreateCharacter(8, "Hero", false, Into(answer));
  EXPECT_EQ(answer.object->GetName(), "Hero(8)");
  EXPECT_TRUE(pool.IsSpawned(answer.object.Get()));
  manager->CreateCharacter(9, "None", false, Into(answer));
  Frames(3);
  EXPECT_TRUE(answer.came);
  EXPECT_FALSE(answer.object);
}

// Two requests come while the source atlas is loading and one after that. Each gets its callback
// with the same grey atlas, which the game is asked to make once.
TEST_F(ResourceManagerTest, OneGreyAtlasForAllWhoAsk) {
  struct Gray final : TestGame {
    std::unique_ptr<Object> MakeGrayAtlas(const std::string& name, Object*) override {
      ++made;
      return std::make_unique<engine::TextAsset>(name, "grey");
    }
    int made = 0;
  } gray;
  // Shared bundles such as this one lie directly in the platform folder, not in that of a type.
  Write("sprites.ab", {{ContentKind::Text, "Sprites", "colours"}});
  std::vector<Object*> atlases;
  const ObjectLoaded loaded = [&](Object* atlas) { atlases.push_back(atlas); };
  for (int i = 0; i < 2; ++i) manager->CreateRuntimeAtlas("Grey", "Sprites", loaded);
  Frames(3);
  manager->CreateRuntimeAtlas("Grey", "Sprites", loaded);
  ASSERT_EQ(atlases.size(), 3u);
  EXPECT_EQ(atlases[0], atlases[2]);
  EXPECT_EQ(gray.made, 1);
  manager->ClearRuntimeAtlases();
}

TEST_F(ResourceManagerTest, LongChainsOfKnownNamesEnd) {
  WriteTemplate("effect", "fx");
  manager->LoadEffect("fx", Into(answer));
  Frames(3);
  // Each callback asks again within the call of the one before, so a thousand calls are nested;
  // the counter reaches 0 before the first LoadEffect returns.
  int left = 1000;
  TemplateLoaded next = [&](SceneObject*) {
    if (--left > 0) manager->LoadEffect("fx", next);
  };
  manager->LoadEffect("fx", next);
  EXPECT_EQ(left, 0);

  bool ended = false;
  // A hundred thousand steps complete at once, each within its own call. Waterfall must go on
  // without nesting them, or the stack would run out.
  core::Async::Waterfall(
      std::vector<std::string>(100000, "fx"),
      [&](const std::string& name, const core::Async::Callback& done) {
        manager->LoadEffect(name, [done](SceneObject*) { done(nullptr); });
      },
      [&](const core::Async::Error&) { ended = true; });
  EXPECT_TRUE(ended);
}

TEST_F(ResourceManagerTest, ScriptsLoadToo) {
  WriteTemplate("character", "Hero");
  engine::LuaState scripts;
  // The callback compares its argument with the global resource, which is assigned when
  // LoadResource returns. That works because the template is not loaded yet and the callback comes
  // in a later frame.
  scripts.DoString(R"(
    local manager = VTPackSystem.ResourceManager.Instance
    manager:LoadCharacter("Hero", function(hero) name = hero.name end)
    resource = manager:LoadResource("Hero", VTPackSystem.ResourceType.Character, function(loaded)
      same = loaded == resource and loaded.loadCompleted and loaded.mainObject ~= nil
    end))",
                   "test");
  Frames(3);
  // A known template comes without a resource.
  EXPECT_TRUE(scripts
                  .DoString(R"(
    local manager = VTPackSystem.ResourceManager.Instance
    local known = manager:LoadCharacter("Hero", function() end)
    return manager:LoadProgress(known) == 1 and not pcall(manager.CreateGameObject, manager, known))",
                            "test")
                  .at(0)
                  .ToBool());
  // Both globals were set by callbacks, so they also prove that script functions were called.
  EXPECT_EQ(scripts.Get("name").ToText(), "Hero");
  EXPECT_TRUE(scripts.Get("same").ToBool());
}

// One bundle is missing and the other holds a text where a record is expected. Only the text
// package yields something; neither callback for a record runs, and no start error is shown.
TEST_F(ResourceManagerTest, APackageThatIsMissingEndsNothing) {
  struct Failing final : TestGame {
    void ShowStartError(const std::string& message) override { ADD_FAILURE() << message; }
  } failing;
  Write("character/text.ab", {{ContentKind::Text, "text", "words"}});
  std::string text;
  for (const char* name : {"none", "text"}) {
    manager->LoadConfigPackage(name, ResourceType::Character, [&](const std::string& t) { text += t; });
    manager->LoadConfigBundle(name, ResourceType::Character, [&](ConfigHolder*) { text += "config"; });
    manager->LoadLuaBundle(name, ResourceType::Lua, [&](LuaHolder*) { text += "scripts"; });
  }
  Frames(3);
  EXPECT_EQ(text, "words");
}

TEST_F(ResourceManagerTest, StartsInOrderOrSaysWhyNot) {
  struct Starting final : TestGame {
    void ShowStartError(const std::string& message) override { steps += message + "|"; }
    // Throws while damaged, to show that an error from the game ends the start with a message and
    // not with an exception.
    void LoadProtos() override {
      if (damaged) throw std::runtime_error("damaged");
      steps += ConfigLoader::GetConfigFileContent("proto.dictionary") + "|";
    }
    void LoadBanks() override { steps += "banks|"; }
    // There are no French texts.
    std::string GetLanguage() override { return "fr"; }
    std::string GetDefaultLanguage() override { return "en"; }
    void InstallLocalization(const std::string& text) override { steps += text + "|"; }
    std::string steps;
    bool damaged = true;  // the message tables
  } starting;
  // The hook is static and refers to a local object, so it is cleared at the end of the test.
  LuaLoader::OnResourceInited = [&] { starting.steps += "scripts|"; };
  manager->GetSceneObject().AddComponent<LuaManager>();
  const auto start = [&] {
    // Each attempt is compared by itself: its text holds either the steps that were reached or the
    // message that ended it.
    starting.steps.clear();
    manager->Initialize();
    Frames(9);
    return starting.steps;
  };
  const LogCapture log;
  EXPECT_EQ(start(), "The start cannot go on: there is no \"Managers\" object|");
  // From here on, each attempt is given what the one before lacked, so the next message shows how
  // far the start has come.
  Write("managers.ab", {{ContentKind::Template, "Managers", R"({"name": "Managers"})"}});
  EXPECT_EQ(start(), "The start cannot go on: the bundle \"config\" is missing or damaged|");
  EXPECT_TRUE(world.Find("Managers"));
  // The entry "lost" names an asset that is not in the bundle. It must not keep the start from
  // using the other files.
  Write("config.ab", {{ContentKind::Record, "config", R"({"type": "VTPackSystem.ConfigHolder", "fields": {
                         "fileInfos": [
                           {"fileName": "proto.dictionary", "fileType": "Json", "content": {"asset": "a"}},
                           {"fileName": "lost", "fileType": "Csv", "content": {"asset": "lost"}},
                           {"fileName": "locales.en.loc", "fileType": "Txt", "content": {"asset": "b"}}]}})"},
                      {ContentKind::Text, "a", ConfigHolder::Scramble("[]")},
                      {ContentKind::Text, "b", ConfigHolder::Scramble("Hello")}});
  Write("lua64.ab", {{ContentKind::Record, "lua64", R"({"type": "VTPackSystem.LuaHolder"})"}});
  EXPECT_EQ(start(), "The start cannot go on: the message tables cannot be used: damaged|");
  starting.damaged = false;
  // The message tables come first, then the banks, the texts and last the scripts, which may rely
  // on what was set up before them.
  EXPECT_EQ(start(), "[]|banks|Hello|scripts|");
  ConfigLoader::Clear();
  LuaLoader::OnResourceInited = nullptr;
}

}  // namespace
}  // namespace VTPackSystem
