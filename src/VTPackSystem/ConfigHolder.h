// Contents of the configuration bundle and the script bundle: named files in packing order.
#pragma once

#include "engine/TextAsset.h"

namespace VTPackSystem {

enum class ConfigFileType : int32_t { Csv = 0, Json = 1, Txt = 2 };

struct ConfigFileInfo {
  static void Describe(engine::TypeBuilder<ConfigFileInfo>& type);
  std::string fileName;  // without extension; dots separate folders
  ConfigFileType fileType = ConfigFileType::Csv;
  engine::Ref<engine::TextAsset> content;  // text of the file, scrambled by `Scramble`
};

class ConfigHolder final : public engine::Object {
 public:
  static void Describe(engine::TypeBuilder<ConfigHolder>& type);
  std::vector<ConfigFileInfo> fileInfos;

  // Scrambles or restores a text. This is no encryption; it only hides plain text in the bundle.
  static std::string Scramble(std::string_view text);
};

struct LuaFileInfo {
  static void Describe(engine::TypeBuilder<LuaFileInfo>& type);
  std::string fileName;                    // such as "ui.login.LoginPanel"
  engine::Ref<engine::TextAsset> content;  // source text or compiled chunk
};

// All scripts of the game.
class LuaHolder final : public engine::Object {
 public:
  static void Describe(engine::TypeBuilder<LuaHolder>& type);
  std::vector<LuaFileInfo> fileInfos;
};

}  // namespace VTPackSystem
