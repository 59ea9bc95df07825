// How much the game logs, and the log viewer on the screen. The launcher sets it up before anything else.
#pragma once

#include "engine/TypeBuilder.h"
#include "engine/base/Log.h"

namespace device {

class LogManager {
 public:
  static void Describe(engine::TypeBuilder<LogManager>& type);
  static LogManager& Instance();

  // `Info` shows the log viewer too.
  static void EnableDebugLog(engine::LogLevel logType);
  // The viewer is the program's own object "Reporter"; where there is none the log says so.
  static void EnableReporter(bool enabled);
  static void SetFilterLogType(engine::LogLevel logType) { engine::Log::SetFilter(logType); }

  // What a release build logs. More where developers start it themselves.
  static inline engine::LogLevel releaseLog = engine::LogLevel::Error;
};

}  // namespace device
