/*
 * Checks notifications, web pages, share sheets, the game centre and the switched-off services
 * against the recording host. Each test calls a facility directly or from Lua, looks at the
 * requests that reached host_, and often answers them to see which callback runs. The notification
 * tests replace the clock, so due times are exact; the web page tests step frames, because the
 * back key returns only some time after a page has closed.
 */
#include "device/facilities/GameCenterManager.h"
#include "device/facilities/PushNotificationManager.h"
#include "device/facilities/ShareHelper.h"
#include "device/facilities/WebViewManager.h"
#include "device/host/LocalHost.h"
#include "engine/Folders.h"
#include "engine/Service.h"
#include "engine/TextAsset.h"
#include "engine/base/Files.h"
#include "launcher/GameManager.h"
#include "tests/device/DeviceFixture.h"
#include "tests/support/TestFolder.h"

namespace {

using engine::Json;
using testing::ElementsAre;
using namespace std::chrono_literals;

constexpr int64_t kHour = 3'600'000;
constexpr int64_t kDay = 24 * kHour;
// Wednesday, 2025-01-01, 12:00 UTC. The local time in these tests is two hours ahead.
constexpr int64_t kNow = 20'089 * kDay + 12 * kHour;

// Leaves hour and minute at their defaults, since the time functions tested with it are handed a
// start time of their own.
device::LocalNotificationData On(int32_t weekday) {
  device::LocalNotificationData data;
  data.weekday = weekday;
  return data;
}

// Member order matters: clock_ exists before clockIn_ puts it in place, and both come before the
// manager, which therefore never sees the real clock.
class NotificationsTest : public DeviceFixture {
 protected:
  NotificationsTest() { clock_.SetLocalOffset(2h); }
  void Add(const std::string& fields) {
    // Goes through Lua so that the manager gets the same kind of table a script would pass, with
    // left-out fields truly absent.
    const auto table = lua_.DoString("return {" + fields + "}", "fields");
    manager_.AddLocalNotificatoin(table.front().As<engine::ScriptTable>());
  }
  engine::SteppedClock clock_{kNow};
  engine::ServiceStandIn<engine::Clock> clockIn_{clock_};
  device::PushNotificationManager& manager_ =
      world_.CreateObject("manager").AddComponent<device::PushNotificationManager>();
};

TEST_F(NotificationsTest, ComeAtTheirLocalTime) {
  // Days count from today, Wednesday; interval is in seconds, 604800 for a week and 86400 for a
  // day.
  struct Case {
    const char* fields;
    int64_t days, interval;
  };
  const Case cases[] = {
      {"weekday = 1, hour = 10", 5, 604800},  // next Monday
      {"weekday = 3, hour = 10", 0, 604800},  // today, and over
      {"weekday = -1, hour = 10", 0, 86400},
      {"hour = 10", 4, 604800},  // Sunday
  };
  for (const Case& each : cases) {
    Add(each.fields);
    const Json& request = host_.requests.back();
    // Hour 10 local is 8:00 UTC because of the two-hour offset. Weekday 1 gives Monday, five days
    // on, so the time is day 20,094 at 8:00 UTC.
    EXPECT_EQ(request["time"].ToInt64(), 20'089 * kDay + each.days * kDay + 8 * kHour) << each.fields;
    EXPECT_EQ(request["interval"].ToInt64(), each.interval) << each.fields;
  }
}

TEST_F(NotificationsTest, AreKeptUntilCancelled) {
  Add("id = 1, title = 'a'");
  // Shares its id with the one before, so a single cancel has to remove both.
  Add("id = 1, title = 'b', badgeNumber = 2");
  Add("id = 2, title = 'c'");
  manager_.CancelNotification(1);
  // Clears the names only; requests keep growing, which is why the check below looks at the last
  // one.
  host_.calls.clear();
  manager_.RegisterNotificationMessages();
  EXPECT_THAT(host_.calls, ElementsAre("scheduleNotification"));
  EXPECT_EQ(host_.requests.back()["title"].ToText(), "c");
  manager_.CancelAllNotifications();
  EXPECT_TRUE(manager_.localNotifications.empty());
}

TEST_F(NotificationsTest, NextTimeIsWholeDaysOrWeeksLater) {
  const auto now = clock_.LocalTime();
  using Manager = device::PushNotificationManager;
  // Whole days are added until the time is no longer past: -73h + 4 * 24h = +23h.
  EXPECT_EQ(Manager::GetNextNotificationTime(now - 73h, On(-1)), now + 23h);
  // A time equal to now counts as not past, so three days are added and no fourth.
  EXPECT_EQ(Manager::GetNextNotificationTime(now - 72h, On(-1)), now);
  EXPECT_EQ(Manager::GetNextNotificationTime(now + 1h, On(-1)), now + 1h);
  // A weekly one that was due an hour ago comes in 168 - 1 = 167 hours, or 601,200 seconds.
  EXPECT_EQ(Manager::GetNotificationDelay(now - 1h, On(3)), (7 * 24 - 1) * 3600);
}

TEST_F(NotificationsTest, ThoseThatFallDueAreToldWhereNothingShowsThem) {
  // With no host set, LocalHost takes the notifications and writes them to the log when they fall
  // due.
  device::Host::current = nullptr;
  const engine::LogCapture log;
  Add("id = 1, title = 'Past', weekday = -1, hour = 10");  // so it comes tomorrow
  Add("id = 2, title = 'Soon', message = 'now', weekday = -1, hour = 14, minute = 30");
  Add("id = 3, title = 'Off', weekday = -1, hour = 14, minute = 30");
  // The local time is 14:00, so this one is due at 14:01 and then hourly, at 15:01 and so on.
  manager_.SendRepeatNotificatoin(1, "Again", "", 60, 3600);
  manager_.SendNotificatoin(2, "Off", "", 60);
  manager_.CancelNotification(3);
  // Withdraws the one just sent as well as the "Soon" added above under the same id; "Soon" is
  // then added anew and must be told once.
  manager_.CancelNotification(2);
  Add("id = 2, title = 'Soon', message = 'now', weekday = -1, hour = 14, minute = 30");
  const auto tellAfter = [&](std::chrono::minutes time) {
    const size_t before = log.Lines().size();
    clock_.Advance(time);
    // Steps twice at the same time, to show that a notification is told once and not at each step.
    for (int i = 0; i < 2; ++i) engine::Service<device::LocalHost>().Step();
    std::string told;
    for (size_t i = before; i < log.Lines().size(); ++i) told += log.Lines()[i].text + "\n";
    return told;
  };
  // Now 14:29: only the one from 14:01 has fallen due.
  EXPECT_EQ(tellAfter(29min), "[Notification] Again: \n");
  EXPECT_EQ(tellAfter(1min), "[Notification] Soon: now\n");
  // Now 15:29: the hourly one came again at 15:01, while "Soon" waits for the next day.
  EXPECT_EQ(tellAfter(59min), "[Notification] Again: \n");
  manager_.CancelAllNotifications();
  EXPECT_EQ(tellAfter(48h), "");
}

class WebViewTest : public DeviceFixture {
 protected:
  WebViewTest() {
    // The callback writes the page's mark and its argument to got, then runs next, which lets a
    // test open a page from within another page's callback.
    Run(R"(got = ''
           function Show(url, mark, next)
             WebViewManager.Instance:LoadWebViewWithUrl(url, function(shown)
               got = got .. mark .. tostring(shown) .. ' '
               if next then next() end
             end)
           end)");
  }
  // A quarter of a second is exact in binary, so the number of frames is too: three seconds make
  // 12.
  void Pass(double seconds) {
    for (double t = 0; t < seconds; t += 0.25) world_.Frame(0.25);
  }
  std::string Got() { return Run("return got"); }
  Vantorel::GameManager& game_ = world_.CreateObject("game").AddComponent<Vantorel::GameManager>();
};

TEST_F(WebViewTest, WithoutAddressNothingIsShown) {
  Run("Show('', 'a')");
  EXPECT_EQ(Got(), "afalse ");
  EXPECT_TRUE(host_.calls.empty());
  EXPECT_TRUE(game_.enableEscapeKey);
}

TEST_F(WebViewTest, BackKeyIsThePagesUntilTheLastIsClosed) {
  // Page b is opened from a's callback, so the back key must stay off although a is closed by
  // then.
  Run("Show('https://a', 'a', function() Show('https://b', 'b') end)");
  EXPECT_FALSE(game_.enableEscapeKey);
  Answer("openWebPage", Json::Object());
  EXPECT_EQ(Got(), "atrue ");
  // Longer than the key takes to come back after a last page, so it would be on again here if b
  // did not hold it.
  Pass(3);
  EXPECT_FALSE(game_.enableEscapeKey);
  Answer("openWebPage", Json::Object());
  EXPECT_EQ(Got(), "atrue btrue ");
  // The key is not given back at once: it is still off after one second and on after three.
  Pass(1);
  EXPECT_FALSE(game_.enableEscapeKey);
  Pass(2);
  EXPECT_TRUE(game_.enableEscapeKey);
}

TEST_F(WebViewTest, SceneTakesItsPageAlong) {
  Run("Show('https://a', 'a', function() Show('https://b', 'b') end)");
  // Destroying the object that carries the page closes page a and calls its callback, which opens
  // b.
  world_.Destroy(device::WebViewManager::Instance->WebViewCom()->GetSceneObject());
  Pass(3);
  EXPECT_EQ(Got(), "atrue ");
  // The order shows that a is closed on the device before b is opened. Answer below picks the
  // later openWebPage, which is b's.
  EXPECT_THAT(host_.calls, ElementsAre("openWebPage", "closeWebPage", "openWebPage"));
  EXPECT_FALSE(game_.enableEscapeKey);
  Answer("openWebPage", Json::Object());
  EXPECT_EQ(Got(), "atrue btrue ");
  Pass(3);
  EXPECT_TRUE(game_.enableEscapeKey);
}

TEST_F(WebViewTest, FailingCallbackLeavesTheOtherPagesAndTheBackKey) {
  // Both pages are open at once here. The error raised in a's callback must be logged and must not
  // keep b's callback from running.
  Run("Show('https://a', 'a', function() error('oops') end) Show('https://b', 'b')");
  engine::LogCapture log;
  world_.DestroyNow(device::WebViewManager::Instance->WebViewCom()->GetSceneObject());
  EXPECT_EQ(Got(), "atrue btrue ");
  EXPECT_TRUE(log.Contains("oops"));
  Pass(3);
  EXPECT_TRUE(game_.enableEscapeKey);
}

TEST_F(WebViewTest, PageThatCannotOpenCountsAsClosed) {
  host_.fails = true;
  Run("Show('https://a', 'a')");
  // The outcome of the failed call may wait in the dispatcher, so the queue is run before got is
  // read.
  core::DispatcherEx::Drain();
  EXPECT_EQ(Got(), "atrue ");
  Pass(3);
  EXPECT_TRUE(game_.enableEscapeKey);
}

using SharingTest = DeviceFixture;

TEST_F(SharingTest, EachSheetHasItsOwnFilesAndResult) {
  // The callback is given once, before the first sheet, and goes with that sheet; the second
  // StartShare has none. The files are used up by each start, so the second request lists b.txt
  // alone.
  Run(R"(got = ''
         ShareHelper.InitShare(function(result, target) got = got .. result .. target end)
         ShareHelper.AddFileToShare('/a.txt', 'text/plain')
         ShareHelper.StartShare()
         ShareHelper.AddFileToShare('/b.txt', nil)
         ShareHelper.StartShare())");
  EXPECT_EQ(host_.requests[0]["files"].Write(), R"([{"path":"/a.txt","mime":"text/plain"}])");
  EXPECT_EQ(host_.requests[1]["files"].Write(), R"([{"path":"/b.txt","mime":""}])");
  // Answers the newest call, the second sheet, so the first sheet's callback must stay silent.
  Answer("share", Json::Object({{"result", "Other"}}));
  EXPECT_EQ(Run("return got"), "");
  // Drops the second sheet's name so that Answer finds the first. Taking from the end leaves index
  // 0 matched with requests[0].
  host_.calls.pop_back();
  Answer("share", Json::Object({{"result", "Shared"}, {"target", "mail"}}));
  EXPECT_EQ(Run("return got"), "Sharedmail");
}

TEST_F(SharingTest, PicturesOfOneSheetStayApart) {
  const TestFolder folder;
  engine::Folders folders;
  folders.persistentData = folder.path;
  // Sends the files that the helper writes into the test's own folder.
  const engine::ServiceStandIn<engine::Folders> replaceFolders(folders);
  for (const char* const content : {"first", "second"}) {
    // Image and texture end with each round, so their bytes must have been taken by the time
    // AddTextureToShare returns.
    engine::TextAsset image(content, content);
    engine::Texture texture;
    texture.image = &image;
    device::ShareHelper::AddTextureToShare(&texture);
  }
  device::ShareHelper::StartShare();
  const Json& files = host_.requests.at(0)["files"];
  const auto getPath = [&](size_t i) { return std::filesystem::path(files[i]["path"].ToText()); };
  // Reading both contents back proves that the second picture did not overwrite the first, even
  // though the file is simply called Image.png.
  EXPECT_EQ(engine::ReadFile(getPath(0)), "first");
  EXPECT_EQ(engine::ReadFile(getPath(1)), "second");
  EXPECT_EQ(getPath(0).filename(), "Image.png");
}

using GameCenterTest = DeviceFixture;

TEST_F(GameCenterTest, OnlyThosePlayersWhoAreKnownReport) {
  auto& center = world_.CreateObject("center").AddComponent<device::GameCenterManager>();
  std::string result;
  const auto note = [&](bool success, const device::LocalUser& user) {
    result += (success ? "1" : "0") + user.userName;
  };
  center.Authenticate(note);
  Answer("authenticatePlayer", Json::Object({{"success", false}}));
  // After the failed sign-in neither call may reach the device, so the list still holds one entry.
  center.ReportScore("board", 5);
  center.ShowLeaderboard();
  EXPECT_THAT(host_.calls, ElementsAre("authenticatePlayer"));
  center.Authenticate(note);
  Answer("authenticatePlayer", Json::Object({{"success", true}, {"userName", "Ann"}}));
  // "0" with an empty name from the failure, then "1" and "Ann" from the success.
  EXPECT_EQ(result, "01Ann");
  center.ReportScore("board", 5);
  // A successful sign-in loads the achievements and their descriptions by itself, ahead of the
  // score.
  EXPECT_THAT(host_.calls, ElementsAre("authenticatePlayer", "authenticatePlayer", "loadAchievements",
                                       "loadAchievementDescriptions", "reportScore"));
}

TEST_F(DeviceFixture, SwitchedOffServicesAnswerScripts) {
  // Record has to return an empty string rather than nil, as Lua can't join nil to text.
  // StopRecord must not call its function, which would raise an error.
  EXPECT_EQ(Run(R"(
    VoiceChatHelper.Init(1, false)
    VoiceChatHelper.StopRecord(function() error('called') end)
    ADFunctionManager.Instance.showCB = function(event, flag, extra) got = event end
    return VoiceChatHelper.Record() .. tostring(ADFunctionManager.LoadRewardADForLua('a', 'b', 'c', 1, '', nil, 0)))"),
            "false");
}

}  // namespace
