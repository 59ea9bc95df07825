/*
 * Walks the stack with the unwinder and looks up names only where they are wanted. Each capture
 * runs its own walk, in which Visit fills a fixed array. CaptureCallStack hands the addresses it
 * keeps to Describe, which finds the symbol with dladdr and takes it apart through Demangle and
 * Split. CaptureCallers stops at bare addresses, and WriteCallStack prints linker names as they
 * are.
 */
#include "engine/base/CallStack.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <unistd.h>
#include <unwind.h>

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <string_view>

#include "engine/base/Convert.h"

namespace engine {
namespace {

// Takes "void a::B<c>::F(int) const" apart into a::B<c> and F.
StackFrame Split(std::string_view name) {
  size_t typeBegin = 0, typeEnd = 0, functionBegin = 0, functionEnd = name.size();
  size_t afterSpace = 0;
  int depth = 0;
  // Only marks outside brackets count, and the last "::" there parts type and function. In "void
  // a::B<c>::F(int) const" it stands at 12, so the type is 5 to 12 and the function 14 to 15.
  for (size_t i = 0; i < name.size(); ++i) {
    const char c = name[i];
    if (depth == 0 && c == '(') functionEnd = i;
    if (depth == 0 && c == ' ') afterSpace = i + 1;
    if (depth == 0 && name.substr(i).starts_with("::")) {
      typeBegin = afterSpace;
      typeEnd = i;
      functionBegin = i + 2;
    }
    if (c == '(' || c == '<' || c == '{') ++depth;
    if (c == ')' || c == '>' || c == '}') --depth;
  }
  // In "(anonymous namespace)::x" the only bracket is at 0, before the function's start at 23, so
  // the name runs to the end.
  if (functionEnd < functionBegin) functionEnd = name.size();
  return {std::string(name.substr(typeBegin, typeEnd - typeBegin)),
          std::string(name.substr(functionBegin, functionEnd - functionBegin)), 0};
}

StackFrame Describe(uintptr_t address) {
  Dl_info info{};
  if (dladdr(reinterpret_cast<void*>(address), &info) == 0 || info.dli_fname == nullptr) {
    return {"?", ToText(static_cast<int64_t>(address)), 0};
  }
  if (info.dli_sname != nullptr) {
    return Split(Demangle(info.dli_sname));
  }
  const std::string_view file = info.dli_fname;
  const uintptr_t offset = address - reinterpret_cast<uintptr_t>(info.dli_fbase);
  return {std::string(file.substr(file.rfind('/') + 1)), ToText(static_cast<int64_t>(offset)), 0};
}

struct Walk {
  std::array<uintptr_t, 128> addresses{};
  size_t count = 0;
};

_Unwind_Reason_Code Visit(_Unwind_Context* context, void* argument) {
  Walk& walk = *static_cast<Walk*>(argument);
  const uintptr_t address = _Unwind_GetIP(context);
  // The full array is tested before the store, so frames beyond the innermost 128 are dropped.
  if (address == 0 || walk.count == walk.addresses.size()) return _URC_END_OF_STACK;
  // `address` is where the call returns to, which may already be the next function.
  walk.addresses[walk.count++] = address - 1;
  return _URC_NO_REASON;
}

}  // namespace

std::string Demangle(const char* name) {
  const std::unique_ptr<char, decltype(&std::free)> readable(
      abi::__cxa_demangle(name, nullptr, nullptr, nullptr), &std::free);
  return readable ? readable.get() : name;
}

[[gnu::noinline]] std::vector<StackFrame> CaptureCallStack(int skip) {
  Walk walk;
  _Unwind_Backtrace(&Visit, &walk);
  std::vector<StackFrame> frames;
  // Entry 0 is this function itself. noinline keeps it a frame of its own; without that, `skip`
  // would be off by one.
  for (size_t i = 1 + static_cast<size_t>(skip); i < walk.count; ++i)
    frames.push_back(Describe(walk.addresses[i]));
  return frames;
}

void CaptureCallers(std::span<void*> callers) {
  Walk walk;
  _Unwind_Backtrace(&Visit, &walk);
  for (size_t i = 0; i < std::min(callers.size(), walk.count); ++i)
    callers[i] = reinterpret_cast<void*>(walk.addresses[i]);
}

[[gnu::noinline]] std::string CallStack(int skip) {
  std::string text;
  for (const StackFrame& frame : CaptureCallStack(skip + 1)) {
    text += (frame.type.empty() ? "" : frame.type + "::") + frame.function + "\n";
  }
  return text;
}

void WriteCallStack(int file) noexcept {
  Walk walk;
  _Unwind_Backtrace(&Visit, &walk);
  for (size_t i = 0; i < walk.count; ++i) {
    // Stays zero where dladdr finds nothing, so the line shows "?" and the whole address.
    Dl_info info{};
    dladdr(reinterpret_cast<void*>(walk.addresses[i]), &info);
    char line[512];
    const int length =
        std::snprintf(line, sizeof line, "%s+0x%zx %s\n", info.dli_fname ? info.dli_fname : "?",
                      walk.addresses[i] - reinterpret_cast<uintptr_t>(info.dli_fbase),
                      info.dli_sname ? info.dli_sname : "");
    // snprintf returns the length before cutting: of 600 characters only the 511 stored ones are
    // written.
    if (write(file, line, std::min<size_t>(static_cast<size_t>(length), sizeof line - 1)) < 0) return;
  }
}

}  // namespace engine
