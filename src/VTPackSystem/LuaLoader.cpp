#include "VTPackSystem/LuaLoader.h"

#include <algorithm>

#include "VTPackSystem/ResourceManager.h"
#include "engine/base/Log.h"

namespace VTPackSystem {

void LuaLoader::Init() {
  engine::Log::Info("LuaLoader Init");
  std::string bundle = "lua";
  if constexpr (sizeof(void*) == 8) {
    engine::Log::Info("LuaLoader Init 64");
    bundle = "lua64";
  }
  ResourceManager::Instance->LoadForStart<LuaHolder>(bundle, ResourceType::Lua,
                                                     [this](const LuaHolder& holder) {
                                                       // `this` is valid here: the manager that owns the
                                                       // loader lives as long as the program.
                                                       Load(holder);
                                                       if (OnResourceInited) OnResourceInited();
                                                     });
}

void LuaLoader::Load(const LuaHolder& holder) {
  for (const LuaFileInfo& info : holder.fileInfos) {
    // `content` is null if its loading has failed, which was logged already.
    if (info.content) luaHolderMap_.insert_or_assign(info.fileName, info.content->GetText());
  }
}

std::optional<std::string> LuaLoader::ReadFile(std::string_view fileName) {
  if (fileName.ends_with(".lua")) fileName.remove_suffix(4);
  std::string key(fileName);
  std::replace(key.begin(), key.end(), '/', '.');
  const auto found = luaHolderMap_.find(key);
  return found == luaHolderMap_.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace VTPackSystem
