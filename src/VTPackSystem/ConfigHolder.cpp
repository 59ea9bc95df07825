/*
 * Registers the holders' fields with the engine's type system and converts configuration texts
 * between their packed and their readable form.
 */
#include "VTPackSystem/ConfigHolder.h"

namespace VTPackSystem {

void ConfigFileInfo::Describe(engine::TypeBuilder<ConfigFileInfo>& type) {
  using Self = ConfigFileInfo;
  engine::Registry::Add<ConfigFileType>();
  type.Fields<&Self::fileName, &Self::fileType, &Self::content>();
}

void ConfigHolder::Describe(engine::TypeBuilder<ConfigHolder>& type) {
  engine::Registry::Add<ConfigFileInfo>();
  type.Base<Object>().Fields<&ConfigHolder::fileInfos>();
}

// XOR with a fixed byte undoes itself, so the same call works both ways: 'A' (0x41) becomes 0x1B,
// and 0x1B becomes 'A' again. Bundles packed with another key would come out garbled.
std::string ConfigHolder::Scramble(std::string_view text) {
  constexpr char kKey = 0x5a;
  std::string result(text);
  for (char& byte : result) byte = static_cast<char>(byte ^ kKey);
  return result;
}

void LuaFileInfo::Describe(engine::TypeBuilder<LuaFileInfo>& type) {
  type.Fields<&LuaFileInfo::fileName, &LuaFileInfo::content>();
}

void LuaHolder::Describe(engine::TypeBuilder<LuaHolder>& type) {
  engine::Registry::Add<LuaFileInfo>();
  type.Base<Object>().Fields<&LuaHolder::fileInfos>();
}

}  // namespace VTPackSystem
