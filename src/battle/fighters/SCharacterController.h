// Moves a character's body on the ground plane. If something solid is in the way, the body slides along it,
// takes the nearest free direction, or stays where it is.
#pragma once

#include "collision/VTColliderProxy.h"

namespace battle {

using Lockstep::Collision::VTColliderProxy;
using Lockstep::Collision::VTTransform;

class SCharacterController final : public engine::Component {
 public:
  using LFloat = Lockstep::Math::LFloat;
  using LVector3 = Lockstep::Math::LVector3;

  // World height at which all characters stand. A character that is placed higher or lower returns to it with
  // its next move.
  static constexpr LFloat groundY{true, 10};

  static void Describe(engine::TypeBuilder<SCharacterController>& type);

  VTTransform* transform3D() const { return transform_.Get(); }
  // The body, a capsule. Without one, nothing stops the character.
  VTColliderProxy* colliderProxy() const { return body_.Get(); }

  void DoAwake();
  // Puts the character on the ground and its body into the collision world.
  void DoInit();

  void Move(LVector3 delMove);
  // Moves without collisions.
  void MoveDirectly(LVector3 delMove);
  // Moves the body to `pos`, the position at which the character was placed.
  void RefreshColliderPos(const LVector3& pos);
  // Makes the body `scale` times as large as it was designed.
  void OverrideCollider(LFloat scale);

  void DumpBuffer(std::string& text) const;

  void OnCreated() override { DoAwake(); }

 private:
  // How the last move ended when the body met obstacles. State dumps contain these numbers.
  enum class Outcome : int32_t {
    Free = 1,
    Ignored = 4,
    Slid = 5,
    Turned = 6,
    TurnedOther = 8,
    Back = 10,
    Stuck = 11
  };

  // The first solid thing that the body touches.
  VTColliderProxy* FindObstacle();
  // Resolves a collision by setting `curPos_`; false when the move needs no correction.
  bool DoSweepTest(const LVector3& oldPos, const LVector3& way);
  // Sets `normal` to the normal of the obstacle's surface. False for shapes that don't stop characters.
  bool FindNormal(const VTColliderProxy& obstacle, const LVector3& oldPos, LVector3& normal) const;
  // Whether the body overlapped the obstacle before the move.
  bool WasInside(const VTColliderProxy& obstacle, const LVector3& oldPos);
  bool Fan(const LVector3& oldPos, const LVector3& direction, LFloat distance);
  void PlaceBody(const LVector3& pos) { body_->UpdatePosition(pos, !touchesTrigger_); }
  bool IsFreeAt(const LVector3& pos);

  engine::Ref<VTTransform> transform_;
  engine::Ref<VTColliderProxy> body_;
  // The body's shapes as designers set them. Attacks may scale the body.
  std::vector<Lockstep::Collision::ColliderInfo> designed_;

  // State of the last move.
  std::vector<engine::Ref<VTColliderProxy>> near_;
  LVector3 curPos_;
  LVector3 finalPos_;
  Outcome outcome_{};
  // The move met a trigger. The body is then marked as moved, so that the trigger reports it.
  bool touchesTrigger_ = false;
};

}  // namespace battle
