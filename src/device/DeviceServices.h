// What the launcher and the game ask of the application around them, answered by this layer.
#pragma once

#include "launcher/HostServices.h"

namespace device {

class DeviceServices final : public launcher::HostServices {
 public:
  // Answers from here on.
  static void Install();

  void EnableDebugLog(engine::LogLevel logType) override;
  void InitPlugins() override;
  void OnGameBegin(const Begun& begun) override;
  void OnGameEnd() override;
  std::string CallSDK(const std::string& function, const std::string& data) override;
  void ReportEvent(const std::string& event, const std::string& action, const std::string& reason) override;
  void ReportModule(int32_t module, const std::string& name, const std::string& result) override;
};

}  // namespace device
