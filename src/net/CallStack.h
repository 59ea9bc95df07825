// The calling thread's stack as text, for logs. Empty where the platform offers none.
#pragma once

#include <string>

namespace PomeloNet {

std::string CallStack();

}  // namespace PomeloNet
