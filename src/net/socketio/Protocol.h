// The text form of requests and notifies on a socket.io connection: id, length of the route, route, body.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/Json.h"

namespace pomeloGameClient {

class Protocol {
 public:
  // Throws for a route of 256 characters or more. A route that isn't ASCII is logged and left out of the
  // text.
  static std::string encode(int32_t id, const std::string& route, const engine::Json& jsonObject);
};

}  // namespace pomeloGameClient
