// Reloads changed scripts while the game runs. For development: it watches the folder where people edit them.
#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <string>

namespace launcher {

class LuaReloader {
 public:
  // Throws when there is no such folder.
  LuaReloader();

  // Hands over "ui.login.LoginPanel" for each module that was saved since the last call. New files are only
  // reported.
  void DoHotfixModules(const std::function<void(const std::string& module)>& changed);

 private:
  std::map<std::filesystem::path, std::filesystem::file_time_type> fileTimestamps_;
};

}  // namespace launcher
