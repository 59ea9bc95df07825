// The simulation's own log, with a severity mask, ordered handlers, prefixes and a trace buffer. Log on the
// main thread only; handlers may be added and removed on any thread.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/Format.h"

namespace Lockstep::Logging {

enum class LogSeverity : uint32_t { Exception = 1, Error = 2, Warn = 4, Info = 8, Trace = 16 };

struct LogEventArgs {
  Lockstep::Logging::LogSeverity LogSeverity;
  std::string Message;
};

class Logger {
 public:
  using Handler = std::function<void(const LogEventArgs&)>;

  static uint32_t LogSeverityLevel;
  static void SetLogAllSeverities() { LogSeverityLevel = 31; }

  // Formats only if the message is delivered. A text without arguments is not formatted.
  template <class... A>
  static void LogMessage(LogSeverity sev, std::string_view format, const A&... args) {
    if (Delivers(sev)) Deliver(sev, engine::Format(format, args...));
  }
  template <class... A>
  static void Err(std::string_view message, const A&... args) {
    LogMessage(LogSeverity::Error, message, args...);
  }
  template <class... A>
  static void Warn(std::string_view message, const A&... args) {
    LogMessage(LogSeverity::Warn, message, args...);
  }
  template <class... A>
  static void Info(std::string_view message, const A&... args) {
    LogMessage(LogSeverity::Info, message, args...);
  }
  template <class... A>
  static void Trace(std::string_view message, const A&... args) {
    LogMessage(LogSeverity::Trace, message, args...);
  }
  static void Assert(bool val, std::string_view message);

  // Handlers are called in the order in which they were added; the first one, kDefaultHandler, writes to
  // standard output. Returns the id for RemoveHandler.
  static int AddHandler(Handler handler);
  static void RemoveHandler(int id);
  static constexpr int kDefaultHandler = 0;

 private:
  static bool Delivers(LogSeverity sev);
  static void Deliver(LogSeverity sev, std::string message);
};

// The log with a separate prefix for each object.
class DebugInstance {
 public:
  explicit DebugInstance(std::string prefix = {}) : prefix_(std::move(prefix)) {}
  void SetPrefix(std::string prefix) { prefix_ = std::move(prefix); }

  template <class... A>
  void Log(std::string_view format, const A&... args) const {
    Logger::Info(prefix_ + std::string(format), args...);
  }
  template <class... A>
  void LogFormat(std::string_view format, const A&... args) const {
    Log(format, args...);
  }
  template <class... A>
  void LogError(std::string_view format, const A&... args) const {
    Logger::Err(prefix_ + std::string(format), args...);
  }
  // Logs the error's type and message.
  void LogError(const std::exception& e) const;
  template <class... A>
  void LogErrorFormat(std::string_view format, const A&... args) const {
    LogError(format, args...);
  }
  void Assert(bool val, std::string_view msg) const { Logger::Assert(val, prefix_ + std::string(msg)); }

 private:
  std::string prefix_;
};

// The log for simulation code: one global prefix, and a trace buffer that is written to a file.
class Debug {
 public:
  static DebugInstance prefix;

  template <class... A>
  static void Log(std::string_view format, const A&... args) {
    prefix.Log(format, args...);
  }
  template <class... A>
  static void LogError(std::string_view format, const A&... args) {
    prefix.LogError(format, args...);
  }
  static void LogError(const std::exception& e) { prefix.LogError(e); }
  template <class... A>
  static void LogFormat(std::string_view format, const A&... args) {
    prefix.Log(format, args...);
  }
  template <class... A>
  static void LogErrorFormat(std::string_view format, const A&... args) {
    prefix.LogError(format, args...);
  }
  static void Assert(bool val, std::string_view msg) { prefix.Assert(val, msg); }

  // Sets the trace file; without one traces are dropped.
  static void SetTraceSavePath(std::string path);
  static void Trace(std::string_view msg, bool isNewLine = false, bool isNeedLogTrace = false);
  // Writes one line; formats it only if there is a trace file.
  template <class... A>
  static void TraceFormat(std::string_view format, const A&... args) {
    if (HasTraceSavePath()) Trace(engine::Format(format, args...), true);
  }
  static void FlushTrace();
  static constexpr size_t traceDumpLen = 131072;

 private:
  static bool HasTraceSavePath();
};

// Forwards to a DebugInstance, if one is set.
class BaseLogger {
 public:
  void SetLogger(std::shared_ptr<DebugInstance> logger) { Debug = std::move(logger); }

 protected:
  template <class... A>
  void Log(std::string_view format, const A&... args) const {
    if (Debug) Debug->Log(format, args...);
  }
  template <class... A>
  void LogError(std::string_view format, const A&... args) const {
    if (Debug) Debug->LogError(format, args...);
  }
  template <class... A>
  void LogFormat(std::string_view format, const A&... args) const {
    Log(format, args...);
  }
  template <class... A>
  void LogErrorFormat(std::string_view format, const A&... args) const {
    LogError(format, args...);
  }
  // Does nothing, whether or not a logger is set.
  void Assert(bool /*val*/, std::string_view /*msg*/) const {}
  std::shared_ptr<DebugInstance> Debug;
};

}  // namespace Lockstep::Logging
