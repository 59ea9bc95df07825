// Content in a bundle that is available before all other content: objects of the first scene and texts of the
// launcher.
#pragma once

#include <filesystem>

#include "engine/Content.h"

namespace launcher {

class BuiltIn {
 public:
  // Throws when the bundle is missing or damaged.
  static void Open(const std::filesystem::path& bundle);

  // Finds an object by name. Logs an error and returns null when the bundle has none with this name and type.
  template <class T>
  static T* Find(const std::string& name) {
    return static_cast<T*>(FindObject(name, engine::TypeOf<T>()));
  }

 private:
  static engine::Object* FindObject(const std::string& name, const engine::Type& wanted);
};

}  // namespace launcher
