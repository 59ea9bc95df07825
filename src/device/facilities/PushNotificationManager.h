// Notifications that the phone shows while the game is closed. Scripts add them, and the phone schedules
// them. `localNotifications` keeps a copy, so that they can be scheduled again.
#pragma once

#include <vector>

#include "engine/Clock.h"
#include "engine/Component.h"

namespace device {

struct LocalNotificationData {
  int32_t id = 0;
  std::string title;
  std::string message;
  int32_t weekday = 0;  // 0 for Sunday to 6 for Saturday; -1 for every day
  int32_t hour = 0;     // in local time
  int32_t minute = 0;
  int32_t second = 0;
  bool isRepeatDay = false;  // only scripts use it
  std::string smallIcon;
  std::string channelId;  // the phone's channel for the notification; empty for the default one
  std::string largeIcon;
  int32_t badgeNumber = 0;  // number shown on the game's icon; 0 for none
};

class PushNotificationManager final : public engine::Component {
 public:
  using Time = engine::Clock::Local;
  static void Describe(engine::TypeBuilder<PushNotificationManager>& type);

  static constexpr int32_t RepeatInterval = 24 * 60 * 60;
  static constexpr int32_t RepeatIntervalWeek = 7 * RepeatInterval;

  void AddLocalNotificatoin(const engine::ScriptTable& lt);
  // Schedules all notifications in `localNotifications` again.
  void RegisterNotificationMessages();
  void CancelNotification(int32_t id);
  void CancelAllNotifications();
  // Cancels all notifications at a time of day. Those that are sent after a delay remain.
  void ClearLocalNotificatoins();

  // The first function shows a notification once, after `delay` seconds. The second one then repeats it every
  // `timeout` seconds.
  void SendNotificatoin(int32_t id, const std::string& title, const std::string& message, int64_t delay);
  void SendRepeatNotificatoin(int32_t id, const std::string& title, const std::string& message, int64_t delay,
                              int64_t timeout);

  // Returns `time`. If that has passed, adds whole days to it until it lies ahead, or whole weeks if `data`
  // has a weekday.
  static Time GetNextNotificationTime(Time time, const LocalNotificationData& data);
  // Returns the seconds from now until the time that `GetNextNotificationTime` returns.
  static int64_t GetNotificationDelay(Time notificationTime, const LocalNotificationData& data);

  std::vector<LocalNotificationData> localNotifications;

 private:
  static void Schedule(const LocalNotificationData& data);
};

}  // namespace device
