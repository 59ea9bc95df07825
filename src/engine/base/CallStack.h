// The calling thread's stack as text, one line a frame, for error logs. Functions without a symbol show as
// addresses; where the platform offers nothing, the text is empty.
#pragma once

#include <string>

namespace engine {

// Leaves out the `skip` innermost frames above the caller.
std::string CallStack(int skip = 0);

}  // namespace engine
