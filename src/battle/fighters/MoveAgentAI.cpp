#include "battle/fighters/MoveAgentAI.h"

#include "engine/World.h"

namespace battle {

void MoveAgentAI::Describe(engine::TypeBuilder<MoveAgentAI>& type) {
  type.Base<CharacterMoveAgent>();
}

void MoveAgentAI::OnCreated() {
  CharacterMoveAgent::OnCreated();
  // Create the object that marks the goal of MoveTo, in the room's group for these objects. Search the whole
  // tree for the group, as it isn't a parent of this object.
  engine::Transform* parent = GetTransform().GetRoot().FindInTree("RichAITargetGroup");
  if (!parent) parent = GetTransform().GetParent();
  if (!parent) return;
  target_ = &engine::Service<engine::World>()
                 .CreateObject(GetSceneObject().GetName() + " target", parent)
                 .GetTransform();
}

void MoveAgentAI::MoveTo(Vector3 target, float, float, MoveToCompletedCallback callback) {
  if (!target_) return;
  target_->SetPosition(target);
  onMoveToCompleted_ = std::move(callback);
}

void MoveAgentAI::Stop() {
  CharacterMoveAgent::Stop();
  End(false);
}

void MoveAgentAI::End(bool reached) {
  if (const auto callback = std::exchange(onMoveToCompleted_, nullptr)) callback(reached);
}

}  // namespace battle
