// Lets scripts make a callback of a certain type from a script function. They may add a table, which the
// function then gets as first argument.
#pragma once

#include "engine/TypeBuilder.h"

namespace script_slots {

template <class Callable, class Owner>
void AddCallable(engine::TypeBuilder<Owner>& type, const char* name) {
  using Function = const engine::ScriptFunction&;
  using Table = const engine::ScriptTable&;
  type.StaticMethod(name, [](Function function) { return engine::Value::Of(function).As<Callable>(); });
  type.StaticMethod(name, [](Function function, Table self) {
    return engine::Value::Of(engine::MakeCallable(function, self)).As<Callable>();
  });
}

}  // namespace script_slots
