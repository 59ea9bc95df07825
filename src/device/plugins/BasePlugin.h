// An optional part of a build. Its class is registered as "VTPlugin.<Name>Plugin"; its described methods can
// be called by name, with one value or with a list.
#pragma once

#include <functional>
#include <map>
#include <optional>

#include "core/OrderedMap.h"
#include "engine/TypeBuilder.h"
#include "engine/base/Log.h"

namespace device {

// Arguments of a call from C++; scripts pass a table instead.
using PluginData = std::map<std::string, engine::Value, std::less<>>;

class BasePlugin : public engine::Object {
 public:
  static void Describe(engine::TypeBuilder<BasePlugin>& type);
  using Function = std::function<engine::Value(const engine::Value&)>;

  // Fills `functionMap`, whose names are logged at start-up.
  virtual void InitFunctionMap() {}
  virtual void Init(const std::string& /*param*/) {}

  // Calls a method by name and increments `handledTimes`. Returns an empty value if there is no such method.
  engine::Value Call(std::string_view funcName, const engine::Value& data, int32_t& handledTimes);
  // Calls a method by name, but only if it has exactly these parameter types.
  engine::Value Call(std::string_view funcName, int32_t& handledTimes, std::span<const engine::Value> args);

  std::string pluginName;
  core::OrderedMap<Function> functionMap;

 protected:
  // Calls the callback that was registered for the function `type`.
  void OnCallback(const std::string& type, const engine::Value& data) const;

  // Reads one argument of a call; nullopt if it is missing or has another type.
  template <class T>
  static std::optional<T> GetObjectData(const engine::Value& data, std::string_view key) {
    try {
      const engine::Value entry = FindEntry(data, key);
      return entry.IsNone() ? std::nullopt : std::optional<T>(entry.To<T>());
    } catch (const std::exception& error) {
      engine::Log::Warning("BasePlugin.GetObjectData error: {0}   \n{1}", error.what(), key);
      return std::nullopt;
    }
  }

 private:
  static engine::Value FindEntry(const engine::Value& data, std::string_view key);
};

}  // namespace device
