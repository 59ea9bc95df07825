// What a character gathers in one life. The next one of the same pooled object begins with a new one of
// these.
#pragma once

#include <optional>

#include "lockstep/states/BlackboardMemory.h"
#include "math/LVector3.h"

namespace battle {

using Lockstep::Math::LFloat;
using Lockstep::Math::LVector3;

struct CharacterLife {
  float maxResilience = 0;
  float revertResilienceTime = 0;  // seconds towards the next refill
  bool inChangeResilienceState = false;
  bool canGoOnResilienceState = true;
  float resilienceChangeFactor = 0;
  bool locked = false;  // while the room or an effect holds it
  bool isHeldByRoom = false;
  int32_t freezes = 0;  // effects that hold it
  // On which layer the simulation finds it; none: that of its object.
  std::optional<int32_t> ownLayer;
  std::string fxClass;
  bool shadowAvaiable = true;
  std::optional<LVector3> initialPosition;
  LFloat movementSpeed;
  LFloat rotationSpeed;
  bool simulateMove = false;  // walks forward by itself
  BloackboardMemoryNoGC sharedData;
};

}  // namespace battle
