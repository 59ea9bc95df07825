#include "engine/base/RecentLog.h"

#include <unistd.h>

#include <atomic>
#include <deque>
#include <mutex>

namespace engine {
namespace {

// A ring buffer. WriteTo reads it without the lock, which a crashed thread may hold.
constexpr size_t kSize = 64 * 1024;
char ring[kSize];
std::atomic<size_t> written{0};

std::mutex& Mutex() {
  static auto* const mutex = new std::mutex;
  return *mutex;
}

void Append(std::string_view text) {
  size_t at = written;
  for (const char c : text) ring[at++ % kSize] = c;
  written = at;
}

// Never destroyed, as other threads may still log while the process ends.
std::deque<std::string>& Errors() {
  static auto* const errors = new std::deque<std::string>;
  return *errors;
}

// The ring buffer's text in two parts, the older one first.
std::pair<std::string_view, std::string_view> GetParts() {
  const size_t end = written;
  if (end <= kSize) return {{ring, end}, {}};
  return {{ring + end % kSize, kSize - end % kSize}, {ring, end % kSize}};
}

}  // namespace

void RecentLog::Add(std::string_view prefix, std::string_view message) {
  const std::scoped_lock lock(Mutex());
  Append(prefix);
  Append(message.substr(0, kSize / 8));
  Append("\n");
}

std::string RecentLog::Get() {
  const std::scoped_lock lock(Mutex());
  const auto [older, newer] = GetParts();
  return std::string(older).append(newer);
}

void RecentLog::AddError(std::string_view message) {
  constexpr size_t kMost = 100;
  const std::scoped_lock lock(Mutex());
  Errors().emplace_back(message.substr(0, kSize / 8));
  if (Errors().size() > kMost) Errors().pop_front();
}

std::vector<std::string> RecentLog::GetErrors() {
  const std::scoped_lock lock(Mutex());
  return {Errors().begin(), Errors().end()};
}

void RecentLog::WriteTo(int file) noexcept {
  const auto [older, newer] = GetParts();
  for (const std::string_view part : {older, newer}) {
    if (write(file, part.data(), part.size()) < 0) return;
  }
}

}  // namespace engine
