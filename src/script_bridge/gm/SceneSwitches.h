// Switches for all active objects in the loaded scenes, used by the consoles of game masters and testers.
#pragma once

#include <string_view>

namespace script_bridge {

// True if the command `member` of `owner` would change an online match on this client only. The command is
// then logged and must not be executed.
bool RefuseOnline(std::string_view owner, std::string_view member);

void EnableGameLogic(std::string_view owner, bool enabled);
void EnableFog(bool enabled);
bool IsFogEnabled();
void EnableAnimation(bool enabled);
// Passing true restores only what false has hidden.
void EnableMeshRenderer(bool enabled);
void EnableSkinnedMeshRenderer(bool enabled);

}  // namespace script_bridge
