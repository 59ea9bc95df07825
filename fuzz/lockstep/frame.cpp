// Bodies of frames as the server, or a recording, may give them.
#include "engine/base/Log.h"
#include "lockstep/loop/LockstepFrame.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static const bool quiet = [] {
    engine::Log::SetReceiver([](engine::LogLevel, std::string_view) {});
    return true;
  }();
  static_cast<void>(quiet);
  // Frames are used again, whatever state the one before left them in.
  static battle::LockstepFrame frame, again;
  try {
    frame.FromJson(engine::Json::Parse({reinterpret_cast<const char*>(data), size}));
  } catch (const std::runtime_error&) {
    return 0;
  }
  // What was read is written and read alike.
  const std::string text = frame.ToJson().Write();
  again.FromJson(engine::Json::Parse(text));
  if (again.ToJson().Write() != text) __builtin_trap();
  return 0;
}
