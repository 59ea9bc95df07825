/*
 * Pins down the numbers that the seeded generators return, so that a run from the same seed
 * repeats exactly. UtilEx keeps its seed, draw counter, tracer and trace text in static state; the
 * fixture puts the seed back to 1 around each test, and the expected numbers hold only from there.
 * Fixed-point results are compared by raw value, where 10000 stands for 1.0. The last two tests
 * turn to the Lockstep generators, which step differently.
 */
#include "core/unused/Random.h"

#include <gmock/gmock.h>

#include "core/MathHelper.h"
#include "core/UtilExRandom.h"

namespace {

using Lockstep::Math::LFloat;
using Lockstep::Math::LVector3;
using Lockstep::Math::MathHelper;
using testing::ElementsAre;

LFloat Raw(int64_t raw) {
  return LFloat::FromRaw(raw);
}

class UtilExRandom : public testing::Test {
 protected:
  UtilExRandom() { UtilEx::intSeed = 1; }
  ~UtilExRandom() override {
    UtilEx::intSeed = 1;
    UtilEx::randomTracer = nullptr;
  }
  // The first draw of a run.
  template <class Draw>
  static auto First(Draw draw) {
    // From seed 1 the first draw is 41, so each expected result can be worked out from that
    // number, whatever was drawn before.
    UtilEx::intSeed = 1;
    return draw();
  }
};

// Has to be a template: only then does a call that doesn't compile turn into false instead of an
// error.
template <class A, class B>
constexpr bool kDraws = requires(A a, B b) {
  UtilEx::RandomRange(a, b);
};
static_assert(kDraws<int32_t, int32_t> && kDraws<LFloat, LFloat>);
static_assert(!kDraws<int64_t, int64_t> && !kDraws<float, float> && !kDraws<int32_t, float>);

TEST_F(UtilExRandom, StepsTheWholeSeed) {
  std::vector<int> draws;
  std::vector<uint64_t> seeds;
  for (int i = 0; i < 6; ++i) {
    draws.push_back(UtilEx::RandomRange(0, 32767));
    if (i < 3) seeds.push_back(UtilEx::intSeed);
  }
  // One step is seed * 214013 + 2531011, so 1 becomes 2745024, and 2745024 / 65536 gives 41. The
  // second seed, 587473352323, shows that the state isn't cut to 32 bits.
  EXPECT_THAT(draws, ElementsAre(41, 18467, 6334, 26500, 19169, 15724));
  EXPECT_THAT(seeds, ElementsAre(2745024u, 587473352323u, 125726934553233210u));
  EXPECT_EQ(UtilEx::rndCalls, 6);
}

TEST_F(UtilExRandom, DrawsIntegers) {
  const struct {
    // The result is min + 41 % (max - min + 1) in wrapping 32-bit arithmetic: -5 + 41 % 11 = 3,
    // and 10 + 41 % -9 = 15. Where the width comes to 0, as from 10 to 9 or over the full range,
    // 41 is added whole.
    int32_t min, max, result;
  } cases[] = {{0, 99, 41},
               {7, 7, 7},
               {10, 9, 51},
               {10, 0, 15},
               {-5, 5, 3},
               {INT32_MIN, INT32_MAX, INT32_MIN + 41},
               {INT32_MAX, INT32_MIN + 1, INT32_MIN + 1}};
  for (const auto& c : cases) {
    EXPECT_EQ(First([&] { return UtilEx::RandomRange(c.min, c.max); }), c.result) << c.min << " " << c.max;
    EXPECT_EQ(UtilEx::intSeed, 2745024u);
  }
}

TEST_F(UtilExRandom, DrawsFixedPoint) {
  EXPECT_EQ(First([] { return UtilEx::RandomValue(); }), Raw(12));
  // The range scales the already truncated 12, not the 41: 10000 + 20000 * 12 / 10000 = 10024.
  EXPECT_EQ(First([] { return UtilEx::RandomRange(Raw(10000), Raw(30000)); }), Raw(10024));
  EXPECT_EQ(First([] { return UtilEx::RandomRatio(); }), Raw(41));
  EXPECT_EQ(First([] { return UtilEx::RandomRatio(LFloat::two); }), Raw(82));
  EXPECT_TRUE(First([] { return UtilEx::TestRatio(Raw(50)); }));
  // The drawn ratio must be below the limit; 41 against 41 is a miss.
  EXPECT_FALSE(First([] { return UtilEx::TestRatio(Raw(41)); }));
  EXPECT_TRUE(First([] { return MathHelper::TestRatio(1.5f); }));
  EXPECT_EQ(UtilEx::intSeed, 2745024u);
}

TEST_F(UtilExRandom, SomeCallsMakeNoDraw) {
  EXPECT_EQ(UtilEx::RandomRange(LFloat::two, LFloat::two), LFloat::two);
  EXPECT_FALSE(UtilEx::TestRatio(LFloat::zero));
  EXPECT_FALSE(UtilEx::TestRatio(LFloat::negOne));
  EXPECT_FALSE(MathHelper::TestRatio(0));
  // An untouched seed matters here: a draw added to one of these calls would shift the numbers
  // that follow it.
  EXPECT_EQ(UtilEx::intSeed, 1u);
}

TEST_F(UtilExRandom, PeekingDrawsNothing) {
  for (int i = 0; i < 100; ++i) {
    const LFloat next = UtilEx::PeekRandomValue();
    EXPECT_EQ(UtilEx::PeekRandomValue(), next);
    EXPECT_EQ(UtilEx::RandomValue(), next);
  }
  EXPECT_EQ(UtilEx::rndCalls, 100);
}

TEST_F(UtilExRandom, GivesHorizontalDirections) {
  for (int i = 0; i < 100; ++i) {
    const LVector3 forward = MathHelper::LRandomForward();
    EXPECT_EQ(forward.y._val, 0);
    EXPECT_NEAR(forward.magnitude()._val, 10000, 30);
  }
  EXPECT_EQ(UtilEx::rndCalls, 100);
}

struct Tracer : UtilEx::RandomTracer {
  Tracer() { dumpObjs = dumpRndDetails = true; }
  void CloseLogFile() override { ++closed; }
  int closed = 0;
};

}  // namespace

// Not in the unnamed namespace: the program must export these names, so that call stacks contain them.
namespace random_trace {

[[gnu::noinline]] int Integer() {
  const int result = UtilEx::RandomRange(0, 9);
  // Keeps the draw from becoming a tail call, which would take this function's frame off the stack
  // before the trace is taken.
  asm volatile("");
  return result;
}
[[gnu::noinline]] int Fixed() {
  const LFloat result = UtilEx::RandomValue();
  asm volatile("");
  return result.ToInt();
}
struct Caller {
  [[gnu::noinline]] static int Call(int (*draw)()) {
    const int result = draw();
    asm volatile("");
    return result;
  }
};

}  // namespace random_trace

namespace {

TEST_F(UtilExRandom, TracesWhoDrew) {
  Tracer tracer;
  UtilEx::randomTracer = &tracer;
  UtilEx::ResetSeed();
  // Through a volatile pointer, so that the compiler makes no nameless copy for this one call.
  int (*volatile call)(int (*)()) = random_trace::Caller::Call;
  call(random_trace::Integer);
  // The drawing function and its caller are left out.
  EXPECT_THAT(UtilEx::_sb, testing::StartsWith("random_trace::Caller::Call:0:1:1\n"));
  EXPECT_EQ(tracer.closed, 0);
  UtilEx::_sb.clear();
  call(random_trace::Fixed);
  // RandomValue is listed itself, so the two frames left out lie below it. The last two fields are
  // the number of the draw and the seed before it stepped.
  EXPECT_THAT(UtilEx::_sb,
              testing::StartsWith("UtilEx::RandomValue:0:2:2745024\nrandom_trace::Fixed:0:2:2745024\n"
                                  "random_trace::Caller::Call:0:2:2745024\n"));
  EXPECT_EQ(tracer.closed, 0);
  // A new run starts a new trace.
  UtilEx::intSeed = 1;
  UtilEx::RandomRange(0, 9);
  EXPECT_THAT(UtilEx::_sb, testing::Not(testing::HasSubstr("random_trace")));
  EXPECT_EQ(tracer.closed, 1);
}

TEST(Random, IsReproducible) {
  Lockstep::Util::Random random(1);
  EXPECT_EQ(random.Next(), 16838u);
  EXPECT_EQ(random.randSeed, 1103551398u);
  EXPECT_EQ(random.Range(5, 6), 5);
  // A reversed signed range gives its minimum, and like a range one wide it leaves the seed alone.
  EXPECT_EQ(random.Range(9, 6), 9);
  EXPECT_EQ(random.randSeed, 1103551398u);

  Lockstep::Util::LRandom::SetSeed(1);
  EXPECT_EQ(Lockstep::Util::LRandom::Range(5u, 1000u), 5 + 16838u % 995);
  Lockstep::Math::Random fixed(1);
  EXPECT_EQ(fixed.value(), Raw(838));
  fixed.randSeed = 1;
  // The upper bound is excluded, so the width is 1000: -100 + 16838 % 1000 = 738.
  EXPECT_EQ(fixed.Range(Raw(-100), Raw(900)), Raw(738));
}

TEST(Random, BoundsAreChecked) {
  Lockstep::Math::Random random(1);
  EXPECT_EQ(random.Next(0), 0);
  EXPECT_EQ(random.Next(0u), 0u);
  EXPECT_EQ(random.Range(7u, 7u), 7u);
  EXPECT_EQ(random.Range(LFloat::one, LFloat::one), LFloat::one);
  // The width of this range doesn't fit in an int32_t.
  const int32_t wide = random.Range(INT32_MIN, INT32_MAX);
  EXPECT_LT(wide, INT32_MAX);
  EXPECT_THAT([&] { random.Range(5u, 3u); },
              testing::ThrowsMessage<Lockstep::Util::ArgumentOutOfRange>("'5' cannot be greater than 3."));
  EXPECT_THAT([&] { random.Range(LFloat::two, LFloat::one); },
              testing::ThrowsMessage<Lockstep::Util::ArgumentOutOfRange>("'2' cannot be greater than 1."));
}

}  // namespace
