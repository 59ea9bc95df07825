// Messages from the application to the game: each calls a method of a named object with a text. They may be
// sent from any thread, and are delivered in order on the main thread. A failed one doesn't stop the next.
#pragma once

#include "engine/World.h"

namespace device {

class HostMessages {
 public:
  static void Send(std::string object, std::string method, std::string text);

  // Adds a T to the object of that name, creating the object if needed. It persists across scenes, as
  // messages may arrive at any time.
  template <class T>
  static void MakeReceiver(const std::string& name) {
    FindOrMake(name).template GetOrAddComponent<T>();
  }

 private:
  static engine::SceneObject& FindOrMake(const std::string& name);
};

}  // namespace device
