// Has the client show its battles. One that draws nothing leaves this out and plays the same.
#pragma once

namespace app {

// After StartGame has filled the other hooks.
void ShowBattles();

}  // namespace app
