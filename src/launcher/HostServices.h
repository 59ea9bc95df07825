// Services of the host application: SDK layer, telemetry, plug-ins. The defaults here are for programs
// without a host application.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/base/Log.h"
#include "engine/base/Provided.h"

namespace launcher {

class HostServices {
 public:
  static inline engine::Provided<HostServices> current;

  virtual ~HostServices() = default;

  virtual void EnableDebugLog(engine::LogLevel /*logType*/) {}
  virtual void InitPlugins() {}

  // OnGameBegin starts the SDK layer; call it once in a process. `begun` may be called after this function
  // has returned. Its `channelID` is empty if the SDK knows none.
  using BeginCallback = std::function<void(bool success, const std::optional<std::string>& channelID)>;
  virtual void OnGameBegin(const BeginCallback& begun) { begun(true, std::nullopt); }
  virtual void OnGameEnd() { engine::Log::Info("SDKManager.OnGameEnd ... "); }
  // Calls an SDK function by name. The result is empty when the SDK lacks the function or the function
  // returns nothing.
  virtual std::string CallSDK(const std::string& /*function*/, const std::string& /*data*/) { return {}; }

  // Reports telemetry; an empty action or reason is omitted.
  virtual void ReportEvent(const std::string& /*event*/, const std::string& /*action*/ = {},
                           const std::string& /*reason*/ = {}) {}
  virtual void ReportModule(int32_t /*module*/, const std::string& /*name*/, const std::string& /*result*/) {}
};

}  // namespace launcher
