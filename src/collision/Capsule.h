// All points within a radius of a line from a() to b().
#pragma once

#include "collision/BaseShape.h"

namespace Lockstep::Collision {

class Capsule final : public BaseShape {
 public:
  static constexpr EColType Kind = EColType::Capsule;

  // `hDir` goes from the centre to the end a().
  Capsule(const LVector3& center, const LVector3& hDir, LFloat radius)
      : BaseShape(Kind), c(center), r(radius), hLen_(hDir.magnitude()), hDir_(hDir) {}

  LVector3 a() const { return c + hDir_; }
  LVector3 b() const { return c - hDir_; }

  LVector3 hDir() const { return hDir_; }
  void hDir(const LVector3& value) {
    hDir_ = value;
    hLen_ = value.magnitude();
  }
  LFloat hLen() const { return hLen_; }
  void hLen(LFloat value) {
    hLen_ = value;
    hDir_ = value * hDir_.normalized();
  }

  LFloat GetBoundsSphereRadius() const { return hLen_ + r; }
  LVector3 GetBoundSphereCenter() const { return c; }
  BoundSphere GetBoundSphere() const override { return {c, GetBoundsSphereRadius()}; }
  void UpdatePosition(const LVector3& targetPos) override { c = targetPos; }
  void UpdateRotation(const LVector3& /*forward*/, const LVector3& up) override { hDir_ = up * hLen_; }

  LVector3 c;
  LFloat r;

 private:
  LFloat hLen_;
  LVector3 hDir_;
};

}  // namespace Lockstep::Collision
