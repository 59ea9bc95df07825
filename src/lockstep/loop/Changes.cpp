#include "lockstep/loop/Changes.h"

#include <algorithm>
#include <cstdlib>

#include "engine/base/Log.h"
#include "lockstep/loop/StepGuard.h"

namespace battle {

using engine::Json;

constexpr int64_t kChangesAgainMs = 1000;

void Changes::Send(std::string key, std::string kind, Json values) {
  const auto is_same = [&](const auto& entry) { return entry.first == key; };
  if (applied_.contains(key) || std::ranges::any_of(waiting_, is_same)) return;
  const Json change = Json::Object({{"kind", std::move(kind)}, {"values", std::move(values)}});
  waiting_.emplace_back(std::move(key), change.Write());
  SendAgain();
}

Json Changes::TakeDue(int64_t nowMs) {
  // The device's clock may be set back.
  if (waiting_.empty() || (sent_ != 0 && std::abs(nowMs - sent_) < kChangesAgainMs)) return {};
  sent_ = nowMs;
  Json changes = Json::Object();
  for (const auto& [key, change] : waiting_) changes.Members().Add(key, change);
  return changes;
}

void Changes::Apply(engine::JsonObject& changes, int32_t sender) {
  for (const auto& [key, change] : changes) {
    GuardStep("a change", [&] { ApplyOne(key, Json::Parse(change.ToText()), sender); });
  }
}

void Changes::ApplyOne(const std::string& key, const Json& change, int32_t sender) {
  if (!applied_.insert(key).second) return;
  std::erase_if(waiting_, [&](const auto& entry) { return entry.first == key; });
  const std::string kind = change["kind"].ToText();
  const auto found = handlers_.find(kind);
  if (found == handlers_.end() || !found->second) {
    engine::Log::Error("Nothing handles the change [{0}] of the kind [{1}]", key, kind);
    return;
  }
  // The handler may put another in its place while it runs.
  const Handler handler = found->second;
  handler(change["values"], sender);
}

void Changes::Clear() {
  waiting_.clear();
  applied_.clear();
  SendAgain();
}

}  // namespace battle
