// The inputs by which a client tells all others how its player charges an attack.
#pragma once

#include <cstdint>

namespace battle {

constexpr int32_t kChargeBegin = 10001;
constexpr int32_t kChargeDirection = 10002;

}  // namespace battle
