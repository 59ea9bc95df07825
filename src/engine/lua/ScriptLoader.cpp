/*
 * Keeps `current` at the newest loader; destroying an older one leaves it alone.
 */
#include "engine/lua/ScriptLoader.h"

namespace engine {

ScriptLoader::ScriptLoader() {
  current = this;
}

ScriptLoader::~ScriptLoader() {
  if (current == this) current = nullptr;
}

}  // namespace engine
