/*
 * Builds the text of a request or notify, with the route's length ahead of the route so that a
 * reader can tell where the body begins.
 */
#include "net/socketio/Protocol.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Log.h"

namespace pomeloGameClient {

std::string Protocol::encode(int32_t id, const std::string& route, const engine::Json& jsonObject) {
  if (route.size() > 255) throw std::length_error("route maxlength is overflow");
  const bool ascii = std::ranges::all_of(route, [](char c) { return static_cast<unsigned char>(c) < 0x80; });
  if (!ascii) engine::Log::Error("Error in new Encoding.UTF8.GetString:{0}", "the route is not ASCII");
  // Id 7, route "a.b" and an empty object give 7-3-a.b{}.
  return engine::Format("{0}-{1}-{2}{3}", id, route.size(), ascii ? route : "", jsonObject.Write());
}

}  // namespace pomeloGameClient
