// Registers the float vector types, so that fields, messages and scripts can use them.
#pragma once

#include "engine/TypeBuilder.h"

namespace engine {

void DescribeType(TypeBuilder<Vector2>& type);
void DescribeType(TypeBuilder<Vector3>& type);
void DescribeType(TypeBuilder<Vector4>& type);
void DescribeType(TypeBuilder<Quaternion>& type);
void DescribeType(TypeBuilder<Color>& type);
void DescribeType(TypeBuilder<Rect>& type);

void RegisterGeometry();

}  // namespace engine
