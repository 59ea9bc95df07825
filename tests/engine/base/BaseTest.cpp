/*
 * Checks text formatting, number parsing, the log, delegates with events, and rotations against
 * results worked out by hand. Each test builds the objects it needs. The log's filter lives
 * outside them, so the test that changes it sets it again before an assertion can end it early.
 */
#include <gtest/gtest.h>

#include "engine/base/Convert.h"
#include "engine/base/Delegate.h"
#include "engine/base/Format.h"
#include "engine/base/Geometry.h"
#include "engine/base/Log.h"

namespace engine {
namespace {

TEST(Format, FillsPlaceholders) {
  EXPECT_EQ(Format("{1} {0} {{x}}", 7, "a"), "a 7 {x}");
  // D2 counts digits without the sign, so -5 gives -05. The float 1.005f is stored slightly below
  // 1.005 and therefore rounds down to 1.00. A negative width pads on the right, a positive one on
  // the left.
  EXPECT_EQ(Format("{0:D2} {1:F2} {2:N0} {3,-5}|{3,5} {4:0.000}", -5, 1.005f, 1234567, "ab", 0.5),
            "-05 1.00 1,234,567 ab   |   ab 0.500");
  EXPECT_EQ(Format("{0} {1} {2}", true, 0.1f, 1.0), "True 0.1 1");
  // Without arguments the text isn't searched for placeholders, so braces in it don't throw.
  EXPECT_EQ(Format("no {arguments}"), "no {arguments}");
  EXPECT_THROW(Format("{1}", 1), FormatError);
  EXPECT_THROW(Format("{0", 1), FormatError);
}

TEST(Convert, FromCharsTellsNumbersOutOfRange) {
  struct Case {
    std::string text;
    float value = -1;  // stays as it was after an error
    std::errc error{};
    size_t read = 0;
  };
  const std::string digits(400, '9');
  // A zero stays in range whatever its exponent, while 1e-99 is too small for a float and counts
  // as out of range, not as 0. After such an error the whole number has still been read: 400
  // characters for the 400 nines.
  for (const Case& c : std::vector<Case>{{"0.1,", 0.1f, {}, 3},
                                         {"-0e999", 0, {}, 6},
                                         {"1e-44x", 9.8e-45f, {}, 5},
                                         {"1e-99", -1, std::errc::result_out_of_range, 5},
                                         {"-1e39", -1, std::errc::result_out_of_range, 5},
                                         {digits, -1, std::errc::result_out_of_range, 400},
                                         {"inf", std::numeric_limits<float>::infinity(), {}, 3},
                                         {"+1", -1, std::errc::invalid_argument, 0},
                                         {"", -1, std::errc::invalid_argument, 0}}) {
    float value = -1;
    const auto result = FromChars(c.text.data(), c.text.data() + c.text.size(), value);
    EXPECT_EQ(value, c.value) << c.text;
    EXPECT_EQ(result.ec, c.error) << c.text;
    EXPECT_EQ(result.ptr - c.text.data(), c.read) << c.text;
  }
}

TEST(Log, FiltersAndHandsLinesToTheReceiver) {
  LogCapture log;
  Log::SetFilter(LogLevel::Warning);
  Log::Info("hidden");
  Log::Warning("seen {0}", 1);
  // Comes before the ASSERT, which returns from the test on failure and would leave the filter at
  // Warning for later tests.
  Log::SetFilter(LogLevel::Info);
  ASSERT_EQ(log.Lines().size(), 1u);
  EXPECT_EQ(log.Lines()[0].text, "seen 1");
}

struct Counter {
  void Add(int n) { sum += n; }
  int sum = 0;
};

TEST(Delegate, EqualsTheSameFunctionOnTheSameReceiver) {
  Counter a, b;
  using Call = Delegate<void(int)>;
  EXPECT_TRUE(Call(&a, &Counter::Add) == Call(&a, &Counter::Add));
  EXPECT_FALSE(Call(&a, &Counter::Add) == Call(&b, &Counter::Add));
  const Call closure = [&](int n) { a.sum += n; };
  EXPECT_TRUE(closure == Call(closure));
  EXPECT_FALSE(closure == Call(&a, &Counter::Add));
}

TEST(Delegate, MayBeReplacedInItsOwnCall) {
  Delegate<void()> call;
  std::string said;
  // The assignment replaces the closure that is just running. Its captured word is read
  // afterwards, so the delegate must keep the old closure alive until the call returns.
  call = [&call, &said, word = std::string("a long text of its own, on the heap")] {
    call = [] {};
    said = word;
  };
  call();
  EXPECT_EQ(said, "a long text of its own, on the heap");
}

TEST(Event, ChangesDuringACallShowFromTheNextCall) {
  Event<int> event;
  std::vector<int> calls;
  Delegate<void(int)> second = [&](int n) { calls.push_back(20 + n); };
  // The first handler removes the second during event(1), which still reaches it and gives 21.
  // Then event(2) reaches the first alone and gives 12.
  event.Add([&](int n) {
    calls.push_back(10 + n);
    event.Remove(second);
  });
  event.Add(second);
  event(1);
  event(2);
  EXPECT_EQ(calls, (std::vector<int>{11, 21, 12}));
}

TEST(Geometry, RotationsFollowTheAxes) {
  EXPECT_EQ(Quaternion::AngleAxis(90, Vector3::Up()) * Vector3::Forward(), Vector3::Right());
  const Quaternion turned = Quaternion::Euler({30, 120, 45});
  EXPECT_NEAR(turned.EulerAngles().x, 30, 1e-3);
  EXPECT_NEAR(turned.EulerAngles().y, 120, 1e-3);
  EXPECT_NEAR(turned.EulerAngles().z, 45, 1e-3);
  EXPECT_EQ(Quaternion::LookRotation({1, 0, 1}) * Vector3::Forward(), (Vector3{1, 0, 1}.Normalized()));
  // Opposite vectors have a zero cross product, so the axis of the half turn can't come from it.
  EXPECT_EQ(Quaternion::FromToRotation(Vector3::Up(), -Vector3::Up()) * Vector3::Up(), -Vector3::Up());
  const Matrix pose = Matrix::Pose({1, 2, 3}, turned, {2, 3, 4});
  EXPECT_EQ(pose.Inverse().Point(pose.Point({5, 6, 7})), (Vector3{5, 6, 7}));
}

// Ticks read them. The last bit of std::atan2 and std::asin isn't the same on ARM.
TEST(Geometry, AnglesHaveTheSameBitsOnAllProcessors) {
  // Compares exact bits, about 41.1, 126.9 and 216.9 degrees, because a tolerance would hide a
  // differing last bit.
  const Vector3 angles = Quaternion{0.9f, -0.5f, 0.6f, 0.2f}.Normalized().EulerAngles();
  EXPECT_EQ(angles.x, 0x1.48e594p+5f);
  EXPECT_EQ(angles.y, 0x1.fb7ac6p+6f);
  EXPECT_EQ(angles.z, 0x1.b1bd64p+7f);
}

}  // namespace
}  // namespace engine
