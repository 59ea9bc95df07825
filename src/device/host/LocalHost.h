// Answers in place of an application: every call of the SDK succeeds at once, web pages open in the browser,
// the log tells of notifications, and the rest isn't there.
#pragma once

#include "device/host/Host.h"
#include "device/host/LocalNotifications.h"

namespace device {

class LocalHost final : public Host {
 public:
  static LocalHost& Get();

  std::optional<std::string> CallSDK(const std::string& sdkClass, const std::string& function,
                                     const std::string& data) override;
  void CallDevice(const std::string& function, const std::string& data) override;
  std::string GetScreenSafeArea() override { return {}; }
  // Once a frame.
  void Step() { notifications_.Step(); }

 private:
  LocalNotifications notifications_;
};

}  // namespace device
