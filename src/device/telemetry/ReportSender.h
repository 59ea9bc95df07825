// Sends records for usage statistics to a server, without making the game wait. A record that can't be sent
// is logged and dropped.
#pragma once

#include <string>

#include "engine/base/Json.h"

namespace device {

class ReportSender {
 public:
  // Address of the server. Records that are created before it is known are kept and sent later.
  static inline std::string server;

  static void Send(const engine::Json& record);
  // Call it once per frame: it sends records and reads the answers. Returns false when nothing is left to do,
  // or if there is no server.
  static bool Step();
  // Drops all records that aren't sent yet.
  static void Clear();
};

}  // namespace device
