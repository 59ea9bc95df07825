// Unused: the program hashes with the standard library.
// 32-bit hash codes that are the same on every device.
#pragma once

#include <string_view>

#include "math/LVector2.h"
#include "math/LVector3.h"
#include "math/LookupTables.h"

namespace Lockstep::Util::HashCodeExtension {

using Lockstep::Math::LFloat;
using Lockstep::Math::LVector2;
using Lockstep::Math::LVector3;

template <class Int>
requires std::is_integral_v<Int>
constexpr int32_t GetHash(Int value) {
  return static_cast<int32_t>(value);
}

constexpr int32_t GetHash(std::string_view text) {
  uint32_t hash = 2166136261u;
  for (const char c : text) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619u;
  return text.empty() ? 0 : static_cast<int32_t>(hash);
}

inline int32_t GetHash(LFloat value) {
  return Lockstep::Math::PrimerLUT::GetPrimer(value._val);
}

// The components' hash codes are primes below 10000, so the sums can't overflow.
inline int32_t GetHash(const LVector2& value) {
  return GetHash(value.x) + GetHash(value.y) * 17;
}
inline int32_t GetHash(const LVector3& value) {
  return GetHash(value.x) + GetHash(value.y) * 31 + GetHash(value.z) * 37;
}

}  // namespace Lockstep::Util::HashCodeExtension
