// The places below a command point, used one after the other, again from the first after the last.
#pragma once

#include "collision/VTTransform.h"

namespace battle {

class SpawnPoints {
 public:
  using VTTransform = Lockstep::Collision::VTTransform;

  enum class Kind { Monster, Food };
  void Reset(engine::Transform& root, Kind kind);
  // Null without a usable one.
  const VTTransform* Take();

 private:
  std::vector<engine::Ref<VTTransform>> points_;
  size_t next_ = 0;
};

}  // namespace battle
