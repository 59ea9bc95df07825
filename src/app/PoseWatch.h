// Finds code that lets a match depend on what a device shows: clients with other frame rates would part.
#pragma once

namespace app {

// In builds with asserts, logs an error with the call stack when a tick reads the rendered pose of a
// simulated object, or of one below it. Code that only shows something may.
void WatchPoses();

}  // namespace app
