#include "engine/base/CallStack.h"

#if __has_include(<execinfo.h>)
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <array>
#include <cstdlib>
#include <memory>

#include "engine/base/Format.h"
#endif

namespace engine {

#if __has_include(<execinfo.h>)
namespace {

std::string Describe(void* address) {
  Dl_info info{};
  if (!dladdr(address, &info) || !info.dli_sname) return Format("{0}", reinterpret_cast<intptr_t>(address));
  int status = 0;
  const std::unique_ptr<char, void (*)(void*)> name(
      abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status), std::free);
  return name ? name.get() : info.dli_sname;
}

}  // namespace

std::string CallStack(int skip) {
  std::array<void*, 64> frames;
  const int count = backtrace(frames.data(), static_cast<int>(frames.size()));
  std::string text;
  for (int i = skip + 1; i < count; ++i) text += Describe(frames[static_cast<size_t>(i)]) + "\n";
  return text;
}
#else
std::string CallStack(int) {
  return {};
}
#endif

}  // namespace engine
