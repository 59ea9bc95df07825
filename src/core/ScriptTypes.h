// Registers the types of this layer and the fixed-point numbers, for content and for scripts.
#pragma once

#include "engine/TypeBuilder.h"
#include "math/LQuaternion.h"

namespace Lockstep::Math {

void DescribeType(engine::TypeBuilder<LFloat>& type);
void DescribeType(engine::TypeBuilder<LVector2>& type);
void DescribeType(engine::TypeBuilder<LVector3>& type);
void DescribeType(engine::TypeBuilder<LQuaternion>& type);

}  // namespace Lockstep::Math

namespace core {

void RegisterScriptTypes();

}  // namespace core
