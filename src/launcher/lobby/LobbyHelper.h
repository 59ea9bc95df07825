// How scripts reach the lobby and the login scene. Without a lobby nothing happens.
#pragma once

#include "engine/TypeBuilder.h"

namespace launcher {

struct LobbyHelper {
  static void Describe(engine::TypeBuilder<LobbyHelper>& type);
};

// A console that the client doesn't have; scripts still call it.
struct ServerConsole {
  static void Describe(engine::TypeBuilder<ServerConsole>& type);
};

}  // namespace launcher
