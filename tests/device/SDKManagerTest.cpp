/*
 * Follows calls to the SDK and the replies that come back. A call may leave a callback waiting
 * under its name; a reply is text, may arrive on another thread, and takes effect when the
 * dispatcher is drained. The tests cover which waiting function hears which reply, failing calls
 * and callbacks, the start and logout, builds that answer by themselves, and what the log may
 * contain.
 */
#include <thread>

#include "device/DeviceServices.h"
#include "script_slots/LuaFunctionHelper.h"
#include "tests/device/DeviceFixture.h"

namespace {

using engine::Json;
using testing::ElementsAre;

class SDKManagerTest : public DeviceFixture {
 protected:
  SDKManagerTest() {
    engine::Registry::Add<script_slots::LuaFunctionHelper>();
    device::SDKManager::Init();
    // Note makes a callback that appends its mark, so got shows who was called and in what order.
    Run("got = ''; function Note(mark) return function(reply) got = got .. mark end end");
  }
  std::string Got() { return Run("return got"); }
};

TEST_F(SDKManagerTest, RepliesOfAllSpellingsReachTheOneWhoWaits) {
  for (const char* name : {"sdkLogin", "onSdkLogin", "OnSdkLogin"}) {
    // Two calls under one name while no reply has come: the first keeps its place.
    Run("got = ''; SDKManager.CallSDK('sdkLogin', '', Note('f')); SDKManager.CallSDK('sdkLogin', '', "
        "Note('g'))");
    Reply(Json::Object({{"callbackType", name}, {"code", 0}}).Write());
    // The first reply has used up f, and g was not lined up behind it, so this one calls nobody.
    Reply(R"({"callbackType":"sdkLogin","code":0})");
    core::DispatcherEx::Drain();
    EXPECT_EQ(Got(), "f") << name;
  }
}

TEST_F(SDKManagerTest, LoginCanBeTriedAgainFromItsOwnCallback) {
  // The callback starts the next login itself, then raises an error. Its own entry must be gone
  // before it runs, or the new login would find the place taken.
  Run(R"(function Login() SDKManager.CallSDK('sdkLogin', '', function(reply)
           got = got .. reply:match('code":(%d)')
           if got ~= '112' then Login() end
           error('scripts fail') end) end
         Login())");
  const engine::LogCapture log;
  // All four are sent before the queue runs. Codes 1, 1 and 2 build up "112", after which no login
  // is started and the 0 is not heard.
  for (const char* code : {"1", "1", "2", "0"})
    Reply(std::string(R"({"callbackType":"sdkLogin","code":)") + code + "}");
  core::DispatcherEx::Drain();
  EXPECT_EQ(Got(), "112");
  EXPECT_TRUE(log.Contains("scripts fail"));
}

TEST_F(SDKManagerTest, RepliesOutliveScenesAndBadOnes) {
  Run("SDKManager.CallSDK('sdkLogin', '', Note('f'))");
  // Sent from another thread, as a device may do. The first three are no JSON, a reply without a
  // type and one without a code.
  std::thread([] {
    Reply("no JSON");
    Reply(R"({"code":0})");
    Reply(R"({"callbackType":"sdkInit"})");
    Reply(R"({"callbackType":"sdkLogin","code":0})");
  }).join();
  const engine::LogCapture log;
  // The queued replies don't belong to the scene, so they are still there after it has gone.
  world_.UnloadScene(world_.GetActiveScene());
  core::DispatcherEx::Drain();
  EXPECT_EQ(Got(), "f");
  // One error for each bad reply. The capture starts after the thread has ended, so they are
  // logged while draining.
  EXPECT_EQ(std::ranges::count(log.Lines(), engine::LogLevel::Error, &engine::LogCapture::Line::level), 3);
}

TEST_F(SDKManagerTest, FailedCallLeavesNobodyWaiting) {
  host_.fails = true;
  // pcall catches the error the host's exception becomes; its first result is false.
  EXPECT_EQ(Run("return pcall(SDKManager.CallSDK, 'sdkLogin', '', Note('f'))"), "False");
  host_.fails = false;
  Run("SDKManager.CallSDK('sdkLogin', '', Note('g'))");
  Reply(R"({"callbackType":"sdkLogin","code":0})");
  core::DispatcherEx::Drain();
  // If the failed call had left f waiting, f would keep its place and be heard instead of g.
  EXPECT_EQ(Got(), "g");
}

TEST_F(SDKManagerTest, TheStartHearsHowItWent) {
  struct Case {
    const char* reply;
    const char* result;
  };
  // Code 1 alone is a failure. Code 2 counts as a success, but its channel is not passed on, even
  // when the data names one.
  const Case cases[] = {
      {R"({"callbackType":"sdkInit","code":0,"data":{"channelId":"X"}})", "1X"},
      {R"({"callbackType":"sdkInit","code":0})", "1-"},
      {R"({"callbackType":"sdkInit","code":2,"data":{"channelId":"X"}})", "1-"},
      {R"({"callbackType":"sdkInit","code":1})", "0-"},
  };
  std::string result;
  device::DeviceServices services;
  // Given once, yet it hears all four replies: unlike a script's callback it is not used up.
  services.OnGameBegin([&](bool success, const std::optional<std::string>& channelID) {
    result = (success ? "1" : "0") + channelID.value_or("-");
  });
  EXPECT_THAT(host_.calls, ElementsAre("sdkInit"));
  for (const Case& each : cases) {
    Reply(each.reply);
    core::DispatcherEx::Drain();
    EXPECT_EQ(result, each.result) << each.reply;
  }
}

TEST_F(SDKManagerTest, BuildsWithoutSdkAnswerThemselves) {
  // With this id the calls are answered within the program, at once: nothing reaches the host and
  // no drain is needed.
  launcher::GameConfig::sdkID = 10001;
  int32_t begun = 0;
  device::SDKManager::OnGameBegin(
      [&](bool success, const auto& channelID) { begun += success && !channelID; });
  EXPECT_EQ(begun, 1);
  EXPECT_EQ(Run("return SDKManager.CallSDK('sdkLogin', '', Note('f'))"), "");
  EXPECT_EQ(Got(), "f");
  // Its reply goes by another name.
  Run("SDKManager.CallSDK('getDeviceModel', '', Note('m'))");
  EXPECT_EQ(Got(), "f");
  EXPECT_TRUE(host_.calls.empty());
}

TEST_F(SDKManagerTest, NoAnswerIsNilForScriptsAndEmptyForTheProgram) {
  // The host gives no value for "nothing", which differs from the empty text it returns for the
  // next call.
  EXPECT_EQ(Run("return type(SDKManager.CallSDK('nothing', '', nil))"), "nil");
  EXPECT_EQ(Run("return type(SDKManager.CallSDK('getDeviceModel', '', nil))"), "string");
  device::DeviceServices services;
  EXPECT_EQ(services.CallSDK("nothing", ""), "");
  // An SDK that lacks a function says so by an error, which must not stop the start.
  host_.fails = true;
  const engine::LogCapture log;
  EXPECT_EQ(services.CallSDK("getTroopsAppId", ""), "");
  EXPECT_TRUE(log.Contains("The SDK has no answer to getTroopsAppId: no"));
}

TEST_F(SDKManagerTest, LogoutTellsScripts) {
  // The slot is a function that logout calls besides the one passed with the call.
  Run("LuaFunctionHelper.Logout = Note('slot'); SDKManager.CallSDK('sdkLogout', '', Note('own '))");
  Reply(R"({"callbackType":"onSdkLogout","code":-1})");
  Reply(R"({"callbackType":"onSdkLogout","code":0})");
  core::DispatcherEx::Drain();
  // Two replies came, yet each function ran once, the call's own before the slot.
  EXPECT_EQ(Got(), "own slot");
  // The slot is static and would otherwise hold on to a function of a Lua state that is about to
  // be destroyed.
  script_slots::LuaFunctionHelper::Logout = nullptr;
}

TEST_F(SDKManagerTest, SecretsStayOutOfTheLog) {
  const engine::LogCapture log;
  // One marked text goes in with the call's data, one in a reply's data and one beside it, so that
  // each way into the log is tried.
  Run("SDKManager.CallSDK('sdkLogin', 'hidden1', Note('f'))");
  Reply(R"({"callbackType":"sdkLogin","code":0,"data":{"session":"hidden2"}})");
  Reply(R"({"callbackType":"sdkLog","code":0,"token":"hidden3"})");
  core::DispatcherEx::Drain();
  EXPECT_TRUE(log.Contains("sdkLogin"));
  EXPECT_FALSE(log.Contains("hidden"));
}

}  // namespace
