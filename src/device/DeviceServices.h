// What the launcher and the game ask of the application around them, answered by this layer.
#pragma once

#include "launcher/HostServices.h"

namespace device {

class DeviceServices final : public launcher::HostServices {
 public:
  // Answers from here on.
  static void Install();

  void InitPlugins() override;
  void OnGameBegin(const Begun& begun) override;
  void OnGameEnd() override;
  std::string CallSDK(const std::string& function, const std::string& data) override;
};

}  // namespace device
