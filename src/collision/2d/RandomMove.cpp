/*
 * Steers its object towards a random target at constant speed. A new target is chosen at the
 * start, on arrival and when the timer runs out, and each frame handles these changes before it
 * moves the object.
 */
#include "collision/2d/RandomMove.h"

#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/World.h"

namespace collision {

void RandomMove::Describe(engine::TypeBuilder<RandomMove>& type) {
  using Self = RandomMove;
  type.Base<Component>();
  type.Fields<&Self::targetPos, &Self::halfworldSize, &Self::spd, &Self::updateInterval, &Self::isNeedRotate,
              &Self::rotateSpd>();
}

void RandomMove::OnStarted() {
  auto& random = engine::Service<engine::Random>();
  // Scales the public field itself, so a second call would multiply it again.
  spd *= random.Between(1.0f, 2.0f);
  rotateSpd *= random.Between(1.0f, 2.0f);
  UpdateTargetPos();
}

void RandomMove::UpdateTargetPos() {
  auto& random = engine::Service<engine::Random>();
  targetPos.x = random.Between(-halfworldSize, halfworldSize);
  targetPos.y = 0;
  targetPos.z = random.Between(-halfworldSize, halfworldSize);
}

void RandomMove::OnFrame() {
  const float delta = engine::Service<engine::World>().GetTime().delta;
  engine::Transform& transform = GetTransform();
  timer_ += delta;
  if (timer_ > updateInterval) {
    timer_ = 0;
    UpdateTargetPos();
  }
  // Arrival means being within one unit. It leaves the timer running, so the next target may be
  // replaced sooner than updateInterval.
  if ((targetPos - transform.GetPosition()).SquaredLength() < 1) UpdateTargetPos();
  if (isNeedRotate) {
    // Sets the x and z angles to 0.
    transform.SetLocalEulerAngles({0, transform.GetLocalEulerAngles().y + delta * rotateSpd, 0});
  }
  const engine::Vector3 way = targetPos - transform.GetPosition();
  transform.SetPosition(transform.GetPosition() + way.Normalized() * delta * spd);
}

}  // namespace collision
