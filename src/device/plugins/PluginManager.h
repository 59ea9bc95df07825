// The plugins of this build, by name. The build data lists them; scripts and the program call their
// functions, and a plugin answers later, as often as it likes, through the callback kept for that function.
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

  // Makes the plugins that the build data lists. One that fails is logged and left out.
  static void Init();
  static void RegisterPlugin(const std::string& pluginName, std::shared_ptr<BasePlugin> plugin);
  static void UnregisterPlugin(const std::string& pluginName);
  static bool HasPlugin(const std::string& pluginName);
  // Null when there is none.
  static BasePlugin* GetPluginInstance(const std::string& pluginName);

  // With an empty name all plugins are called, in the order of registration. The callback in `data` takes the
  // place of the one before, and without one there is none any more.
  static Value CallPluginFunction(const std::string& pluginName, const std::string& funcName,
                                  const engine::ScriptTable& data);
  static Value CallPluginFunction(const std::string& pluginName, const std::string& funcName,
                                  const PluginData& data);
  // Leaves the callbacks as they are.
  static Value CallPluginFunction(const std::string& pluginName, const std::string& funcName,
                                  std::span<const Value> args);

  static void SetPluginCallback(const std::string& pluginName, const std::string& type, Callback action);
  static void OnPluginCallback(const std::string& pluginName, const std::string& type, const Value& data);

  // For another start in this process, as in tests.
  static void Reset();
};

}  // namespace device
