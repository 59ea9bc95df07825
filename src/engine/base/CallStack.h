// The chain of running functions, for error logs and traces. Slow: for diagnostics only.
#pragma once

#include <string>
#include <vector>

namespace engine {

struct StackFrame {
  // The class or namespace of the function, with all its outer ones.
  std::string type;
  std::string function;
  int line = 0;  // 0 when unknown
};

// Innermost first. `skip` 0 starts with the function that calls this one. Without symbols a frame has the
// program's file as its type and the offset in it as its function, which stay the same from run to run.
std::vector<StackFrame> CaptureCallStack(int skip = 0);

// The same as text, "type::function" on a line for each frame.
std::string CallStack(int skip = 0);

// "a::B" for the linker's "N1a1BE"; `name` itself when it is none of the linker's.
std::string Demangle(const char* name);

// Writes to an open file, also in a crash handler: a line "file+offset function" for each frame, with names
// as the linker knows them.
void WriteCallStack(int file) noexcept;

}  // namespace engine
