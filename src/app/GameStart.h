// Starts the game as a phone does: the first scene, the launcher with its hot update, then configuration,
// texts and scripts out of the bundles, and last the script function GameMain.OnInitOK, which takes over.
#pragma once

#include <filesystem>

namespace app {

// Every class that content or scripts may name.
void RegisterTypes();

// `content` is what an application is shipped with. Once the frames run, what is missing there ends the
// program with an error in the log.
void StartGame(const std::filesystem::path& content);

}  // namespace app
