// Gives scripts the functions of the UtilEx headers as one class: random numbers, texts, numbers and
// searches.
#pragma once

#include "engine/TypeBuilder.h"

namespace script_bridge {

struct UtilExForScripts {
  static void Describe(engine::TypeBuilder<UtilExForScripts>& type);
};

}  // namespace script_bridge
