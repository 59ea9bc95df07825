// Lets scripts broadcast events and listen to them. Each subscription is on record, so that it can be found
// by its function, refused when it is there already, and ended one by one or for a whole receiver.
#pragma once

#include <map>
#include <variant>

#include "core/Messenger.h"

namespace script_bridge {

class MessengerLuaHelper {
 public:
  using Any = engine::Value;
  // What stands on the event bus for a script function, by its number of arguments.
  using Bridge = std::variant<core::Callback<>, core::Callback<Any>, core::Callback<Any, Any>,
                              core::Callback<Any, Any, Any>, core::Callback<Any, Any, Any, Any>>;
  struct ListenerContext {
    engine::ScriptFunction function;
    Bridge callback;
    int32_t numArgs = 0;
    engine::ScriptTable obj;  // the receiver, or none
  };

  static void Describe(engine::TypeBuilder<MessengerLuaHelper>& type);

  // Up to four arguments to listen for, three with a receiver, which comes first. Another number does
  // nothing.
  static void AddListener(const std::string& type, int32_t numArgs, const engine::ScriptFunction& f);
  static void AddListener(const std::string& type, int32_t numArgs, const engine::ScriptFunction& f,
                          const engine::ScriptTable& self);
  // For the next broadcast only, with up to three arguments; not on record.
  static void AddListenerOnce(const std::string& type, int32_t numArgs, const engine::ScriptFunction& f);
  static void RemoveListener(const std::string& type, const engine::ScriptFunction& f);
  static void RemoveListenersByReceiver(const engine::ScriptTable& o);

 private:
  // Subscribes and records; false when the function listens to that event already.
  static bool AddListenerContext(const std::string& type, ListenerContext context);
  static const ListenerContext* GetListenerContext(const std::string& type, const engine::ScriptFunction& f);

  static inline std::map<std::string, std::vector<ListenerContext>> listeners;
};

}  // namespace script_bridge
