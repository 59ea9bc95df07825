// Base of plug-ins: optional parts of a build. The plug-in "X" is the class registered as "VTPlugin.XPlugin".
// Its registered methods can be called by name, with a single value or with a list of arguments.
#pragma once

#include <functional>
#include <map>
#include <optional>

#include "core/OrderedMap.h"
#include "engine/TypeBuilder.h"
#include "engine/base/Log.h"

namespace device {

// Arguments for a call from C++ code. Scripts pass a table instead.
using PluginData = std::map<std::string, engine::Value, std::less<>>;

class BasePlugin : public engine::Object {
 public:
  static void Describe(engine::TypeBuilder<BasePlugin>& type);
  using Function = std::function<engine::Value(const engine::Value&)>;

  // Adds functions to `functionMap`. Their names are logged when the program starts.
  virtual void InitFunctionMap() {}
  virtual void Init(const std::string& /*param*/) {}

  // Calls a method by its name, and adds 1 to `handledTimes`. If there is no such method, returns an empty
  // value.
  engine::Value Call(std::string_view funcName, const engine::Value& data, int32_t& handledTimes);
  // Calls a method by its name, but only if its parameters have exactly the types of `args`.
  engine::Value Call(std::string_view funcName, int32_t& handledTimes, std::span<const engine::Value> args);

  std::string pluginName;
  core::OrderedMap<Function> functionMap;

 protected:
  // Calls the callback that the game has set for this plug-in's function `type`.
  void OnCallback(const std::string& type, const engine::Value& data) const;

  // Reads the argument `key` of a call. Returns nullopt if it is missing or has another type.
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
