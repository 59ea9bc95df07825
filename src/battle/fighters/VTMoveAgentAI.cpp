/*
 * Runs the base class's displacements and path following side by side: each tick the movers step
 * first, and the follower then walks on from there.
 */
#include "battle/fighters/VTMoveAgentAI.h"

namespace battle {

void VTMoveAgentAI::Describe(engine::TypeBuilder<VTMoveAgentAI>& type) {
  type.Base<VTCharacterMoveAgent>();
}

void VTMoveAgentAI::DoUpdate(LFloat deltaTime) {
  VTCharacterMoveAgent::DoUpdate(deltaTime);
  follower_.DoUpdate(deltaTime);
}

void VTMoveAgentAI::MoveTo(const LVector3& target, LFloat moveSpeed, LFloat rotationSpeed,
                           MoveToCompletedCallback callback) {
  // Only zero or not matters here; the speed itself isn't passed to the follower.
  body_.turns = rotationSpeed != LFloat::zero;
  follower_.MoveTo(target, moveSpeed, std::move(callback));
}

void VTMoveAgentAI::Stop() {
  VTCharacterMoveAgent::Stop();
  follower_.Stop();
}

void VTMoveAgentAI::DumpBuffer(std::string& text) {
  follower_.DumpBuffer(text);
  VTCharacterMoveAgent::DumpBuffer(text);
}

}  // namespace battle
