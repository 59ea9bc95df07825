// The engine log: three levels, a filter and replaceable receivers. Safe from any thread.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Format.h"

namespace engine {

enum class LogLevel { Error = 0, Warning = 2, Info = 3 };

class Log {
 public:
  using Receiver = std::function<void(LogLevel, std::string_view message)>;

  template <class... Args>
  static void Info(std::string_view format, const Args&... args) {
    if (Accepts(LogLevel::Info)) Write(LogLevel::Info, Format(format, args...));
  }
  template <class... Args>
  static void Warning(std::string_view format, const Args&... args) {
    if (Accepts(LogLevel::Warning)) Write(LogLevel::Warning, Format(format, args...));
  }
  template <class... Args>
  static void Error(std::string_view format, const Args&... args) {
    if (Accepts(LogLevel::Error)) Write(LogLevel::Error, Format(format, args...));
  }

  static bool Accepts(LogLevel level);
  static void Write(LogLevel level, std::string_view message);

  // Number of errors logged so far, for the program's exit code.
  static int64_t ErrorCount();

  static bool Enabled();
  static void SetEnabled(bool enabled);
  static LogLevel Filter();
  static void SetFilter(LogLevel level);

  // From now on `receiver` gets every accepted line, instead of the standard streams. Returns the previous
  // receiver.
  // An empty receiver restores the standard streams.
  static Receiver SetReceiver(Receiver receiver);
};

// Collects the log while it lives; for tests and for a log view.
class LogCapture {
 public:
  struct Line {
    LogLevel level;
    std::string text;
  };
  LogCapture();
  ~LogCapture();
  LogCapture(const LogCapture&) = delete;

  std::vector<Line> Lines() const;
  bool Contains(std::string_view text) const;

 private:
  struct State;
  std::shared_ptr<State> state_;
  Log::Receiver before_;
};

}  // namespace engine
