#include "launcher/LauncherManager.h"

#include "VTPackSystem/GameServices.h"
#include "VTPackSystem/ResourceManager.h"
#include "VTPackSystem/Types.h"
#include "engine/lua/LuaState.h"
#include "launcher/GameInterface.h"
#include "launcher/HostServices.h"
#include "launcher/ServerQuery.h"
#include "launcher/identity/AppData.h"
#include "launcher/identity/Const.h"
#include "launcher/identity/GameConfig.h"
#include "tests/launcher/UpdateFixture.h"

namespace {

using engine::Json;
using testing::ElementsAre;

// The launcher from its start, and a configuration server whose answers the test sets.
class LauncherTest : public UpdateFixture, launcher::GameInterface, VTPackSystem::GameServices {
 protected:
  LauncherTest() {
    VTPackSystem::RegisterTypes();
    Ship("v1", "100");
    launcher::GameInterface::current = this;
    GameServices::current = this;
    lie = [this](const std::string& path, const std::string&) {
      if (!path.starts_with("/config")) return std::string();
      return path.starts_with("/config1") ? firstAnswer_ : HttpServer::Reply("200 OK", config_);
    };
    launcher::Const::serverConfig = {};
  }
  ~LauncherTest() override {
    launcher::GameInterface::current = nullptr;
    launcher::HostServices::current = nullptr;
    GameServices::current = nullptr;
  }

  void LoadScreen(const std::string&, const std::function<void(engine::SceneObject*)>& loaded) override {
    loaded(&engine::Service<engine::World>().CreateObject("screen"));
    screen_ = true;
  }
  void ShowStartError(const std::string& message) override { startError_ = message; }
  void WriteAppData(const std::string& text) { engine::WriteFile(folders_.shippedAssets / "app.dat", text); }
  void AskServers() {
    WriteAppData("requestChannelAPIUrl: true\nchannelAPIUrls: [\"" + server_.Url("/config1/") + "\", \"" +
                 server_.Url("/config2") + "\"]");
  }
  void SetConfig(Json config) {
    config.Members().Set("fileServerUrl", server_.Url(""));
    config_ = config.Write();
  }

  launcher::LauncherManager& Start() {
    world_.emplace();
    auto& object = world_->CreateObject("GameManager");
    object.AddComponent<VTPackSystem::ResourceUpdater>();
    auto& launcher = object.AddComponent<launcher::LauncherManager>();
    launcher.onUpdateState.Add([this](launcher::UpdateState state, const std::string& text) {
      states_.push_back(NameOf(state) + (text.empty() ? "" : " " + text));
    });
    launcher.Init([this] { ++launches_; });
    return launcher;
  }
  // Until it asks the player or is done.
  std::string Run() {
    launcher::LauncherManager& launcher = Start();
    RunUntil([&] { return screen_ || !startError_.empty(); });
    if (screen_) launcher.FetchServerConfig();
    RunUntil([&] {
      const std::string& last = states_.empty() ? startError_ : states_.back();
      for (const char* end :
           {"Completed", "CheckVersionFailed", "CheckSumFailed", "Prepare", "HasNew", "Force", "The"}) {
        if (last.starts_with(end) && !(last.starts_with("Prepare") && launcher::Const::AutoDownloadUpdatezip))
          return true;
      }
      return false;
    });
    return states_.empty() ? startError_ : states_.back();
  }
  template <class F>
  void RunUntil(F&& done) {
    while (!done()) {
      world_->Frame(0.1);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }

  std::string config_;
  std::string firstAnswer_ = HttpServer::Reply("200 OK", R"({"code": 500})");
  std::optional<engine::World> world_;
  std::vector<std::string> states_;
  std::string startError_;
  bool screen_ = false;
  int launches_ = 0;
};

TEST_F(LauncherTest, GoesOnWithoutServersWhenToldSo) {
  WriteAppData("requestChannelAPIUrl: false");
  EXPECT_EQ(Run(), "Completed");
  EXPECT_THAT(states_, ElementsAre("CheckVersion", "CheckVersionOK", "Check", "Completed"));
  EXPECT_TRUE(asked_.empty());
  // A later check, as scripts make it, doesn't start the game again.
  launcher::LauncherManager::Instance->CheckUpdate();
  EXPECT_EQ(states_.back(), "Completed");
  EXPECT_EQ(launches_, 1);
}

TEST_F(LauncherTest, ScriptsReadTheBuildDataAndWaitForIt) {
  WriteAppData("channelID: A1");
  world_.emplace().CreateObject("GameManager").AddComponent<VTPackSystem::ResourceManager>();
  engine::Registry::Add<launcher::AppData>();
  engine::LuaState lua;
  const auto read = [&] {
    const auto reading =
        lua.DoString("return AppData.InitAppDataAsync()", "test").at(0).As<engine::RoutineHandle>();
    RunUntil([&] { return !reading.IsRunning(); });
  };
  read();
  EXPECT_EQ(launcher::AppData::appDataInfo.channelID, "A1");
  lua.DoString("channel = AppData.gameChannel", "test");
  read();
  EXPECT_EQ(lua.DoString("return channel:GetAllowedLanguages()[0]", "test").at(0).ToText(), "zh-CN");
}

TEST_F(LauncherTest, ScriptsLearnWhatTheServersSaid) {
  AskServers();
  Start();
  RunUntil([&] { return screen_; });
  engine::LuaState lua;
  const auto ask = [&](const std::string& config) {
    config_ = config;
    lua.DoString("request = LauncherManager.Instance:FetchServerConfigAsync()", "test");
    EXPECT_EQ(lua.DoString("return request.running and request.Result == nil", "test")[0].ToText(), "True");
    RunUntil([&] { return !lua.DoString("return request.running", "test")[0].ToBool(); });
    return lua.DoString("return request.Result", "test")[0].To<launcher::UpdateState>();
  };
  EXPECT_EQ(ask("no configuration"), launcher::UpdateState::CheckVersionFailed);
  EXPECT_EQ(ask(R"({"code": 200})"), launcher::UpdateState::CheckVersionOK);
}

TEST_F(LauncherTest, AnEarlierRequestEndsWithTheLaterOnesResult) {
  AskServers();
  config_ = R"({"code": 200})";
  launcher::LauncherManager& launcher = Start();
  RunUntil([&] { return screen_; });
  const launcher::ServerConfigRequest earlier = launcher.FetchServerConfig(),
                                      later = launcher.FetchServerConfig();
  RunUntil([&] { return !earlier.IsRunning() && !later.IsRunning(); });
  EXPECT_EQ(*earlier.result, launcher::UpdateState::CheckVersionOK);
  EXPECT_EQ(*later.result, launcher::UpdateState::CheckVersionOK);
  EXPECT_EQ(std::ranges::count(states_, "CheckVersionOK"), 1);
}

// Some servers' editors put it first.
TEST_F(LauncherTest, TheConfigurationMayBeginWithAByteOrderMark) {
  AskServers();
  config_ = "\xEF\xBB\xBF{\"code\": 200, \"announcement\": \"\\ud83d\"}";
  EXPECT_EQ(Run(), "Completed");
  EXPECT_EQ(launcher::Const::serverConfig["announcement"].ToText(), "\uFFFD");
}

TEST_F(LauncherTest, FailedUpdateLeavesAReport) {
  AskServers();
  config_ = "no configuration";
  EXPECT_EQ(Run(), "CheckVersionFailed");
  const std::string report = engine::ReadFile(folders_.preferences / "reports/update.txt");
  EXPECT_TRUE(report.starts_with("CheckVersionFailed")) << report;
  EXPECT_NE(report.find("check version timeout"), report.npos);
}

TEST_F(LauncherTest, UpdatesByWhatTheSecondServerSays) {
  AskServers();
  Serve("v2", "200");
  SetConfig(Json::Object({{"code", 200}, {"enableUpdate", true}}));
  EXPECT_EQ(Run(), "Completed");
  EXPECT_THAT(states_, ElementsAre("CheckVersion", "CheckVersionOK", "Check", testing::StartsWith("Prepare"),
                                   "Downloading", "CheckFileSum", "Completed"));
  ExpectVersion("v2");
  EXPECT_EQ(launches_, 1);
}

TEST_F(LauncherTest, AsksThePlayerWhereTheConfigurationSaysSo) {
  AskServers();
  Serve("v2", "200");
  struct Case {
    Json config;
    const char* end;
  };
  const Case cases[] = {
      {Json::Object({{"code", 200}, {"enableUpdate", true}, {"extraInfo", "autoDownloadUpdatezip"}}),
       "Prepare"},
      {Json::Object({{"code", 200}, {"forceUpdate", true}}), "ForceUpdate MajorVersionOutdated 1.0.0"},
      {Json::Object({{"code", 200}, {"enableUpdate", "yes"}, {"forceUpdate", 1}, {"extraInfo", 7}}),
       "Completed"},
      {Json::Object({{"code", "200"}}), "CheckVersionFailed"},
  };
  for (const Case& each : cases) {
    states_.clear();
    screen_ = false;
    SetConfig(each.config);
    EXPECT_THAT(Run(), testing::StartsWith(each.end));
  }
}

TEST_F(LauncherTest, AForcedUpdateHoldsAlsoWhenAnEarlierCheckEnds) {
  AskServers();
  SetConfig(Json::Object({{"code", 200}, {"enableUpdate", true}}));
  Serve("v1", "100");
  launcher::LauncherManager& launcher = Start();
  RunUntil([&] { return screen_; });
  launcher.FetchServerConfig();
  RunUntil([&] { return states_.back() == "Check"; });
  bool checked = false;
  VTPackSystem::ResourceUpdater::Instance->StartCheckBuildVersion(
      [&](VTPackSystem::VersionCheckResult, int64_t) { checked = true; });
  launcher::Const::serverConfig = Json::Object({{"code", 200}, {"forceUpdate", true}});
  launcher.CheckUpdate();
  RunUntil([&] { return checked; });
  EXPECT_THAT(states_.back(), testing::StartsWith("ForceUpdate"));
  EXPECT_EQ(launches_, 0);
}

TEST_F(LauncherTest, TellsWhyTheStartCannotGoOn) {
  WriteAppData("requestChannelAPIUrl: false");
  std::filesystem::remove(folders_.shippedAssets / "version.xml");
  EXPECT_THAT(Run(), testing::HasSubstr("without its version file"));
}

TEST_F(LauncherTest, LateSdkStillCounts) {
  struct SlowHost : launcher::HostServices {
    void OnGameBegin(const BeginCallback& begun) override { answer = begun; }
    BeginCallback answer;
  } host;
  launcher::HostServices::current = &host;
  WriteAppData("requestChannelAPIUrl: false");
  Start();
  RunUntil([&] { return host.answer != nullptr; });
  // While the SDK shows a page of its own, the game is paused.
  world_->GetTime().longestDelta = 1;
  world_->Frame(100);
  EXPECT_EQ(startError_, "");
  RunUntil([&] { return !startError_.empty(); });
  EXPECT_EQ(startError_, "Failed to init game!");
  host.answer(true, "SHOP7");
  host.answer(true, "SHOP8");
  RunUntil([&] { return screen_; });
  EXPECT_EQ(launcher::GameConfig::channelID, "SHOP7");
  // Nor does a failure matter any more.
  startError_.clear();
  host.answer(false, std::nullopt);
  EXPECT_EQ(startError_, "");
}

TEST_F(LauncherTest, TellsServersWhoItIs) {
  WriteAppData("requestChannelAPIUrl: false");
  preferences_.SetString("LastPlayingServer", "a#b & c#d");
  Run();
  launcher::GameConfig::channelID = "x/y";
  const std::string query = launcher::MakeServerQuery();
  EXPECT_THAT(query, testing::StartsWith("?channelID=x%2Fy&deviceID="));
  EXPECT_THAT(query, testing::HasSubstr(
                         "&fullVersion=1.0.0&fullVersionStreaming=1.0.0&timeStamp=100&appPlatform=Android"
                         "&lastServerName=b%20%26%20c&bundleVersion=1.0.7&bundleVersionCode=1700000000"
                         "&shortBundleVersion=1.0"));
  EXPECT_EQ(query.find("enableUpdate"), query.npos);
}

TEST(ServerConfig, Flags) {
  launcher::ParseServerConfig(
      Json::Object({{"extraInfo", "applang=en-US;changeLogin;IOSIDFAVersionCheck=14.1"}}));
  EXPECT_EQ(launcher::GameConfig::language, "en-US");
  EXPECT_TRUE(launcher::Const::EnableChangeLogin);
  EXPECT_TRUE(launcher::Const::AutoDownloadUpdatezip);
  EXPECT_TRUE(launcher::Const::PopIDFA);
  EXPECT_EQ(launcher::Const::IOSIDFAVersionCheck, "14.1");
  EXPECT_EQ(launcher::GetAppUrl(Json::Object({{"extraInfo", "x;appurl=https://a"}})), "https://a");
  EXPECT_EQ(launcher::GetAppUrl({}), "");
  launcher::ParseServerConfig({});
  EXPECT_FALSE(launcher::Const::EnableChangeLogin);
}

TEST(BuildData, KeysAreStrict) {
  const launcher::AppDataInfo info = launcher::AppDataInfo::Read("sdkID: 10001");
  EXPECT_EQ(info.sdkID, 10001);
  EXPECT_FALSE(info.requestChannelAPIUrl);
  EXPECT_TRUE(info.languages.empty());
  const launcher::AppDataInfo all =
      launcher::AppDataInfo::Read("{channelID: A1, plugins: [P, Q], buildChannel: , orientation: Landscape}");
  EXPECT_EQ(all.channelID, "A1");
  EXPECT_THAT(all.plugins, ElementsAre("P", "Q"));
  for (const char* text : {"sdkid: 1", "sdkID: many", "- a", "a: [", "languages: zh"})
    EXPECT_ANY_THROW(launcher::AppDataInfo::Read(text)) << text;
}

}  // namespace
