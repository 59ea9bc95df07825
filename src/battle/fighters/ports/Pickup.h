// Something on the ground that fighters take: food or a weapon.
#pragma once

#include "lockstep/objects/GameplayObject.h"

namespace battle {

class Pickup : public GameplayObject {
 public:
  static void Describe(engine::TypeBuilder<Pickup>& type);

  bool isAITarget = false;  // a bot is on its way to the pickup

  // 0 while the pickup is in its pool.
  virtual int32_t GetNetWorkID() const = 0;
  // On the ground and not taken yet.
  virtual bool IsValid() const = 0;

 protected:
  Pickup() = default;
};

}  // namespace battle
