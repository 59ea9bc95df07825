// What the configuration bundle and the script bundle hold: files by name, in the order they were packed.
#pragma once

#include "engine/TextAsset.h"

namespace VTPackSystem {

enum class ConfigFileType : int32_t { Csv = 0, Json = 1, Txt = 2 };

struct ConfigFileInfo {
  static void Describe(engine::TypeBuilder<ConfigFileInfo>& type);
  std::string fileName;  // without extension; each dot stands for a folder
  ConfigFileType fileType = ConfigFileType::Csv;
  engine::Ref<engine::TextAsset> content;  // scrambled
};

class ConfigHolder final : public engine::Object {
 public:
  static void Describe(engine::TypeBuilder<ConfigHolder>& type);
  std::vector<ConfigFileInfo> fileInfos;

  // Scrambles a text, or restores it. It keeps nobody out, only plain words out of the bundle.
  static std::string Scramble(std::string_view text);
};

struct LuaFileInfo {
  static void Describe(engine::TypeBuilder<LuaFileInfo>& type);
  std::string fileName;                    // "ui.login.LoginPanel"
  engine::Ref<engine::TextAsset> content;  // source text or compiled chunk
};

// All scripts of the game.
class LuaHolder final : public engine::Object {
 public:
  static void Describe(engine::TypeBuilder<LuaHolder>& type);
  std::vector<LuaFileInfo> fileInfos;
};

}  // namespace VTPackSystem
