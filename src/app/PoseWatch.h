// Finds simulation code that depends on rendering: clients with different frame rates would desync.
#pragma once

namespace app {

// In builds with asserts, logs an error with the call stack when a tick reads the rendered pose of a
// simulated object or its children. Code that only displays something is excepted.
void WatchPoses();

}  // namespace app
