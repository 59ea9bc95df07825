// A hash over the results of a long, fixed calculation. Every build of the simulation must print the same
// one.
#pragma once

#include <bit>
#include <concepts>
#include <cstdint>
#include <string_view>

#include "math/LAxis.h"
#include "math/LQuaternion.h"
#include "math/LVectorInt.h"

namespace digest {

class Digest {
 public:
  template <class... T>
  void Add(const T&... values) {
    (Mix(values), ...);
  }
  uint64_t Value() const { return hash_; }

 private:
  void Mix(std::integral auto value) {
    hash_ = (hash_ ^ static_cast<uint64_t>(value)) * 0x9E3779B97F4A7C15;
    hash_ ^= hash_ >> 32;
  }
  void Mix(float value) { Mix(std::bit_cast<uint32_t>(value)); }
  void Mix(double value) { Mix(std::bit_cast<uint64_t>(value)); }
  void Mix(std::string_view text) {
    for (char c : text) Mix(static_cast<unsigned char>(c));
  }
  void Mix(Lockstep::Math::LFloat v) { Mix(v._val); }
  void Mix(const Lockstep::Math::LVector2& v) { Add(v.x, v.y); }
  void Mix(const Lockstep::Math::LVector3& v) { Add(v.x, v.y, v.z); }
  void Mix(const Lockstep::Math::LQuaternion& v) { Add(v.x, v.y, v.z, v.w); }
  void Mix(const Lockstep::Math::LVector2Int& v) { Add(v.x, v.y); }
  void Mix(const Lockstep::Math::LVector3Int& v) { Add(v.x, v.y, v.z); }
  void Mix(const Lockstep::Math::LMatrix33& v) {
    for (int i = 0; i < 9; ++i) Mix(v[i]);
  }

  uint64_t hash_ = 0;
};

// A fixed sequence of operands: raw values of all magnitudes, and often the extreme ones.
class Operands {
 public:
  explicit Operands(uint64_t seed) : state_(seed) {}

  int64_t Whole();
  Lockstep::Math::LFloat Any() { return Lockstep::Math::LFloat::FromRaw(Whole()); }
  // Values that are common in battles: -100 to 100.
  Lockstep::Math::LFloat Usual();
  Lockstep::Math::LFloat Number(bool usual) { return usual ? Usual() : Any(); }
  // The next pseudo-random index, from 0 to count - 1.
  size_t Index(size_t count);

  // `usual` limits components to -100..100. They are generated one by one: compilers may reorder arguments.
  Lockstep::Math::LVector2 Vector2(bool usual);
  Lockstep::Math::LVector3 Vector3(bool usual);
  Lockstep::Math::LQuaternion Rotation(bool usual);

 private:
  uint64_t Next();

  uint64_t state_;
};

}  // namespace digest
