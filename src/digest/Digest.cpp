/*
 * Generates the operands of the digests from a 64-bit state, so a seed fixes the whole sequence.
 * Each draw advances that state: adding, removing or reordering one changes the operands after it,
 * and with them the hash.
 */
#include "digest/Digest.h"

#include <limits>

namespace digest {

using namespace Lockstep::Math;

// SplitMix64. Only the returned copy is mixed, while the state grows by an odd constant and so
// passes through all 2^64 values before it repeats.
uint64_t Operands::Next() {
  state_ += 0x9E3779B97F4A7C15;
  uint64_t mixed = (state_ ^ state_ >> 30) * 0xBF58476D1CE4E5B9;
  mixed = (mixed ^ mixed >> 27) * 0x94D049BB133111EB;
  return mixed ^ mixed >> 31;
}

int64_t Operands::Whole() {
  constexpr int64_t kMin = std::numeric_limits<int64_t>::min();
  constexpr int64_t kMax = std::numeric_limits<int64_t>::max();
  constexpr int64_t kEdges[] = {0,
                                1,
                                -1,
                                2,
                                4999,
                                5000,
                                5001,
                                -5000,
                                -5001,
                                9999,
                                10000,
                                10001,
                                -9999,
                                -10000,
                                -10001,
                                15708,
                                -15708,
                                31416,
                                62832,
                                -62832,
                                3600000,
                                2147483647,
                                2147483648,
                                -2147483648,
                                -2147483649,
                                4294967296,
                                kMax / 10000,
                                kMin / 10000,
                                kMax / 10000 + 1,
                                kMax,
                                kMax - 1,
                                kMin,
                                kMin + 1};
  const uint64_t draw = Next();
  // The low two bits pick an edge value in a quarter of the draws. The index uses higher bits, so
  // it doesn't depend on that choice.
  if (draw % 4 == 0) return kEdges[(draw >> 8) % std::size(kEdges)];
  // The arithmetic shift by 0 to 63 bits spreads the magnitudes: 0 keeps the full range, 63 leaves
  // 0 or -1.
  return static_cast<int64_t>(Next()) >> (draw >> 8) % 64;
}

LFloat Operands::Usual() {
  return LFloat::FromRaw(static_cast<int64_t>(Next() % 2000001) - 1000000);
}

size_t Operands::Index(size_t count) {
  // The sum is 0 to 2000000, so `count` must be from 1 to 2000001 for every index to be reachable.
  return static_cast<size_t>(Usual()._val + 1000000) % count;
}

LVector2 Operands::Vector2(bool usual) {
  LVector2 v;
  for (int i = 0; i < 2; ++i) v[i] = Number(usual);
  return v;
}

LVector3 Operands::Vector3(bool usual) {
  LVector3 v;
  for (int i = 0; i < 3; ++i) v[i] = Number(usual);
  return v;
}

LQuaternion Operands::Rotation(bool usual) {
  LQuaternion q;
  for (int i = 0; i < 4; ++i) q[i] = Number(usual);
  if (usual) q.Normalize();
  return q;
}

}  // namespace digest
