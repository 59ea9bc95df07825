// An optional part of a build. Its class is registered as "VTPlugin.<Name>Plugin"; what it describes as its
// methods can be called by name, with one value or a list of them.
#pragma once

#include <functional>
#include <map>
#include <optional>

#include "core/OrderedMap.h"
#include "engine/TypeBuilder.h"
#include "engine/base/Log.h"

namespace device {

// What a call tells the plugin when it comes from the program; scripts give a table.
using PluginData = std::map<std::string, engine::Value, std::less<>>;

class BasePlugin : public engine::Object {
 public:
  static void Describe(engine::TypeBuilder<BasePlugin>& type);
  using Function = std::function<engine::Value(const engine::Value&)>;

  // Fills `functionMap` with what the log shall tell of the plugin.
  virtual void InitFunctionMap() {}
  virtual void Init(const std::string& /*param*/) {}

  // Each counts the call when the plugin has such a method; without one the answer is none.
  engine::Value Call(std::string_view funcName, const engine::Value& data, int32_t& handledTimes);
  // Only a method whose parameters are of just these types.
  engine::Value Call(std::string_view funcName, int32_t& handledTimes, std::span<const engine::Value> args);

  std::string pluginName;
  core::OrderedMap<Function> functionMap;

 protected:
  // Answers whoever called the function `type`.
  void OnCallback(const std::string& type, const engine::Value& data) const;

  // One entry of a call's data; none when it is missing or of another type.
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
