// A client with shipped and downloaded content, and a patch server that can give wrong answers.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <mutex>

#include "VTPackSystem/AssetBundle.h"
#include "VTPackSystem/ResourcePathUtil.h"
#include "engine/Folders.h"
#include "engine/Preferences.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "launcher/Types.h"
#include "launcher/publish/Publish.h"
#include "launcher/update/PatchServer.h"
#include "launcher/update/ResourceUpdater.h"
#include "tests/support/HttpServer.h"
#include "tests/support/PatchFiles.h"
#include "tests/support/TestFolder.h"

// Gives an update test a folder of its own with shipped content, an empty place for downloads and
// a local patch server. Ship and Serve publish a named version, a Client then runs the updater
// against the server frame by frame, and ExpectVersion reads back what the bundles now resolve to.
// Engine services and static launcher settings are replaced while the fixture lives, so two of
// them cannot overlap. Requests pass through Answer, which shares lie and the list of asked paths
// with the test.
class UpdateFixture : public testing::Test {
 protected:
  using Path = std::filesystem::path;
  using Files = std::map<std::string, std::string>;
  // Gives another answer than the file; an empty one for the file after all.
  using Lie = std::function<std::string(const std::string& path, const std::string& request)>;

  UpdateFixture() {
    launcher::RegisterTypes();
    // The switch is static and would outlive the fixture, so the destructor turns it off again.
    launcher::PatchServer::allowPlainHttp = true;
    folders_.shippedAssets = folder_.path / "shipped";
    folders_.persistentData = folder_.path / "data";
    folders_.preferences = folder_.path / "preferences";
    std::filesystem::create_directories(folders_.persistentData);
  }
  ~UpdateFixture() override { launcher::PatchServer::allowPlainHttp = false; }

  // Every version has one bundle and one scene of its own, and one bundle that never changes.
  static Files MakeVersion(const std::string& name) {
    // The name doubles as content, so a file tells which version it came from: version "2" has
    // android/new/2.ab holding "2" and a fight scene holding "fight2". The space in "a b.ab"
    // brings in a path that has to be escaped in a request.
    return {{"android/ui/same.ab", "same"},
            {"android/ui/a b.ab", name},
            {"android/new/" + name + ".ab", name},
            {"android/scene/fight.ab", "fight" + name}};
  }
  static void Write(const Path& folder, const Files& files, const launcher::Release& release) {
    // Files of the previous version would otherwise stay beside the new ones, such as
    // android/new/1.ab in version 2. Publish comes last, when the content is in place.
    std::filesystem::remove_all(folder);
    for (const auto& [name, content] : files) engine::WriteFile(folder / name, content);
    launcher::Publish(folder, release);
  }
  void Ship(const std::string& name, const std::string& time) {
    Write(folders_.shippedAssets, MakeVersion(name), {.TimeStamp = time});
  }
  void Serve(const std::string& name, const std::string& time) {
    Write(folder_.path / "server", MakeVersion(name), {.TimeStamp = time});
  }

  // What a bundle would be opened from now.
  std::string Read(const std::string& bundle) const {
    return engine::ReadFile(VTPackSystem::ResourcePathUtil::GetResPath(bundle));
  }
  // That everything is of this version.
  void ExpectVersion(const std::string& name) const {
    // sizeof counts the closing null, hence the minus one: eight characters go, and
    // android/ui/same.ab is read as ui/same.ab.
    for (const auto& [file, content] : MakeVersion(name))
      EXPECT_EQ(Read(file.substr(sizeof("android/") - 1)), content) << file;
  }

  // A start of the program, up to its hot update.
  struct Client {
    explicit Client(const std::string& url) {
      auto& updater = world.CreateObject("updater").AddComponent<VTPackSystem::ResourceUpdater>();
      // The handler is static and holds this client's address, so two clients cannot listen at
      // once, and the destructor clears it before states is destroyed.
      VTPackSystem::ResourceUpdater::onState = [this](launcher::UpdateState state) {
        states.push_back(state);
      };
      Await(updater.StartRoutine(updater.InitAsync()));
      updater.SetRemoteUrl(url);
    }
    ~Client() { VTPackSystem::ResourceUpdater::onState = nullptr; }

    void Await(const engine::RoutineHandle& routine) {
      while (routine.IsRunning()) Frame();
    }
    void Frame() {
      // The world gets a tenth of a second while little more than a millisecond really passes, so
      // timed waits go by quickly and other threads still get their turn.
      world.Frame(0.1);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    VTPackSystem::VersionCheckResult Check() {
      std::optional<VTPackSystem::VersionCheckResult> result;
      // The callback writes into locals of this call, so the loop below may not return before it
      // has come.
      Updater().StartCheckBuildVersion([&](VTPackSystem::VersionCheckResult r, int64_t total) {
        result = r;
        size = total;
      });
      while (!result) Frame();
      return *result;
    }
    // The state that it ends in.
    launcher::UpdateState Update() {
      // Check as a result means that no update was started.
      if (Check() != VTPackSystem::VersionCheckResult::HasNewPatch) return launcher::UpdateState::Check;
      // An end state left from before would stop the loop below before this update has reported
      // anything.
      states.clear();
      Updater().StartUpdate();
      while (states.empty() || (states.back() != launcher::UpdateState::Completed &&
                                states.back() != launcher::UpdateState::CheckVersionFailed &&
                                states.back() != launcher::UpdateState::CheckSumFailed))
        Frame();
      return states.back();
    }
    VTPackSystem::ResourceUpdater& Updater() const { return *VTPackSystem::ResourceUpdater::Instance; }

    engine::World world;
    std::vector<launcher::UpdateState> states;
    int64_t size = 0;
  };

  std::string Answer(const std::string& request) {
    std::string path = HttpServer::Path(request);
    // The query is cut off, so lie and WasAsked see bare paths. Without a question mark find gives
    // npos and the path stays whole.
    path = path.substr(0, path.find('?'));
    {
      // The lock ends before lie is called: the mutex is not recursive, so a lie that calls
      // WasAsked would otherwise block itself.
      const std::scoped_lock lock(mutex_);
      asked_.push_back(path);
    }
    if (lie) {
      if (std::string answer = lie(path, request); !answer.empty()) return answer;
    }
    return AnswerFile(folder_.path / "server", request);
  }
  bool WasAsked(const std::string& path) {
    const std::scoped_lock lock(mutex_);
    return std::ranges::find(asked_, path) != asked_.end();
  }

  TestFolder folder_;
  engine::Folders folders_;
  engine::ServiceStandIn<engine::Folders> standIn_{folders_};
  engine::Preferences preferences_{folder_.path / "preferences.json"};
  engine::ServiceStandIn<engine::Preferences> preferencesIn_{preferences_};
  Lie lie;
  std::mutex mutex_;
  std::vector<std::string> asked_;
  // Declared last, so that it is built after and destroyed before the members that Answer uses.
  HttpServer server_{[this](const std::string& request) { return Answer(request); }};
};
