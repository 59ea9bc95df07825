// A world with a resource manager and a folder of bundles. Bundles are opened at once, or only when the
// test allows it.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "VTPackSystem/GameServices.h"
#include "VTPackSystem/ResourceManager.h"
#include "VTPackSystem/ResourcePathUtil.h"
#include "VTPackSystem/Types.h"
#include "engine/Folders.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "tests/support/TestFolder.h"

namespace VTPackSystem {

// Replaces the opener of the game for a test. Open records the call and hands out a request; with
// atOnce it is finished before Open returns, otherwise it stays pending until the test calls
// Finish with its name. The maps keep a share of each request, so a test can set its progress or
// count who else holds it.
class TestOpener : public BundleOpener {
 public:
  std::shared_ptr<BundleRequest> Open(std::string path) override {
    // The key is the file name without folder and ending: "character/hero.ab" becomes "hero".
    // Opening the same name again replaces the older request, and Finish then works on the newer
    // one, while opened keeps both entries.
    const std::string name = std::filesystem::path(path).stem().string();
    opened.push_back(name);
    const auto request = requests[name] = std::make_shared<BundleRequest>();
    paths[name] = path;
    // Finish looks the name up in both maps, so they must be filled before this.
    if (atOnce) Finish(name);
    return request;
  }
  void Finish(const std::string& name) {
    // A name that was not opened before throws std::out_of_range here.
    BundleRequest& request = *requests.at(name);
    try {
      request.bundle = AssetBundle::Open(paths.at(name));
    } catch (const BundleError& error) {
      engine::Log::Error("{0}", error.what());
    }
    // A bundle that cannot be opened also counts as finished. The loader then sees a request that
    // is done but got no bundle, with one error in the log.
    request.progress = 1;
    request.done = true;
  }
  bool atOnce = true;
  std::vector<std::string> opened;
  std::map<std::string, std::shared_ptr<BundleRequest>> requests;
  std::map<std::string, std::string> paths;
};

// Stands in for the parts of the game that the resource manager needs.
class TestGame : public GameServices {
 public:
  // The newest game is the current one. A test that declares its own TestGame thereby takes the
  // place of the fixture's, and the end of either leaves no current game.
  TestGame() { current = this; }
  ~TestGame() override { current = nullptr; }
  std::shared_ptr<void> PauseBattle() override { return battleRuns ? battle_ : nullptr; }
  engine::Transform* GetSceneRoot() override { return room ? &room->GetTransform() : nullptr; }

  bool battleRuns = false;
  // One share belongs to battle_ itself. If two loads hold the pause, use_count is 3 and the
  // result is 2.
  int64_t CountPauses() const { return battle_.use_count() - 1; }
  engine::Ref<engine::SceneObject> room;

 private:
  std::shared_ptr<int> battle_ = std::make_shared<int>();
};

// Bundles with templates that are still unloaded when a running battle needs them. Each type of resource
// has its own folder.
class BattleBundles {
 public:
  // The members, with both replaced services, are constructed before this body runs, so the
  // manager added here already finds them.
  explicit BattleBundles(engine::World& world) {
    RegisterTypes();
    folders_.shippedAssets = folder_.path / "shipped";
    folders_.persistentData = folder_.path / "downloaded";
    world.CreateObject("GameManager").AddComponent<ResourceManager>();
    game.battleRuns = true;
  }
  // The path rules are static and would otherwise reach the next test.
  ~BattleBundles() { ResourcePathUtil::Reset(); }

  // Writes two files into the folder of the type: a manifest named like the folder, which lists no
  // dependencies, and the bundle with the template. Then it hands Init a configuration with the
  // rule for this one type.
  void Add(ResourceType type, const std::string& name, const std::string& json) {
    ResourceConfigData rule;
    rule.resType = type;
    rule.bundleFolder = engine::TypeOf<ResourceType>().EnumToName(static_cast<int64_t>(type));
    Write(rule.bundleFolder + "/" + rule.bundleFolder,
          {engine::ContentKind::Text, "AssetBundleManifest", "{}"});
    Write(rule.bundleFolder + "/" + ResourcePathUtil::GetResAssetBundleName(name),
          {engine::ContentKind::Template, name, json});
    ResourceConfig config;
    config.configs = {rule};
    ResourcePathUtil::Init(config);
  }

  TestGame game;

 private:
  void Write(const std::string& file, const BundleAsset& asset) const {
    engine::WriteFile(folders_.shippedAssets / "android" / file, MakeBundle({&asset, 1}));
  }

  // Members are destroyed in reverse order, so each replacement ends before the object it puts
  // forward, and the folder on disk goes last.
  TestFolder folder_;
  engine::Folders folders_;
  const engine::ServiceStandIn<engine::Folders> replaceFolders_{folders_};
  TestOpener opener_;
  const engine::ServiceStandIn<BundleOpener> replaceOpener_{opener_};
};

class BundleTest : public testing::Test {
 protected:
  BundleTest() {
    RegisterTypes();
    folders.shippedAssets = folder.path / "shipped";
    folders.persistentData = folder.path / "persistent";
    ResourceConfig config;
    for (const auto& [type, name] : {std::pair(ResourceType::Character, "character"),
                                     {ResourceType::Effect, "effect"},
                                     {ResourceType::UI, "ui"},
                                     {ResourceType::Scene, "scene"}}) {
      ResourceConfigData rule;
      rule.resType = type;
      rule.bundleFolder = name;
      config.configs.push_back(rule);
      // The manifest bundle has the name of its folder, such as "character/character". An empty
      // object means that no bundle depends on another.
      WriteManifest(name, "{}");
    }
    ResourcePathUtil::Init(config);
    manager = &world.CreateObject("GameManager").AddComponent<ResourceManager>();
    Frames(1);  // with its first look for bundles that nobody holds
  }
  ~BundleTest() override {
    ResourcePathUtil::Reset();
    // Some tests set this static hook; left in place, it would change which files later tests
    // read.
    ResourcePathUtil::streamingVersionNewer = nullptr;
  }

  std::filesystem::path PathOf(const std::string& relative) const {
    return folders.shippedAssets / "android" / relative;
  }
  void Write(const std::string& relative, std::vector<BundleAsset> assets) const {
    WriteBytes(relative, MakeBundle(assets));
  }
  void WriteBytes(const std::string& relative, const std::string& bytes) const {
    engine::WriteFile(PathOf(relative), bytes);
  }
  void WriteManifest(const std::string& name, const std::string& json) const {
    Write(name + "/" + name, {{engine::ContentKind::Text, "AssetBundleManifest", json}});
  }
  // A bundle with one plain template.
  void WriteTemplate(const std::string& type, const std::string& name) const {
    // The bundle name is derived from the template's name, which itself stays as it is: "Big Boss"
    // is stored in big_boss.ab.
    Write(type + "/" + ResourcePathUtil::GetResAssetBundleName(name),
          {{engine::ContentKind::Template, name, "{\"name\": \"" + name + "\"}"}});
  }
  void Frames(int count) {
    // Three frames are 0.06 seconds, far from the five seconds after which the manager looks for
    // unused bundles by itself.
    for (int i = 0; i < count; ++i) world.Frame(0.02);
  }

  // The world is declared after the services, the opener and the game, so it is destroyed first
  // and its components can still use them.
  TestFolder folder;
  engine::Folders folders;
  const engine::ServiceStandIn<engine::Folders> replaceFolders{folders};
  TestOpener opener;
  const engine::ServiceStandIn<BundleOpener> replaceOpener{opener};
  TestGame game;
  engine::World world;
  engine::Ref<ResourceManager> manager;
};

}  // namespace VTPackSystem
