// The script runtime: one state with its libraries, in which every registered type is visible under its name.
// One exists at a time; main thread only.
//
// Errors tell file and line. A script function that ends with `return f()` leaves the call stack before `f`
// runs. If `f` is a function of the program, its errors then tell the line of the script function's caller,
// or where the script function is written.
//
// How values cross:
//   numbers, booleans, texts   as such; scripts know only doubles, which convert to the type asked for
//   64-bit integers            as numbers up to 2^53, where these are exact, beyond that as the runtime's
//                              64-bit integers (9007199254740993LL); the program takes both
//   enumerators                as numbers: Vantorel.Colour.Red
//   tables, script functions   as references, equal for the same table or function
//   engine objects, records    as references: one object is one key of a table. A destroyed object is nil
//                              where a script gets it anew. For a kept one ask Engine.IsAlive(object): using
//                              it, or a record inside it, raises an error
//   vectors, other records of a Copied() type   as copies
//   std::vector                to scripts as array objects that count from 0; from scripts tables will do. A
//                              property that is a list gives the object's own list
//   Json                       scalars as such, objects and arrays as references that are edited in place
#pragma once

#include "engine/TypeBuilder.h"

namespace engine {

namespace script {
class Runtime;
}

class LuaState {
 public:
  LuaState();
  ~LuaState();
  LuaState(const LuaState&) = delete;
  static void Describe(TypeBuilder<LuaState>& type);
  // The open script runtime, or null.
  static inline LuaState* current = nullptr;
  // Number of the program's latest call into scripts. Calls inside of it have no number of their own.
  static inline int64_t latestCall = 0;

  // Adds a folder in which scripts are searched that no ScriptLoader provides.
  void AddSearchPath(std::string folder);

  // Makes the types of the namespace `name` globals, too, unless the global name is taken.
  void OpenNamespace(std::string name);

  // `DoFile` and `DoString` return all results of the chunk. They throw ScriptError when it can't be loaded
  // or raises an error.
  std::vector<Value> DoFile(std::string_view name);
  std::vector<Value> DoString(std::string_view chunk, std::string_view name);

  // A global by dotted name, as "GameMain.OnInitOK"; none when a part of it is missing.
  Value Get(std::string_view path);
  // A global function by dotted name; empty when there is none.
  ScriptFunction FindFunction(std::string_view path);
  ScriptTable NewTable();
  // A function that runs `body` from one yield to the next. It gives false once the body has ended, else true
  // and what was yielded.
  ScriptFunction MakeResumable(const ScriptFunction& body);

  void CollectGarbage();
  // Call stack of the running script, innermost call first.
  std::string CallStack();

  // Closes the runtime: every reference held by the program then reads as not set. A script that closes its
  // own runtime still runs to its end.
  void Close();
  bool IsOpen() const;

 private:
  std::shared_ptr<script::Runtime> runtime_;
};

}  // namespace engine
