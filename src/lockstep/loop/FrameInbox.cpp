/*
 * Sorts the server's frames into two queues, from which Take hands them out one at a time. OnFrame
 * fills the live queue with rising numbers, so a gap stays until the reader notices it with
 * IsFrameLost and asks BeginFetch what to request. OnFetched then fills the second queue without
 * gaps. Requests are told apart by their number, live frames and heartbeats by their epoch. The
 * public methods lock the mutex, which isn't recursive, so none of them may call another.
 */
#include "lockstep/loop/FrameInbox.h"

#include <algorithm>

#include "engine/base/Log.h"

namespace battle {
namespace {

using engine::Json;

// A request for missed frames counts as lost when more than this many heartbeats sent after it were answered.
// One is sent each second.
constexpr uint32_t kFetchTimeoutHeartbeats = 5;
// Frames of two hours, longer than any battle. After accepting a frame further ahead, all real ones would be
// dropped as old.
constexpr int32_t kFarAhead = 2 * 60 * 60 * 20;

// Messages encoded with a schema omit empty lists: an answer without "frames" contains no frames.
Json GetFrames(const Json& reply) {
  // An error must not pass as an empty list, or OnFetched would conclude that the server has no
  // further frames.
  const bool isError = !reply["code"].IsNull() && reply["code"].ToInt32() != 200;
  return reply["frames"].IsNull() && !isError ? Json::Array() : reply["frames"];
}

}  // namespace

uint32_t FrameInbox::BeginEpoch() {
  const std::lock_guard lock(mutex_);
  // Must come before ForgetFetches, which clears `isFetching_`: an open request would then no
  // longer halve the next one.
  GiveUpFetch();
  ForgetFetches();
  return ++generation_;
}

FrameInbox::Heartbeat FrameInbox::BeginHeartbeat() {
  const std::lock_guard lock(mutex_);
  return {generation_, ++lastHeartbeat_, ServerClock::UtcNowMs()};
}

// The server answers in order, so an answer to a later heartbeat shows that the request was lost.
bool FrameInbox::IsFetchLost() const {
  // For a request made after heartbeat 10, the answer to 15 still leaves it open, and the answer
  // to 16 shows it as lost.
  return answeredHeartbeat_ > heartbeatAtFetch_ + kFetchTimeoutHeartbeats;
}

// Halves the next request: the answer may have been too long for one message.
void FrameInbox::GiveUpFetch() {
  // Clearing the flag makes each request count once. Repeated losses shrink 100 to 50, 25, 12, 6,
  // 3 and 1.
  if (std::exchange(isFetching_, false)) fetchLength_ = std::max(1, fetchLength_ / 2);
}

void FrameInbox::ForgetFetches() {
  isFetching_ = hasNothingNew_ = false;
  firstUsefulFetch_ = lastFetch_ + 1;
}

void FrameInbox::OnFrame(uint32_t epoch, const Json& body) {
  if (body.IsObject() && body.Members().Size() == 0) return;
  const std::lock_guard lock(mutex_);
  if (epoch != generation_ || isLocal_) return;
  hasNothingNew_ = false;
  FrameQueue::Pointer frame = Pool::Claim();
  try {
    frame->FromJson(body);
  } catch (const std::exception& error) {
    engine::Log::Error("A frame after {0} can't be read and is fetched again: {1}", lastestServerFrameID_,
                       error.what());
    return;
  }
  const int32_t number = frame->frameID;
  // The frame was sent twice, perhaps by the old and the new connection.
  if (number >= 0 && number <= newestFrame_) return;
  // After frame 10 the last number accepted is 144010.
  if (number - std::max(newestFrame_, 0) > kFarAhead) {
    return engine::Log::Error("Frame {0} after {1} is dropped: it is too far ahead", number, newestFrame_);
  }
  if (record_) recording_.Append(*frame);
  // A frame with a negative number starts the clock and may be recorded, but isn't queued. Frame 0
  // with a `sendTime` of 300 starts the clock 300 ms before now.
  if (number <= 0) clock_.Start(ServerClock::UtcNowMs() - (number == 0 ? frame->sendTime : 0));
  if (number < 0) return;

  lastestServerFrameID_ = newestFrame_ = number;
  frames_.Push(std::move(frame));
}

void FrameInbox::OnHeartbeat(const Heartbeat& heartbeat, const Json& reply, int32_t elapsedMs) {
  const std::lock_guard lock(mutex_);
  if (heartbeat.epoch != generation_) return;
  // Set before the reply is read, so that an unreadable answer also counts for IsFetchLost.
  answeredHeartbeat_ = heartbeat.number;
  hasNothingNew_ = false;
  try {
    // Read first: if this throws, the clock gets neither the ping nor the correction.
    const int32_t serverTime = reply["sendTime"].ToInt32();
    clock_.AddPing(elapsedMs);
    clock_.Refine(heartbeat.sentAtMs, serverTime);
  } catch (const std::exception& error) {
    engine::Log::Error("Heartbeat of the battle: {0}", error.what());
  }
}

void FrameInbox::OnFetched(uint32_t fetch, const Json& reply) {
  const std::lock_guard lock(mutex_);
  if (fetch < firstUsefulFetch_) return;
  int32_t next = nextMissing_;
  bool isUseless = false;
  try {
    const Json frames = GetFrames(reply);
    // If 40 is next, an answer with 38, 40, 41 and 43 skips 38, queues 40 and 41 and throws at 43.
    // The two queued frames still count as progress below.
    for (const Json& element : frames.Elements().Items()) {
      FrameQueue::Pointer frame = Pool::Claim();
      frame->FromJson(element);
      if (frame->frameID < next) continue;
      if (frame->frameID > next) throw std::runtime_error("it is missing");
      if (next == 0) clock_.Start(ServerClock::UtcNowMs());
      missinFrames_.Push(std::move(frame));
      ++next;
    }
  } catch (const std::exception& error) {
    isUseless = true;
    engine::Log::Error("The fetched frame {0} is of no use and is fetched again: {1}", next, error.what());
  }
  if (next > nextMissing_) {
    nextMissing_ = next;
    isFetching_ = false;
    fetchLength_ = std::min(kFetchLength, fetchLength_ * 2);
  } else if (fetch == lastFetch_) {
    // Must come before `isFetching_` is cleared, as it halves the length only while a request is
    // open.
    if (isUseless) GiveUpFetch();
    isFetching_ = false;
    hasNothingNew_ = !isUseless;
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

int32_t FrameInbox::GetLatestServerFrameID() const {
  const std::lock_guard lock(mutex_);
  return lastestServerFrameID_;
}

int32_t FrameInbox::GetNextFrameID() const {
  const std::lock_guard lock(mutex_);
  return newestFrame_ + 1;
}

void FrameInbox::SetLastestServerFrameID(int32_t number) {
  const std::lock_guard lock(mutex_);
  lastestServerFrameID_ = number;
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
  // The caller's old frame takes the place of the head, and Pop releases it.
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

// Returns the next request also while frames of the last one still wait, so that catching up doesn't pause.
std::optional<FrameInbox::Fetch> FrameInbox::BeginFetch(int32_t frameID) {
  const std::lock_guard lock(mutex_);
  const auto waiting = static_cast<int32_t>(missinFrames_.Size());
  if (waiting > kFetchLength || hasNothingNew_ || (isFetching_ && !IsFetchLost())) return std::nullopt;
  GiveUpFetch();
  // The waiting frames follow each other from `frameID` on, which must be the next frame to run.
  // With `frameID` 50, 30 frames waiting and 95 as the next live frame, the request starts at 80
  // and asks for 15, or fewer if `fetchLength_` is smaller.
  nextMissing_ = frameID + waiting;
  frames_.DropBefore(frameID);
  const int32_t stop = frames_.Empty() ? kFetchLength : frames_.Head().frameID;
  const int32_t missing = frames_.Empty() ? kFetchLength : stop - nextMissing_;
  if (missing <= 0) return std::nullopt;
  isFetching_ = true;
  heartbeatAtFetch_ = lastHeartbeat_;
  return Fetch{++lastFetch_, nextMissing_, std::min(missing, fetchLength_), stop};
}

bool FrameInbox::HasNothingNew() const {
  const std::lock_guard lock(mutex_);
  return hasNothingNew_;
}

void FrameInbox::EndCatchUp() {
  const std::lock_guard lock(mutex_);
  missinFrames_.Clear();
  // A late answer would otherwise refill the queue that was just emptied.
  ForgetFetches();
}

void FrameInbox::StartStage(bool isLocal) {
  const std::lock_guard lock(mutex_);
  isLocal_ = isLocal;
  if (isLocal) frames_.Clear();
}

void FrameInbox::EndStage() {
  const std::lock_guard lock(mutex_);
  isLocal_ = false;
  // From here on OnFrame and OnHeartbeat ignore the old epoch. Fetched answers don't carry one, so
  // ForgetFetches shuts them out.
  ++generation_;
  frames_.Clear();
  missinFrames_.Clear();
  ForgetFetches();
  // Otherwise frame 0 of the next battle would be dropped as a duplicate.
  newestFrame_ = -1;
  clock_.Stop();
  record_ = false;
  recording_.Close();
}

void FrameInbox::StartRecording() {
  const std::lock_guard lock(mutex_);
  record_ = true;
  recording_.Create();
  // Runs under the same lock that sets `record_`, so a frame arriving meanwhile is neither missed
  // nor recorded twice.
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
