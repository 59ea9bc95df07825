// The chain of running functions, for error logs and traces. Slow: for diagnostics only.
#pragma once

#include <span>
#include <string>
#include <vector>

namespace engine {

struct StackFrame {
  // The class or namespace of the function, with all its outer ones.
  std::string type;
  std::string function;
  int line = 0;  // 0 when unknown
};

// The running functions, the innermost first. `skip` 0 starts with the function that calls this one. Without
// symbols a frame has the program's file as its type and the offset in it as its function, which stay the
// same from run to run.
std::vector<StackFrame> CaptureCallStack(int skip = 0);

// Fills `callers` with the addresses of the running functions, the innermost first. Faster than names.
void CaptureCallers(std::span<void*> callers);

// The call stack as text, with "type::function" on a line for each frame.
std::string CallStack(int skip = 0);

// The readable form of a linker's name: "a::B" for "N1a1BE". Returns any other name unchanged.
std::string Demangle(const char* name);

// Writes the call stack to an open file; safe in a crash handler. Each frame is a line "file+offset
// function", with names as the linker knows them.
void WriteCallStack(int file) noexcept;

}  // namespace engine
