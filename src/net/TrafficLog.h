// What may be said about network traffic in the log: only at the full log level, and never for the routes
// that repeat many times a second. Bodies can hold login answers, so every log line with one goes through
// here.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/Json.h"

namespace PomeloNet {

// Whether traffic on the route may be traced now.
bool RouteFilterForLog(std::string_view route);

// The body's text for a log line, at most 10,000 bytes; empty while the route may not be traced.
std::string BodyForLog(std::string_view route, const engine::Json& body);
std::string BodyForLog(std::string_view route, std::string_view body);

}  // namespace PomeloNet
