// Gives scripts access to the lobby and the login scene. Does nothing when the scene isn't loaded.
#pragma once

#include "engine/TypeBuilder.h"

namespace launcher {

struct LobbyHelper {
  static void Describe(engine::TypeBuilder<LobbyHelper>& type);
};

// Functions of a former server console. They do nothing, but scripts still call them.
struct ServerConsole {
  static void Describe(engine::TypeBuilder<ServerConsole>& type);
};

}  // namespace launcher
