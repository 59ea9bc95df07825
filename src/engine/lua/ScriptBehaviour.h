// A component written in Lua. `script` names a global table or a module; the component gets a table of its
// own that looks up what it lacks there. Functions of these names are called with that table, those of each
// frame with the seconds since the last one too: OnCreated, OnEnabled, OnStarted, OnFrame, OnLateFrame,
// OnDisabled, OnDestroyed. The component itself is the table's `component`; when it is being destroyed, that
// is gone.
#pragma once

#include "engine/SceneObject.h"

namespace engine {

class ScriptBehaviour final : public Component {
 public:
  static void Describe(TypeBuilder<ScriptBehaviour>& type);

  // Set before the component's object becomes active.
  void SetScript(std::string script) { script_ = std::move(script); }
  const ScriptTable& GetTable() const { return table_; }

  void OnCreated() override;
  void OnEnabled() override { Call("OnEnabled"); }
  void OnStarted() override { Call("OnStarted"); }
  void OnFrame() override;
  void OnLateFrame() override;
  void OnDisabled() override { Call("OnDisabled"); }
  void OnDestroyed() override { Call("OnDestroyed"); }

 private:
  void Call(std::string_view name, const Value& argument = {});

  std::string script_;
  ScriptTable table_;
};

}  // namespace engine
