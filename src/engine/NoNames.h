// Writes references to other objects as null, for field values that only appear in messages or are compared.
#pragma once

#include "engine/Type.h"
#include "engine/base/Json.h"

namespace engine {

class NoNames final : public SaveContext {
 public:
  Json Name(const RefBase&, const Type&) override { return {}; }
};

}  // namespace engine
