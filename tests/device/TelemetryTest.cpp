/*
 * Checks the records sent to the report server and what the log tells of them. A made-up phone and
 * a fixed clock supply the values in the records, and a small HTTP server in the test receives
 * them. Records wait in the static ReportSender; Finish steps it until it has nothing more to do,
 * then hands over the requests. Analytics calls, by contrast, are checked in the log alone.
 */
#include <mutex>
#include <thread>

#include "device/telemetry/DataTrackHelper.h"
#include "device/telemetry/ReportSender.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Service.h"
#include "launcher/identity/AppData.h"
#include "tests/device/DeviceFixture.h"
#include "tests/support/HttpServer.h"

namespace {

using engine::Json;

class Phone final : public engine::Device {
 public:
  // Can be changed, as the platform decides whether records are sent at all.
  std::string platform = "Android";
  std::string GetPlatform() const override { return platform; }
  // The text is easy to search for, so a test can tell whether the id slipped into the log.
  std::string GetUniqueID() const override { return "0123secret"; }
  std::string GetLanguage() const override { return "English"; }
  std::string GetModel() const override { return "Slate 4"; }
  std::string GetOperatingSystem() const override { return "System 9"; }
  int32_t GetProcessorCount() const override { return 4; }
  engine::Reachability GetReachability() const override { return engine::Reachability::Local; }
  bool IsDebugBuild() const override { return false; }
  void OpenUrl(const std::string&) override {}
};

class TelemetryTest : public DeviceFixture {
 protected:
  TelemetryTest() {
    device::ReportSender::server = server_.Url("");
    device::SDKData::sdkUid = "u7";
    launcher::AppData::appDataInfo = {};
  }
  ~TelemetryTest() override {
    // Sender, address and user id are static, so they are emptied for the next test; records still
    // waiting would go to its server.
    device::ReportSender::Clear();
    device::ReportSender::server.clear();
    device::SDKData::sdkUid.clear();
  }
  // Takes the requests out, so a second call returns only what came since. The lock is needed
  // because the server may add to the list from its own thread.
  std::vector<std::string> Finish() {
    while (device::ReportSender::Step()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    const std::scoped_lock lock(mutex_);
    return std::exchange(requests_, {});
  }
  // The records that arrive.
  std::vector<Json> GetRecords() {
    std::vector<Json> records;
    for (const std::string& request : Finish()) {
      EXPECT_EQ(HttpServer::Path(request), "/api/data/report");
      EXPECT_NE(request.find("Content-Type: application/json\r\n"), request.npos);
      // The body starts after the blank line, four characters past its beginning.
      records.push_back(Json::Parse(request.substr(request.find("\r\n\r\n") + 4)));
    }
    return records;
  }

  Phone phone_;
  engine::ServiceStandIn<engine::Device> phoneIn_{phone_};
  // In milliseconds. The 999 at the end shows that the record's timestamp is cut to whole seconds,
  // 1735732800, and not rounded up.
  engine::SteppedClock clock_{1'735'732'800'999};
  engine::ServiceStandIn<engine::Clock> clockIn_{clock_};
  std::string status_ = "200 OK";
  std::mutex mutex_;
  std::vector<std::string> requests_;
  // Declared last and so destroyed first, while the status, mutex and list its handler uses still
  // exist.
  HttpServer server_{[this](const std::string& request) {
    const std::scoped_lock lock(mutex_);
    requests_.push_back(request);
    // This answer is 12 bytes long; the log may give that number but not the text.
    return HttpServer::Reply(status_, "token=hidden");
  }};
};

TEST_F(TelemetryTest, SendsOnlyFromPhones) {
  // Not a phone, so the record is neither sent nor mentioned, while the analytics event is still
  // logged.
  phone_.platform = "LinuxPlayer";
  engine::LogCapture log;
  device::DataTrackHelper::SMActivity();
  device::DataTrackHelper::ModuleConversion("", 1, "a", "success");
  EXPECT_TRUE(Finish().empty());
  EXPECT_FALSE(log.Contains("smreport"));
  EXPECT_TRUE(
      log.Contains(R"([DataTrack] ModuleConversion: [eventID = game_login], [jAttrs = {"username":"")"));
}

TEST_F(TelemetryTest, RecordsTellTheirMembersInOrder) {
  device::DataTrackHelper::SMEvent("abort_load", "crash", "");
  const std::vector<Json> records = GetRecords();
  ASSERT_EQ(records.size(), 1);
  EXPECT_EQ(records[0].Write(),
            R"({"func":"abort_load","action":"crash","game":"Kestrune_android","platform":"android",)"
            R"("channel":"app_store_google","pkg":"com.example.client","version":"1.0.7",)"
            R"("versionCode":"1700000000","device_id":"0123secret","user_id":"u7","timestamp":1735732800,)"
            R"("system_info":"System 9","device_model":"Slate 4","ip":""})");
}

TEST_F(TelemetryTest, ScriptsGiveAttributes) {
  // Each call shows a conversion: 2.5 is cut to 2, true becomes 1, and the single byte 228, no
  // valid UTF-8 by itself, becomes the replacement character.
  Run(R"(DataTrackHelper.SMEventWithJsonArgs('e', {a = 'x'})
         DataTrackHelper.SMEventWithJsonArgs('e', {b = 2.5})
         DataTrackHelper.SMWithJsonArgs('f', {c = true})
         DataTrackHelper.SMWithJsonArgs('cut', {c = '\228'})
         DataTrackHelper.EventWithJsonArgs('g', {}))");
  // A table inside the attributes is refused with an error, and no record "h" may show up among
  // those below.
  EXPECT_THROW(Run("DataTrackHelper.SMWithJsonArgs('h', {c = {}})"), engine::ScriptError);
  std::map<std::string, std::string> got;
  for (const Json& record : GetRecords())
    got[record["func"].ToText()] += record["action"].ToText() + record["ext"].ToText() + record["c"].ToText();
  const std::map<std::string, std::string> expected = {
      {"e", R"(e{"a":"x"}e{"b":2})"}, {"f", "1"}, {"cut", "\uFFFD"}, {"g", "{}"}};
  EXPECT_EQ(got, expected);
}

TEST_F(TelemetryTest, FirstRecordsWaitForTheAddress) {
  const std::string address = std::exchange(device::ReportSender::server, "");
  device::DataTrackHelper::SMEvent("splash_screen");
  // Finish returns although a record is waiting: without an address the sender reports no work
  // left but keeps the record.
  EXPECT_TRUE(Finish().empty());
  device::ReportSender::server = address;
  EXPECT_EQ(GetRecords().size(), 1);
}

TEST_F(TelemetryTest, LogTellsNoSecrets) {
  for (const char* const status : {"200 OK", "500 Broken"}) {
    status_ = status;
    engine::LogCapture log;
    device::DataTrackHelper::SMActivity();
    Finish();
    EXPECT_TRUE(log.Contains("smreport result:(12 bytes)")) << status;
    // The status line belongs to the failing answer only; the size is logged for both.
    EXPECT_EQ(log.Contains("Status Code: 500-Broken Message: "), status_ != "200 OK");
    EXPECT_FALSE(log.Contains("0123secret"));
    EXPECT_FALSE(log.Contains("hidden"));
  }
}

TEST_F(TelemetryTest, AnalyticsAreLogged) {
  engine::LogCapture log;
  // The kind of the argument picks the form: a number third in Pay means coins, a text means an
  // item. Likewise Event takes a label or a table of attributes.
  Run(R"(DataTrackHelper.Pay(2, 1, 3)
         DataTrackHelper.Pay(2.5, 1, 'sword', 2, 4)
         DataTrackHelper.Event('e', 'label')
         DataTrackHelper.Event('e', {k = 1})
         DataTrackHelper.EventEndWithKey('e', 'p'))");
  const char* const lines[] = {
      "[DataTrack] Pay: [cash = 2], [source = 1], [coin = 3]",
      "[DataTrack] Pay: [cash = 2.5], [source = 1], [item = sword], [amount = 2], [price = 4]",
      "[DataTrack] Event: [eventID = e], [label = label]",
      "[DataTrack] Event: [eventID = e], [attributes = {k=1}]",
      "[DataTrack] EventEndWithPrimarykey: [eventID = e], [primaryKey = p]",
  };
  for (const char* const line : lines) EXPECT_TRUE(log.Contains(line)) << line;
}

}  // namespace
