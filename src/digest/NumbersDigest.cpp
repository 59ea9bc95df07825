/*
 * Hashes fixed-point and integer math over 50000 operand triples, which alternate between usual
 * values and values of any magnitude. Each triple goes through operators, conversions and
 * fixed-point functions, and its raw values then through the integer functions.
 */
#include <bit>

#include "digest/Groups.h"

namespace digest {
namespace {

using namespace Lockstep::Math;

// Zero divisors and extreme operands get here too, so how the operators treat them is part of the
// hash.
void Arithmetic(Digest& digest, LFloat a, LFloat b) {
  digest.Add(a + b, a - b, a * b, a / b, -a, a < b, a == b, a <= b, a.CompareTo(b));
  // The raw value serves as a plain integer for the mixed operators: if b is 2.5, n is 25000.
  const int64_t n = b._val;
  digest.Add(a + n, a - n, a * n, a / n, n + a, n - a, n * a, n / a, a < n, n <= a, a == n);
  // Keeps the low 32 bits, to reach the 32-bit overloads: 2147483648 becomes -2147483648, and
  // 4294967296 becomes 0.
  const int32_t m = static_cast<int32_t>(n);
  digest.Add(a + m, a - m, a * m, a / m, m + a, m - a, m * a, m / a, a < m, m <= a, a == m);
  digest.Add(RawProduct(a, b), Rescale(RawProduct(a, b) + 1), Narrow(a));
}

void Conversions(Digest& digest, LFloat a) {
  digest.Add(a.ToInt(), a.ToLong(), a.ToFloat(), a.ToDouble(), static_cast<double>(a), a.Floor(), a.Ceil());
  digest.Add(static_cast<int16_t>(a), a.GetHashCode(), LFloat(a._val), LFloat(static_cast<int32_t>(a._val)));
  digest.Add(LFloat("", a._val), LFloat(a.ToFloat()), LFloat(a.ToDouble()));
  // Any bit pattern, including infinity and NaN.
  digest.Add(LFloat(std::bit_cast<double>(a._val)),
             LFloat(std::bit_cast<float>(static_cast<int32_t>(a._val))));
}

void Functions(Digest& digest, LFloat a, LFloat b, LFloat c) {
  LFloat s, k;
  LMath::SinCos(s, k, a);
  digest.Add(LMath::Sin(a), LMath::Cos(a), s, k, LMath::Asin(a), LMath::Acos(a), LMath::Atan2(a, b));
  digest.Add(LMath::Sqrt(a), LMath::Sqr(a), LMath::Abs(a), LMath::Sign(a), LMath::SameSign(a, b));
  // b and c are in no particular order, so Clamp and the interpolations below also get reversed or
  // equal bounds.
  digest.Add(LMath::FloorToInt(a), LMath::Round(a), LMath::Clamp01(a), LMath::Clamp(a, b, c));
  digest.Add(LMath::Max(a, b), LMath::Min(a, b), LMath::Lerp(a, b, c), LMath::InverseLerp(a, b, c));
  digest.Add(LMath::MoveTowardsAngle(a, b, c), PrimerLUT::GetPrimer(a._val));
  const LFloat values[] = {a, b, c};
  digest.Add(LMath::Max(values), LMath::Min(values));
}

void IntegerFunctions(Digest& digest, int64_t a, int64_t b, int64_t c) {
  const uint64_t u = static_cast<uint64_t>(a);
  // u * u wraps modulo 2^64. It is the exact square of a while a is between -4294967295 and
  // 4294967295.
  digest.Add(LMath::Sqrt(a), LMath::Sqrt64(u), LMath::Sqrt64(u * u), LMath::Abs(a), LMath::Clamp(a, b, c));
  digest.Add(LMath::Max(a, b), LMath::Min(a, b), LMath::RoundPowOfTwo(u));
  const int32_t x = static_cast<int32_t>(a), y = static_cast<int32_t>(b), z = static_cast<int32_t>(c);
  digest.Add(LMath::Sqrt(x), LMath::Sqrt32(static_cast<uint32_t>(x)), LMath::Abs(x), LMath::Clamp(x, y, z));
  digest.Add(LMath::Max(x, y), LMath::Min(x, y), LMath::RoundPowOfTwo(static_cast<uint32_t>(x)));
  // x can be zero or negative here, so the results for such numbers are hashed as well.
  digest.Add(LMath::IsPowerOfTwo(x), LMath::CeilPowerOfTwo(x));
  const int32_t values[] = {x, y, z};
  digest.Add(LMath::Max(values), LMath::Min(values));
}

}  // namespace

void DigestNumbers(Digest& digest) {
  Operands operands(1);
  for (int i = 0; i < 50000; ++i) {
    const bool usual = i % 2 == 0;
    const LFloat a = operands.Number(usual);
    const LFloat b = operands.Number(usual);
    const LFloat c = operands.Number(usual);
    Arithmetic(digest, a, b);
    Conversions(digest, a);
    Functions(digest, a, b, c);
    IntegerFunctions(digest, a._val, b._val, c._val);
    if (i < 2000) digest.Add(a.ToString());
  }
}

}  // namespace digest
