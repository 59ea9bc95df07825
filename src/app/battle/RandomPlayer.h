// Presses the local player's keys at random, from a seed of its own. It plays as a person does: outside the
// simulation, in rendered frames.
#pragma once

#include "engine/Component.h"
#include "engine/Random.h"

namespace app {

class RandomPlayer final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<RandomPlayer>& type);

  void SetSeed(int32_t seed) { random_ = engine::Random(static_cast<uint64_t>(seed)); }
  void OnFrame() override;

 private:
  engine::Random random_{1};
  double next_ = 0;
};

}  // namespace app
