// For values that are written for people: references to other objects are left empty.
#pragma once

#include "engine/Type.h"
#include "engine/base/Json.h"

namespace engine {

class NoNames final : public SaveContext {
 public:
  Json Name(const RefBase&, const Type&) override { return {}; }
};

}  // namespace engine
