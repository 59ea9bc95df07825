// Base classes of components that higher layers implement and a simulated object looks up on itself.
#pragma once

#include "engine/scene/physics/EngineCollider.h"
#include "engine/scene/rendering/Renderer.h"
#include "math/LFloat.h"

namespace battle {

using engine::EngineCollider;
using engine::Renderer;

// Applies the object's hits. Updated before the state machine.
class AttackController : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AttackController>& type);
  virtual void Reset() = 0;
  virtual void DoAwake() = 0;
  virtual void DoUpdate(Lockstep::Math::LFloat deltaTime) = 0;
};

// An effect or sound that a state started on the object and that may outlast the state.
class GlobalAction {
 public:
  virtual ~GlobalAction() = default;
  virtual const std::string& GetActionName() const = 0;
  virtual void Stop() = 0;
};

}  // namespace battle
