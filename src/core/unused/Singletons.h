// Unused: the program has core/Single.h.
// Base classes for services with one instance, created on first use. Main thread only.
#pragma once

#include <memory>

#include "engine/World.h"

// Base class of plain classes, as in: class Cutscenes : public Singleton<Cutscenes>.
template <class T>
class Singleton {
 public:
  static T& Instance() {
    static T ins;
    return ins;
  }
};

namespace Vantorel {

// Base class of plain classes with a function for initialization and an explicit release.
template <class T>
class Singleton {
 public:
  static T& instance() {
    if (!m_instance) {
      m_instance = std::make_unique<T>();
      m_instance->Init();
    }
    return *m_instance;
  }
  static void Release() { m_instance.reset(); }
  virtual ~Singleton() = default;
  virtual void Init() {}

 private:
  static inline std::unique_ptr<T> m_instance;
};

// Base class of components. The instance is searched in the scene, or created on a new object below the
// persistent object "Boot". On a root object it survives scene changes; below other objects it is destroyed
// with them.
template <class T>
class MonoSingleton : public engine::Component {
 public:
  static T& Instance() {
    if (!mInstance) {
      engine::World& world = engine::Service<engine::World>();
      if (const auto found = world.FindComponents<T>(); !found.empty()) {
        mInstance = found.front();
      } else {
        engine::SceneObject& object = world.CreateObject(std::string(engine::TypeOf<T>().GetShortName()));
        mInstance = &object.AddComponent<T>();
        object.GetTransform().SetParent(&Boot(world).GetTransform());
      }
    }
    return *mInstance;
  }
  // Does nothing itself; calling it through Instance() creates the instance.
  void Startup() {}
  void DestroySelf() {
    Dispose();
    mInstance = nullptr;
    engine::Service<engine::World>().Destroy(GetSceneObject());
  }

  virtual void Init() {}
  virtual void Dispose() {}
  void OnCreated() override {
    if (!mInstance) mInstance = static_cast<T*>(this);
    if (!GetTransform().GetParent()) engine::Service<engine::World>().KeepAcrossScenes(GetSceneObject());
    Init();
  }

 private:
  static engine::SceneObject& Boot(engine::World& world) {
    if (engine::SceneObject* boot = world.Find("Boot")) return *boot;
    engine::SceneObject& boot = world.CreateObject("Boot");
    world.KeepAcrossScenes(boot);
    return boot;
  }
  static inline engine::Ref<T> mInstance;
};

}  // namespace Vantorel
