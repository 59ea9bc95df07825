/*
 * Finds changed Lua scripts by comparing write times. The constructor records the time of each
 * "*.lua" file below the scripts' folder, and each later pass reports the files whose time is
 * newer than the recorded one.
 */
#include "launcher/framework/LuaReloader.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "launcher/files/FilePathUtil.h"

namespace fs = std::filesystem;

namespace launcher {

LuaReloader::LuaReloader() {
  FilePathUtil::WalkDir(
      FilePathUtil::LuaPath(),
      [&](const fs::path& file) { fileTimestamps_[file] = fs::last_write_time(file); }, "*.lua");
  engine::Log::Info("==== LUA HOT RELOADING STARTED ====");
}

void LuaReloader::DoHotfixModules(const std::function<void(const std::string& module)>& changed) {
  const fs::path root = FilePathUtil::LuaPath();
  FilePathUtil::WalkDir(
      root,
      [&](const fs::path& file) {
        const auto known = fileTimestamps_.find(file);
        if (known == fileTimestamps_.end())
          return engine::Log::Warning("File path incorrected:{0}", file.string());
        const fs::file_time_type time = fs::last_write_time(file);
        // A time older than the recorded one, as after restoring a backup, doesn't count as a
        // change.
        if (time <= known->second) return;
        // Stored before the callback runs, so one save is reported once even if `changed` throws.
        known->second = time;
        // "ui/login/LoginPanel.lua" becomes "ui/login/LoginPanel" and then "ui.login.LoginPanel".
        // generic_string() separates folders by '/' on Windows too, which the replacement relies
        // on.
        std::string module = file.lexically_relative(root).replace_extension().generic_string();
        std::ranges::replace(module, '/', '.');
        changed(module);
      },
      "*.lua");
  engine::Log::Info("lua DoHotfixModules done.");
}

}  // namespace launcher
