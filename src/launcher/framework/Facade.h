// Finds the game's managers by name. They are components of the persistent object "GameManager".
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/SceneObject.h"

namespace ScriptFramework {

class Facade {
 public:
  // Returns the manager with that name, creating it if needed.
  static engine::Component& AddManager(const std::string& name, const engine::Type& type);
  // Null for an unknown name.
  static engine::Component* GetManager(std::string_view name);
  template <class T>
  static T* GetManager(std::string_view name) {
    engine::Component* const manager = GetManager(name);
    return manager && manager->GetType().Is(engine::TypeOf<T>()) ? static_cast<T*>(manager) : nullptr;
  }

  // Runs `StartUpCommand` at the first call; later calls do nothing.
  static void StartUp();
  static inline std::function<void()> StartUpCommand;

  // Forgets all managers; for tests that create another world.
  static void Reset();
};

}  // namespace ScriptFramework
