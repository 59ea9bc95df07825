// The black screen of the scripts. Transfers, entrances and cutscenes may need it at the same time: it gets
// bright again when the last of them releases it.
#pragma once

#include <memory>

#include "engine/base/Delegate.h"

namespace battle {

class BlackScreen {
 public:
  // Darkens the screen until `hold` is released. Calls `step` once the screen is dark, maybe before this
  // function returns; never if the screen gets bright first.
  static void Cover(std::shared_ptr<void>& hold, engine::Delegate<void()> step);
};

}  // namespace battle
