#include "engine/lua/ScriptLoader.h"

namespace engine {
namespace {

ScriptLoader* current = nullptr;

}  // namespace

ScriptLoader::ScriptLoader() {
  current = this;
}

ScriptLoader::~ScriptLoader() {
  if (current == this) current = nullptr;
}

ScriptLoader* ScriptLoader::Current() {
  return current;
}

}  // namespace engine
