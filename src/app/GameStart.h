// Starts the game as on a phone: the first scene, the launcher with its hot update, then configuration, texts
// and scripts from the bundles, and finally the script function GameMain.OnInitOK.
#pragma once

#include <filesystem>

namespace app {

// Registers all types that content or scripts use.
void RegisterTypes();

// `content` is the folder of shipped content. If something is missing there, the program logs an error and
// quits once frames run.
void StartGame(const std::filesystem::path& content);

}  // namespace app
