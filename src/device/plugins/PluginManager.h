// The plug-ins of this build, by name. The build data lists them. Scripts and C++ code call their functions;
// a plug-in may answer later and repeatedly through the callback registered for the function.
#pragma once

#include "device/plugins/BasePlugin.h"

namespace device {

class PluginManager {
 public:
  using Value = engine::Value;
  using Callback = std::function<void(const Value& answer)>;

  static void Describe(engine::TypeBuilder<PluginManager>& type);
  static inline const std::string CALLBACK_KEY = "callback";
  static inline const std::string PLUGIN_SUFFIX = "Plugin";
  static inline const std::string PLUGIN_NAMESPACE_PREFIX = "VTPlugin.";
  static inline bool inited = false;

  // Creates the plug-ins listed in the build data; logs and skips those that fail.
  static void Init();
  static void RegisterPlugin(const std::string& pluginName, std::shared_ptr<BasePlugin> plugin);
  static void UnregisterPlugin(const std::string& pluginName);
  static bool HasPlugin(const std::string& pluginName);
  // Null without such a plug-in.
  static BasePlugin* GetPluginInstance(const std::string& pluginName);

  // Calls the function of one plug-in, or of all in the order of registration for an empty name. The callback
  // in `data` replaces the function's earlier one; without a callback in `data` that is removed.
  static Value CallPluginFunction(const std::string& pluginName, const std::string& funcName,
                                  const engine::ScriptTable& data);
  static Value CallPluginFunction(const std::string& pluginName, const std::string& funcName,
                                  const PluginData& data);
  // This overload keeps the registered callbacks.
  static Value CallPluginFunction(const std::string& pluginName, const std::string& funcName,
                                  std::span<const Value> args);

  static void SetPluginCallback(const std::string& pluginName, const std::string& type, Callback action);
  static void OnPluginCallback(const std::string& pluginName, const std::string& type, const Value& data);

  // Removes all plug-ins; for tests that start the game again.
  static void Reset();
};

}  // namespace device
