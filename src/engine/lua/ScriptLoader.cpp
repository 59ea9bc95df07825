#include "engine/lua/ScriptLoader.h"

namespace engine {
namespace {

ScriptLoader* current_loader = nullptr;

}  // namespace

ScriptLoader::ScriptLoader() {
  current_loader = this;
}

ScriptLoader::~ScriptLoader() {
  if (current_loader == this) current_loader = nullptr;
}

ScriptLoader* ScriptLoader::Current() {
  return current_loader;
}

}  // namespace engine
