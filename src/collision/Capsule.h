// All points within a radius of a line from a() to b().
#pragma once

#include "collision/BaseShape.h"

namespace Lockstep::Collision {

class Capsule final : public BaseShape {
 public:
  static constexpr EColType Kind = EColType::Capsule;

  // `hDir` goes from the centre to the end a().
  Capsule(const LVector3& centre, const LVector3& hDir, LFloat radius)
      : BaseShape(Kind), c(centre), r(radius), _hLen(hDir.magnitude()), _hDir(hDir) {}

  LVector3 a() const { return c + _hDir; }
  LVector3 b() const { return c - _hDir; }

  LVector3 hDir() const { return _hDir; }
  void hDir(const LVector3& value) {
    _hDir = value;
    _hLen = value.magnitude();
  }
  LFloat hLen() const { return _hLen; }
  void hLen(LFloat value) {
    _hLen = value;
    _hDir = value * _hDir.normalized();
  }

  LFloat GetBoundsSphereRadius() const { return _hLen + r; }
  LVector3 GetBoundSphereCenter() const { return c; }
  BoundSphere GetBoundSphere() const override { return {c, GetBoundsSphereRadius()}; }
  void UpdatePosition(const LVector3& targetPos) override { c = targetPos; }
  void UpdateRotation(const LVector3& /*forward*/, const LVector3& up) override { _hDir = up * _hLen; }

  LVector3 c;
  LFloat r;

 private:
  LFloat _hLen;
  LVector3 _hDir;
};

}  // namespace Lockstep::Collision
