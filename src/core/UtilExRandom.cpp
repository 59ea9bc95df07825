#include "core/UtilExRandom.h"

#include "engine/base/CallStack.h"

namespace UtilEx {
namespace {

using namespace Lockstep::Math;

// Prevents tail calls, so that the trace can always skip the same number of stack frames.
void KeepFrame() {
  asm volatile("");
}

// Writes a line for each stack frame, starting with the caller of the function that draws.
[[gnu::noinline]] void TraceDraw(uint64_t seedBefore) {
  constexpr int kThisRandomRangeAndItsCaller = 3;
  const std::string draw = std::to_string(rndCalls) + ":" + std::to_string(seedBefore);
  for (const engine::StackFrame& frame : engine::CaptureCallStack(kThisRandomRangeAndItsCaller)) {
    _sb += frame.type + "::" + frame.function + ":" + std::to_string(frame.line) + ":" + draw + "\n";
  }
}

constexpr uint64_t NextSeed(uint64_t seed) {
  return seed * 214013 + 2531011;
}
constexpr int32_t PickOf(uint64_t seed) {
  return static_cast<int32_t>(seed >> 16 & 0x7FFF);
}

}  // namespace

[[gnu::noinline]] int32_t RandomRange(int32_t min, int32_t max) {
  const bool traced = randomTracer != nullptr && randomTracer->dumpObjs && randomTracer->dumpRndDetails;
  const uint64_t seedBefore = intSeed;
  // The seed was reset during a battle: restart the trace.
  if (seedBefore == 1 && std::exchange(rndCalls, 0) > 0) {
    _sb.clear();
    if (traced) randomTracer->CloseLogFile();
  }
  intSeed = NextSeed(seedBefore);
  ++rndCalls;
  if (traced) TraceDraw(seedBefore);

  if (min == max) return max;
  const int32_t draw = PickOf(intSeed);
  const int32_t count = Wrap::Add(Wrap::Subtract(max, min), 1);
  return Wrap::Add(min, count == 0 ? draw : draw % count);
}

int32_t RandomRangeInt(int32_t min, int32_t max) {
  const int32_t result = RandomRange(min, max);
  KeepFrame();
  return result;
}

[[gnu::noinline]] LFloat RandomRange(LFloat min, LFloat max) {
  if (min == max) return max;
  const LFloat fraction = RandomRange(0, 32767) / sNum;
  return min + (max - min) * fraction;
}

LFloat RandomValue() {
  const LFloat result = RandomRange(LFloat::zero, LFloat::one);
  KeepFrame();
  return result;
}

LFloat PeekRandomValue() {
  return PickOf(NextSeed(intSeed)) / sNum;
}

LFloat RandomRatio(LFloat max) {
  const LFloat ratio = LFloat::FromRaw(RandomRange(0, kRatioMax));
  return ratio * max;
}

bool TestRatio(LFloat ratio) {
  if (ratio <= 0) return false;
  return RandomRatio() < ratio;
}

}  // namespace UtilEx
