// Moves a character's body on the ground plane. Where it would run into something solid it slides along it,
// or takes the free direction nearest to its way, or stays.
#pragma once

#include "collision/VTColliderProxy.h"

namespace battle {

using Lockstep::Collision::VTColliderProxy;
using Lockstep::Collision::VTTransform;

class SCharacterController final : public engine::Component {
 public:
  using LFloat = Lockstep::Math::LFloat;
  using LVector3 = Lockstep::Math::LVector3;

  // All characters stand at this height; others come only from placements and last until the next move.
  static constexpr LFloat groundY{true, 10};

  static void Describe(engine::TypeBuilder<SCharacterController>& type);

  VTTransform* transform3D() const { return transform_.Get(); }
  // The body, a capsule. May be none: then nothing stops the character.
  VTColliderProxy* colliderProxy() const { return body_.Get(); }

  void DoAwake();
  // Puts the character on the ground and its body into the collision world.
  void DoInit();

  void Move(LVector3 delMove);
  // Through everything.
  void MoveDirectly(LVector3 delMove);
  // After the character was placed somewhere.
  void RefreshColliderPos(const LVector3& pos);
  // Makes the body `scale` times as large as it was designed.
  void OverrideCollider(LFloat scale);

  void DumpBuffer(std::string& text) const;

  void OnCreated() override { DoAwake(); }

 private:
  // How the last move was resolved, as the dumps number it.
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
  // Where to go instead of ahead; false when the move stands.
  bool DoSweepTest(const LVector3& oldPos, const LVector3& way);
  // Of the obstacle's surface; false when it is of a kind that stops nobody.
  bool FindNormal(const VTColliderProxy& obstacle, const LVector3& oldPos, LVector3& normal) const;
  // Whether it stood in the obstacle before the move.
  bool WasInside(const VTColliderProxy& obstacle, const LVector3& oldPos);
  bool Fan(const LVector3& oldPos, const LVector3& direction, LFloat distance);
  void PlaceBody(const LVector3& pos) { body_->UpdatePosition(pos, !touchesTrigger_); }
  bool IsFreeAt(const LVector3& pos);

  engine::Ref<VTTransform> transform_;
  engine::Ref<VTColliderProxy> body_;
  // The body as it was made, for each life to begin with.
  std::vector<Lockstep::Collision::ColliderInfo> designed_;

  // Of the last move.
  std::vector<engine::Ref<VTColliderProxy>> near_;
  LVector3 curPos_;
  LVector3 finalPos_;
  Outcome outcome_{};
  // The collision world then takes the body for one that moved by itself, so that the trigger hears of it.
  bool touchesTrigger_ = false;
};

}  // namespace battle
