// Lets scripts broadcast events and listen to them. Keeps a list of the scripts' listeners: a function can't
// listen twice to an event, and all listeners of one script object can be removed together.
#pragma once

#include <map>
#include <variant>

#include "core/Messenger.h"

namespace script_bridge {

class MessengerLuaHelper {
 public:
  using Any = engine::Value;
  // A callback for C++ events that calls a script function, with 0 to 4 arguments.
  using Bridge = std::variant<core::Callback<>, core::Callback<Any>, core::Callback<Any, Any>,
                              core::Callback<Any, Any, Any>, core::Callback<Any, Any, Any, Any>>;
  struct ListenerContext {
    engine::ScriptFunction function;
    Bridge callback;
    int32_t numArgs = 0;
    // The script object that listens; if set, the function gets it as first argument.
    engine::ScriptTable obj;
  };

  static void Describe(engine::TypeBuilder<MessengerLuaHelper>& type);

  // Calls `f` each time the event `type` is broadcast with `numArgs` arguments: at most 4, or 3 if there is
  // `self`, which `f` gets before them. Does nothing for other numbers.
  static void AddListener(const std::string& type, int32_t numArgs, const engine::ScriptFunction& f);
  static void AddListener(const std::string& type, int32_t numArgs, const engine::ScriptFunction& f,
                          const engine::ScriptTable& self);
  // Calls `f` only for the next broadcast of the event, with at most three arguments. Such a listener can't
  // be removed.
  static void AddListenerOnce(const std::string& type, int32_t numArgs, const engine::ScriptFunction& f);
  static void RemoveListener(const std::string& type, const engine::ScriptFunction& f);
  static void RemoveListenersByReceiver(const engine::ScriptTable& o);

 private:
  // Adds a listener. Returns false if its function already listens to this event.
  static bool AddListenerContext(const std::string& type, ListenerContext context);
  static const ListenerContext* GetListenerContext(const std::string& type, const engine::ScriptFunction& f);

  static inline std::map<std::string, std::vector<ListenerContext>> listeners;
};

}  // namespace script_bridge
