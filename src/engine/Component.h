// A component of a scene object. Classes override the callbacks they need; the registry notes which ones, so
// that the frame loop calls no others.
#pragma once

#include <functional>

#include "engine/Routine.h"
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

  // Runs the routine up to its first wait before it returns. It ends with the component, and when the object
  // is deactivated unless `life` says otherwise; disabling the component changes nothing. On an inactive
  // object it doesn't start: that is logged, and the returned handle is empty. An error that leaves the
  // routine is logged and ends it.
  RoutineHandle StartRoutine(Routine routine, std::string name = {},
                             RoutineLife life = RoutineLife::WhileActive);
  // Calls `call` after `delay` seconds of engine time, in the next frame at the soonest, and then every
  // `period` seconds; in every frame if `period` is 0 or less. Overdue calls follow in the same frame. The
  // calls continue while the object is inactive and after errors. StopRoutine(name) ends them.
  RoutineHandle CallRepeatedly(std::function<void()> call, float delay, float period, std::string name = {});
  // Ends all routines of this component with that name.
  void StopRoutine(std::string_view name);

  // Callbacks in the order of a component's life. An exception thrown by a callback is logged and ends only
  // that callback. While OnDisabled and OnDestroyed of a destroyed object run, handles to everything
  // destroyed with it still work, so that a component can undo what it did to those objects; events no longer
  // reach them.
  virtual void OnCreated() {}    // once, when its object is first active; designer-set fields are filled in
  virtual void OnEnabled() {}    // each time it becomes enabled on an active object
  virtual void OnStarted() {}    // once, before its first frame
  virtual void OnFixedStep() {}  // at fixed intervals of engine time, not in the simulation's ticks
  virtual void OnFrame() {}      // every frame
  virtual void OnAnimate() {}    // every frame, after all OnFrame calls; for components that move bones
  virtual void OnLateFrame() {}  // every frame, after all OnAnimate calls
  virtual void OnDisabled() {}
  virtual void OnDestroyed() {}
  virtual void OnPaused(bool /*paused*/) {}
  virtual void OnQuit() {}
  virtual void OnSpawned(ObjectPool& /*pool*/) {}
  virtual void OnDespawned(ObjectPool& /*pool*/) {}

  enum Callback : uint32_t { kFrame = 1, kLateFrame = 2, kFixedStep = 4, kAnimate = 8 };
  template <class T>
  static constexpr uint32_t CallbacksOf() {
    using Base = void (Component::*)();
    return (std::is_same_v<decltype(&T::OnFrame), Base> ? 0u : kFrame) |
           (std::is_same_v<decltype(&T::OnLateFrame), Base> ? 0u : kLateFrame) |
           (std::is_same_v<decltype(&T::OnFixedStep), Base> ? 0u : kFixedStep) |
           (std::is_same_v<decltype(&T::OnAnimate), Base> ? 0u : kAnimate);
  }

 protected:
  Component() = default;

  // Calls the method of this component whenever the event is raised, until the component ends. `event` is an
  // Event or a message of core/MessengerEvents.h. Listening twice changes nothing.
  template <class Event, class C, class... A>
  void Listen(Event&& event, void (C::*method)(A...)) {
    Subscribe(event, Delegate<void(A...)>(static_cast<C*>(this), method));
  }
  // Ends a `Listen` before the component ends, for instance when its object returns to its pool.
  template <class Event, class C, class... A>
  void StopListening(Event&& event, void (C::*method)(A...)) {
    Unsubscribe(event, Delegate<void(A...)>(static_cast<C*>(this), method));
  }

 private:
  friend class Routines;
  friend class SceneObject;
  friend class TreeCopy;
  friend class World;
  SceneObject* object_ = nullptr;
  bool enabled_ = true;
  bool created_ = false;  // OnCreated has begun
  bool ready_ = false;    // OnCreated has returned
  bool running_ = false;  // between OnEnabled and OnDisabled
  bool started_ = false;
  bool waiting_ = false;      // queued for OnStarted
  int32_t routineCount_ = 0;  // number of running routines
  // Indices in the world's lists of per-frame callbacks; -1 when not listed.
  int32_t listIndices_[4] = {-1, -1, -1, -1};
};

// Compiled only in Component.cpp, to save build time: the descriptions of all components use this function.
extern template void Registry::Add<Component>();

}  // namespace engine
