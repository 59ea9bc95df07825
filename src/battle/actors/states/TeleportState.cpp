#include "battle/actors/states/TeleportState.h"

#include "battle/fighters/CharacterQueries.h"
#include "core/FixedPointFields.h"
#include "core/MathHelper.h"
#include "core/UtilExRandom.h"

namespace battle {

void TeleportState::Describe(engine::TypeBuilder<TeleportState>& type) {
  using Self = TeleportState;
  type.Name("TeleportState").Base<CharacterBaseState>().Field("preTime", &Self::preTime);
  type.Field("postTime", &Self::postTime).Field("radiusToCenterMin", &Self::radiusToCenterMin);
  type.Field("radiusToCenterMax", &Self::radiusToCenterMax);
}

void TeleportState::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterBaseState::Init(fsm, param);
  target = FindLOpponent({}, {}, CharacterFindMode::Closest);
  teleportFinished = false;
}

bool TeleportState::PreAction(AIBehaviors& fsm) {
  const bool goesOn = CharacterBaseState::PreAction(fsm);
  if (!goesOn || !UtilEx::IsValid(target.Get())) return false;
  if (teleportFinished) return stateTime < preTime + postTime;
  if (stateTime >= preTime) Teleport();
  return true;
}

// One try; it waits out its time all the same.
void TeleportState::Teleport() {
  teleportFinished = true;
  constexpr int32_t MAX_CALC_COUNT = 10;
  const LFloat radius = UtilEx::RandomRange(radiusToCenterMin, radiusToCenterMax);
  const LVector3 direction = Lockstep::Math::MathHelper::LRandomForward();
  const LVector3 center = target->transform3D()->position();
  LVector3 place;
  if (!moveAgent() ||
      !VTCharacterMoveAgent::CalcValidPosition(center, radius, direction, MAX_CALC_COUNT, place)) {
    return;
  }
  moveAgent()->TeleportSimple(place);
  moveAgent()->LookAt(center);
}

}  // namespace battle
