// Fixed-point operations, and the same operations on integers and doubles for comparison. The operands are
// of the size that is usual in battles. LFloat/Multiply must take at most 1.1 times as long as
// Int64/MultiplyDivide.
#include <benchmark/benchmark.h>

#include <array>
#include <cmath>
#include <random>

#include "math/LQuaternion.h"

namespace Lockstep::Math {
namespace {

// One iteration handles this many pairs, so the cost of the benchmark's own loop is spread over
// 1,024 operations.
constexpr size_t kCount = 1024;
template <class T>
using Values = std::array<T, kCount>;

// Returns random numbers from -100 to 100 in the raw form of `LFloat`, which is 10,000 times as large.
Values<int64_t> RawValues(uint32_t seed) {
  std::mt19937 random(seed);
  Values<int64_t> values;
  // The cast must come before the subtraction: the generator's numbers are unsigned, and a small
  // one minus 1,000,000 would wrap round. Remainders run from 0 to 2,000,000, so the results run
  // from -1,000,000 to 1,000,000. The standard fixes the sequence of mt19937, so a seed gives the
  // same operands on every platform.
  for (int64_t& value : values) value = static_cast<int64_t>(random() % 2000001) - 1000000;
  return values;
}
Values<LFloat> FixedValues(uint32_t seed) {
  Values<LFloat> values;
  const Values<int64_t> raws = RawValues(seed);
  for (size_t i = 0; i < kCount; ++i) values[i] = LFloat::FromRaw(raws[i]);
  return values;
}
// Starts from the same raw numbers as FixedValues, so that both kinds of benchmark work on equal
// operands. Raw 12,345 becomes 1.2345 in both.
Values<double> DoubleValues(uint32_t seed) {
  Values<double> values;
  const Values<int64_t> raws = RawValues(seed);
  for (size_t i = 0; i < kCount; ++i) values[i] = static_cast<double>(raws[i]) / 10000;
  return values;
}

// Measures `operation` on all pairs of operands, one after the other.
template <class T, class Operation>
void Run(benchmark::State& state, const Values<T>& a, const Values<T>& b, Operation operation) {
  for (auto _ : state) {
    // DoNotOptimize makes the compiler treat the result as used. Without it, the whole loop could
    // be removed.
    for (size_t i = 0; i < kCount; ++i) benchmark::DoNotOptimize(operation(a[i], b[i]));
  }
  // Counts pairs rather than iterations, so the reported rate is in single operations per second.
  state.SetItemsProcessed(state.iterations() * static_cast<int64_t>(kCount));
}
template <class Operation>
void RunFixed(benchmark::State& state, Operation operation) {
  // Two seeds give two different sequences. With one seed, each operation would get two equal
  // operands, and every quotient would be 1.
  Run(state, FixedValues(1), FixedValues(2), operation);
}
template <class Operation>
void RunDouble(benchmark::State& state, Operation operation) {
  Run(state, DoubleValues(1), DoubleValues(2), operation);
}

void MultiplyFixed(benchmark::State& state) {
  RunFixed(state, [](LFloat a, LFloat b) { return a * b; });
}
BENCHMARK(MultiplyFixed)->Name("LFloat/Multiply");

void MultiplyInt64(benchmark::State& state) {
  // Multiplies two raw values and brings the product back to scale: 15,000 * 20,000 / 10,000 is
  // 30,000, which stands for 1.5 * 2 = 3. Operands are at most 1,000,000 in size, so the product
  // stays within 10^12 and cannot overflow.
  Run(state, RawValues(1), RawValues(2), [](int64_t a, int64_t b) { return a * b / 10000; });
}
BENCHMARK(MultiplyInt64)->Name("Int64/MultiplyDivide");

void DivideFixed(benchmark::State& state) {
  RunFixed(state, [](LFloat a, LFloat b) { return a / b; });
}
BENCHMARK(DivideFixed)->Name("LFloat/Divide");

void SqrtFixed(benchmark::State& state) {
  // About half of the operands are negative, hence Abs. Its cost is part of the result, as it is
  // in Double/Sqrt.
  RunFixed(state, [](LFloat a, LFloat) { return LMath::Sqrt(LMath::Abs(a)); });
}
BENCHMARK(SqrtFixed)->Name("LMath/Sqrt");

void SqrtDouble(benchmark::State& state) {
  RunDouble(state, [](double a, double) { return std::sqrt(std::abs(a)); });
}
BENCHMARK(SqrtDouble)->Name("Double/Sqrt");

void SinFixed(benchmark::State& state) {
  RunFixed(state, [](LFloat a, LFloat) { return LMath::Sin(a); });
}
BENCHMARK(SinFixed)->Name("LMath/Sin");

void SinDouble(benchmark::State& state) {
  // Operands from -100 to 100 radians span almost 32 periods, so the time includes reducing the
  // angle to one period.
  RunDouble(state, [](double a, double) { return std::sin(a); });
}
BENCHMARK(SinDouble)->Name("Double/Sin");

void Atan2Fixed(benchmark::State& state) {
  RunFixed(state, [](LFloat a, LFloat b) { return LMath::Atan2(a, b); });
}
BENCHMARK(Atan2Fixed)->Name("LMath/Atan2");

void Atan2Double(benchmark::State& state) {
  RunDouble(state, [](double a, double b) { return std::atan2(a, b); });
}
BENCHMARK(Atan2Double)->Name("Double/Atan2");

void NormalizeFixed(benchmark::State& state) {
  // The vector needs three components but there are two operands, so `a` is used twice.
  // NormalizeDouble does the same.
  RunFixed(state, [](LFloat a, LFloat b) { return LVector3(a, b, a).normalized(); });
}
BENCHMARK(NormalizeFixed)->Name("LVector3/Normalize");

struct Double3 {
  double x, y, z;
};
void NormalizeDouble(benchmark::State& state) {
  RunDouble(state, [](double a, double b) {
    const double length = std::sqrt(a * a + b * b + a * a);
    // The length is zero when both operands are zero. The test then returns a zero vector instead
    // of dividing zero by zero, which would give NaN.
    return length == 0 ? Double3{} : Double3{a / length, b / length, a / length};
  });
}
BENCHMARK(NormalizeDouble)->Name("Double3/Normalize");

void RotateFixed(benchmark::State& state) {
  // Made once, outside the measured loop, so that only the rotation of the point is timed and not
  // the conversion from angles.
  const LQuaternion turn = LQuaternion::Euler(LVector3(10, 20, 30));
  RunFixed(state, [&](LFloat a, LFloat b) { return turn * LVector3(a, b, a); });
}
BENCHMARK(RotateFixed)->Name("LQuaternion/RotatePoint");

}  // namespace
}  // namespace Lockstep::Math
