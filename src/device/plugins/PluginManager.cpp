#include "device/plugins/PluginManager.h"

#include <vector>

#include "launcher/identity/AppData.h"

namespace device {

using engine::Log;
using engine::ScriptFunction;
using engine::ScriptTable;
using engine::Value;

namespace {

struct Registered {
  std::shared_ptr<BasePlugin> plugin;
  std::map<std::string, PluginManager::Callback> callbacks;
};
core::OrderedMap<Registered> registeredPlugins;

// Returns a pointer that keeps the plug-in alive during a call. The plug-in may remove itself from the list
// in that call.
std::shared_ptr<BasePlugin> HoldPlugin(const std::string& name) {
  const Registered* const found = registeredPlugins.Find(name);
  return found ? found->plugin : nullptr;
}

// Calls the plug-in `name` and returns its result. If `name` is empty, calls all plug-ins and returns an
// empty value.
template <class Call>
Value CallPlugins(const std::string& name, int32_t& handledTimes, const Call& call) {
  if (!name.empty()) {
    const auto plugin = HoldPlugin(name);
    return plugin ? call(*plugin, handledTimes) : Value();
  }
  std::vector<std::shared_ptr<BasePlugin>> plugins;
  for (const auto& entry : registeredPlugins) plugins.push_back(entry.second.plugin);
  for (const auto& plugin : plugins) call(*plugin, handledTimes);
  return {};
}

PluginManager::Callback CallScript(const ScriptFunction& function) {
  if (!function) return nullptr;
  return [function](const Value& answer) {
    if (function) function({&answer, 1});
  };
}

void AddPlugin(const std::string& name) {
  const std::string type = PluginManager::PLUGIN_NAMESPACE_PREFIX + name + PluginManager::PLUGIN_SUFFIX;
  const engine::Type* const found = engine::Registry::Find(type);
  if (!found || !found->Is(engine::TypeOf<BasePlugin>()) || !found->CanCreate())
    return Log::Warning("Plugin class {0}{1} not found", name, PluginManager::PLUGIN_SUFFIX);
  const std::shared_ptr<engine::Object> object = found->Create();
  const std::shared_ptr<BasePlugin> plugin(object, static_cast<BasePlugin*>(object.get()));
  plugin->pluginName = name;
  plugin->InitFunctionMap();
  PluginManager::RegisterPlugin(name, plugin);
  for (const auto& function : plugin->functionMap)
    Log::Info("plugin: {0} functionMap has function with key: {1}", name, function.first);
  plugin->Init("");
  Log::Info("Plugin {0}{1} Init finished", name, PluginManager::PLUGIN_SUFFIX);
}

}  // namespace

void PluginManager::Describe(engine::TypeBuilder<PluginManager>& type) {
  engine::Registry::Add<BasePlugin>();
  type.StaticProperties<&CALLBACK_KEY, &PLUGIN_SUFFIX, &PLUGIN_NAMESPACE_PREFIX>();
  type.StaticMethods<&Init, &GetPluginInstance>();
  type.StaticMethod("RegisterPluginCallback", [](const std::string& pluginName, const std::string& kind,
                                                 const ScriptFunction& callback) {
    if (HasPlugin(pluginName)) SetPluginCallback(pluginName, kind, CallScript(callback));
  });
  type.StaticMethod("CallPluginFunction",
                    static_cast<Value (*)(const std::string&, const std::string&, const ScriptTable&)>(
                        &CallPluginFunction));
}

// ---- Plug-ins

void PluginManager::Init() {
  const std::vector<std::string> names = launcher::AppData::appDataInfo.plugins;
  if (inited || names.empty()) return;
  for (const std::string& name : names) {
    try {
      AddPlugin(name);
    } catch (const std::exception& error) {
      Log::Error("Plugin {0}{1} failed: {2}", name, PLUGIN_SUFFIX, error.what());
      UnregisterPlugin(name);
    }
  }
  inited = true;
}

void PluginManager::RegisterPlugin(const std::string& pluginName, std::shared_ptr<BasePlugin> plugin) {
  if (registeredPlugins.Find(pluginName)) {
    Log::Error("plugin oberser({0}) registered", pluginName);
  } else {
    registeredPlugins.Set(pluginName, {std::move(plugin), {}});
  }
}

void PluginManager::UnregisterPlugin(const std::string& pluginName) {
  // Destroy the plug-in only after it was removed from the list: its destructor may use the list.
  const auto plugin = HoldPlugin(pluginName);
  registeredPlugins.Erase(pluginName);
}

bool PluginManager::HasPlugin(const std::string& pluginName) {
  if (pluginName.empty()) Log::Warning("pluginName({0}) cannot be empty or null", pluginName);
  return registeredPlugins.Find(pluginName) != nullptr;
}

BasePlugin* PluginManager::GetPluginInstance(const std::string& pluginName) {
  return HasPlugin(pluginName) ? HoldPlugin(pluginName).get() : nullptr;
}

void PluginManager::Reset() {
  registeredPlugins.Clear();
  inited = false;
}

// ---- Calls

Value PluginManager::CallPluginFunction(const std::string& pluginName, const std::string& funcName,
                                        const ScriptTable& data) {
  const bool known = !pluginName.empty() && HasPlugin(pluginName);
  if (known) {
    const Value callback = data ? data->Get(CALLBACK_KEY) : Value();
    const auto* const function = callback.Find<ScriptFunction>();
    SetPluginCallback(pluginName, funcName, function ? CallScript(*function) : nullptr);
  }
  int32_t handledTimes = 0;
  Value answer = CallPlugins(pluginName, handledTimes, [&](BasePlugin& plugin, int32_t& times) {
    return plugin.Call(funcName, Value::Of(data), times);
  });
  if (!known) Log::Info("CallPlugin({0}, {1}, ...) handled times: {2}", pluginName, funcName, handledTimes);
  return answer;
}

Value PluginManager::CallPluginFunction(const std::string& pluginName, const std::string& funcName,
                                        const PluginData& data) {
  if (!pluginName.empty() && HasPlugin(pluginName)) {
    const Value& callback = data.at(CALLBACK_KEY);
    SetPluginCallback(pluginName, funcName, callback.IsNone() ? nullptr : callback.As<Callback>());
  }
  int32_t handledTimes = 0;
  return CallPlugins(pluginName, handledTimes, [&](BasePlugin& plugin, int32_t& times) {
    return plugin.Call(funcName, Value::Of(data), times);
  });
}

Value PluginManager::CallPluginFunction(const std::string& pluginName, const std::string& funcName,
                                        std::span<const Value> args) {
  int32_t handledTimes = 0;
  return CallPlugins(pluginName, handledTimes,
                     [&](BasePlugin& plugin, int32_t& times) { return plugin.Call(funcName, times, args); });
}

// ---- Callbacks

void PluginManager::SetPluginCallback(const std::string& pluginName, const std::string& type,
                                      Callback action) {
  if (type.empty()) return Log::Error("pluginName callback type({0}) cannot be empty or null", type);
  Registered* const found = registeredPlugins.Find(pluginName);
  if (!found) {
    return Log::Error("pluginName callback type({0}) cannot be set, because there is no callback dictionary",
                      type);
  }
  found->callbacks[type] = std::move(action);
}

void PluginManager::OnPluginCallback(const std::string& pluginName, const std::string& type,
                                     const Value& data) {
  const std::string_view kind = data.IsNone() ? "none" : "a value";
  Log::Info("plugin: {0} OnPluginCallback  callback: {1}  with data: {2}", pluginName, type, kind);
  const Registered* const found = registeredPlugins.Find(pluginName);
  if (!found) return Log::Warning("OnPluginCallback not find plugin: {0}", pluginName);
  const auto callback = found->callbacks.find(type);
  if (callback == found->callbacks.end())
    return Log::Warning("plugin: {0} OnPluginCallback not find callback: {1}", pluginName, type);
  // Call a copy: the callback may replace itself in the list.
  if (const Callback call = callback->second) call(data);
}

}  // namespace device
