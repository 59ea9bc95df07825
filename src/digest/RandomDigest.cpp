/*
 * Hashes two random generators with the same operands: the static one in UtilEx and a Random
 * object with its own seed. Each draw changes its generator, so the order of calls is part of the
 * result.
 */
#include "core/MathHelper.h"
#include "core/UtilExRandom.h"
#include "core/unused/Random.h"
#include "digest/Groups.h"

namespace digest {
namespace {

using namespace Lockstep::Math;

// One Add per call: as arguments of a single Add, the draws could happen in a different order on
// each compiler.
void Shared(Digest& digest, LFloat a, LFloat b) {
  const int32_t min = static_cast<int32_t>(a._val), max = static_cast<int32_t>(b._val);
  digest.Add(UtilEx::RandomRange(min, max));
  digest.Add(UtilEx::RandomRange(a, b));
  digest.Add(UtilEx::RandomValue());
  digest.Add(UtilEx::RandomRatio(a));
  digest.Add(UtilEx::TestRatio(a));
  digest.Add(MathHelper::LRandomForward());
  digest.Add(UtilEx::intSeed, UtilEx::rndCalls);
}

void Seeded(Digest& digest, Lockstep::Math::Random& random, LFloat a, LFloat b) {
  const int32_t min = static_cast<int32_t>(a._val), max = static_cast<int32_t>(b._val);
  digest.Add(random.Next(static_cast<uint32_t>(max)));
  digest.Add(random.Next(max));
  digest.Add(random.Range(min, max));
  // Only these bounds are sorted. The integer ones above are passed as they fall.
  digest.Add(random.Range(std::min(a, b), std::max(a, b)));
  digest.Add(random.value());
}

}  // namespace

void DigestRandom(Digest& digest) {
  Operands operands(4);
  Lockstep::Math::Random random(5);
  UtilEx::intSeed = 1;
  for (int i = 0; i < 50000; ++i) {
    const LFloat a = operands.Number(i % 2 == 0);
    const LFloat b = operands.Number(i % 2 == 0);
    Shared(digest, a, b);
    Seeded(digest, random, a, b);
  }
}

}  // namespace digest
