// What comes with the program itself and is there before any other content: objects of the first scene, texts
// of the launcher.
#pragma once

#include <filesystem>

#include "engine/Content.h"

namespace launcher {

class BuiltIn {
 public:
  // Throws when the bundle is missing or damaged.
  static void Open(const std::filesystem::path& bundle);

  // Null when there is none, which is logged.
  template <class T>
  static T* Find(const std::string& name) {
    return static_cast<T*>(FindObject(name, engine::TypeOf<T>()));
  }

 private:
  static engine::Object* FindObject(const std::string& name, const engine::Type& wanted);
};

}  // namespace launcher
