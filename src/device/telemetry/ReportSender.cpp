/*
 * Queues telemetry records as texts and posts them over HTTP, a few at a time. `Send` only adds to
 * the shared queue. `Step` starts the requests at its front, advances them and removes those that
 * have ended, whose outcome goes to the log. Nothing is retried: a record whose request failed is
 * gone once it is logged.
 */
#include "device/telemetry/ReportSender.h"

#include <deque>
#include <memory>

#include "engine/Clock.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "engine/base/Utf8.h"
#include "launcher/files/ResourceUtil.h"
#include "net/http/WebRequest.h"

namespace device {
namespace {

using engine::Log;
using std::chrono::nanoseconds;

// Running requests count too. At this limit the new record is dropped, not the oldest one.
constexpr size_t kMostWaiting = 200;
constexpr size_t kMostAtOnce = 4;
constexpr int64_t kConnectTimeoutMs = 20'000;
constexpr int64_t kTimeoutMs = 60'000;

struct Report {
  std::string body;
  nanoseconds sent{};
  std::unique_ptr<net::WebRequest> request{};  // null until the record is sent
};

std::deque<Report>& Reports() {
  static std::deque<Report> reports;
  return reports;
}

// Reads the address only now, so records that waited for it can use it. The measured time starts
// here as well and leaves out the wait in the queue.
void Begin(Report& report) {
  const std::string url = VTPackSystem::ResourceUtil::CombineUrl({ReportSender::server, "api/data/report"});
  Log::Info("smreport url {0} postData {1}", url, report.body);
  report.sent = engine::Service<engine::Clock>().Monotonic();
  report.request =
      std::make_unique<net::WebRequest>(url, net::WebRequest::Options{.method = net::WebRequest::Method::Post,
                                                                      .timeoutMs = kTimeoutMs,
                                                                      .connectTimeoutMs = kConnectTimeoutMs,
                                                                      .contentType = "application/json",
                                                                      .body = report.body,
                                                                      .keepHttps = true});
}

void LogEnd(const Report& report) {
  const net::WebRequest& request = *report.request;
  const std::string& url = request.Url();
  const auto fail = [&](const std::string& status) {
    Log::Error("smreport HTTPRequest status:{0} url:{1}, postData:{2}", status, url, report.body);
  };
  // A timeout is checked first and then a missing status. Both return early, so the code below can
  // rely on a status from the server.
  if (request.TimedOut()) {
    const char* const what = request.FailedToSend() ? "Connection" : "Processing the request";
    return Log::Error("smreport HTTPRequest {0} Timed Out! url:{1}, postData:{2}", what, url, report.body);
  }
  if (request.Status() == 0) return fail("----- Request with Error! " + request.Error());
  // Log only the length of the response: it may contain secrets.
  const std::string answer = engine::Format("({0} bytes)", request.Text().size());
  if (request.Error().empty()) {
    const nanoseconds took = engine::Service<engine::Clock>().Monotonic() - report.sent;
    Log::Info("smreport HTTPRequest status:{0}",
              engine::Format("Streaming finished in {0:N0}ms", static_cast<double>(took.count()) / 1e6));
  } else {
    fail(engine::Format(
        "Request finished Successfully, but the server sent an error. Status Code: {0}-{1} Message: {2}",
        request.Status(), request.StatusText(), answer));
  }
  Log::Info("smreport result:{0} postData:{1} ", answer, report.body);
}

}  // namespace

void ReportSender::Send(const engine::Json& record) {
  if (Reports().size() >= kMostWaiting) return Log::Warning("A telemetry record is dropped: too many wait");
  Reports().push_back({engine::MendUtf8(record.Write())});
}

bool ReportSender::Step() {
  auto& reports = Reports();
  if (server.empty()) return false;
  // Only the first four entries have requests. When one ends, the next record moves up and starts
  // in the same call: with five records, the fifth gets index 3.
  for (size_t i = 0; i < std::min(reports.size(), kMostAtOnce); ++i) {
    if (!reports[i].request) Begin(reports[i]);
    if (reports[i].request->Step()) continue;
    const Report ended = std::move(reports[i]);
    // At index 0, `i--` wraps around and the loop's `++i` brings it back to 0, so the entry that
    // moved up isn't skipped.
    reports.erase(reports.begin() + static_cast<std::ptrdiff_t>(i--));
    LogEnd(ended);
  }
  return !reports.empty();
}

// Running requests are destroyed with their records, and no result is logged for them.
void ReportSender::Clear() {
  Reports().clear();
}

}  // namespace device
