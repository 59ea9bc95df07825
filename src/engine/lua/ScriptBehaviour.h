// A component written in Lua. `script` names a global table or a module. The component gets a table of its
// own, which finds missing members in that table or module. The functions OnCreated, OnEnabled, OnStarted,
// OnFrame, OnLateFrame, OnDisabled and OnDestroyed are called with the component's table, those of each frame
// also with the seconds since the last frame. The table's member `component` is the component itself.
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
