#include "lockstep/loop/Changes.h"

#include <algorithm>
#include <cstdlib>
#include <span>

#include "engine/base/Log.h"
#include "lockstep/loop/Battle.h"
#include "lockstep/loop/LockstepFrame.h"
#include "lockstep/loop/StepGuard.h"

namespace battle {

using engine::Json;

namespace {

constexpr int64_t kChangesAgainMs = 1000;
// Most changes that may be on their way, so that the player's other inputs still fit into a frame that holds
// all of them. Also the most that one sender may have applied in a tick, as each of them may search the whole
// stage.
constexpr size_t kMostChanges = 64;
// Enough for a key that contains the name of a scene object, and short enough for the log.
constexpr size_t kLongestKey = 256;
constexpr size_t kMostText = LockstepFrame::kMostWeight * 3 / 4;
constexpr size_t kMaxValues = 5000;

}  // namespace

int32_t ChangeID::TakeNumber() {
  const size_t end = rest_.find(',');
  if (end == rest_.npos) throw std::runtime_error("its key lacks a number");
  const std::string_view text = rest_.substr(0, end);
  const int32_t number = engine::ParseInt32(text);
  if (std::to_string(number) != text) throw std::runtime_error("its key spells a number unusually");
  rest_.remove_prefix(end + 1);
  return number;
}

void ChangeID::RequireEnd() const {
  if (!rest_.empty()) throw std::runtime_error("its key is too long");
}

void Changes::Send(const std::string& kind, const std::string& id, const Json& values) {
  std::string key = kind + ":" + id;
  if (applied_.contains(key) || std::ranges::find(waiting_, key, &Unconfirmed::key) != waiting_.end()) return;
  std::string text = values.Write();
  if (key.size() > kLongestKey || key.size() + text.size() > kMostText) {
    return engine::Log::Error("The change [{0}] is too long to be sent", key);
  }
  waiting_.push_back({std::move(key), std::move(text)});
}

Json Changes::TakeDue(int64_t nowMs, bool once) {
  Json due;
  size_t length = 0;
  for (Unconfirmed& change : std::span(waiting_).first(std::min(waiting_.size(), kMostChanges))) {
    length += change.key.size() + change.values.size();
    if (length > kMostText) break;
    // std::abs: the device's clock may be set back.
    const bool isRecent = once || std::abs(nowMs - change.sentAtMs) < kChangesAgainMs;
    if (change.sentAtMs != 0 && isRecent) continue;
    change.sentAtMs = nowMs;
    if (due.IsNull()) due = Json::Object();
    due.Members().Add(change.key, change.values);
  }
  return due;
}

void Changes::SendAgain() {
  for (Unconfirmed& change : waiting_) change.sentAtMs = 0;
}

void Changes::Apply(engine::JsonObject& changes, int32_t sender) {
  for (const auto& [key, values] : changes) {
    if (key.size() > kLongestKey) continue;
    bool taken = applied_.contains(key);
    if (!taken) {
      if (++tried_[sender] > kMostChanges) break;
      // Insert the key first: the handler may end the battle, which clears `applied_`.
      applied_.insert(key);
      GuardStep("a change", [&] { taken = Take(key, values.ToText(), sender); });
      if (!taken) applied_.erase(key);
    }
    // Forget this client's own change even when rejected, or it would be sent for ever.
    if (taken || sender == battleValues.selfPlayerID) {
      std::erase_if(waiting_, [&](const Unconfirmed& change) { return change.key == key; });
    }
  }
}

bool Changes::Take(const std::string& key, const std::string& values, int32_t sender) {
  const size_t end = std::min(key.find(':'), key.size());
  const auto found = handlers_.find(std::string_view(key).substr(0, end));
  if (found == handlers_.end() || !found->second) {
    engine::Log::Error("Nothing handles the change [{0}]", key);
    return false;
  }
  // Copied: the handler may replace itself while it runs.
  const Handler handler = found->second;
  const std::string_view id = std::string_view(key).substr(std::min(end + 1, key.size()));
  return handler(id, Json::Parse(values, kMaxValues), sender);
}

void Changes::Clear() {
  waiting_.clear();
  applied_.clear();
}

}  // namespace battle
