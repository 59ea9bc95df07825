// Objects of the stage that scripts hide on this device alone. The match goes on with them, so they stay
// active and only their renderers are switched off.
#pragma once

#include "engine/SceneObject.h"

namespace battle {

void HideOnThisDevice(engine::SceneObject& object);
// Ends `HideOnThisDevice` for the object. What is below another hidden object stays hidden.
void ShowOnThisDevice(const engine::SceneObject& object);

}  // namespace battle
