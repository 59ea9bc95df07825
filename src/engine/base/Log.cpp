#include "engine/base/Log.h"

#include <atomic>
#include <cstdio>
#include <mutex>

#include "engine/base/RecentLog.h"
#include "engine/base/SecretMask.h"

namespace engine {
namespace {

std::atomic<bool> enabled{true};
std::atomic<LogLevel> filter{LogLevel::Info};
std::atomic<int64_t> errors{0};

struct Shared {
  std::mutex mutex;
  Log::Receiver receiver;
};

// Never destroyed: threads may still log while the process ends.
Shared& GetShared() {
  static Shared* const shared = new Shared;
  return *shared;
}

const char* PrefixOf(LogLevel level) {
  if (level == LogLevel::Error) return "error: ";
  return level == LogLevel::Warning ? "warning: " : "";
}

void Print(LogLevel level, std::string_view message) {
  std::FILE* const out = level == LogLevel::Info ? stdout : stderr;
  std::fprintf(out, "%s%.*s\n", PrefixOf(level), static_cast<int>(message.size()), message.data());
}

}  // namespace

bool Log::Accepts(LogLevel level) {
  return enabled && level <= filter.load();
}
int64_t Log::ErrorCount() {
  return errors;
}
bool Log::Enabled() {
  return enabled;
}
void Log::SetEnabled(bool on) {
  enabled = on;
}
LogLevel Log::Filter() {
  return filter;
}
void Log::SetFilter(LogLevel level) {
  filter = level;
}

void Log::Write(LogLevel level, std::string_view text) {
  const std::string message = MaskSecrets(text);
  RecentLog::Add(PrefixOf(level), message);
  if (level == LogLevel::Error) {
    RecentLog::AddError(message);
    ++errors;
  }
  Receiver receiver;
  {
    const std::scoped_lock lock(GetShared().mutex);
    receiver = GetShared().receiver;
  }
  // Call the receiver outside the lock, as it may log itself.
  receiver ? receiver(level, message) : Print(level, message);
}

Log::Receiver Log::SetReceiver(Receiver receiver) {
  const std::scoped_lock lock(GetShared().mutex);
  std::swap(GetShared().receiver, receiver);
  return receiver;
}

struct LogCapture::State {
  std::mutex mutex;
  std::vector<Line> lines;
};

LogCapture::LogCapture() : state_(std::make_shared<State>()) {
  before_ = Log::SetReceiver([state = state_](LogLevel level, std::string_view message) {
    const std::scoped_lock lock(state->mutex);
    state->lines.push_back({level, std::string(message)});
  });
}

LogCapture::~LogCapture() {
  Log::SetReceiver(std::move(before_));
}

std::vector<LogCapture::Line> LogCapture::Lines() const {
  const std::scoped_lock lock(state_->mutex);
  return state_->lines;
}

bool LogCapture::Contains(std::string_view text) const {
  for (const Line& line : Lines()) {
    if (line.text.find(text) != std::string::npos) return true;
  }
  return false;
}

}  // namespace engine
