/*
 * Captures at most 32 frames and writes one line of text for each caller.
 */
#include "net/CallStack.h"

#if __has_include(<execinfo.h>)
#include <execinfo.h>

#include <array>
#include <cstdlib>
#include <memory>
#endif

namespace PomeloNet {

std::string CallStack() {
  std::string text;
#if __has_include(<execinfo.h>)
  std::array<void*, 32> frames;
  const int count = backtrace(frames.data(), static_cast<int>(frames.size()));
  // One malloc'ed block holds all the strings, so a single free is enough.
  const std::unique_ptr<char*, void (*)(void*)> lines(backtrace_symbols(frames.data(), count), std::free);
  if (!lines) return text;
  // Frame 0 is this function itself.
  for (int i = 1; i < count; ++i) text.append(lines.get()[i]).append("\n");
#endif
  return text;
}

}  // namespace PomeloNet
