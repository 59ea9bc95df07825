// Switches over all loaded scenes, for the consoles of game masters and testers. They reach what is active.
#pragma once

#include <string_view>

namespace script_bridge {

// Whether the command `member` of `owner` would change an online match on this client alone; such a command
// is logged and not done.
bool RefuseOnline(std::string_view owner, std::string_view member);

void EnableGameLogic(std::string_view owner, bool enabled);
void EnableFog(bool enabled);
bool IsFogEnabled();
void EnableAnimation(bool enabled);
// "On" brings back only what "off" took away.
void EnableMeshRenderer(bool enabled);
void EnableSkinnedMeshRenderer(bool enabled);

}  // namespace script_bridge
