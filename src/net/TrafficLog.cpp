#include "net/TrafficLog.h"

#include <algorithm>
#include <array>

#include "engine/base/Log.h"
#include "net/EncodingUTF8.h"

namespace PomeloNet {

bool RouteFilterForLog(std::string_view route) {
  constexpr std::array<std::string_view, 5> routeFilters{"uploadCharState", "onCharStateChange", "heartBeat",
                                                         "roomOnCurTime", "requestRemovingObject"};
  if (!engine::Log::Accepts(engine::LogLevel::Info)) return false;
  return std::none_of(routeFilters.begin(), routeFilters.end(),
                      [&](std::string_view part) { return route.find(part) != std::string_view::npos; });
}

std::string BodyForLog(std::string_view route, std::string_view body) {
  constexpr size_t limit = 10'000;
  if (!RouteFilterForLog(route)) return {};
  // Decoding replaces a character that the cut splits.
  return Pomelo::Common::EncodingUTF8::GetString(body.substr(0, limit));
}

std::string BodyForLog(std::string_view route, const engine::Json& body) {
  if (!RouteFilterForLog(route)) return {};
  try {
    return BodyForLog(route, std::string_view(body.Write()));
  } catch (const engine::JsonError& error) {
    return error.what();  // a number without a text, such as NaN
  }
}

}  // namespace PomeloNet
