// Logs network traffic: only at the log level Info, and never for routes that repeat many times a second. At
// most a megabyte a second is logged, so that no server can fill the disk.
#pragma once

#include <chrono>
#include <string>
#include <string_view>

#include "engine/base/Json.h"
#include "engine/base/Log.h"

namespace PomeloNet {

// Whether traffic on the route may be traced now.
bool RouteFilterForLog(std::string_view route);

// The body's text for a log line, at most 10,000 bytes. Empty if the route isn't traced.
std::string BodyForLog(std::string_view route, const engine::Json& body);
std::string BodyForLog(std::string_view route, std::string_view body);

// Whether the log accepts this level and the limit of a megabyte a second isn't reached yet. Ask this before
// logging anything that a server's message can cause.
bool MayLogTraffic(engine::LogLevel level);
void WriteTraffic(engine::LogLevel level, std::string_view line);
template <class... A>
void LogTraffic(engine::LogLevel level, std::string_view format, const A&... arguments) {
  if (MayLogTraffic(level)) WriteTraffic(level, engine::Format(format, arguments...));
}

// Logs the object behind the header, in numbered parts if it is long; for other JSON values only the header.
// The caller checks RouteFilterForLog.
void PrintJsonObject(std::string_view header, const engine::Json& obj);

using TrafficClock = std::chrono::steady_clock;
// Milliseconds since `startTime`.
double ElapsedSince(TrafficClock::time_point startTime);
// Logs a response or push when its callback is called. `networkElapsedTime` is the time in milliseconds from
// `startTime` until the message was decoded.
using ResponseTrace = void(std::string_view route, TrafficClock::time_point startTime,
                           double networkElapsedTime, const engine::Json& resp);
ResponseTrace TraceResponse;
// Doesn't warn of a long time: for a push, `startTime` is when its handler was registered.
ResponseTrace TracePush;
ResponseTrace TraceSocketIoResponse;

}  // namespace PomeloNet
