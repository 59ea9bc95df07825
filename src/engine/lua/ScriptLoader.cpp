#include "engine/lua/ScriptLoader.h"

namespace engine {
namespace {

ScriptLoader* currentLoader = nullptr;

}  // namespace

ScriptLoader::ScriptLoader() {
  currentLoader = this;
}

ScriptLoader::~ScriptLoader() {
  if (currentLoader == this) currentLoader = nullptr;
}

ScriptLoader* ScriptLoader::Current() {
  return currentLoader;
}

}  // namespace engine
