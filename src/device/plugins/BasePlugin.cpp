#include "device/plugins/BasePlugin.h"

#include <algorithm>

#include "device/plugins/PluginManager.h"

namespace device {

using engine::Method;
using engine::Type;
using engine::Value;

namespace {

const Method* FindExact(const Type& type, std::string_view name, std::span<const Value> args) {
  for (const Method& method : type.GetMethods()) {
    const auto fits = [](const engine::Parameter& parameter, const Value& value) {
      return !parameter.type || parameter.type == value.GetType();
    };
    if (method.name == name && std::ranges::equal(method.parameters, args, fits)) return &method;
  }
  for (const Type* const base : type.GetBases()) {
    if (const Method* const found = FindExact(*base, name, args)) return found;
  }
  return nullptr;
}

}  // namespace

void BasePlugin::Describe(engine::TypeBuilder<BasePlugin>& type) {
  type.In("VTPlugin").Base<Object>().Properties<&BasePlugin::pluginName>();
}

Value BasePlugin::Call(std::string_view funcName, const Value& data, int32_t& handledTimes) {
  const Method* const method = GetType().FindMethod(funcName);
  if (!method || method->parameters.size() > 1) return {};
  ++handledTimes;
  return method->Call(GetType().Cast(GetStart(), *method->owner), {&data, method->parameters.size()});
}

Value BasePlugin::Call(std::string_view funcName, int32_t& handledTimes, std::span<const Value> args) {
  const Method* const method = FindExact(GetType(), funcName, args);
  if (!method) return {};
  ++handledTimes;
  return method->Call(GetType().Cast(GetStart(), *method->owner), args);
}

void BasePlugin::OnCallback(const std::string& type, const Value& data) const {
  PluginManager::OnPluginCallback(pluginName, type, data);
}

Value BasePlugin::FindEntry(const Value& data, std::string_view key) {
  if (const auto* const table = data.Find<engine::ScriptTable>()) return (*table)->Get(key);
  if (const auto* const map = data.Find<PluginData>()) {
    const auto found = map->find(key);
    if (found == map->end()) throw std::out_of_range("there is no such key");
    return found->second;
  }
  engine::Log::Error("BasePlugin.GetObjectData error: object is not Dictionary or LuaTable");
  return {};
}

}  // namespace device
