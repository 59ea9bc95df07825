#include "net/log/TrafficLog.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <vector>

#include "engine/base/Log.h"
#include "engine/base/SecretMask.h"

namespace PomeloNet {

using engine::Json;
using engine::Log;

namespace {

constexpr size_t kMaxPart = 10'000;
constexpr size_t kMostBytesASecond = 1 << 20;

// The last second in which traffic was logged, and the bytes logged in it.
std::atomic<int64_t> latestSecond{0};
std::atomic<size_t> spentBytes{0};

bool IsRoomLeft() {
  const auto now = std::chrono::floor<std::chrono::seconds>(TrafficClock::now()).time_since_epoch().count();
  if (latestSecond.exchange(now) != now) spentBytes = 0;
  return spentBytes < kMostBytesASecond;
}

void Spend(size_t bytes) {
  const size_t before = spentBytes.fetch_add(bytes);
  if (before < kMostBytesASecond && before + bytes >= kMostBytesASecond)
    Log::Warning("[Pomelo]There is too much traffic to log all of it");
}

// Removes the first characters from `text` and returns them, at most `kMaxPart` bytes.
std::string_view TakePart(std::string_view& text) {
  size_t length = text.size();
  if (length > kMaxPart) {
    length = kMaxPart;
    // A character has at most three bytes after its first.
    while (length > kMaxPart - 3 && (static_cast<uint8_t>(text[length]) & 0xC0) == 0x80) --length;
  }
  const std::string_view part = text.substr(0, length);
  text.remove_prefix(length);
  return part;
}

std::string FirstPart(std::string_view text) {
  return std::string(TakePart(text));
}

std::string TextOf(const Json& json) {
  try {
    return json.Write();
  } catch (const engine::JsonError& error) {
    return error.what();  // a number that JSON can't represent, such as NaN
  }
}

// Returns the milliseconds since `startTime`. Logs a warning if they are more than a second.
double MeasureTotal(std::string_view route, TrafficClock::time_point startTime) {
  const double total = ElapsedSince(startTime);
  if (total > 1000)
    LogTraffic(engine::LogLevel::Warning, "[Pomelo]Responding time too long:{0}, used {1}ms", route, total);
  return total;
}

void PrintReceived(std::string_view route, double total, double networkElapsedTime, const Json& message) {
  PrintJsonObject(
      engine::Format("[Pomelo]Received [{0}] in {1}ms, {2}ms in network", route, total, networkElapsedTime),
      message);
}

}  // namespace

bool RouteFilterForLog(std::string_view route) {
  constexpr std::array<std::string_view, 5> routeFilters{"uploadCharState", "onCharStateChange", "heartBeat",
                                                         "roomOnCurTime", "requestRemovingObject"};
  if (!Log::Accepts(engine::LogLevel::Info) || !IsRoomLeft()) return false;
  return std::none_of(routeFilters.begin(), routeFilters.end(),
                      [&](std::string_view part) { return route.find(part) != std::string_view::npos; });
}

std::string BodyForLog(std::string_view route, std::string_view body) {
  return RouteFilterForLog(route) ? FirstPart(body) : std::string();
}

std::string BodyForLog(std::string_view route, const Json& body) {
  return RouteFilterForLog(route) ? FirstPart(TextOf(body)) : std::string();
}

bool MayLogTraffic(engine::LogLevel level) {
  return Log::Accepts(level) && IsRoomLeft();
}

void WriteTraffic(engine::LogLevel level, std::string_view line) {
  Log::Write(level, line);
  Spend(line.size());
}

void PrintJsonObject(std::string_view header, const Json& obj) {
  if (!Log::Accepts(engine::LogLevel::Info)) return;
  if (!obj.IsObject()) return LogTraffic(engine::LogLevel::Info, "{0}", header);
  // Mask before splitting: a part might begin inside a secret.
  const std::string text = engine::MaskSecrets(TextOf(obj));
  std::vector<std::string_view> parts;
  for (std::string_view rest = text; !rest.empty();) parts.push_back(TakePart(rest));
  if (parts.size() < 2) return LogTraffic(engine::LogLevel::Info, "{0}:{1}", header, text);
  LogTraffic(engine::LogLevel::Info, "{0}, too large, split {1} parts:", header, parts.size());
  for (size_t i = 0; i < parts.size(); ++i)
    LogTraffic(engine::LogLevel::Info, "----[PART{0:D2}]:{1}", i + 1, parts[i]);
}

double ElapsedSince(TrafficClock::time_point startTime) {
  return std::chrono::duration<double, std::milli>(TrafficClock::now() - startTime).count();
}

void TraceResponse(std::string_view route, TrafficClock::time_point startTime, double networkElapsedTime,
                   const Json& resp) {
  if (RouteFilterForLog(route))
    PrintReceived(route, MeasureTotal(route, startTime), networkElapsedTime, resp);
}

void TracePush(std::string_view route, TrafficClock::time_point startTime, double networkElapsedTime,
               const Json& push) {
  if (RouteFilterForLog(route)) PrintReceived(route, ElapsedSince(startTime), networkElapsedTime, push);
}

void TraceSocketIoResponse(std::string_view route, TrafficClock::time_point startTime,
                           double networkElapsedTime, const Json& resp) {
  if (!RouteFilterForLog(route)) return;
  const double total = MeasureTotal(route, startTime);
  PrintJsonObject(engine::Format("[Pomelo]Received in {0}ms, {1}ms in network,{2}ms after lua: [{3}]", total,
                                 networkElapsedTime, total, route),
                  resp);
}

}  // namespace PomeloNet
