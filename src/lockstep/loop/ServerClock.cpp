/*
 * Keeps a local estimate of when the server's frame 0 began, and derives the server's time and
 * frame from it. `Start` sets the estimate; `Refine` corrects it while the clock runs.
 */
#include "lockstep/loop/ServerClock.h"

#include <numeric>

#include "engine/Clock.h"
#include "engine/Service.h"

namespace battle {
namespace {

constexpr int64_t kFrameMs = kTick.RawValue() / 10;
constexpr size_t kPings = 7;
// Longer answers say nothing about the latency: the program was paused meanwhile.
constexpr int32_t kLongestPingMs = 5000;

}  // namespace

int64_t ServerClock::UtcNowMs() {
  return engine::Service<engine::Clock>().UtcMilliseconds();
}

void ServerClock::Start(int64_t start) {
  serverStartTime_ = kFrameMs;
  guassStartTime_ = start;
  restarted_ = true;
}

void ServerClock::Stop() {
  serverStartTime_ = 0;
  pingTime = 0;
  restarted_ = false;
}

void ServerClock::Refine(int64_t sent, int32_t serverTime) {
  if (!IsRunning()) return;
  const int64_t now = UtcNowMs();
  // Counts half the round trip as the answer's way back: sent at 1000, answered at 1100 with 500,
  // frame 0 began at 550.
  guassStartTime_ = now - (now - sent) / 2 - serverTime;
}

void ServerClock::AddPing(int32_t elapsedMs) {
  if (elapsedMs > kLongestPingMs) return;
  pingList_.push_back(elapsedMs);
  const auto count = static_cast<int64_t>(pingList_.size());
  pingTime = static_cast<int32_t>(std::accumulate(pingList_.begin(), pingList_.end(), int64_t{0}) / count);
  // The mean starts anew after seven pings; `pingTime` keeps its value until the next one.
  if (pingList_.size() >= kPings) pingList_.clear();
}

int32_t ServerClock::GetFrameID() const {
  return static_cast<int32_t>(GetRealServerTime() / kFrameMs);
}

}  // namespace battle
