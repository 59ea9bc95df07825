/*
 * Writes one error line for a failed part of a tick, and the component overload first builds the
 * name from the type and scene object.
 */
#include "lockstep/loop/StepGuard.h"

#include "engine/SceneObject.h"
#include "engine/base/Log.h"
#include "lockstep/loop/LockstepManager.h"

namespace battle {

void LogStepError(std::string_view who, const std::exception& error) {
  // Without a manager the line says frame 0.
  const int32_t frameID = LockstepManager::Instance ? LockstepManager::Instance->frameID : 0;
  engine::Log::Error("Frame {0}: {1}: {2}", frameID, who, error.what());
}

void LogStepError(const engine::Component& who, const std::exception& error) {
  LogStepError(engine::Format("{0} on [{1}]", who.GetType().GetName(), who.GetSceneObject().GetName()),
               error);
}

}  // namespace battle
