/*
 * Delivers log messages to handlers and collects trace text for a file. A message must pass the
 * severity mask before it is formatted and handed to the handlers in order. Traces bypass the mask
 * and the handlers: they gather in a buffer that is written when it grows too long or on request.
 */
#include "core/Logging.h"

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <typeinfo>

#include "engine/base/CallStack.h"

namespace Lockstep::Logging {
namespace {

struct Entry {
  int id;
  Logger::Handler handler;
};
using Handlers = std::vector<Entry>;

void DefaultServerLogHandler(const LogEventArgs& args) {
  // Only these two severities get a call stack: the mask is 1 | 2 = 3, so Warn (4) gives 4 & 3 = 0
  // and prints the message alone.
  const uint32_t failure =
      static_cast<uint32_t>(LogSeverity::Exception) | static_cast<uint32_t>(LogSeverity::Error);
  std::string text = args.Message + "\n";
  if (static_cast<uint32_t>(args.LogSeverity) & failure) {
    // Skip the logger's own functions.
    for (const engine::StackFrame& frame : engine::CaptureCallStack(4)) {
      text += engine::Format("{0}::{1} Line={2}\n", frame.type, frame.function, frame.line);
    }
  }
  std::fwrite(text.data(), 1, text.size(), stdout);
}

// Adding or removing a handler replaces the whole list: a message that is being delivered uses the old list.
struct Registry {
  // Guards both `handlers` and `nextId`.
  std::mutex mutex;
  std::shared_ptr<const Handlers> handlers =
      std::make_shared<Handlers>(Handlers{{Logger::kDefaultHandler, DefaultServerLogHandler}});
  // Starts at 1, as 0 is the id of the default handler.
  int nextId = 1;
};

Registry& GetRegistry() {
  static auto* const registry = new Registry;
  return *registry;
}

// The lock covers only the copying of the pointer, so a handler may itself log, or add and remove
// handlers, without a deadlock.
std::shared_ptr<const Handlers> GetHandlers() {
  const std::scoped_lock lock(GetRegistry().mutex);
  return GetRegistry().handlers;
}

struct TraceFile {
  std::string path;
  std::string text;
  std::ofstream stream;
};

TraceFile& GetTrace() {
  static TraceFile trace;
  return trace;
}

}  // namespace

// 15 = 1 + 2 + 4 + 8 lets through everything except Trace (16).
uint32_t Logger::LogSeverityLevel = 15;

void DebugInstance::LogError(const std::exception& e) const {
  // `typeid` gives the type that was thrown, not the base class. The text is passed without
  // arguments, so braces in the error's message are not taken for placeholders.
  Logger::Err(prefix_ + engine::Demangle(typeid(e).name()) + ": " + e.what());
}

int Logger::AddHandler(Handler handler) {
  Registry& registry = GetRegistry();
  const std::scoped_lock lock(registry.mutex);
  auto handlers = std::make_shared<Handlers>(*registry.handlers);
  handlers->push_back({registry.nextId, std::move(handler)});
  registry.handlers = std::move(handlers);
  return registry.nextId++;
}

void Logger::RemoveHandler(int id) {
  Registry& registry = GetRegistry();
  const std::scoped_lock lock(registry.mutex);
  auto handlers = std::make_shared<Handlers>(*registry.handlers);
  // An unknown id removes nothing; `kDefaultHandler` removes the output to the console.
  std::erase_if(*handlers, [id](const Entry& entry) { return entry.id == id; });
  registry.handlers = std::move(handlers);
}

bool Logger::Delivers(LogSeverity sev) {
  return (static_cast<uint32_t>(sev) & LogSeverityLevel) && !GetHandlers()->empty();
}

void Logger::Deliver(LogSeverity sev, std::string message) {
  const LogEventArgs args{sev, std::move(message)};
  for (const Entry& entry : *GetHandlers()) entry.handler(args);
}

// Only logs; the caller continues after a failed assertion.
void Logger::Assert(bool val, std::string_view message) {
  if (!val) LogMessage(LogSeverity::Error, "AssertFailed!!! " + std::string(message));
}

DebugInstance Debug::prefix;

void Debug::SetTraceSavePath(std::string path) {
  TraceFile& trace = GetTrace();
  // An open stream would make `FlushTrace` go on writing to the previous file.
  trace.stream.close();
  trace.path = std::move(path);
}

bool Debug::HasTraceSavePath() {
  return !GetTrace().path.empty();
}

void Debug::Trace(std::string_view msg, bool isNewLine, bool isNeedLogTrace) {
  TraceFile& trace = GetTrace();
  if (trace.path.empty()) return;
  trace.text += msg;
  if (isNewLine) trace.text += '\n';
  if (isNeedLogTrace) trace.text += engine::CallStack(2);
  // Text of up to `traceDumpLen` characters stays in memory until a later trace exceeds the limit
  // or `FlushTrace` is called.
  if (trace.text.size() > traceDumpLen) FlushTrace();
}

void Debug::FlushTrace() {
  TraceFile& trace = GetTrace();
  if (trace.path.empty()) return;
  // The first flush replaces an existing file; later ones append, as the stream stays open.
  if (!trace.stream.is_open()) {
    const std::filesystem::path path(trace.path);
    if (path.has_parent_path()) std::filesystem::create_directories(path.parent_path());
    trace.stream.open(path, std::ios::binary | std::ios::trunc);
  }
  // Also catches a failed open, which leaves the stream in an error state. The buffer is cleared
  // only after a successful write.
  if (!(trace.stream << trace.text << std::flush)) throw std::runtime_error("Cannot write " + trace.path);
  trace.text.clear();
}

}  // namespace Lockstep::Logging
