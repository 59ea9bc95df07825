// Services that the launcher needs from the phone: the SDK for accounts, plug-ins, and usage statistics.
// Implements the launcher's class HostServices.
#pragma once

#include "launcher/HostServices.h"

namespace device {

class DeviceServices final : public launcher::HostServices {
 public:
  // Lets the launcher use these services.
  static void Install();

  void EnableDebugLog(engine::LogLevel logType) override;
  void InitPlugins() override;
  void OnGameBegin(const BeginCallback& begun) override;
  void OnGameEnd() override;
  std::string CallSDK(const std::string& function, const std::string& data) override;
  void ReportEvent(const std::string& event, const std::string& action, const std::string& reason) override;
  void ReportModule(int32_t module, const std::string& name, const std::string& result) override;
};

}  // namespace device
