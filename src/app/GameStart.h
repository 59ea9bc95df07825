// Starts the game as a phone does: the managers, then configuration, texts and scripts out of the bundles,
// and last the script function GameMain.OnInitOK, which takes over.
#pragma once

#include <filesystem>

namespace engine {
class World;
}

namespace app {

// Every class that content or scripts may name.
void RegisterTypes();

// `content` holds packed bundles. What is missing there throws, or ends the program with an error in the log.
void StartGame(engine::World& world, const std::filesystem::path& content);

}  // namespace app
