// Serves the files of the configuration bundle by name: texts, CSV tables for scripts, JSON. A name that
// isn't there gives the empty answer.
#pragma once

#include <functional>

#include "VTPackSystem/ConfigHolder.h"
#include "engine/Component.h"
#include "engine/JsonValue.h"

namespace VTPackSystem {

class ConfigLoader final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ConfigLoader>& type);
  // Throws before its start.
  static ConfigLoader& Instance();

  // Loads the bundle; calls back once every file is in place.
  static void Init(std::function<void()> loaded);
  // Takes in the files; one that cannot be read is logged and the others go on.
  static void Load(const ConfigHolder& holder);

  static std::string GetConfigFileContent(std::string_view fileName);
  // The table made at load, the same each time.
  static engine::ScriptTable GetConfigCSVLuaTable(std::string_view fileName);

  std::string LoadTxtFile(std::string_view fileName) const { return GetConfigFileContent(fileName); }
  std::string LoadCSVFile(std::string_view fileName) const { return GetConfigFileContent(fileName); }
  engine::ScriptTable LoadCSVFileInLua(std::string_view fileName) const {
    return GetConfigCSVLuaTable(fileName);
  }
  // Parsed anew on every call.
  engine::Json LoadCSVFileInJson(std::string_view fileName) const;
  // Null for a file that is missing, malformed or of another kind; the log says why.
  engine::Json LoadJsonFile(std::string_view fileName, engine::JsonKind kind) const;

  // The source of a file, as its authors keep it beside the program's data; empty where there is none.
  static std::string LoadEditorMode(std::string_view configName, std::string_view extention);

  // Hands the text of the current language to the interface.
  static void LoadLocalization(std::string data);

  // Forgets all files, as when the program ends.
  static void Clear();

  void OnCreated() override;
};

}  // namespace VTPackSystem
