#include "battle/combat/HitWindow.h"

namespace battle::HitWindow {

void Start(AttackInfo& info, CharacterAttackController& controller) {
  if (info.executing) return;
  if (controller.transform3D()) info.characterPosOnStart = controller.transform3D()->position();
  controller.BeginAttack(info);
  info.executing = true;
}

void Stop(AttackInfo& info, CharacterAttackController& controller) {
  info.endsNextTick = false;
  if (!std::exchange(info.executing, false)) return;
  controller.EndAttack(info);
}

void Reset(AttackInfo& info) {
  info.loopedTimes = 0;
  info.begunTimes = 0;
  info.executing = false;
  info.endsNextTick = false;
}

}  // namespace battle::HitWindow
