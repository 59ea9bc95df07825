// Sends telemetry records to the report server in the background. Failed ones are logged and dropped.
#pragma once

#include <string>

#include "engine/base/Json.h"

namespace device {

class ReportSender {
 public:
  // Base address of the server. Records are kept until it is set, as the first ones are created before the
  // content is open.
  static inline std::string server;

  static void Send(const engine::Json& record);
  // Call once a frame to continue all requests. True while some are unfinished.
  static bool Step();
  // Drops all records.
  static void Clear();
};

}  // namespace device
