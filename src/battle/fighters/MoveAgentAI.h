// A move agent that places a target object for a separate steering component to follow. Scripts teleport
// characters through it.
#pragma once

#include "battle/fighters/CharacterMoveAgent.h"

namespace battle {

// Placeholder for the steering component that templates may hold; it does nothing.
class RichAIEx final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<RichAIEx>& type) { type.Base<Component>(); }
};

class MoveAgentAI final : public CharacterMoveAgent {
 public:
  static void Describe(engine::TypeBuilder<MoveAgentAI>& type);

  // Null for an agent without a parent; MoveTo then does nothing.
  engine::Transform* richAiTarget() const { return target_.Get(); }

  // Ignores the speeds: the steering has its own.
  void MoveTo(Vector3 target, float moveSpeed, float rotationSpeed,
              MoveToCompletedCallback callback) override;
  // Called by the steering.
  void OnTargetReached() { End(true); }
  void Stop() override;

  void OnCreated() override;

 private:
  void End(bool reached);

  engine::Ref<engine::Transform> target_;
  MoveToCompletedCallback onMoveToCompleted_;
};

}  // namespace battle
