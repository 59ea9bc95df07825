// Switches that change all active objects in the loaded scenes. The consoles of game masters and testers use
// them.
#pragma once

#include <string_view>

namespace script_bridge {

// Returns true if other players take part or may do so: the command would change the match only on this
// client, so the caller must not execute it. Also logs this. `owner` and `member` name the command in the
// log.
bool RefuseOnline(std::string_view owner, std::string_view member);

void EnableGameLogic(std::string_view owner, bool enabled);
void EnableFog(bool enabled);
bool IsFogEnabled();
void EnableAnimation(bool enabled);
// False hides all these renderers. True shows those again that were hidden by it.
void EnableMeshRenderer(bool enabled);
void EnableSkinnedMeshRenderer(bool enabled);

}  // namespace script_bridge
