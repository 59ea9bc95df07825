// The insides of the script runtime: protected calls, references and the crossing of values.
//
// Errors of scripts unwind C frames by a jump, so code here follows two rules. A script's error never leaves
// Protect, which turns it into ScriptError. And whatever runs inside of Protect, or is called by a script,
// holds nothing that needs a destructor while it calls the Lua API: values live in frames that the runtime
// owns.
#pragma once

#include <array>
#include <atomic>
#include <lua.hpp>
#include <map>
#include <mutex>
#include <thread>

#include "engine/TypeBuilder.h"

namespace engine::script {

class Runtime;

// What lua_type() returns for LuaJIT's cdata, such as its 64-bit integers. The Lua headers have no name for
// it.
constexpr int kForeignData = 10;

// A value of the program that a script holds: any that is no plain number, text, table or script function.
struct Box {
  const void* mark;  // tells a Box from the userdata of other libraries
  Value value;
  static const Box* At(lua_State* l, int index);
};

// One overload of a member.
struct Candidate {
  const Method* method;
  // Number of leading arguments that the method doesn't take, such as the class before those of a
  // constructor.
  int skip;
  // Starts with the object itself, unless the method is static.
  std::vector<Parameter> parameters;
  bool isGetter = false;
};

// A member that scripts call by its name, with all its overloads; those of the nearest class come first.
struct Member {
  Runtime* runtime;
  std::string name;
  std::vector<Candidate> candidates;
};
using Members = std::map<std::string, Member, std::less<>>;

// A type as scripts see it.
struct Class {
  Members methods, getters, setters, operators;
  Members statics, staticGetters, staticSetters, constructors;
  // Lua registry references to the metatables for values of this type. `plainMetatable` has no finalizer, for
  // values without a destructor.
  int metatable = 0;
  int plainMetatable = 0;
};

// Holds the arguments and results of one call from a script.
struct Frame {
  static constexpr size_t kMostArguments = 16;
  std::array<Value, kMostArguments> arguments;
  size_t used = 0;
  std::vector<Value> results;
  Value result;
  std::string text;
};

class Runtime : public std::enable_shared_from_this<Runtime> {
 public:
  Runtime() = default;
  Runtime(const Runtime&) = delete;
  ~Runtime() { Close(); }

  void Open();
  // `IsOpen` is false at once, but the Lua state is deleted only after running scripts have returned.
  void Close();
  bool IsOpen() const { return open_; }

  // Runs `body(lua_State*)` on an empty stack of its own. Throws ScriptError for a script's error in it; the
  // top of this file says what `body` may do.
  template <class F>
  void Protect(F&& body) {
    Run([](void* context, lua_State* l) { (*static_cast<std::remove_reference_t<F>*>(context))(l); }, &body);
  }

  // A function for scripts: leaves its results on the stack and gives their number; may throw.
  using Function = int (*)(Runtime& runtime, lua_State* l, Frame& frame);
  template <Function kFunction>
  void PushFunction(lua_State* l) {
    lua_pushlightuserdata(l, this);
    lua_pushcclosure(
        l,
        [](lua_State* state) {
          auto* runtime = static_cast<Runtime*>(lua_touserdata(state, lua_upvalueindex(1)));
          const int results =
              runtime->Guard(state, nullptr, [](Runtime& self, lua_State* at, Frame& frame, const Member*) {
                return kFunction(self, at, frame);
              });
          return results < 0 ? lua_error(state) : results;
        },
        1);
  }

  void Push(lua_State* l, const Value& value);
  // With `borrow` a record isn't copied: `value` is valid only while the record is on the stack.
  void Read(lua_State* l, int index, Value& value, bool borrow = false);

  // Reads all values on the stack.
  void ReadAll(lua_State* l, std::vector<Value>& values);

  // Moves the value on top of the stack into the registry, and returns its reference.
  static int Keep(lua_State* l) { return luaL_ref(l, LUA_REGISTRYINDEX); }
  // Frees a registry reference, from any thread. It happens with the next call into the runtime.
  void Release(int reference);

  // Replaces the function on top of the stack by a text with the file and line of its definition.
  void ReplaceByPlace(lua_State* l) const;

  // Pushes the function `name` of the runtime's part that is written in Lua.
  void PushHelper(lua_State* l, const char* name) const;

  // Shows every type registered so far to the scripts.
  void BindTypes(lua_State* l);
  void OpenNamespace(lua_State* l) const;

  // Reads a script file into `content`; false when there is no such file.
  bool FindFile(std::string_view name, std::string& content) const;
  std::vector<std::string> searchPath;
  // See LuaState::OpenNamespace.
  std::string openNamespace;
  // The registry's reference to the script function that the program has called last and that still runs.
  int entered = LUA_NOREF;

 private:
  using Body = void (*)(void* context, lua_State* l);
  using GuardedBody = int (*)(Runtime& runtime, lua_State* l, Frame& frame, const Member* member);

  void Run(Body body, void* context);
  void Finish();
  void ReleaseDropped(lua_State* l);
  // Calls `body` and returns its number of results. After an error it returns -1 and leaves the error's text
  // on the stack.
  int Guard(lua_State* l, const Member* member, GuardedBody body);
  Frame& PushFrame();
  void PopFrame();

  // Pushes a text with the file and line at which a script called the running function of the program.
  void PushPlace(lua_State* l) const;
  void PushWide(lua_State* l, int maker, int64_t bits) const;
  void PushBox(lua_State* l, const Value& value);
  void CollectHeavy(lua_State* l);
  bool ReadWide(lua_State* l, int index, Value& value) const;

  static int CallMember(lua_State* l);
  const Class& GetClass(lua_State* l, const Type& type);
  void PushMembers(lua_State* l, const Members& members) const;
  void BuildMetatables(lua_State* l, Class& built, const char* name, bool callable);
  void PublishClass(lua_State* l, const Class& built, const Type& type);

  lua_State* main_ = nullptr;
  // Lua stack of the script routine that called the C++ code now running.
  lua_State* current_ = nullptr;
  bool open_ = false;
  int depth_ = 0;
  std::thread::id thread_;
  std::shared_ptr<Runtime> untilFinished_;
  int32_t heavy_ = 0;  // number of values with heap memory given to scripts since the last collection

  // Lua registry references to tables and functions that this class uses.
  int runBodyRef_ = 0, addTracebackRef_ = 0, helpersRef_ = 0, boxesRef_ = 0;
  int makeInt64Ref_ = 0, makeUint64Ref_ = 0, kindOfRef_ = 0;

  std::vector<std::unique_ptr<Frame>> frames_;
  size_t frameCount_ = 0;

  Class unregistered_;
  std::vector<std::unique_ptr<Class>> classes_;  // classes by type id

  std::mutex droppedLock_;
  std::vector<int> dropped_;
  std::atomic<bool> hasDropped_ = false;
};

}  // namespace engine::script
