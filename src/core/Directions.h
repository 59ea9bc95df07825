// Flattens directions onto the ground, and turns them about the world's up axis.
#pragma once

#include "engine/base/Geometry.h"
#include "math/LVector3.h"

namespace CommonExtern {

using Lockstep::Math::LFloat;
using Lockstep::Math::LVector3;

LVector3 ClearY(const LVector3& vec);
engine::Vector3 ClearY(engine::Vector3 vec);
// Returns forward if the vector has no horizontal part.
LVector3 ClearYAndNormalize(const LVector3& vec);
engine::Vector3 ClearYAndNormalize(engine::Vector3 vec);
// Rotates about the world's up axis; angles in degrees.
LVector3 RotateByUp(const LVector3& vec, LFloat angle);
engine::Vector3 RotateByUp(engine::Vector3 vec, float angle);

}  // namespace CommonExtern
