// Registers the type Matrix, so that scripts can convert points between an object's own space and the world.
#pragma once

#include "engine/TypeBuilder.h"

namespace engine {

void DescribeType(TypeBuilder<Matrix>& type);

}  // namespace engine
