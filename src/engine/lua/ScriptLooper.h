// Lets scripts take part in the frame loop without a component of their own:
//   looper.Update:Add(view.OnUpdate, view)      -- called as view:OnUpdate(seconds)
//   looper.Update:Remove(view.OnUpdate, view)
#pragma once

#include "engine/SceneObject.h"

namespace engine {

// Script functions in the order they were added. An error of one is logged and doesn't stop the others.
class ScriptEvent {
 public:
  static void Describe(TypeBuilder<ScriptEvent>& type);

  // With a table, the function gets it as its first argument.
  void Add(const ScriptFunction& function, const ScriptTable& self);
  void Remove(const ScriptFunction& function, const ScriptTable& self);
  // Functions that are added or removed during a call take effect from the next call on.
  void Call(double seconds) const { listeners_(seconds); }

 private:
  Event<double> listeners_;
};

class ScriptLooper final : public Component {
 public:
  static void Describe(TypeBuilder<ScriptLooper>& type);

  void OnFixedStep() override;
  void OnFrame() override;
  void OnLateFrame() override;

 private:
  // Shared, as scripts may hold these events longer than the component lives.
  const std::shared_ptr<ScriptEvent> fixed_ = std::make_shared<ScriptEvent>();
  const std::shared_ptr<ScriptEvent> frame_ = std::make_shared<ScriptEvent>();
  const std::shared_ptr<ScriptEvent> late_ = std::make_shared<ScriptEvent>();
};

}  // namespace engine
