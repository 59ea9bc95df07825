// The managers of the running game by name. They are components of the persistent object "GameManager".
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/SceneObject.h"

namespace ScriptFramework {

class Facade {
 public:
  // The manager of that name, which is made when there is none yet.
  static engine::Component& AddManager(const std::string& name, const engine::Type& type);
  // Null for an unknown name.
  static engine::Component* GetManager(std::string_view name);
  template <class T>
  static T* GetManager(std::string_view name) {
    engine::Component* const manager = GetManager(name);
    return manager && manager->GetType().Is(engine::TypeOf<T>()) ? static_cast<T*>(manager) : nullptr;
  }

  // Runs the start-up command, once in a process.
  static void StartUp();
  static inline std::function<void()> StartUpCommand;

  // For another world, as in tests.
  static void Reset();
};

}  // namespace ScriptFramework
