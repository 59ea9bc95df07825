// A context for FieldCodec::write that turns references into null: for JSON that is only compared or shown.
#pragma once

#include "engine/Type.h"
#include "engine/base/Json.h"

namespace engine {

class NoNames final : public SaveContext {
 public:
  Json Name(const RefBase&, const Type&) override { return {}; }
};

}  // namespace engine
