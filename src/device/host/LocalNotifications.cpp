/*
 * Keeps notifications in one list and logs them when their time comes. Call turns the phone's
 * function names into adding or removing entries, and Step logs the due ones. Entries hold times
 * in milliseconds, while the JSON gives intervals and delays in seconds.
 */
#include "device/host/LocalNotifications.h"

#include <algorithm>

#include "engine/Clock.h"
#include "engine/Service.h"
#include "engine/base/Log.h"

using engine::Json;

namespace device {
namespace {

int64_t GetUtcTime() {
  return engine::Service<engine::Clock>().UtcMilliseconds();
}

std::string GetReminder(const Json& data) {
  return data["title"].ToText() + ": " + data["message"].ToText();
}

}  // namespace

bool LocalNotifications::Call(const std::string& function, const Json& data) {
  const auto cancel = [this](auto matches) { std::erase_if(entries_, matches); };
  const auto of = [](Kind kind) { return [kind](const Entry& entry) { return entry.kind == kind; }; };
  const auto one = [&](Kind kind) {
    return [kind, id = data["id"].ToInt64()](const Entry& entry) {
      return entry.kind == kind && entry.id == id;
    };
  };
  if (function == "scheduleNotification") {
    Schedule(data);
  } else if (function == "sendDelayedNotification") {
    Delay(data);
  } else if (function == "cancelScheduledNotification") {
    cancel(one(Kind::Scheduled));
  } else if (function == "cancelDelayedNotification") {
    cancel(one(Kind::Delayed));
  } else if (function == "cancelAllScheduledNotifications") {
    cancel(of(Kind::Scheduled));
  } else if (function == "cancelAllDelayedNotifications") {
    cancel(of(Kind::Delayed));
  } else {
    return false;
  }
  return true;
}

void LocalNotifications::Schedule(const Json& data) {
  const int64_t interval = data["interval"].ToInt64() * 1000, late = GetUtcTime() - data["time"].ToInt64();
  // A repeated notification whose time has passed moves ahead by whole intervals, rounded up. With
  // an interval of 60 s and a time 150 s ago, it moves by 180 s and is due in 30 s. Without an
  // interval, a past time stays and is due at the next Step.
  const int64_t moved = late > 0 && interval > 0 ? (late + interval - 1) / interval * interval : 0;
  Add({Kind::Scheduled, data["id"].ToInt64(), data["time"].ToInt64() + moved, 0, GetReminder(data)});
}

void LocalNotifications::Delay(const Json& data) {
  Add({Kind::Delayed, data["id"].ToInt64(), GetUtcTime() + data["delay"].ToInt64() * 1000,
       data["timeout"].ToInt64() * 1000, GetReminder(data)});
}

// Adds a notification. Replaces an earlier one of the same kind with the same id.
void LocalNotifications::Add(const Entry& entry) {
  // The two kinds have separate ids: a scheduled and a delayed notification may both have id 5.
  std::erase_if(entries_, [&](const Entry& old) { return old.kind == entry.kind && old.id == entry.id; });
  entries_.push_back(entry);
}

void LocalNotifications::Step() {
  if (entries_.empty()) return;
  const int64_t now = GetUtcTime();
  for (Entry& entry : entries_) {
    if (entry.dueMs > now) continue;
    engine::Log::Info("[Notification] {0}", entry.text);
    // Count from now, not from the missed time: after a long pause, the notification is logged
    // once, not once per missed repetition.
    if (entry.repeatAfterMs > 0) entry.dueMs = now + entry.repeatAfterMs;
  }
  // Use the same `now` as the loop, or an entry that became due in between would vanish without
  // being logged.
  std::erase_if(entries_, [now](const Entry& entry) { return entry.dueMs <= now; });
}

}  // namespace device
