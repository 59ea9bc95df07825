/*
 * Ties a component to a Lua table of its own. OnCreated builds that table, and the callbacks then
 * go through Call, which looks up the function by its name and passes the table first. The lookup
 * follows `__index`, so functions come from the shared table or module while the fields of each
 * component stay separate.
 */
#include "engine/lua/ScriptBehaviour.h"

#include "engine/World.h"
#include "engine/lua/LuaState.h"

namespace engine {

void ScriptBehaviour::Describe(TypeBuilder<ScriptBehaviour>& type) {
  using Self = ScriptBehaviour;
  type.In("Engine").Base<Component>().Fields<&Self::script_>();
  type.Property("table", &Self::GetTable);
  type.Methods<&Self::OnEnabled, &Self::OnDisabled>();
}

void ScriptBehaviour::OnCreated() {
  LuaState* const state = LuaState::current;
  if (!state) throw std::logic_error(Format("There is no script runtime for '{0}'", script_));
  Value shared = state->Get(script_);
  // A global table wins; `require` is asked only when there is none of that name.
  if (!shared.Find<ScriptTable>()) {
    const Value name = Value::Of(script_);
    shared = state->FindFunction("require").CallOne({&name, 1});
  }
  const ScriptTable metatable = state->NewTable();
  metatable->Set("__index", Value::Of(shared.As<ScriptTable>()));
  table_ = state->NewTable();
  table_->Set("component", Value::Of(this));
  const Value arguments[] = {Value::Of(table_), Value::Of(metatable)};
  state->FindFunction("setmetatable")(arguments);
  // Comes last, so that the script's function already finds `component` and the shared members.
  Call("OnCreated");
}

void ScriptBehaviour::OnFrame() {
  Call("OnFrame", Value::Of(Service<World>().GetTime().delta));
}

void ScriptBehaviour::OnLateFrame() {
  Call("OnLateFrame", Value::Of(Service<World>().GetTime().delta));
}

void ScriptBehaviour::Call(std::string_view name, const Value& argument) {
  // `table_` is empty when the script could not be loaded or the runtime has closed.
  if (!table_) return;
  const Value function = table_->Get(name);
  if (function.IsNone()) return;
  const Value arguments[] = {Value::Of(table_), argument};
  function.As<ScriptFunction>()(arguments);
}

}  // namespace engine
