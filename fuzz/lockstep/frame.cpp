// Reads frames as a server sends them or a recording contains them.
#include "engine/base/Log.h"
#include "lockstep/loop/LockstepFrame.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static const bool quiet = [] {
    engine::Log::SetReceiver([](engine::LogLevel, std::string_view) {});
    return true;
  }();
  static_cast<void>(quiet);
  // The program reuses frames, so each input is read into the frame of the previous one.
  static battle::LockstepFrame frame, again;
  try {
    frame.FromJson(engine::Json::Parse({reinterpret_cast<const char*>(data), size}));
  } catch (const std::runtime_error&) {
    return 0;
  }
  // A frame that was written and read again must be written as the same text.
  const std::string text = frame.ToJson().Write();
  again.FromJson(engine::Json::Parse(text));
  if (again.ToJson().Write() != text) __builtin_trap();
  return 0;
}
