// Sets how much is logged, and shows the log on the screen. The launcher calls it before everything else.
#pragma once

#include "core/Single.h"
#include "engine/TypeBuilder.h"
#include "engine/base/Log.h"

namespace device {

class LogManager {
 public:
  static void Describe(engine::TypeBuilder<LogManager>& type);
  static constexpr core::Single<LogManager> Instance{};

  // Shows the log viewer if `logType` is `Info`. Also sets the log level, which depends only on the build.
  static void EnableDebugLog(engine::LogLevel logType);
  // Shows or hides the log viewer, a copy of the built-in object "Reporter". If the program has no such
  // object, only logs a message.
  static void EnableReporter(bool enabled);
  static void SetFilterLogType(engine::LogLevel logType) { engine::Log::SetFilter(logType); }

  // Log level of builds that players get. `Info` if no host application runs the game, as on a developer's
  // computer.
  static inline engine::LogLevel releaseLog = engine::LogLevel::Error;
};

}  // namespace device
