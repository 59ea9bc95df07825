/*
 * Drives the resource loader frame by frame over bundles written to a temporary folder. A request
 * is queued by LoadResource; a frame opens the bundles it depends on and its own, and once they
 * are finished the callbacks get the resource, which the tests note in calls. With atOnce switched
 * off a test decides through the opener when and in which order bundles finish. CheckUnusedBundles
 * then closes what nobody holds. The tests cover sharing, limits, failures, holding and dropping
 * along this path.
 */
#include <thread>

#include "engine/lua/LuaState.h"
#include "tests/VTPackSystem/BundleFixture.h"

namespace VTPackSystem {
namespace {

using engine::ContentKind;
using engine::Format;
using engine::LogCapture;
using testing::ElementsAre;

class ResourceLoaderTest : public BundleTest {
 protected:
  ResourceLoader& loader = manager->GetLoader();
  std::vector<std::string> calls;

  // The callback notes the name of the main object, or "none for" with the requested name if the
  // resource has no scene object. Thus calls shows both the order of the answers and whether they
  // succeeded.
  ResourcePtr Load(const std::string& name, ResourceType type = ResourceType::Character) {
    // The name is copied into the callback, as that may run frames later, when the argument is
    // gone.
    return loader.LoadResource(name, type, [&, name](const ResourcePtr& resource) {
      const auto* object = dynamic_cast<engine::SceneObject*>(resource->mainObject());
      calls.push_back(object ? object->GetName() : "none for " + name);
    });
  }
  size_t Errors(const LogCapture& log) {
    size_t errors = 0;
    // The comparison adds 1 for an error and 0 for other lines.
    for (const auto& line : log.Lines()) errors += line.level == engine::LogLevel::Error;
    return errors;
  }
};

TEST_F(ResourceLoaderTest, RequestsForOneNameShareOneLoad) {
  WriteTemplate("character", "Big Boss");
  const ResourcePtr first = Load("Big Boss");
  EXPECT_EQ(Load("Big Boss"), first);
  // An empty name gives no resource, and its callback does not run, neither here nor in the frames
  // below.
  EXPECT_EQ(Load(""), nullptr);
  EXPECT_THAT(calls, ElementsAre());
  Frames(3);
  EXPECT_THAT(calls, ElementsAre("Big Boss", "Big Boss"));
  Load("Big Boss");
  EXPECT_EQ(calls.size(), 3u) << "a complete resource calls back within the request";
  EXPECT_THAT(opener.opened, ElementsAre("big_boss"));
  // The count is still 0 after three requests: asking for a resource does not hold it, only Retain
  // does.
  EXPECT_EQ(first->ToString(),
            "VTPackSystem.Resource abName:big_boss.ab, refCount:0, isLoading:False,loadABCompleted:True, "
            "loadCompleted:True resType:Character");
}

TEST_F(ResourceLoaderTest, ScriptsOpenAndCloseBundlesThemselves) {
  WriteTemplate("character", "hero");
  WriteTemplate("character", "other");
  Write("scene/arena.ab", {{engine::ContentKind::Scene, "arena", "{}"}});
  engine::Registry::Add<engine::SceneObject>();
  engine::LuaState lua;
  const auto set = [&](const char* name, const engine::Value& value) {
    lua.Get("_G").As<engine::ScriptTable>()->Set(name, value);
  };
  set("owner", engine::Value::Of(&world.CreateObject("owner")));
  const auto run = [&](const char* script) { lua.DoString(script, "=test"); };
  set("hero", engine::Value::Of(Load("hero")));
  set("arena", engine::Value::Of(Load("arena", ResourceType::Scene)));
  // Before the loader itself gets to it.
  run("hero:LoadBundle() assert(hero.isLoading)");
  // LoadBundle opens the file within the call, before any frame has run.
  EXPECT_THAT(opener.opened, ElementsAre("hero"));
  Frames(3);
  EXPECT_THAT(calls, testing::Contains("hero"));
  // Closing the bundle leaves the main object usable. Dispose goes further: it clears the
  // references and the completed state.
  run(R"(
    hero:Retain(owner)
    assert(#hero.references == 1 and hero.references[0] == owner)
    assert(arena.scene.name == "arena" and arena.scene.isLoaded)
    hero:UnloadBundle()
    assert(hero.mainObject.name == "hero")
    hero:Dispose()
    assert(#hero.references == 0 and not hero.loadCompleted))");
  // Whoever asks now gets a new one.
  Load("hero");
  Frames(3);
  // The three are hero, arena and the second hero. The loader did not open the first hero again
  // after the script had done so.
  EXPECT_EQ(opener.opened.size(), 3u);
  EXPECT_EQ(calls.back(), "hero");

  set("hero", engine::Value::Of(Load("third")));
  set("path", engine::Value::Of(PathOf("character/other.ab").string()));
  // A path given here takes the place of the one that follows from the name, so the resource
  // "third" ends up with the object from other.ab.
  run("hero:LoadBundle(path)");
  Frames(3);
  EXPECT_EQ(calls.back(), "other");
}

// Of 150 requests 100 are opened. The two that finish free two places, which makes 102 opened and
// leaves 48 waiting.
TEST_F(ResourceLoaderTest, AHundredLoadsRunAtATime) {
  opener.atOnce = false;
  for (int i = 0; i < 150; ++i) WriteTemplate("effect", Format("fx{0}", i));
  for (int i = 0; i < 150; ++i) Load(Format("fx{0}", i), ResourceType::Effect);
  Frames(3);
  EXPECT_EQ(opener.opened.size(), 100u);
  for (const char* name : {"fx0", "fx7"}) opener.Finish(name);
  Frames(3);
  EXPECT_THAT(calls, ElementsAre("fx0", "fx7"));
  EXPECT_EQ(opener.opened.size(), 102u);
  EXPECT_TRUE(loader.HaveLoadBundleRequest());
}

// Each callback asks for the next effect, so five loads, fx0 to fx4, depend on each other in turn.
// They must end within a single frame, or a long chain would cost one frame or more per link.
TEST_F(ResourceLoaderTest, LoadsThatFollowEachOtherShareAFrame) {
  std::function<void(int)> load = [&](int link) {
    calls.push_back(std::to_string(link));
    if (link == 5) return;
    // The file is written just before the request that needs it, so no link can be loaded ahead of
    // its turn.
    WriteTemplate("effect", Format("fx{0}", link));
    loader.LoadResource(Format("fx{0}", link), ResourceType::Effect,
                        [&, link](const ResourcePtr&) { load(link + 1); });
  };
  load(0);
  world.Frame(10);
  EXPECT_THAT(calls, ElementsAre("0", "1", "2", "3", "4", "5"));
}

TEST_F(ResourceLoaderTest, WhatFollowsALongLoadSharesItsFrame) {
  for (const char* name : {"scene", "fighter"}) WriteTemplate("effect", name);
  loader.LoadResource("scene", ResourceType::Effect, [&](const ResourcePtr&) {
    // The time a callback takes must not use up what the loader allows itself for loading in this
    // frame; otherwise the fighter would come a frame later.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    loader.LoadResource("fighter", ResourceType::Effect,
                        [&](const ResourcePtr&) { calls.push_back("fighter"); });
  });
  world.Frame(0);
  EXPECT_THAT(calls, ElementsAre("fighter"));
}

// The bundle is never finished, so the frame can only end because the loader stops waiting. A
// frame that reports ten seconds must not make it wait that long in real time, hence the
// measurement with a steady clock.
TEST_F(ResourceLoaderTest, TheFirstFrameAfterAPauseDoesNotWaitForAllLoads) {
  opener.atOnce = false;
  world.GetTime().longestDelta = 0.1f;
  Load("hero");
  const auto begin = std::chrono::steady_clock::now();
  world.Frame(10);
  EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(3));
}

TEST_F(ResourceLoaderTest, CompletesWithTheLastOfItsBundles) {
  WriteManifest("character", R"({"hero.ab": ["arm.ab", "leg.ab"], "foe.ab": ["arm.ab"]})");
  for (const char* name : {"hero", "foe", "arm", "leg"}) WriteTemplate("character", name);
  opener.atOnce = false;
  const ResourcePtr hero = Load("hero");
  const ResourcePtr foe = Load("foe");
  Frames(2);
  // Dependencies are opened before the bundle that needs them, and arm just once although both
  // need it.
  EXPECT_THAT(opener.opened, ElementsAre("arm", "leg", "hero", "foe"));
  opener.requests["hero"]->progress = 0.5f;
  opener.requests["leg"]->progress = 1;
  EXPECT_EQ(hero->LoadProgress(), 0.5f);
  opener.Finish("hero");
  opener.Finish("arm");
  Frames(2);
  // Hero still lacks leg, and foe lacks its own bundle, so neither may call back yet.
  EXPECT_THAT(calls, ElementsAre());
  opener.Finish("foe");
  opener.Finish("leg");
  Frames(2);
  EXPECT_EQ(calls.size(), 2u);
  EXPECT_EQ(hero->LoadProgress(), 1);

  // The shared one goes with the last that needs it.
  foe->Retain();
  loader.CheckUnusedBundles();
  EXPECT_FALSE(hero->loadCompleted);
  // The opener's map holds one share of the request. A second share means that the loader still
  // keeps the bundle.
  const auto isOpen = [&](const char* name) { return opener.requests[name].use_count() > 1; };
  EXPECT_FALSE(isOpen("leg"));
  EXPECT_TRUE(isOpen("arm"));
  foe->Release();
  loader.CheckUnusedBundles();
  EXPECT_FALSE(isOpen("arm"));
}

// A call closes at most twenty: 30 become 10. While a request is queued nothing is closed, since
// it may need one of these bundles.
TEST_F(ResourceLoaderTest, ClosesTwentyUnusedBundlesACallAndNoneWhileALoadWaits) {
  std::vector<ResourcePtr> loaded;
  for (int i = 0; i < 30; ++i) {
    WriteTemplate("effect", Format("fx{0}", i));
    loaded.push_back(Load(Format("fx{0}", i), ResourceType::Effect));
  }
  Frames(3);
  const auto left = [&] {
    return std::ranges::count(loaded, true, [](auto& r) { return r->loadCompleted; });
  };
  EXPECT_EQ(left(), 30);
  Load("later");
  loader.CheckUnusedBundles();
  EXPECT_EQ(left(), 30);
  Frames(3);
  loader.CheckUnusedBundles();
  EXPECT_EQ(left(), 10);
  // Six frames of one second pass the five-second interval once, which is enough for the remaining
  // ten.
  for (int i = 0; i < 6; ++i) world.Frame(1);
  EXPECT_EQ(left(), 0) << "every five seconds it looks again";
}

TEST_F(ResourceLoaderTest, WhatIsHeldStays) {
  WriteTemplate("character", "Hero");
  const ResourcePtr hero = Load("Hero");
  Frames(3);
  engine::SceneObject& owner = world.CreateObject("owner");
  hero->Retain(&owner);
  // The same owner counts once, however often it retains.
  hero->Retain(&owner);
  EXPECT_EQ(hero->UpdateReference(), 1);
  EXPECT_THROW(hero->Retain(nullptr), std::invalid_argument);
  // A Release without an earlier Retain() leaves the count at 0. Below zero, a later Retain would
  // fail to hold the resource.
  hero->Release();
  EXPECT_EQ(hero->refCount, 0);
  loader.CheckUnusedBundles();
  EXPECT_TRUE(hero->mainObject());
  // An owner need not release: once it is destroyed, its reference no longer counts.
  world.Destroy(owner);
  loader.CheckUnusedBundles();
  EXPECT_FALSE(hero->loadCompleted);
  // A closed resource is not revived; the next request gets a new one.
  EXPECT_NE(Load("Hero"), hero);
}

// A second name for the same bundle works on the first one's file.
TEST_F(ResourceLoaderTest, ABundleStaysForWhoeverUsesItThroughAnother) {
  // Hero's load opens arm as a dependency, and the resource arm then uses that same open file, so
  // just two files are opened. Holding arm keeps the file open even when hero, which opened it, is
  // closed.
  WriteManifest("character", R"({"hero.ab": ["arm.ab"]})");
  WriteTemplate("character", "hero");
  WriteTemplate("character", "arm");
  const ResourcePtr hero = Load("hero");
  const ResourcePtr arm = Load("arm");
  Frames(3);
  EXPECT_THAT(calls, testing::UnorderedElementsAre("hero", "arm"));
  EXPECT_THAT(opener.opened, ElementsAre("arm", "hero"));
  arm->Retain();
  loader.CheckUnusedBundles();
  EXPECT_FALSE(hero->loadCompleted);
  EXPECT_TRUE(arm->loadCompleted);
  EXPECT_TRUE(arm->mainObject());
}

TEST_F(ResourceLoaderTest, AFailureIsOneErrorAndTheNextRequestTriesAgain) {
  WriteManifest("character", R"({"hero.ab": ["arm.ab"]})");
  WriteTemplate("character", "hero");
  // The intact bytes serve to cut a damaged version and later to repair the file.
  const std::string whole = engine::ReadFile(PathOf("character/hero.ab"));
  const std::pair<const char*, std::string> cases[] = {
      {"missing", ""},
      {"cut off", whole.substr(0, whole.size() - 3)},
      {"no template", MakeBundle(std::vector<BundleAsset>{{ContentKind::Template, "hero", "{]"}})},
      {"empty", MakeBundle({})}};
  WriteTemplate("character", "arm");
  for (const auto& [what, bytes] : cases) {
    calls.clear();
    std::filesystem::remove(PathOf("character/hero.ab"));
    // Empty bytes stand for a file that does not exist.
    if (!bytes.empty()) WriteBytes("character/hero.ab", bytes);
    const LogCapture log;
    const ResourcePtr broken = Load("hero");
    Frames(3);
    EXPECT_EQ(broken->mainObject(), nullptr);
    // The damage can show at several stages, when opening, reading or looking for the object, yet
    // it must be reported once.
    EXPECT_EQ(Errors(log), 1u) << what;
    EXPECT_THAT(calls, ElementsAre("none for hero")) << what;

    WriteBytes("character/hero.ab", whole);
    Load("hero");
    Frames(3);
    EXPECT_THAT(calls, ElementsAre("none for hero", "hero")) << what;
    // Hero, its dependency and the template must be gone before the next case, or that would be
    // answered from memory and not from the damaged file.
    for (int i = 0; i < 3; ++i) loader.CheckUnusedBundles();
    loader.GetAssets().GetContent().UnloadUnused();
  }
}

// There is no arm.ab. Hero comes nevertheless, and foe makes the loader try arm a second time
// instead of remembering the failure.
TEST_F(ResourceLoaderTest, FailedDependenciesAndManifestsAreTriedAgainToo) {
  WriteManifest("character", R"({"hero.ab": ["arm.ab"], "foe.ab": ["arm.ab"]})");
  WriteTemplate("character", "hero");
  WriteTemplate("character", "foe");
  Load("hero");
  Frames(3);
  EXPECT_THAT(calls, ElementsAre("hero"));
  Load("foe");
  Frames(3);
  EXPECT_EQ(std::ranges::count(opener.opened, "arm"), 2);

  // These bytes cannot be read as a bundle. Without a manifest the request is answered at once,
  // with a resource but no object, and the manifest is read again for the next request.
  WriteBytes("effect/effect", "VTBundle");
  WriteTemplate("effect", "fx");
  const LogCapture log;
  EXPECT_TRUE(Load("fx", ResourceType::Effect));
  EXPECT_EQ(calls.back(), "none for fx");
  EXPECT_EQ(Errors(log), 1u);
  WriteManifest("effect", "{}");
  Load("fx", ResourceType::Effect);
  Frames(3);
  EXPECT_EQ(calls.back(), "fx");
}

// The manifest in use was read for hero. When a downloaded one appears, foe must follow that and
// open arm first.
TEST_F(ResourceLoaderTest, AnUpdateBringsItsOwnManifest) {
  WriteTemplate("character", "hero");
  WriteTemplate("character", "foe");
  Load("hero");
  ResourcePathUtil::streamingVersionNewer = [] { return false; };
  WriteManifest("character", R"({"foe.ab": ["arm.ab"]})");
  const auto downloaded = folders.persistentData / "android/character";
  std::filesystem::create_directories(downloaded);
  // The helpers write to the shipped folder, so the new manifest is written there and moved.
  std::filesystem::rename(PathOf("character/character"), downloaded / "character");
  Load("foe");
  Frames(3);
  EXPECT_THAT(opener.opened, ElementsAre("hero", "arm", "foe"));
}

// The version file is removed only if the damaged manifest is a downloaded one. A shipped one
// cannot be mended by a download, so the file survives the first request.
TEST_F(ResourceLoaderTest, ADamagedDownloadedManifestMakesTheNextUpdateCheckAllFiles) {
  const auto version = folders.persistentData / "version.xml";
  const auto downloaded = folders.persistentData / "android/effect/effect";
  ResourcePathUtil::streamingVersionNewer = [] { return false; };
  WriteTemplate("effect", "fx");
  engine::WriteFile(version, "");
  const LogCapture quiet;
  WriteBytes("effect/effect", "VTBundle");
  Load("fx", ResourceType::Effect);
  EXPECT_TRUE(std::filesystem::exists(version));  // the damaged manifest was shipped
  engine::WriteFile(downloaded, "VTBundle");
  Load("fx", ResourceType::Effect);
  EXPECT_FALSE(std::filesystem::exists(version));
}

// The first callback throws. The error goes to the log, and the second callback for the same
// resource still runs.
TEST_F(ResourceLoaderTest, AnErrorInOneCallbackLeavesTheOthers) {
  WriteTemplate("character", "hero");
  loader.LoadResource("hero", ResourceType::Character,
                      [](const ResourcePtr&) { throw std::runtime_error("mine"); });
  Load("hero");
  const LogCapture log;
  Frames(3);
  EXPECT_TRUE(log.Contains("mine"));
  EXPECT_THAT(calls, ElementsAre("hero"));
}

TEST_F(ResourceLoaderTest, ScenesStandBesideTheOthersUntilTheyAreCleared) {
  Write("scene/fight.ab", {{ContentKind::Scene, "fight", R"({"objects": [{"name": "Room"}]})"}});
  Write("scene/empty.ab", {{ContentKind::Text, "empty", "no scene"}});
  Write("scene/bad.ab", {{ContentKind::Scene, "bad", "{"}});
  std::vector<ResourcePtr> loaded;
  const auto load = [&](const char* name) {
    manager->LoadScene(name, [&](const ResourcePtr& resource) { loaded.push_back(resource); });
    Frames(3);
  };
  load("fight");
  ASSERT_EQ(loaded.size(), 1u);
  EXPECT_EQ(loaded[0]->scene(), world.FindScene("fight"));
  EXPECT_TRUE(world.Find("Room"));
  // A bundle without a scene and a scene that cannot be parsed both call back, but do not count as
  // complete. The list then holds fight, empty, bad and the second empty.
  load("empty");
  load("bad");
  load("empty");
  ASSERT_EQ(loaded.size(), 4u);
  EXPECT_NE(loaded[3], loaded[1]) << "a later request tries again";
  EXPECT_FALSE(loaded[1]->SceneLoadComplete());
  EXPECT_FALSE(loaded[2]->SceneLoadComplete());

  // Clearing removes the objects of the scene, and the next load gives a new resource with a new
  // room.
  manager->ClearScene(loaded[0]);
  EXPECT_FALSE(world.Find("Room"));
  load("fight");
  EXPECT_TRUE(world.Find("Room"));
  EXPECT_NE(loaded[4], loaded[0]);
}

// A load that is dropped gives its place to the next.
TEST_F(ResourceLoaderTest, AResourceMayBeClearedWhileItLoads) {
  opener.atOnce = false;
  const ResourcePtr scene = Load("fight", ResourceType::Scene);
  // These frames let the load begin, so that it occupies one of the hundred places when it is
  // dropped.
  Frames(2);
  manager->ClearScene(scene);
  Frames(2);
  opener.Finish("fight");
  Frames(2);
  EXPECT_THAT(calls, ElementsAre());
  // If the dropped scene still had its place, 99 of these would begin and one would wait. That
  // none waits shows the place was given back.
  for (int i = 0; i < 100; ++i) Load(Format("fx{0}", i), ResourceType::Effect);
  Frames(2);
  EXPECT_FALSE(loader.HaveLoadBundleRequest());
}

// A page drops what it no longer shows, while a room loads the same.
TEST_F(ResourceLoaderTest, ADroppedLoadComesForTheOthersThatWaitForItsBundle) {
  WriteManifest("character", R"({"hero.ab": ["arm.ab"]})");
  WriteTemplate("character", "hero");
  WriteTemplate("character", "arm");
  const auto finish = [&](const char* name) {
    opener.Finish(name);
    Frames(2);
  };
  const auto drop = [&](const ResourcePtr& resource) { manager->ClearScene(resource); };
  opener.atOnce = false;
  // Dropping takes a different course for a request still in the queue and for one whose bundle is
  // being opened, so both are tried.
  for (const bool hasBegun : {false, true}) {
    calls.clear();
    const ResourcePtr arm = Load("arm");
    Load("hero");
    if (hasBegun) Frames(2);
    // Arm is dropped as a resource but is still a dependency of hero, whose load must complete.
    drop(arm);
    Frames(2);
    finish("arm");
    finish("hero");
    EXPECT_THAT(calls, ElementsAre("hero")) << "its dependency was dropped as a resource";

    // Two of the three requests below have a callback, and these two count. One drop leaves both
    // callbacks to run; two drops end the load, and nobody is called.
    for (const int dropped : {2, 1}) {
      for (int i = 0; i < 3; ++i) loader.CheckUnusedBundles();
      calls.clear();
      manager->LoadCharacter("arm", TemplateLoaded());
      Load("arm");
      const ResourcePtr shared = Load("arm");
      if (hasBegun) Frames(2);
      for (int i = 0; i < dropped; ++i) drop(shared);
      Frames(2);
      finish("arm");
      EXPECT_EQ(calls.size(), dropped == 2 ? 0u : 2u) << "the last one ends the load";
      EXPECT_EQ(shared->loadCompleted, dropped != 2);
    }
    for (int i = 0; i < 3; ++i) loader.CheckUnusedBundles();
  }

  calls.clear();
  // The first handler drops the resource while the second still waits for its answer. The bundle
  // is finished twice in case the drop has it opened again, and the second handler must be called
  // exactly once.
  loader.LoadResource("arm", ResourceType::Character, drop);
  Load("arm");
  Frames(2);
  finish("arm");
  finish("arm");
  EXPECT_THAT(calls, ElementsAre("arm")) << "an earlier handler dropped it";
}

}  // namespace
}  // namespace VTPackSystem
