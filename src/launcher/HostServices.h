// What the launcher asks of the application around the game: its SDK layer, telemetry, plug-ins. This class
// itself answers as an application without any does.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/base/Log.h"
#include "engine/base/Port.h"

namespace launcher {

class HostServices : public engine::Port<HostServices> {
 public:
  virtual ~HostServices() = default;

  virtual void EnableDebugLog(engine::LogLevel /*logType*/) {}
  virtual void InitPlugins() {}

  // Starts the SDK layer, once a process. The answer may come later and names a channel where it knows one.
  using Begun = std::function<void(bool success, const std::optional<std::string>& channelID)>;
  virtual void OnGameBegin(const Begun& begun) { begun(true, std::nullopt); }
  virtual void OnGameEnd() { engine::Log::Info("SDKManager.OnGameEnd ... "); }
  // Empty where the SDK doesn't know the answer, or not even the function.
  virtual std::string CallSDK(const std::string& /*function*/, const std::string& /*data*/) { return {}; }

  // Telemetry; an empty action or reason is left out.
  virtual void ReportEvent(const std::string& /*event*/, const std::string& /*action*/ = {},
                           const std::string& /*reason*/ = {}) {}
  virtual void ReportModule(int32_t /*module*/, const std::string& /*name*/, const std::string& /*result*/) {}
};

}  // namespace launcher
