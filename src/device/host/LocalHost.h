// Replaces the host application where there is none, as on a computer. Calls to the SDK succeed at once, web
// pages open in the browser, and notifications are logged. Other services don't exist.
#pragma once

#include "device/host/Host.h"
#include "device/host/LocalNotifications.h"

namespace device {

class LocalHost final : public Host {
 public:
  static std::unique_ptr<LocalHost> Make() { return std::make_unique<LocalHost>(); }

  std::optional<std::string> CallSDK(const std::string& sdkClass, const std::string& function,
                                     const std::string& data) override;
  void CallDevice(const std::string& function, const std::string& data) override;
  std::string GetScreenSafeArea() override { return {}; }
  // Call it once per frame.
  void Step() { notifications_.Step(); }

 private:
  LocalNotifications notifications_;
};

}  // namespace device
