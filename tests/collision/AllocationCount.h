// Counts the memory allocations of the test program.
#pragma once

#include <cstdint>

namespace Lockstep::Collision {

uint64_t CountAllocations();

}  // namespace Lockstep::Collision
