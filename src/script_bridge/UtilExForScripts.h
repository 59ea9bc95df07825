// The UtilEx functions as one class for scripts: random numbers, texts, numbers and look-ups.
#pragma once

#include "engine/TypeBuilder.h"

namespace script_bridge {

struct UtilExForScripts {
  static void Describe(engine::TypeBuilder<UtilExForScripts>& type);
};

}  // namespace script_bridge
