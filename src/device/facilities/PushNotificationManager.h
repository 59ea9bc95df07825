// Notifications that the phone shows while the game is closed. Scripts add them. The phone keeps those
// scheduled; `localNotifications` keeps a copy for scheduling them again.
#pragma once

#include <vector>

#include "engine/Clock.h"
#include "engine/Component.h"

namespace device {

struct LocalNotificationData {
  int32_t id = 0;
  std::string title;
  std::string message;
  int32_t weekday = 0;  // 0 to 6 from Sunday; -1 for every day
  int32_t hour = 0;     // local time
  int32_t minute = 0;
  int32_t second = 0;
  bool isRepeatDay = false;  // not used here; for scripts
  std::string smallIcon;
  std::string channelId;  // empty for the phone's default channel
  std::string largeIcon;
  int32_t badgeNumber = 0;  // 0 shows no badge
};

class PushNotificationManager final : public engine::Component {
 public:
  using Time = engine::Clock::Local;
  static void Describe(engine::TypeBuilder<PushNotificationManager>& type);

  static constexpr int32_t RepeatInterval = 24 * 60 * 60;
  static constexpr int32_t RepeatIntervalWeek = 7 * RepeatInterval;

  void AddLocalNotificatoin(const engine::ScriptTable& lt);
  // Schedules all added notifications again.
  void RegisterNotificationMessages();
  void CancelNotification(int32_t id);
  void CancelAllNotifications();
  // Cancels the scheduled notifications, but not those sent with a delay.
  void ClearLocalNotificatoins();

  // Shows a notification after `delay` seconds; the second function repeats it every `timeout` seconds.
  void SendNotificatoin(int32_t id, const std::string& title, const std::string& message, int64_t delay);
  void SendRepeatNotificatoin(int32_t id, const std::string& title, const std::string& message, int64_t delay,
                              int64_t timeout);

  // The first moment from now on that is a whole number of days or weeks after `time`.
  static Time GetNextNotificationTime(Time time, const LocalNotificationData& data);
  // Seconds until the next notification time.
  static int64_t GetNotificationDelay(Time notificationTime, const LocalNotificationData& data);

  std::vector<LocalNotificationData> localNotifications;

 private:
  static void Schedule(const LocalNotificationData& data);
};

}  // namespace device
