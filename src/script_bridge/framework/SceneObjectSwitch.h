// Shows or hides objects of the scene for scripts. Scripts may call it outside the ticks of a match, on one
// device alone; the simulation there must not notice.
#pragma once

#include <string>

namespace script_bridge {

// Activates or deactivates the object. In a running match with others, a call outside a tick only shows or
// hides objects that ticks read; they are shown again when a tick switches them. Does nothing without an
// object of that name.
void EnableSceneObject(const std::string& objName, bool enabled);

}  // namespace script_bridge
