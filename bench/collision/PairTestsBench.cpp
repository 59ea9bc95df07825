// Tests whether two shapes of the given kinds touch. Some of the pairs do.
#include <benchmark/benchmark.h>

#include <memory>
#include <vector>

#include "collision/Capsule.h"
#include "collision/Ray.h"
#include "collision/Sphere.h"
#include "tests/collision/Draws.h"

namespace {

using namespace Lockstep::Collision;

// Draws the centre and the size for all kinds alike, and the kind then decides which parts of them
// count: a sphere takes only `size.x` as its radius, and a box takes all three.
std::unique_ptr<BaseShape> MakeShape(EColType kind, Draws& draws) {
  const LVector3 centre = draws.Point(3);
  // Without `abs()` a box could get a minimum above its maximum, and a sphere or capsule a
  // negative radius.
  const LVector3 size = draws.Point(1.5).abs();
  switch (kind) {
    case EColType::Sphere:
      return std::make_unique<Sphere>(centre, size.x);
    case EColType::AABB:
      return std::make_unique<AABB>(centre - size, centre + size);
    case EColType::Capsule:
      return std::make_unique<Capsule>(centre, LVector3::up * size.y, size.x);
    case EColType::OBB:
      return std::make_unique<OBB>(centre, draws.Axes(), size);
    default:
      // The ray starts at `centre` and points to a second drawn point, scaled to unit length.
      return std::make_unique<Ray>(centre, (draws.Point(1) - centre).normalized());
  }
}

void TestPairs(benchmark::State& state, EColType first, EColType second) {
  Draws draws(1);
  std::vector<std::unique_ptr<BaseShape>> shapes;
  // Even places hold the first kind and odd places the second, so the 256 shapes form 128
  // neighbouring pairs.
  for (int i = 0; i < 256; ++i) shapes.push_back(MakeShape(i % 2 == 0 ? first : second, draws));
  size_t i = 0;
  for (auto _ : state) {
    benchmark::DoNotOptimize(BaseShape::TestShapeWithShape(shapes[i].get(), shapes[i + 1].get()));
    // Steps by a whole pair. The count must stay even: after 254 the index returns to 0, and `i +
    // 1` never passes 255.
    i = (i + 2) % shapes.size();
  }
}

BENCHMARK_CAPTURE(TestPairs, SphereSphere, EColType::Sphere, EColType::Sphere);
BENCHMARK_CAPTURE(TestPairs, SphereOBB, EColType::Sphere, EColType::OBB);
BENCHMARK_CAPTURE(TestPairs, SphereCapsule, EColType::Sphere, EColType::Capsule);
BENCHMARK_CAPTURE(TestPairs, AABBAABB, EColType::AABB, EColType::AABB);
BENCHMARK_CAPTURE(TestPairs, AABBCapsule, EColType::AABB, EColType::Capsule);
BENCHMARK_CAPTURE(TestPairs, AABBOBB, EColType::AABB, EColType::OBB);
BENCHMARK_CAPTURE(TestPairs, CapsuleCapsule, EColType::Capsule, EColType::Capsule);
BENCHMARK_CAPTURE(TestPairs, CapsuleOBB, EColType::Capsule, EColType::OBB);
BENCHMARK_CAPTURE(TestPairs, OBBOBB, EColType::OBB, EColType::OBB);
BENCHMARK_CAPTURE(TestPairs, RayAABB, EColType::Ray, EColType::AABB);
BENCHMARK_CAPTURE(TestPairs, RayOBB, EColType::Ray, EColType::OBB);

}  // namespace
