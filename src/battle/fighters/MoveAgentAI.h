// Hands its goal to whatever steers the object: an object to run after. Scripts teleport characters through
// it.
#pragma once

#include "battle/fighters/CharacterMoveAgent.h"

namespace battle {

// Where a steering of the program's own would sit; this program has none.
class RichAIEx final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<RichAIEx>& type) { type.Base<Component>(); }
};

class MoveAgentAI final : public CharacterMoveAgent {
 public:
  static void Describe(engine::TypeBuilder<MoveAgentAI>& type);

  // None for an agent without a parent, which then goes nowhere.
  engine::Transform* richAiTarget() const { return target_.Get(); }

  // Speeds are the steering's own matter.
  void MoveTo(Vector3 target, float moveSpeed, float rotationSpeed,
              MoveToCompletedCallback callback) override;
  // From the steering.
  void OnTargetReached() { End(true); }
  void Stop() override;

  void OnCreated() override;

 private:
  void End(bool reached);

  engine::Ref<engine::Transform> target_;
  MoveToCompletedCallback onMoveToCompleted_;
};

}  // namespace battle
