#include "lockstep/loop/FrameInbox.h"

#include <algorithm>
#include <cstdlib>

#include "engine/base/Log.h"

namespace battle {
namespace {

using engine::Json;

// After that a request for frames is taken for lost.
constexpr int64_t kFetchTimeoutMs = 5000;
// No battle lasts that long: two hours. All later frames would count as old ones.
constexpr int32_t kFarAhead = 2 * 60 * 60 * 20;

}  // namespace

uint32_t FrameInbox::GetEpoch() const {
  const std::lock_guard lock(mutex_);
  return epoch_;
}

uint32_t FrameInbox::BeginEpoch() {
  const std::lock_guard lock(mutex_);
  GiveUpFetch();
  return ++epoch_;
}

void FrameInbox::GiveUpFetch() {
  if (std::exchange(isFetching_, false)) fetchLength_ = std::max(1, fetchLength_ / 2);
}

void FrameInbox::OnFrame(uint32_t epoch, const Json& body) {
  if (body.IsObject() && body.Members().Size() == 0) return;
  const std::lock_guard lock(mutex_);
  if (epoch != epoch_ || isLocal_) return;
  FrameQueue::Pointer frame = Pool::Claim();
  try {
    frame->FromJson(body);
  } catch (const std::exception& error) {
    engine::Log::Error("A frame after {0} can't be read and is fetched again: {1}", lastestServerFrameID_,
                       error.what());
    return;
  }
  const int32_t number = frame->frameID;
  // Sent again, perhaps by the connection that took the place of another.
  if (number >= 0 && number <= newest_) return;
  if (number - std::max(newest_, 0) > kFarAhead) {
    return engine::Log::Error("Frame {0} after {1} is dropped: it is too far ahead", number, newest_);
  }
  if (record_) recording_.Append(*frame);
  if (number <= 0) clock_.Start(ServerClock::Now() - (number == 0 ? frame->sendTime : 0));
  if (number < 0) return;

  lastestServerFrameID_ = newest_ = number;
  frames_.Push(std::move(frame));
}

void FrameInbox::OnHeartbeat(uint32_t epoch, int64_t sent, const Json& reply, int32_t elapsedMs) {
  int32_t serverTime = 0;
  try {
    serverTime = reply["sendTime"].ToInt32();
  } catch (const std::exception& error) {
    engine::Log::Error("Heartbeat of the battle: {0}", error.what());
    return;
  }
  const std::lock_guard lock(mutex_);
  if (epoch != epoch_) return;
  clock_.AddPing(elapsedMs);
  clock_.Refine(sent, serverTime);
}

void FrameInbox::OnFetched(uint32_t fetch, const Json& reply) {
  const std::lock_guard lock(mutex_);
  if (!isFetching_ || fetch < oldestFetch_ || fetch > fetch_) return;
  isFetching_ = false;
  if (fetch == fetch_) fetchLength_ = std::min(kFetchLength, fetchLength_ * 2);
  int32_t next = fetchFrom_;
  try {
    for (const Json& element : reply["frames"].Elements().Items()) {
      FrameQueue::Pointer frame = Pool::Claim();
      frame->FromJson(element);
      if (frame->frameID < next) continue;
      if (frame->frameID > next) throw std::runtime_error("it is missing");
      if (next == 0) clock_.Start(ServerClock::Now());
      missinFrames_.Push(std::move(frame));
      ++next;
    }
  } catch (const std::exception& error) {
    engine::Log::Error("The fetched frame {0} is of no use and is fetched again: {1}", next, error.what());
  }
}

void FrameInbox::Warmup(int32_t count) {
  const std::lock_guard lock(mutex_);
  Pool::Warmup(count);
}

size_t FrameInbox::Count(Queue queue) const {
  const std::lock_guard lock(mutex_);
  return (queue == kLive ? frames_ : missinFrames_).Size();
}

int32_t FrameInbox::GetLastestServerFrameID() const {
  const std::lock_guard lock(mutex_);
  return lastestServerFrameID_;
}

void FrameInbox::Add(const LockstepFrame& frame) {
  const std::lock_guard lock(mutex_);
  FrameQueue::Pointer copy = Pool::Claim();
  copy->CopyFrom(frame);
  frames_.Push(std::move(copy));
}

bool FrameInbox::Take(Queue queue, LockstepFrame& frame) {
  const std::lock_guard lock(mutex_);
  FrameQueue& from = queue == kLive ? frames_ : missinFrames_;
  if (from.Empty()) return false;
  std::swap(frame, from.Head());
  from.Pop();
  return true;
}

bool FrameInbox::IsFrameLost(int32_t frameID) const {
  const std::lock_guard lock(mutex_);
  return !frames_.Empty() && frames_.Head().frameID > frameID;
}

std::optional<int32_t> FrameInbox::FindLive(int32_t frameID) {
  const std::lock_guard lock(mutex_);
  frames_.DropBefore(frameID);
  if (frames_.Empty()) return std::nullopt;
  return frames_.Head().frameID;
}

bool FrameInbox::IsFetching() const {
  const std::lock_guard lock(mutex_);
  return isFetching_ && std::abs(ServerClock::Now() - fetchTime_) < kFetchTimeoutMs;
}

int32_t FrameInbox::GetFetchLength() const {
  const std::lock_guard lock(mutex_);
  return fetchLength_;
}

uint32_t FrameInbox::BeginFetch(int32_t frameID) {
  const std::lock_guard lock(mutex_);
  const bool repeats = isFetching_ && frameID == fetchFrom_;
  GiveUpFetch();
  isFetching_ = true;
  fetchTime_ = ServerClock::Now();
  fetchFrom_ = frameID;
  ++fetch_;
  if (!repeats) oldestFetch_ = fetch_;
  return fetch_;
}

void FrameInbox::EndCatchUp() {
  const std::lock_guard lock(mutex_);
  missinFrames_.Clear();
  isFetching_ = false;
}

void FrameInbox::StartStage(bool isLocal) {
  const std::lock_guard lock(mutex_);
  isLocal_ = isLocal;
  if (isLocal) frames_.Clear();
}

void FrameInbox::EndStage() {
  const std::lock_guard lock(mutex_);
  isLocal_ = false;
  ++epoch_;
  frames_.Clear();
  missinFrames_.Clear();
  isFetching_ = false;
  newest_ = -1;
  clock_.Stop();
  record_ = false;
  recording_.Close();
}

void FrameInbox::StartRecording() {
  const std::lock_guard lock(mutex_);
  record_ = true;
  recording_.Create();
  for (const FrameQueue::Pointer& frame : frames_.GetAll()) recording_.Append(*frame);
}

void FrameInbox::Record(bool on) {
  const std::lock_guard lock(mutex_);
  record_ = on;
}

void FrameInbox::Replay(std::vector<LockstepFrame> recorded) {
  const std::lock_guard lock(mutex_);
  frames_.Clear();
  for (LockstepFrame& entry : recorded) {
    FrameQueue::Pointer frame = Pool::Claim();
    std::swap(*frame, entry);
    frames_.Push(std::move(frame));
  }
}

}  // namespace battle
