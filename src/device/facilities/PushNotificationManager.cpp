/*
 * Asks the phone to show notifications, of two kinds. Those for a time of day are read from a
 * script table, kept in `localNotifications` and sent by Schedule, which works out the local due
 * time and converts it to UTC. Those after a delay are sent at once and not remembered. The phone
 * has separate functions to cancel each kind, so cancelling has to address both and also keep the
 * list in step. The last two methods calculate with local times and send nothing.
 */
#include "device/facilities/PushNotificationManager.h"

#include "core/ScriptTableAccess.h"
#include "device/host/DeviceCalls.h"
#include "engine/Service.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"

namespace device {

using device::DeviceCalls;
using engine::Json;
using engine::Log;
using std::chrono::milliseconds;
using std::chrono::seconds;

namespace {

using Time = PushNotificationManager::Time;

// A weekday of -1 means that the notification belongs to no particular day, so it repeats at the
// shorter interval.
seconds GetRepeatInterval(const LocalNotificationData& data) {
  return seconds(data.weekday == -1 ? PushNotificationManager::RepeatInterval
                                    : PushNotificationManager::RepeatIntervalWeek);
}

// Returns when the notification is due: today, or on the next day with its weekday. If that is today, the
// time may have passed already.
Time GetDeliveryTime(const LocalNotificationData& data) {
  // Cuts the local time down to midnight, to which the hour, minute and second are added below.
  const auto today = std::chrono::floor<std::chrono::days>(engine::Service<engine::Clock>().LocalTime());
  const auto weekday = static_cast<int32_t>(std::chrono::weekday(today).c_encoding());
  // Days are counted from Sunday = 0. On a Friday (5), a notification for Monday (1) gives (1 - 5
  // + 7) % 7 = 3 days. Adding 7 keeps the remainder from being negative, and the same weekday
  // gives 0.
  const int32_t days = data.weekday == -1 ? 0 : (data.weekday - weekday + 7) % 7;
  return today + std::chrono::days(days) + std::chrono::hours(data.hour) + std::chrono::minutes(data.minute) +
         seconds(data.second);
}

// Converts local time to UTC. Uses the offset that applies at `time`, not today's, as daylight saving time
// may begin or end before.
int64_t GetUtcMilliseconds(Time time) {
  const auto& clock = engine::Service<engine::Clock>();
  const int64_t local = time.time_since_epoch().count();
  // The offset is looked up by UTC, which is not known yet, so local time stands in for it at
  // first. This result can be wrong close to a change of the clocks.
  const int64_t guess = local - milliseconds(clock.LocalOffset(local)).count();
  // Looks the offset up again at the better guess. Suppose it goes from -5 to -4 hours at 07:00
  // UTC, and the local time is 03:30. The first lookup, at 03:30, finds -5 and gives 08:30. The
  // second, at 08:30, finds -4 and gives the right 07:30.
  return local - milliseconds(clock.LocalOffset(guess)).count();
}

// Builds the request to show a notification after `delay` seconds. All such notifications have the same
// colour and sound.
Json MakeDelayed(int32_t id, const std::string& title, const std::string& message, int64_t delay) {
  return Json::Object({{"id", id},
                       {"title", title},
                       {"message", message},
                       {"delay", delay},
                       {"color", Json::Array({255, 68, 68, 255})},
                       {"sound", true},
                       {"vibrate", true},
                       {"lights", true},
                       {"bigIcon", ""},
                       {"exact", false}});
}

}  // namespace

void PushNotificationManager::Describe(engine::TypeBuilder<PushNotificationManager>& type) {
  using Self = PushNotificationManager;
  type.Base<Component>();
  type.Methods<&Self::AddLocalNotificatoin, &Self::RegisterNotificationMessages, &Self::CancelNotification,
               &Self::CancelAllNotifications, &Self::ClearLocalNotificatoins, &Self::SendNotificatoin,
               &Self::SendRepeatNotificatoin>();
  // These functions do nothing: the application that runs the game sets its activity and icon itself.
  type.StaticMethod("SetMainActivityClassName", [](const std::string&) {});
  type.StaticMethod("SetNotifyIconSmall", [](const std::string&) {});
}

// ---- Notifications at a time of day

void PushNotificationManager::AddLocalNotificatoin(const engine::ScriptTable& lt) {
  using namespace CommonExtern;
  // Tested before anything is stored, so a missing table leaves the list and the phone as they
  // were.
  if (!lt) throw std::invalid_argument("a notification needs a table");
  LocalNotificationData data;
  data.id = GetInt(lt, "id");
  data.title = GetString(lt, "title");
  data.message = GetString(lt, "message");
  data.weekday = GetInt(lt, "weekday");
  data.hour = GetInt(lt, "hour");
  data.minute = GetInt(lt, "minute");
  data.second = GetInt(lt, "second");
  data.isRepeatDay = GetBoolean(lt, "isRepeat");
  data.smallIcon = GetString(lt, "smallIcon");
  data.channelId = GetString(lt, "channelId");
  data.largeIcon = GetString(lt, "largeIcon");
  data.badgeNumber = GetInt(lt, "badgeNumber");
  // An id that is already in the list is not replaced: both entries stay, and
  // RegisterNotificationMessages sends both. To change a notification, cancel its id first.
  localNotifications.push_back(data);
  Log::Info("[PushNotificationManager] AddLocalNotificatoin id:{0}, title:{1}, localNotification size:{2}",
            data.id, data.title, localNotifications.size());
  Schedule(data);
}

// Sends the whole list to the phone again. The due times are worked out anew from today's date,
// and the list stays as it is.
void PushNotificationManager::RegisterNotificationMessages() {
  for (const LocalNotificationData& data : localNotifications) Schedule(data);
}

void PushNotificationManager::Schedule(const LocalNotificationData& data) {
  // Local time, as the player sees it on the clock. The request needs it in UTC, while the log
  // line at the end shows it unconverted.
  const Time time = GetDeliveryTime(data);
  const Json request = Json::Object({{"id", data.id},
                                     {"title", data.title},
                                     {"message", data.message},
                                     {"channel", data.channelId},
                                     {"time", GetUtcMilliseconds(time)},
                                     // In seconds. If `time` has passed, the phone adds it until the time is
                                     // in the future.
                                     {"interval", GetRepeatInterval(data).count()},
                                     {"smallIcon", data.smallIcon},
                                     {"largeIcon", data.largeIcon}});
  // A badge number of 0 is left out of the request, so it cannot be used to ask for a badge of
  // zero.
  if (data.badgeNumber != 0) request.Members().Set("badge", data.badgeNumber);
  DeviceCalls::Call("scheduleNotification", request);
  const auto day = std::chrono::floor<std::chrono::days>(time);
  const std::chrono::year_month_day date(day);
  // The part of the time since midnight, cut to whole seconds, as the log shows no fractions.
  const std::chrono::hh_mm_ss clock(std::chrono::floor<seconds>(time - day));
  Log::Info(
      "[PushNotificationManager] NotificationMessage id:{0}, time:{1}-{2:D2}-{3:D2} {4:D2}:{5:D2}:{6:D2}",
      data.id, static_cast<int32_t>(date.year()), static_cast<uint32_t>(date.month()),
      static_cast<uint32_t>(date.day()), clock.hours().count(), clock.minutes().count(),
      clock.seconds().count());
}

// The id may belong to a notification of either kind, so both are cancelled on the phone. All
// entries with this id leave the list; otherwise RegisterNotificationMessages would schedule them
// again.
void PushNotificationManager::CancelNotification(int32_t id) {
  const Json request = Json::Object({{"id", id}});
  DeviceCalls::Call("cancelScheduledNotification", request);
  Log::Info("[PushNotificationManager] CancelNotification id:{0}", id);
  DeviceCalls::Call("cancelDelayedNotification", request);
  std::erase_if(localNotifications, [id](const LocalNotificationData& data) { return data.id == id; });
}

void PushNotificationManager::CancelAllNotifications() {
  DeviceCalls::Call("cancelAllScheduledNotifications", Json::Object());
  Log::Info("[PushNotificationManager] CancelAllNotifications");
  DeviceCalls::Call("cancelAllDelayedNotifications", Json::Object());
  localNotifications.clear();
}

// Unlike CancelAllNotifications, this leaves the delayed notifications waiting on the phone. Only
// those for a time of day are removed, along with the list they came from.
void PushNotificationManager::ClearLocalNotificatoins() {
  DeviceCalls::Call("cancelAllScheduledNotifications", Json::Object());
  localNotifications.clear();
}

// ---- Notifications after a delay

void PushNotificationManager::SendNotificatoin(int32_t id, const std::string& title,
                                               const std::string& message, int64_t delay) {
  // Does not enter the list, so RegisterNotificationMessages never sends it again. It can still be
  // cancelled by its id.
  DeviceCalls::Call("sendDelayedNotification", MakeDelayed(id, title, message, delay));
  Log::Info("[PushNotificationManager] SendNotificatoin id:{0}, title:{1}, message:{2}, delay:{3}", id, title,
            message, delay);
}

void PushNotificationManager::SendRepeatNotificatoin(int32_t id, const std::string& title,
                                                     const std::string& message, int64_t delay,
                                                     int64_t timeout) {
  const Json request = MakeDelayed(id, title, message, delay);
  // The only difference from the request of SendNotificatoin.
  request.Members().Set("timeout", timeout);
  DeviceCalls::Call("sendDelayedNotification", request);
  Log::Info(
      "[PushNotificationManager] SendRepeatNotificatoin id:{0}, title:{1}, message:{2}, delay:{3}, "
      "timeout:{4}",
      id, title, message, delay, timeout);
}

// ---- Times

Time PushNotificationManager::GetNextNotificationTime(Time time, const LocalNotificationData& data) {
  const Time now = engine::Service<engine::Clock>().LocalTime();
  const milliseconds interval = GetRepeatInterval(data);
  // Moves a past time forward by whole intervals, rounded up, so that the result is not before
  // `now`. With an interval of 24 hours and a time 25 hours ago, (25 h + 24 h - 1 ms) / 24 h is 2,
  // which gives a time 23 hours ahead. The missing millisecond matters when exactly 24 hours have
  // passed: the quotient is then 1 and the result is `now`, not a day later.
  return time < now ? time + (now - time + interval - milliseconds(1)) / interval * interval : time;
}

int64_t PushNotificationManager::GetNotificationDelay(Time notificationTime,
                                                      const LocalNotificationData& data) {
  const Time now = engine::Service<engine::Clock>().LocalTime();
  // Rounds to the nearest second, and a half goes to the even one: 1500 ms and 2500 ms both become
  // 2. A time less than half a second ahead gives a delay of 0.
  return std::chrono::round<seconds>(GetNextNotificationTime(notificationTime, data) - now).count();
}

}  // namespace device
