/*
 * Advances a body by one step of gravity, floor contact and friction, and puts it to sleep once it
 * is slow enough.
 */
#include "collision/2d/CRigidbody.h"

namespace Lockstep::Logic {

void CRigidbody::DoUpdate(LFloat deltaTime) {
  if (!isEnable) return;
  const LVector3 cur = transform2D->Pos3();
  if (!TestOnFloor(cur)) {
    isSleep = false;
  } else if (isSleep) {
    return;
  }
  if (!isOnFloor) Speed.y = LMath::Max(MinYSpd, Speed.y - deltaTime * G);

  LVector3 next = cur + Speed * deltaTime;
  isOnFloor = TestOnFloor(cur);
  if (isOnFloor) {
    if (Speed.y <= LFloat::zero) Speed.y = next.y = LFloat::zero;
    // With steps of 0.1 s friction takes 2 off the speed: 5 becomes 3, then 1, then 0.
    const LFloat slide = LMath::Max(Speed.magnitude() - deltaTime * FloorFriction, LFloat::zero);
    Speed = Speed.normalized() * slide;
    if (slide < MinSleepSpeed) isSleep = true;
  }
  transform2D->Pos3(next);
}

}  // namespace Lockstep::Logic
