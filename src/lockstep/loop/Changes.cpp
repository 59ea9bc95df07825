#include "lockstep/loop/Changes.h"

#include <algorithm>
#include <cstdlib>

#include "engine/base/Log.h"
#include "lockstep/loop/Battle.h"
#include "lockstep/loop/LockstepFrame.h"
#include "lockstep/loop/StepGuard.h"

namespace battle {

using engine::Json;

namespace {

constexpr int64_t kChangesAgainMs = 1000;
// Most changes that one event may hold, so that the player's other inputs still fit into the frame. Also the
// most that one sender may have applied in a tick, as each of them may search the whole stage.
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
  const auto isSame = [&](const auto& entry) { return entry.first == key; };
  if (applied_.contains(key) || std::ranges::any_of(waiting_, isSame)) return;
  std::string text = values.Write();
  if (key.size() > kLongestKey || key.size() + text.size() > kMostText) {
    return engine::Log::Error("The change [{0}] is too long to be sent", key);
  }
  waiting_.emplace_back(std::move(key), std::move(text));
  SendAgain();
}

Json Changes::TakeDue(int64_t nowMs) {
  // std::abs: the device's clock may be set back.
  if (waiting_.empty() || (sentAtMs_ != 0 && std::abs(nowMs - sentAtMs_) < kChangesAgainMs)) return {};
  sentAtMs_ = nowMs;
  Json changes = Json::Object();
  size_t length = 0;
  for (const auto& [key, values] : waiting_) {
    length += key.size() + values.size();
    more_ = length > kMostText || changes.Members().Size() == kMostChanges;
    if (more_) break;
    changes.Members().Add(key, values);
  }
  return changes;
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
    if (taken || sender == battleValues.selfPlayerID) ForgetOwn(key);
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

void Changes::ForgetOwn(const std::string& key) {
  if (std::erase_if(waiting_, [&](const auto& entry) { return entry.first == key; }) == 0) return;
  if (std::exchange(more_, false)) SendAgain();
}

void Changes::Clear() {
  waiting_.clear();
  applied_.clear();
  SendAgain();
}

}  // namespace battle
