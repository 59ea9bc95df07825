#include "engine/Random.h"

#include <algorithm>
#include <random>

namespace engine {

struct Random::Bits : std::mt19937_64 {
  using std::mt19937_64::mt19937_64;
};

Random::Random(uint64_t seed) : bits_(std::make_unique<Bits>(seed)) {}
Random::~Random() = default;

std::unique_ptr<Random> Random::Make() {
  std::random_device device;
  const uint64_t high = device();
  return std::make_unique<Random>(high << 32 | device());
}

int32_t Random::Below(int32_t from, int32_t end) {
  return end <= from ? from : Between(from, end - 1);
}

int32_t Random::Between(int32_t a, int32_t b) {
  return std::uniform_int_distribution<int32_t>(std::min(a, b), std::max(a, b))(*bits_);
}

float Random::Between(float a, float b) {
  // Draw one of 2^24 equal steps, as many as single precision can tell apart. The first step gives `a`, the
  // last one `b`.
  constexpr uint64_t kSteps = (1 << 24) - 1;
  const uint64_t step = std::uniform_int_distribution<uint64_t>(0, kSteps)(*bits_);
  if (step == kSteps) return b;
  return a + (b - a) * (static_cast<float>(step) / static_cast<float>(kSteps));
}

Vector3 Random::InsideUnitSphere() {
  // Draws points of the cube around the sphere until one is inside.
  while (true) {
    Vector3 point;
    point.x = Between(-1.0f, 1.0f);
    point.y = Between(-1.0f, 1.0f);
    point.z = Between(-1.0f, 1.0f);
    if (point.SquaredLength() <= 1) return point;
  }
}

}  // namespace engine
