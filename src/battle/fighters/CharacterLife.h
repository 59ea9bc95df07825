// State of a pooled character that is reset before the character is reused, see `Character::Renew`.
#pragma once

#include <optional>

#include "lockstep/states/BlackboardMemory.h"
#include "math/LVector3.h"

namespace battle {

using Lockstep::Math::LFloat;
using Lockstep::Math::LVector3;

struct CharacterLife {
  float maxResilience = 0;
  float revertResilienceTime = 0;  // seconds counted towards the next refill of resilience
  bool inChangeResilienceState = false;
  bool canGoOnResilienceState = true;
  float resilienceChangeFactor = 0;
  bool locked = false;  // the room or a status effect keeps the character idle
  bool isHeldByRoom = false;
  int32_t freezeCount = 0;  // number of status effects that lock the character

  // The layer on which the simulation finds the character; empty: that of its scene object.
  std::optional<int32_t> ownLayer;
  std::string fxClass;
  bool shadowAvaiable = true;
  std::optional<LVector3> initialPosition;
  LFloat movementSpeed;
  LFloat rotationSpeed;
  bool simulateMove = false;  // moves forward in each tick at `movementSpeed`
  BloackboardMemoryNoGC sharedData;
};

}  // namespace battle
