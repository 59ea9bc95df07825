// What may be said about network traffic in the log: only at the full log level, and never for the routes
// that repeat many times a second. Bodies can hold login answers, so every log line with one goes through
// here, where passwords and tokens are masked.
#pragma once

#include <chrono>
#include <string>
#include <string_view>

#include "engine/base/Json.h"

namespace PomeloNet {

// Whether traffic on the route may be traced now.
bool RouteFilterForLog(std::string_view route);

// The body's text for a log line, at most 10,000 bytes; empty while the route may not be traced.
std::string BodyForLog(std::string_view route, const engine::Json& body);
std::string BodyForLog(std::string_view route, std::string_view body);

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
