/*
 * Keeps a registry of managers by name and creates missing ones as components of the object
 * "GameManager", which must exist by then.
 */
#include "launcher/framework/Facade.h"

#include <map>
#include <stdexcept>

#include "engine/World.h"

namespace ScriptFramework {
namespace {

// `std::less<>` allows lookups by `string_view` without creating a string.
std::map<std::string, engine::Ref<engine::Component>, std::less<>> managers;
engine::Ref<engine::SceneObject> gameManager;

engine::SceneObject& ManagersObject() {
  // Searched only while no object is remembered; `Reset` forces a new search.
  if (!gameManager) gameManager = engine::Service<engine::World>().Find("GameManager");
  if (!gameManager) throw std::runtime_error("The first scene has no object \"GameManager\"");
  return *gameManager;
}

}  // namespace

engine::Component& Facade::AddManager(const std::string& name, const engine::Type& type) {
  // A known name returns its manager, whatever `type` is.
  if (engine::Component* const known = GetManager(name)) return *known;
  engine::Component& manager = ManagersObject().AddComponent(type);
  // Replaces an entry whose reference has become null, which `GetManager` reports like an unknown
  // name.
  managers.insert_or_assign(name, &manager);
  return manager;
}

engine::Component* Facade::GetManager(std::string_view name) {
  const auto found = managers.find(name);
  return found == managers.end() ? nullptr : found->second.Get();
}

void Facade::StartUp() {
  // Clear `StartUpCommand` before running it: managers that it creates may call StartUp again.
  if (const auto command = std::exchange(StartUpCommand, nullptr)) command();
}

void Facade::Reset() {
  managers.clear();
  gameManager = nullptr;
}

}  // namespace ScriptFramework
