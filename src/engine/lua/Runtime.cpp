/*
 * Owns the Lua state and guards the calls in both directions between program and scripts. Run
 * enters Lua through lua_pcall, then restores stack, frames and depth before it throws what went
 * wrong; Guard does the reverse and turns C++ exceptions into an error text for its caller to
 * raise. Both keep current_ at the state or coroutine that is running, so nested calls go on in
 * the right one. Open must come first, and Close during a call takes effect when the outermost one
 * ends.
 */
#include "engine/lua/Runtime.h"

#include <cstring>
#include <fstream>

#include "engine/ScriptTypes.h"
#include "engine/base/Log.h"
#include "engine/lua/LuaState.h"
#include "engine/lua/Prelude.h"
#include "engine/lua/ScriptLoader.h"

extern "C" {
int luaopen_cjson(lua_State* l);
int luaopen_cjson_safe(lua_State* l);
int luaopen_lpeg(lua_State* l);
int luaopen_mime_core(lua_State* l);
int luaopen_socket_core(lua_State* l);
}

namespace engine::script {
namespace {

// Deepest nesting of calls from the program into scripts. Each call also takes some of the thread's own
// stack, whose overflow would end the program.
constexpr int kMaxDepth = 150;

// Carries a body through lua_pcall, and its exception back. It lives on the stack of Run, which
// outlasts the call.
struct Job {
  void (*body)(void* context, lua_State* l);
  void* context;
  std::exception_ptr error;
};

int RunBody(lua_State* l) {
  auto* job = static_cast<Job*>(lua_touserdata(l, 1));
  // Leaves the body an empty stack, so its own values start at index 1.
  lua_settop(l, 0);
  try {
    job->body(job->context, l);
  } catch (const std::exception&) {
    // Kept for Run to throw again, as an exception must not pass through Lua's frames. Lua's own
    // errors aren't caught here; they go on to lua_pcall.
    job->error = std::current_exception();
  }
  return 0;
}

int AddTraceback(lua_State* l) {
  if (!lua_isstring(l, 1)) {
    // An error can be any value, but a traceback needs text: ask `__tostring`, else name the kind.
    if (!luaL_callmeta(l, 1, "__tostring") || !lua_isstring(l, -1)) {
      lua_pushfstring(l, "(an error that is a %s)", luaL_typename(l, 1));
    }
    lua_replace(l, 1);
  }
  luaL_traceback(l, l, lua_tostring(l, 1), 1);
  return 1;
}

int Finalize(lua_State* l) {
  // Scripts can call this finalizer themselves, even twice. Clearing `mark` prevents a second destruction.
  if (const Box* box = Box::At(l, 1)) {
    const_cast<Box*>(box)->mark = nullptr;
    std::destroy_at(&box->value);
  }
  return 0;
}

int Equal(lua_State* l) {
  const Box *a = Box::At(l, 1), *b = Box::At(l, 2);
  lua_pushboolean(l, a && b && a->value == b->value);
  return 1;
}

int IsAlive(lua_State* l) {
  const Box* box = Box::At(l, 1);
  // Values other than objects count as alive unless nil: 5 gives true.
  lua_pushboolean(l, box ? !box->value.IsNone() : !lua_isnoneornil(l, 1));
  return 1;
}

int Describe(Runtime&, lua_State* l, Frame& frame) {
  const Box* box = Box::At(l, 1);
  if (!box) throw std::invalid_argument("no value of the program");
  const bool gone = box->value.IsNone();
  frame.text = Format("{0}{1}", box->value.GetType()->GetName(), gone ? " (destroyed)" : "");
  lua_pushlstring(l, frame.text.data(), frame.text.size());
  return 1;
}

int WriteLog(Runtime&, lua_State* l, Frame&) {
  size_t size = 0;
  const char* text = lua_tolstring(l, 1, &size);
  if (Log::Accepts(LogLevel::Info)) Log::Write(LogLevel::Info, {text, size});
  return 0;
}

int LoadFile(Runtime& runtime, lua_State* l, Frame& frame) {
  const char* name = lua_tostring(l, 1);
  if (!name) throw std::invalid_argument("a script file has a name");
  if (!runtime.FindFile(name, frame.text)) {
    // As with Lua's own loadfile, failures give nil and a message instead of raising; the prelude
    // builds on that.
    lua_pushnil(l);
    lua_pushfstring(l, "there is no script file '%s'", name);
    return 2;
  }
  lua_pushfstring(l, "@%s", name);
  if (luaL_loadbuffer(l, frame.text.data(), frame.text.size(), lua_tostring(l, -1)) == 0) return 1;
  lua_pushnil(l);
  lua_insert(l, -2);
  return 2;
}

void OpenLibraries(lua_State* l) {
  const auto open = [l](lua_CFunction library) {
    lua_pushcfunction(l, library);
    lua_call(l, 0, 1);
  };
  luaL_openlibs(l);
  // Compiled code rounds some calculations otherwise than interpreted code, and each device compiles at
  // another moment. So clients would part wherever a tick's script counts with fractions. `luaL_openlibs` has
  // switched the compiler on.
  luaJIT_setmode(l, 0, LUAJIT_MODE_ENGINE | LUAJIT_MODE_OFF);
  // `_LOADED` is the table behind package.loaded, so require finds these libraries without a
  // loader. Those in preload below are opened at the first require instead.
  lua_getfield(l, LUA_REGISTRYINDEX, "_LOADED");
  open(luaopen_lpeg);
  lua_pushvalue(l, -1);
  lua_setglobal(l, "lpeg");
  lua_setfield(l, -2, "lpeg");
  open(luaopen_cjson);
  lua_setfield(l, -2, "cjson");
  open(luaopen_cjson_safe);
  lua_setfield(l, -2, "cjson.safe");
  lua_getglobal(l, "package");
  lua_getfield(l, -1, "preload");
  lua_pushcfunction(l, luaopen_socket_core);
  lua_setfield(l, -2, "socket.core");
  lua_pushcfunction(l, luaopen_mime_core);
  lua_setfield(l, -2, "mime.core");
}

}  // namespace

void Runtime::Open() {
  main_ = current_ = luaL_newstate();
  if (!main_) throw std::bad_alloc();
  thread_ = std::this_thread::get_id();
  open_ = true;
  // Run fetches both functions by reference, so they must be kept before the first Protect.
  // Creating them inside Run could raise a memory error outside of protection.
  lua_pushcfunction(main_, AddTraceback);
  addTracebackRef_ = Keep(main_);
  lua_pushcfunction(main_, RunBody);
  runBodyRef_ = Keep(main_);
  RegisterScriptTypes();
  Protect([this](lua_State* l) {
    OpenLibraries(l);

    // A table that finds the `Box` of an object that scripts already hold. It doesn't keep the boxes alive.
    lua_newtable(l);
    lua_newtable(l);
    lua_pushliteral(l, "v");
    lua_setfield(l, -2, "__mode");
    lua_setmetatable(l, -2);
    boxesRef_ = Keep(l);

    if (luaL_loadbuffer(l, kPrelude, std::strlen(kPrelude), kPreludeName) != 0) lua_error(l);
    lua_newtable(l);
    lua_pushcfunction(l, Finalize);
    lua_setfield(l, -2, "finalize");
    lua_pushcfunction(l, Equal);
    lua_setfield(l, -2, "equal");
    lua_pushcfunction(l, IsAlive);
    lua_setfield(l, -2, "alive");
    PushFunction<Describe>(l);
    lua_setfield(l, -2, "describe");
    PushFunction<WriteLog>(l);
    lua_setfield(l, -2, "log");
    PushFunction<LoadFile>(l);
    lua_setfield(l, -2, "loadfile");
    lua_call(l, 1, 1);
    helpersRef_ = Keep(l);
    PushHelper(l, "int64");
    makeInt64Ref_ = Keep(l);
    PushHelper(l, "uint64");
    makeUint64Ref_ = Keep(l);
    PushHelper(l, "kind_of");
    kindOfRef_ = Keep(l);
    // Last, as it calls the prelude's helpers for metatables and classes.
    BindTypes(l);
  });
}

void Runtime::Close() {
  if (!open_) return;
  open_ = false;
  if (depth_ > 0) {
    // Scripts still run on this state, so the runtime holds itself until Run sees the outermost
    // call end. Until then Run refuses new calls.
    untilFinished_ = shared_from_this();
  } else {
    Finish();
  }
}

void Runtime::Finish() {
  current_ = main_;
  // This runs the remaining finalizers. Program code they reach can't call back into scripts, as
  // open_ is false already and Run throws.
  lua_close(main_);
  main_ = current_ = nullptr;
}

void Runtime::Run(Body body, void* context) {
  if (!open_) throw ScriptError("The script runtime is closed");
  if (std::this_thread::get_id() != thread_) throw std::logic_error("Scripts run on the main thread only");
  if (depth_ == kMaxDepth) throw ScriptError("Scripts and program call each other too deeply");
  lua_State* const l = current_;
  if (hasDropped_.load(std::memory_order_relaxed)) ReleaseDropped(l);

  Job job{body, context, {}};
  // What nested calls change is noted here and restored after lua_pcall, because a Lua error jumps
  // past the code in Guard that would undo it.
  const int top = lua_gettop(l);
  const size_t frames = frameCount_;
  const int left = entered;
  lua_rawgeti(l, LUA_REGISTRYINDEX, addTracebackRef_);
  lua_rawgeti(l, LUA_REGISTRYINDEX, runBodyRef_);
  lua_pushlightuserdata(l, &job);
  if (depth_++ == 0) ++LuaState::latestCall;
  // The handler is at top + 1, below RunBody and its job.
  const int status = lua_pcall(l, 1, 0, top + 1);
  --depth_;
  current_ = l;
  entered = left;
  while (frameCount_ > frames) PopFrame();
  std::string message;
  // Copied first, as lua_settop drops the text and Lua may then collect it.
  if (status != 0) message = lua_tostring(l, -1);
  lua_settop(l, top);

  // A script has closed the runtime, and its outermost call has now ended.
  if (!open_ && depth_ == 0) {
    // This may be the last reference, and the object then ends with this block. So the lines after
    // it use locals only.
    const auto last = std::move(untilFinished_);
    Finish();
  }
  if (status != 0) throw ScriptError(message);
  if (job.error) std::rethrow_exception(job.error);
}

int Runtime::Guard(lua_State* l, const Member* member, GuardedBody body) {
  lua_State* const caller = std::exchange(current_, l);
  Frame& frame = PushFrame();
  bool fromScript = false;
  try {
    const int results = body(*this, l, frame, member);
    PopFrame();
    current_ = caller;
    return results;
  } catch (const ScriptError& error) {
    frame.text = error.what();
    fromScript = true;
  } catch (const std::exception& error) {
    frame.text = error.what();
  }
  current_ = caller;
  lua_settop(l, 0);
  // The text of a script's own error already begins with its file and line.
  if (fromScript) {
    lua_pushlstring(l, frame.text.data(), frame.text.size());
  } else {
    PushPlace(l);
    // Gives, for example, "main.lua:12: Move: no overload takes (nil)".
    lua_pushfstring(l, "%s %s%s%s", lua_tostring(l, -1), member ? member->name.c_str() : "",
                    member ? ": " : "", frame.text.c_str());
  }
  // Not earlier, as the frame holds the text.
  PopFrame();
  return -1;
}

void Runtime::PushPlace(lua_State* l) const {
  // A function that ends with `return f()` has left the stack when `f` runs, so this may find the line of
  // that function's caller, or the line that resumed the routine.
  for (lua_State* const stack : {l, current_}) {
    lua_Debug at;
    for (int level = 0; lua_getstack(stack, level, &at); ++level) {
      lua_getinfo(stack, "Slf", &at);
      // RunBody marks where the program last entered scripts; older levels belong to an outer
      // call.
      const bool isEntry = lua_tocfunction(stack, -1) == RunBody;
      lua_pop(stack, 1);
      if (isEntry) break;
      // C functions have no current line, and lines of the prelude say nothing about the script.
      if (at.currentline > 0 && std::strcmp(at.source, kPreludeName) != 0) {
        lua_pushfstring(l, "%s:%d:", at.short_src, at.currentline);
        return;
      }
    }
  }
  // No line was found, so the place where the entered function is written must do.
  lua_rawgeti(l, LUA_REGISTRYINDEX, entered);
  ReplaceByPlace(l);
}

void Runtime::ReplaceByPlace(lua_State* l) const {
  PushHelper(l, "place");
  lua_insert(l, -2);
  lua_call(l, 1, 1);
}

Frame& Runtime::PushFrame() {
  // Frames are reused, and each has its own allocation, so that references to outer frames hold
  // when the list grows.
  if (frameCount_ == frames_.size()) frames_.push_back(std::make_unique<Frame>());
  return *frames_[frameCount_++];
}

void Runtime::PopFrame() {
  // Destroying a value may run code that calls scripts again. So the frame stays in use until all its values
  // are destroyed.
  Frame& frame = *frames_[frameCount_ - 1];
  for (size_t i = 0; i < frame.used; ++i) frame.arguments[i] = Value();
  frame.used = 0;
  frame.result = Value();
  frame.results.clear();
  --frameCount_;
}

void Runtime::Release(int reference) {
  const std::lock_guard lock(droppedLock_);
  // luaL_unref would touch the state, which only the script thread may do, so the reference waits
  // for the next Run. The flag may be relaxed: the lock guards the list, and a flag seen late only
  // delays the release.
  dropped_.push_back(reference);
  hasDropped_.store(true, std::memory_order_relaxed);
}

void Runtime::ReleaseDropped(lua_State* l) {
  const std::lock_guard lock(droppedLock_);
  for (const int reference : dropped_) luaL_unref(l, LUA_REGISTRYINDEX, reference);
  dropped_.clear();
  hasDropped_.store(false, std::memory_order_relaxed);
}

void Runtime::PushHelper(lua_State* l, const char* name) const {
  lua_rawgeti(l, LUA_REGISTRYINDEX, helpersRef_);
  lua_getfield(l, -1, name);
  lua_remove(l, -2);
}

bool Runtime::FindFile(std::string_view name, std::string& content) const {
  if (ScriptLoader* loader = ScriptLoader::current) {
    // With a loader its answer is final: the search path counts only when there is none, and there
    // the earliest folder wins.
    std::optional<std::string> found = loader->ReadFile(name);
    if (found) content = *std::move(found);
    return found.has_value();
  }
  for (const std::string& folder : searchPath) {
    std::ifstream file(Format("{0}/{1}", folder, name), std::ios::binary);
    if (!file) continue;
    content.assign(std::istreambuf_iterator<char>(file), {});
    return true;
  }
  return false;
}

}  // namespace engine::script
