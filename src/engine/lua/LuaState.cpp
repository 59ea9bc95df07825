/*
 * Gives the program its way into scripts: it loads chunks, looks up globals, and makes tables and
 * routines. Work on the Lua state runs inside Protect, which turns Lua errors into exceptions;
 * what a body reads goes into a Value outside it, which is converted after Protect has returned.
 * The constructor opens the runtime before it sets `current`, and a second state is refused until
 * Close.
 */
#include "engine/lua/LuaState.h"

#include "engine/Results.h"
#include "engine/lua/Runtime.h"

namespace engine {

LuaState::LuaState() : runtime_(std::make_shared<script::Runtime>()) {
  if (current) throw std::logic_error("A script runtime exists already");
  runtime_->Open();
  current = this;
}

LuaState::~LuaState() {
  Close();
}

void LuaState::Describe(TypeBuilder<LuaState>& type) {
  type.In("Engine").Methods<&LuaState::Get, &LuaState::CollectGarbage, &LuaState::CallStack>();
  type.Method("DoFile", [](LuaState& self, const std::string& name) { return Results{self.DoFile(name)}; });
  type.Method("DoString", [](LuaState& self, const std::string& chunk, const std::string& name) {
    return Results{self.DoString(chunk, name)};
  });
}

void LuaState::AddSearchPath(std::string folder) {
  runtime_->searchPath.push_back(std::move(folder));
}

void LuaState::OpenNamespace(std::string name) {
  runtime_->openNamespace = std::move(name);
  runtime_->Protect([&](lua_State* l) { runtime_->OpenNamespace(l); });
}

std::vector<Value> LuaState::DoFile(std::string_view name) {
  std::string content;
  if (!runtime_->FindFile(name, content)) throw ScriptError(Format("There is no script file '{0}'", name));
  return DoString(content, Format("@{0}", name));
}

std::vector<Value> LuaState::DoString(std::string_view chunk, std::string_view name) {
  Value function;
  // Made outside the body, as a Lua error may leave that without running destructors.
  const std::string chunkName(name);
  runtime_->Protect([&](lua_State* l) {
    // Types registered since the last binding must be visible before the chunk runs.
    runtime_->BindTypes(l);
    if (luaL_loadbuffer(l, chunk.data(), chunk.size(), chunkName.c_str()) != 0) lua_error(l);
    runtime_->Read(l, 1, function);
  });
  return function.As<ScriptFunction>()({});
}

Value LuaState::Get(std::string_view path) {
  Value found;
  runtime_->Protect([&](lua_State* l) {
    lua_pushvalue(l, LUA_GLOBALSINDEX);
    // For "a.b" the parts are 0 to 1 and 2 to 3; then begin is 4, past the size 3, and the loop
    // ends.
    for (size_t begin = 0; begin <= path.size();) {
      const size_t end = std::min(path.find('.', begin), path.size());
      // A part that is missing or no table ends the search, and `found` stays none.
      if (!lua_istable(l, -1)) return;
      lua_pushlstring(l, path.data() + begin, end - begin);
      lua_gettable(l, -2);
      begin = end + 1;
    }
    runtime_->Read(l, -1, found);
  });
  return found;
}

ScriptFunction LuaState::FindFunction(std::string_view path) {
  const Value found = Get(path);
  const auto* function = found.Find<ScriptFunction>();
  return function ? *function : ScriptFunction();
}

ScriptTable LuaState::NewTable() {
  Value table;
  runtime_->Protect([&](lua_State* l) {
    lua_newtable(l);
    runtime_->Read(l, 1, table);
  });
  return table.As<ScriptTable>();
}

ScriptFunction LuaState::MakeResumable(const ScriptFunction& body) {
  Value resume;
  const Value argument = Value::Of(body);
  runtime_->Protect([&](lua_State* l) {
    runtime_->PushHelper(l, "resumable");
    runtime_->Push(l, argument);
    // The call takes helper and argument off the stack, so its result is at index 1.
    lua_call(l, 1, 1);
    runtime_->Read(l, 1, resume);
  });
  return resume.As<ScriptFunction>();
}

void LuaState::CollectGarbage() {
  runtime_->Protect([](lua_State* l) { lua_gc(l, LUA_GCCOLLECT, 0); });
}

std::string LuaState::CallStack() {
  Value text;
  runtime_->Protect([&](lua_State* l) {
    // Start at level 1, as level 0 is the function that runs here.
    luaL_traceback(l, l, nullptr, 1);
    runtime_->Read(l, -1, text);
  });
  return text.ToText();
}

void LuaState::Close() {
  runtime_->Close();
  // The destructor closes again, and by then a newer state may be current, which must stay.
  if (current == this) current = nullptr;
}

bool LuaState::IsOpen() const {
  return runtime_->IsOpen();
}

}  // namespace engine
