// Writes references to other objects as null. For field values that are only compared or shown in messages.
#pragma once

#include "engine/Type.h"
#include "engine/base/Json.h"

namespace engine {

class NoNames final : public SaveContext {
 public:
  Json Name(const RefBase&, const Type&) override { return {}; }
};

}  // namespace engine
