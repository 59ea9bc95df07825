// Messages from the host application to the game. Each calls a method of an object, found by its name, with a
// text. The application may send them from any thread; they arrive in order on the main thread. If one fails,
// the next ones still arrive.
#pragma once

#include "engine/World.h"

namespace device {

class HostMessages {
 public:
  static void Send(std::string object, std::string method, std::string text);

  // Adds a component T to the object called `name`, and creates that object if needed. The object stays when
  // scenes change, as messages may arrive at any time.
  template <class T>
  static void MakeReceiver(const std::string& name) {
    FindOrMake(name).template GetOrAddComponent<T>();
  }

 private:
  static engine::SceneObject& FindOrMake(const std::string& name);
};

}  // namespace device
