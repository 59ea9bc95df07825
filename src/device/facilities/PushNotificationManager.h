// Reminders that the phone shows while the game is closed. Scripts add them; the phone keeps what it was
// given, the game what it may have to give once more.
#pragma once

#include <vector>

#include "engine/Clock.h"
#include "engine/Component.h"

namespace device {

struct LocalNotificationData {
  int32_t id = 0;
  std::string title;
  std::string message;
  int32_t weekday = 0;  // -1 for every day, else from Sunday = 0
  int32_t hour = 0;     // local time
  int32_t minute = 0;
  int32_t second = 0;
  bool isRepeatDay = false;  // kept for scripts
  std::string smallIcon;
  std::string channelId;  // empty for the phone's default one
  std::string largeIcon;
  int32_t badgeNumber = 0;  // 0 for none
};

class PushNotificationManager final : public engine::Component {
 public:
  using Time = engine::Clock::Local;
  static void Describe(engine::TypeBuilder<PushNotificationManager>& type);

  static constexpr int32_t RepeatInterval = 24 * 60 * 60;
  static constexpr int32_t RepeatIntervalWeek = 7 * RepeatInterval;

  void AddLocalNotificatoin(const engine::ScriptTable& lt);
  // Schedules all that were added once more.
  void RegisterNotificationMessages();
  void CancelNotification(int32_t id);
  void CancelAllNotifications();
  // Leaves those that were sent with a delay.
  void ClearLocalNotificatoins();

  // After `delay` seconds; the second goes on every `timeout` seconds.
  void SendNotificatoin(int32_t id, const std::string& title, const std::string& message, int64_t delay);
  void SendRepeatNotificatoin(int32_t id, const std::string& title, const std::string& message, int64_t delay,
                              int64_t timeout);

  // The first time from now on, a whole number of days or weeks after `time`.
  static Time GetNextNotificationTime(Time time, const LocalNotificationData& data);
  // Seconds until then.
  static int64_t GetNotificationDelay(Time notificationTime, const LocalNotificationData& data);

  std::vector<LocalNotificationData> localNotifications;

 private:
  static void Schedule(const LocalNotificationData& data);
};

}  // namespace device
