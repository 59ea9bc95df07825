// Controls the log level and the on-screen log viewer. The launcher sets it up before anything else.
#pragma once

#include "engine/TypeBuilder.h"
#include "engine/base/Log.h"

namespace device {

class LogManager {
 public:
  static void Describe(engine::TypeBuilder<LogManager>& type);
  static LogManager& Instance();

  // Sets the log level; `Info` also shows the log viewer.
  static void EnableDebugLog(engine::LogLevel logType);
  // Shows or hides the viewer, a copy of the built-in object "Reporter". Logs a message if the program has
  // none.
  static void EnableReporter(bool enabled);
  static void SetFilterLogType(engine::LogLevel logType) { engine::Log::SetFilter(logType); }

  // Log level of release builds; more detailed when developers run the program themselves.
  static inline engine::LogLevel releaseLog = engine::LogLevel::Error;
};

}  // namespace device
