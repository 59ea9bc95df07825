#include "engine/lua/Runtime.h"

#include <fstream>

#include "engine/ScriptTypes.h"
#include "engine/base/Log.h"
#include "engine/lua/Prelude.h"
#include "engine/lua/ScriptLoader.h"

extern "C" {
int luaopen_cjson(lua_State* L);
int luaopen_cjson_safe(lua_State* L);
int luaopen_lpeg(lua_State* L);
int luaopen_mime_core(lua_State* L);
int luaopen_socket_core(lua_State* L);
}

namespace engine::script {
namespace {

// Each level takes some of the processor's stack too, which no script error could save.
constexpr int kMostDepth = 150;

struct Job {
  void (*body)(void* context, lua_State* L);
  void* context;
  std::exception_ptr error;
};

int RunBody(lua_State* L) {
  auto* job = static_cast<Job*>(lua_touserdata(L, 1));
  lua_settop(L, 0);
  try {
    job->body(job->context, L);
  } catch (const std::exception&) {
    job->error = std::current_exception();
  }
  return 0;
}

int AddTraceback(lua_State* L) {
  if (!lua_isstring(L, 1)) {
    if (!luaL_callmeta(L, 1, "__tostring") || !lua_isstring(L, -1)) {
      lua_pushfstring(L, "(an error that is a %s)", luaL_typename(L, 1));
    }
    lua_replace(L, 1);
  }
  luaL_traceback(L, L, lua_tostring(L, 1), 1);
  return 1;
}

int Finalize(lua_State* L) {
  // A script may call this itself, even twice.
  if (const Box* box = Box::At(L, 1)) {
    const_cast<Box*>(box)->mark = nullptr;
    std::destroy_at(&box->value);
  }
  return 0;
}

int Equal(lua_State* L) {
  const Box *a = Box::At(L, 1), *b = Box::At(L, 2);
  lua_pushboolean(L, a && b && a->value == b->value);
  return 1;
}

int IsAlive(lua_State* L) {
  const Box* box = Box::At(L, 1);
  lua_pushboolean(L, box ? !box->value.IsNone() : !lua_isnoneornil(L, 1));
  return 1;
}

int Describe(Runtime&, lua_State* L, Frame& frame) {
  const Box* box = Box::At(L, 1);
  if (!box) throw std::invalid_argument("no value of the program");
  const bool gone = box->value.IsNone();
  frame.text = Format("{0}{1}", box->value.GetType()->GetName(), gone ? " (destroyed)" : "");
  lua_pushlstring(L, frame.text.data(), frame.text.size());
  return 1;
}

int WriteLog(Runtime&, lua_State* L, Frame&) {
  size_t size = 0;
  const char* text = lua_tolstring(L, 1, &size);
  if (Log::Accepts(LogLevel::Info)) Log::Write(LogLevel::Info, {text, size});
  return 0;
}

int LoadFile(Runtime& runtime, lua_State* L, Frame& frame) {
  const char* name = lua_tostring(L, 1);
  if (!name) throw std::invalid_argument("a script file has a name");
  if (!runtime.FindFile(name, frame.text)) {
    lua_pushnil(L);
    lua_pushfstring(L, "there is no script file '%s'", name);
    return 2;
  }
  lua_pushfstring(L, "@%s", name);
  if (luaL_loadbuffer(L, frame.text.data(), frame.text.size(), lua_tostring(L, -1)) == 0) return 1;
  lua_pushnil(L);
  lua_insert(L, -2);
  return 2;
}

void OpenLibraries(lua_State* L) {
  const auto open = [L](lua_CFunction library) {
    lua_pushcfunction(L, library);
    lua_call(L, 0, 1);
  };
  luaL_openlibs(L);
  lua_getfield(L, LUA_REGISTRYINDEX, "_LOADED");
  open(luaopen_lpeg);
  lua_pushvalue(L, -1);
  lua_setglobal(L, "lpeg");
  lua_setfield(L, -2, "lpeg");
  open(luaopen_cjson);
  lua_setfield(L, -2, "cjson");
  open(luaopen_cjson_safe);
  lua_setfield(L, -2, "cjson.safe");
  lua_getglobal(L, "package");
  lua_getfield(L, -1, "preload");
  lua_pushcfunction(L, luaopen_socket_core);
  lua_setfield(L, -2, "socket.core");
  lua_pushcfunction(L, luaopen_mime_core);
  lua_setfield(L, -2, "mime.core");
}

}  // namespace

void Runtime::Open() {
  main_ = current_ = luaL_newstate();
  if (!main_) throw std::bad_alloc();
  thread_ = std::this_thread::get_id();
  open_ = true;
  lua_pushcfunction(main_, AddTraceback);
  add_traceback_ = Keep(main_);
  lua_pushcfunction(main_, RunBody);
  run_body_ = Keep(main_);
  RegisterScriptTypes();
  Protect([this](lua_State* L) {
    OpenLibraries(L);

    // Boxes by the object that they refer to, for as long as scripts hold them.
    lua_newtable(L);
    lua_newtable(L);
    lua_pushliteral(L, "v");
    lua_setfield(L, -2, "__mode");
    lua_setmetatable(L, -2);
    boxes_ = Keep(L);

    if (luaL_loadbuffer(L, kPrelude, std::strlen(kPrelude), kPreludeName) != 0) lua_error(L);
    lua_newtable(L);
    lua_pushcfunction(L, Finalize);
    lua_setfield(L, -2, "finalize");
    lua_pushcfunction(L, Equal);
    lua_setfield(L, -2, "equal");
    lua_pushcfunction(L, IsAlive);
    lua_setfield(L, -2, "alive");
    PushFunction<Describe>(L);
    lua_setfield(L, -2, "describe");
    PushFunction<WriteLog>(L);
    lua_setfield(L, -2, "log");
    PushFunction<LoadFile>(L);
    lua_setfield(L, -2, "loadfile");
    lua_call(L, 1, 1);
    helpers_ = Keep(L);
    PushHelper(L, "int64");
    make_int64_ = Keep(L);
    PushHelper(L, "uint64");
    make_uint64_ = Keep(L);
    PushHelper(L, "kind_of");
    kind_of_ = Keep(L);
    BindTypes(L);
  });
}

void Runtime::Close() {
  if (!open_) return;
  open_ = false;
  if (depth_ > 0) {
    until_finished_ = shared_from_this();
  } else {
    Finish();
  }
}

void Runtime::Finish() {
  current_ = main_;
  lua_close(main_);
  main_ = current_ = nullptr;
}

void Runtime::Run(Body body, void* context) {
  if (!open_) throw ScriptError("The script runtime is closed");
  if (std::this_thread::get_id() != thread_) throw std::logic_error("Scripts run on the main thread only");
  if (depth_ == kMostDepth) throw ScriptError("Scripts and program call each other too deeply");
  lua_State* const L = current_;
  if (has_dropped_.load(std::memory_order_relaxed)) ReleaseDropped(L);

  Job job{body, context, {}};
  const int top = lua_gettop(L);
  const size_t frames = frame_count_;
  const int left = entered;
  lua_rawgeti(L, LUA_REGISTRYINDEX, add_traceback_);
  lua_rawgeti(L, LUA_REGISTRYINDEX, run_body_);
  lua_pushlightuserdata(L, &job);
  ++depth_;
  const int status = lua_pcall(L, 1, 0, top + 1);
  --depth_;
  current_ = L;
  entered = left;
  while (frame_count_ > frames) PopFrame();
  std::string message;
  if (status != 0) message = lua_tostring(L, -1);
  lua_settop(L, top);

  // Closed from within: this was the outermost call.
  if (!open_ && depth_ == 0) {
    const auto last = std::move(until_finished_);
    Finish();
  }
  if (status != 0) throw ScriptError(message);
  if (job.error) std::rethrow_exception(job.error);
}

int Runtime::Guard(lua_State* L, const Member* member, GuardedBody body) {
  lua_State* const caller = std::exchange(current_, L);
  Frame& frame = PushFrame();
  bool from_script = false;
  try {
    const int results = body(*this, L, frame, member);
    PopFrame();
    current_ = caller;
    return results;
  } catch (const ScriptError& error) {
    frame.text = error.what();
    from_script = true;
  } catch (const std::exception& error) {
    frame.text = error.what();
  }
  current_ = caller;
  lua_settop(L, 0);
  // A script's own error tells its place already.
  if (from_script) {
    lua_pushlstring(L, frame.text.data(), frame.text.size());
  } else {
    PushPlace(L);
    lua_pushfstring(L, "%s %s%s%s", lua_tostring(L, -1), member ? member->name.c_str() : "",
                    member ? ": " : "", frame.text.c_str());
  }
  PopFrame();
  return -1;
}

void Runtime::PushPlace(lua_State* L) const {
  // A call that ends a function takes its place on the stack, so this may be the line of that function's
  // caller, or that which resumed the routine.
  for (lua_State* const stack : {L, current_}) {
    lua_Debug at;
    for (int level = 0; lua_getstack(stack, level, &at); ++level) {
      lua_getinfo(stack, "Slf", &at);
      const bool is_entry = lua_tocfunction(stack, -1) == RunBody;
      lua_pop(stack, 1);
      if (is_entry) break;
      if (at.currentline > 0 && std::strcmp(at.source, kPreludeName) != 0) {
        lua_pushfstring(L, "%s:%d:", at.short_src, at.currentline);
        return;
      }
    }
  }
  lua_rawgeti(L, LUA_REGISTRYINDEX, entered);
  ReplaceByPlace(L);
}

void Runtime::ReplaceByPlace(lua_State* L) const {
  PushHelper(L, "place");
  lua_insert(L, -2);
  lua_call(L, 1, 1);
}

Frame& Runtime::PushFrame() {
  if (frame_count_ == frames_.size()) frames_.push_back(std::make_unique<Frame>());
  return *frames_[frame_count_++];
}

void Runtime::PopFrame() {
  // Ending a value may run code that calls scripts again, so the frame counts as taken until all have ended.
  Frame& frame = *frames_[frame_count_ - 1];
  for (size_t i = 0; i < frame.used; ++i) frame.arguments[i] = Value();
  frame.used = 0;
  frame.result = Value();
  frame.results.clear();
  --frame_count_;
}

void Runtime::Release(int reference) {
  const std::lock_guard lock(dropped_lock_);
  dropped_.push_back(reference);
  has_dropped_.store(true, std::memory_order_relaxed);
}

void Runtime::ReleaseDropped(lua_State* L) {
  const std::lock_guard lock(dropped_lock_);
  for (const int reference : dropped_) luaL_unref(L, LUA_REGISTRYINDEX, reference);
  dropped_.clear();
  has_dropped_.store(false, std::memory_order_relaxed);
}

void Runtime::PushHelper(lua_State* L, const char* name) const {
  lua_rawgeti(L, LUA_REGISTRYINDEX, helpers_);
  lua_getfield(L, -1, name);
  lua_remove(L, -2);
}

bool Runtime::FindFile(std::string_view name, std::string& content) const {
  if (ScriptLoader* loader = ScriptLoader::Current()) {
    std::optional<std::string> found = loader->ReadFile(name);
    if (found) content = *std::move(found);
    return found.has_value();
  }
  for (const std::string& folder : search_path) {
    std::ifstream file(Format("{0}/{1}", folder, name), std::ios::binary);
    if (!file) continue;
    content.assign(std::istreambuf_iterator<char>(file), {});
    return true;
  }
  return false;
}

}  // namespace engine::script
