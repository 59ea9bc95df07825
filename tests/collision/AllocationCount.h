// How often this test program has asked for memory.
#pragma once

#include <cstdint>

namespace Lockstep::Collision {

uint64_t CountAllocations();

}  // namespace Lockstep::Collision
