// Random numbers for visuals, scripts and the network. The simulation has a generator of its own,
// core/UtilExRandom.h, which gives the same numbers on all clients: visuals and the network must not use that
// one, nor the simulation this one. Main thread only.
#pragma once

#include <memory>
#include <span>
#include <utility>

#include "engine/base/Geometry.h"

namespace engine {

class Random {
 public:
  // Seeded differently at each start.
  static std::unique_ptr<Random> Make();
  explicit Random(uint64_t seed);
  ~Random();

  // A number from `from` to `end` - 1; `from` if `end` isn't greater.
  int32_t Below(int32_t from, int32_t end);
  // Includes both ends, which may come in either order.
  int32_t Between(int32_t a, int32_t b);
  float Between(float a, float b);
  Vector3 InsideUnitSphere();
  template <class T>
  void Shuffle(std::span<T> items) {
    for (size_t left = items.size(); left > 1; --left) {
      using std::swap;
      swap(items[left - 1], items[static_cast<size_t>(Below(0, static_cast<int32_t>(left)))]);
    }
  }

 private:
  struct Bits;  // defined in Random.cpp, as <random> compiles slowly
  std::unique_ptr<Bits> bits_;
};

}  // namespace engine
