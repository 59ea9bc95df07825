// The plug-ins of this build, which its build data lists. Scripts and C++ code call their functions by name.
// A plug-in may answer later, even several times: it then calls the callback that was set for the function.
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

  // Creates the plug-ins that the build data lists. A plug-in that fails is logged and skipped.
  static void Init();
  static void RegisterPlugin(const std::string& pluginName, std::shared_ptr<BasePlugin> plugin);
  static void UnregisterPlugin(const std::string& pluginName);
  static bool HasPlugin(const std::string& pluginName);
  // Returns the plug-in of this name; null if there is none.
  static BasePlugin* GetPluginInstance(const std::string& pluginName);

  // Calls a function of one plug-in. If `pluginName` is empty, calls it on all plug-ins, in the order in
  // which they were registered. For a single plug-in, the callback `data[CALLBACK_KEY]` replaces the one that
  // was set for this function; a missing or empty one removes it. But the overload for the C++ map
  // `PluginData` throws std::out_of_range if the key is missing.
  static Value CallPluginFunction(const std::string& pluginName, const std::string& funcName,
                                  const engine::ScriptTable& data);
  static Value CallPluginFunction(const std::string& pluginName, const std::string& funcName,
                                  const PluginData& data);
  // Like the functions above, but doesn't change the callback that was set.
  static Value CallPluginFunction(const std::string& pluginName, const std::string& funcName,
                                  std::span<const Value> args);

  static void SetPluginCallback(const std::string& pluginName, const std::string& type, Callback action);
  static void OnPluginCallback(const std::string& pluginName, const std::string& type, const Value& data);

  // Removes all plug-ins. For tests, which start the game several times.
  static void Reset();
};

}  // namespace device
