// Sends telemetry records to the data-report server while the frames run. Nobody waits for them; one that
// fails is logged and dropped.
#pragma once

#include <string>

#include "engine/base/Json.h"

namespace device {

class ReportSender {
 public:
  // The server's base address. Records wait for it, as the first ones come before any content is open.
  static inline std::string server;

  static void Send(const engine::Json& record);
  // Goes on with all; once a frame. True while some are under way.
  static bool Step();
  // Drops all.
  static void Clear();
};

}  // namespace device
