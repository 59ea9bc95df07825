// Finds the files of the configuration bundle by name and returns them as text, as script tables or as JSON.
// The result is empty for an unknown name.
#pragma once

#include <functional>

#include "VTPackSystem/ConfigHolder.h"
#include "core/ManagerRef.h"
#include "engine/Component.h"
#include "engine/JsonValue.h"

namespace VTPackSystem {

class ConfigLoader final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ConfigLoader>& type);
  static inline core::ManagerRef<ConfigLoader> Instance{"config loader is not started or deleted"};

  // Loads the bundle and calls `loaded` when all files are available.
  static void Init(std::function<void()> loaded);
  // Reads all files; logs unreadable ones and continues.
  static void Load(const ConfigHolder& holder);

  static std::string GetConfigFileContent(std::string_view fileName);
  // Returns the same table each time, parsed by `Load`.
  static engine::ScriptTable GetConfigCSVLuaTable(std::string_view fileName);

  std::string LoadTxtFile(std::string_view fileName) const { return GetConfigFileContent(fileName); }
  std::string LoadCSVFile(std::string_view fileName) const { return GetConfigFileContent(fileName); }
  engine::ScriptTable LoadCSVFileInLua(std::string_view fileName) const {
    return GetConfigCSVLuaTable(fileName);
  }
  // Parses the file on every call.
  engine::Json LoadCSVFileInJson(std::string_view fileName) const;
  // Null for a missing or malformed file, or when its root isn't of `kind`; logs the reason.
  engine::Json LoadJsonFile(std::string_view fileName, engine::JsonKind kind) const;

  // For development: reads a configuration file from the folder of source files beside the program's data,
  // not from the bundle. Empty if the file is missing there.
  static std::string LoadEditorMode(std::string_view configName, std::string_view extension);

  // Passes the texts of the current language to the user interface.
  static void LoadLocalization(std::string data);

  // Forgets all files, for the end of the program.
  static void Clear();

  void OnCreated() override;
};

}  // namespace VTPackSystem
