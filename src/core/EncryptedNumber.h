// Numbers that are never stored in plain form in memory: each assignment encrypts them with a new key. Keys
// come from the engine's random generator, so this doesn't affect the simulation's.
#pragma once

#include <bit>
#include <functional>

#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/Value.h"
#include "engine/base/Format.h"

namespace core {

// XORs the bits with a key, which restores the value exactly.
template <class T, class Bits>
class EncryptedNumber {
  static_assert(sizeof(T) == sizeof(Bits));

 public:
  constexpr EncryptedNumber() = default;
  EncryptedNumber(T plain) : key_(NewKey()), val_(std::bit_cast<Bits>(plain) ^ key_) {}
  operator T() const { return std::bit_cast<T>(static_cast<Bits>(val_ ^ key_)); }

  template <class U>
  EncryptedNumber& operator+=(U other) {
    return *this = static_cast<T>(T(*this) + other);
  }
  template <class U>
  EncryptedNumber& operator-=(U other) {
    return *this = static_cast<T>(T(*this) - other);
  }
  template <class U>
  EncryptedNumber& operator*=(U other) {
    return *this = static_cast<T>(T(*this) * other);
  }
  template <class U>
  EncryptedNumber& operator/=(U other) {
    return *this = static_cast<T>(T(*this) / other);
  }
  EncryptedNumber& operator++() { return *this += 1; }
  EncryptedNumber& operator--() { return *this -= 1; }

  Bits Key() const { return key_; }
  Bits Masked() const { return val_; }

 private:
  static Bits NewKey() {
    return static_cast<Bits>(engine::Service<engine::Random>().Between(10, 99999)) * kSpread;
  }
  // Spreads the key over all bits; a small one would leave the upper bits of a floating-point number
  // unchanged.
  static constexpr Bits kSpread = std::is_integral_v<T> ? 1 : static_cast<Bits>(0x9E3779B97F4A7C15u);

  Bits key_ = 0;
  Bits val_ = 0;
};

using EncryptedInt = EncryptedNumber<int32_t, uint32_t>;
using EncryptedFloat = EncryptedNumber<float, uint32_t>;
using EncryptedDouble = EncryptedNumber<double, uint64_t>;

template <class T, class Bits>
std::string ToText(const EncryptedNumber<T, Bits>& value) {
  return engine::Format("{0}", static_cast<T>(value));
}

}  // namespace core

template <class T, class Bits>
struct std::hash<core::EncryptedNumber<T, Bits>> {
  size_t operator()(const core::EncryptedNumber<T, Bits>& value) const {
    return std::hash<T>()(static_cast<T>(value));
  }
};

// Scripts get the plain number.
template <class T, class Bits>
struct engine::ValueTraits<core::EncryptedNumber<T, Bits>> : engine::ValueTraits<T> {};
