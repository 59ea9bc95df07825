// A component of a scene object. Classes override the callbacks they need; the registry notes which ones, so
// that the frame loop visits nobody in vain.
#pragma once

#include "engine/TypeBuilder.h"

namespace engine {

class ObjectPool;
class SceneObject;
class Transform;

class Component : public Object {
 public:
  static void Describe(TypeBuilder<Component>& type);

  SceneObject& GetSceneObject() const { return *object_; }
  Transform& GetTransform() const;
  template <class T>
  T* GetComponent() const;

  bool IsEnabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  // Enabled, on an object that is active with all its ancestors.
  bool IsActiveAndEnabled() const;

  // The order of a component's life. An error that leaves a callback is logged and ends only that callback.
  virtual void OnCreated() {}    // once, when its object is first active; designer-set fields are filled in
  virtual void OnEnabled() {}    // each time it becomes enabled on an active object
  virtual void OnStarted() {}    // once, before its first frame
  virtual void OnFixedStep() {}  // each fixed step; never part of the simulation
  virtual void OnFrame() {}      // every frame
  virtual void OnLateFrame() {}  // every frame, after all OnFrame calls
  virtual void OnDisabled() {}
  virtual void OnDestroyed() {}
  virtual void OnPaused(bool /*paused*/) {}
  virtual void OnFocusChanged(bool /*focused*/) {}
  virtual void OnQuit() {}
  virtual void OnSpawned(ObjectPool& /*pool*/) {}
  virtual void OnDespawned(ObjectPool& /*pool*/) {}

  enum Callback : uint32_t { kFrame = 1, kLateFrame = 2, kFixedStep = 4 };
  template <class T>
  static constexpr uint32_t CallbacksOf() {
    using Base = void (Component::*)();
    return (std::is_same_v<decltype(&T::OnFrame), Base> ? 0u : kFrame) |
           (std::is_same_v<decltype(&T::OnLateFrame), Base> ? 0u : kLateFrame) |
           (std::is_same_v<decltype(&T::OnFixedStep), Base> ? 0u : kFixedStep);
  }

 protected:
  Component() = default;

 private:
  friend class SceneObject;
  friend class World;
  SceneObject* object_ = nullptr;
  bool enabled_ = true;
  bool created_ = false;
  bool running_ = false;  // between OnEnabled and OnDisabled
  bool started_ = false;
  bool waiting_ = false;  // queued for OnStarted
  // Where it stands in the world's lists of per-frame callbacks; -1 when it does not.
  int32_t places_[3] = {-1, -1, -1};
};

}  // namespace engine
