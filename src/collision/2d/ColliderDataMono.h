// Describes an object's 2D collider in a scene.
#pragma once

#include <optional>

#include "core/FixedPointFields.h"
#include "engine/Component.h"

namespace Lockstep::Collision2D {

using Math::LFloat;
using Math::LVector2;

struct ColliderData {
  static void Describe(engine::TypeBuilder<ColliderData>& type);
  bool operator==(const ColliderData&) const = default;

  LFloat y;
  LVector2 pos;
  LFloat high;
  LVector2 up;
  // Above 0 the collider is a circle; otherwise a box of the full size `size`, turned counter-clockwise by
  // `deg`.
  LFloat radius;
  LVector2 size;
  LFloat deg;
  bool isTrigger = false;
  bool isStatic = false;
};

class ColliderDataMono final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ColliderDataMono>& type);

  std::optional<ColliderData> colliderData;
};

}  // namespace Lockstep::Collision2D
