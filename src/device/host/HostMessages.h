// What the application tells the game: a text for a method of an object, found by its name. Messages come
// from any thread and arrive in order on the main thread, each by itself: one that fails stops no other.
#pragma once

#include "engine/World.h"

namespace device {

class HostMessages {
 public:
  static void Send(std::string object, std::string method, std::string text);

  // The object of that name with a T on it, which outlives scenes: answers come whenever they like.
  template <class T>
  static void MakeReceiver(const std::string& name) {
    FindOrMake(name).template GetOrAddComponent<T>();
  }

 private:
  static engine::SceneObject& FindOrMake(const std::string& name);
};

}  // namespace device
