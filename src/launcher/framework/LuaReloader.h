// For development: reloads scripts that were changed on disk while the game runs.
#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <string>

namespace launcher {

class LuaReloader {
 public:
  // Throws when the scripts' folder is missing.
  LuaReloader();

  // Calls `changed` with a name like "ui.login.LoginPanel" for each module saved since the last call. New
  // files only log a warning.
  void DoHotfixModules(const std::function<void(const std::string& module)>& changed);

 private:
  std::map<std::filesystem::path, std::filesystem::file_time_type> fileTimestamps_;
};

}  // namespace launcher
