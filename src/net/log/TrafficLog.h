// What may be said about network traffic in the log: only at the full log level, and never for the routes
// that repeat many times a second. No server can fill the disk: what is beyond a megabyte a second is left
// out.
#pragma once

#include <chrono>
#include <string>
#include <string_view>

#include "engine/base/Json.h"
#include "engine/base/Log.h"

namespace PomeloNet {

// Whether traffic on the route may be traced now.
bool RouteFilterForLog(std::string_view route);

// The body's text for a log line, at most 10,000 bytes; empty while the route may not be traced.
std::string BodyForLog(std::string_view route, const engine::Json& body);
std::string BodyForLog(std::string_view route, std::string_view body);

// For all that a single message gives cause to say.
bool MayLogTraffic(engine::LogLevel level);
void WriteTraffic(engine::LogLevel level, std::string_view line);
template <class... A>
void LogTraffic(engine::LogLevel level, std::string_view format, const A&... arguments) {
  if (MayLogTraffic(level)) WriteTraffic(level, engine::Format(format, arguments...));
}

// Logs the whole object behind the header, a long one in numbered parts; of anything else only the header.
// The caller has asked whether its route may be traced.
void PrintJsonObject(std::string_view header, const engine::Json& obj);

using TrafficClock = std::chrono::steady_clock;
// Milliseconds from `startTime` to now.
double ElapsedSince(TrafficClock::time_point startTime);
// Logs a response or push that reaches its callback now. `networkElapsedTime` is the part before it was
// decoded.
using ResponseTrace = void(std::string_view route, TrafficClock::time_point startTime,
                           double networkElapsedTime, const engine::Json& resp);
ResponseTrace TraceResponse;
ResponseTrace TraceSocketIoResponse;

}  // namespace PomeloNet
