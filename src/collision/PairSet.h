// Sets of pairs of objects that touch, and their keys made of both ids.
#pragma once

#include "collision/SlotTable.h"

namespace Lockstep::Collision {

struct Nothing {};
using PairSet = SlotTable<int64_t, Nothing>;

constexpr int64_t PairKey(int32_t first, int32_t second) {
  return (int64_t{first} << 32) + second;
}
constexpr int32_t FirstOf(int64_t key) {
  return static_cast<int32_t>(key >> 32);
}
constexpr int32_t SecondOf(int64_t key) {
  return static_cast<int32_t>(key);
}

}  // namespace Lockstep::Collision
