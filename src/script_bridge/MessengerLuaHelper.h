// Lets scripts broadcast events and listen to them. Records each subscription, so that duplicates are
// rejected and listeners can be removed one by one or for a whole receiver.
#pragma once

#include <map>
#include <variant>

#include "core/Messenger.h"

namespace script_bridge {

class MessengerLuaHelper {
 public:
  using Any = engine::Value;
  // The Messenger callback for a script function, by number of arguments.
  using Bridge = std::variant<core::Callback<>, core::Callback<Any>, core::Callback<Any, Any>,
                              core::Callback<Any, Any, Any>, core::Callback<Any, Any, Any, Any>>;
  struct ListenerContext {
    engine::ScriptFunction function;
    Bridge callback;
    int32_t numArgs = 0;
    engine::ScriptTable obj;  // the receiver, passed as first argument; may be null
  };

  static void Describe(engine::TypeBuilder<MessengerLuaHelper>& type);

  // `numArgs` is at most 4, or 3 with a receiver, which is passed first. Does nothing for other numbers.
  static void AddListener(const std::string& type, int32_t numArgs, const engine::ScriptFunction& f);
  static void AddListener(const std::string& type, int32_t numArgs, const engine::ScriptFunction& f,
                          const engine::ScriptTable& self);
  // Listens to the next broadcast only, with up to three arguments. Not recorded, so it can't be removed.
  static void AddListenerOnce(const std::string& type, int32_t numArgs, const engine::ScriptFunction& f);
  static void RemoveListener(const std::string& type, const engine::ScriptFunction& f);
  static void RemoveListenersByReceiver(const engine::ScriptTable& o);

 private:
  // Returns false if the function already listens to that event.
  static bool AddListenerContext(const std::string& type, ListenerContext context);
  static const ListenerContext* GetListenerContext(const std::string& type, const engine::ScriptFunction& f);

  static inline std::map<std::string, std::vector<ListenerContext>> listeners;
};

}  // namespace script_bridge
