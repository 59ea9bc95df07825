// Implements the launcher's HostServices with this layer: SDK, plug-ins, telemetry.
#pragma once

#include "launcher/HostServices.h"

namespace device {

class DeviceServices final : public launcher::HostServices {
 public:
  // Makes this the current HostServices.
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
