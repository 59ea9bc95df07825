// Services that exist once and are made on first use. Main thread only.
#pragma once

#include <memory>

#include "engine/World.h"

// For plain objects: class Cutscenes : public Singleton<Cutscenes>.
template <class T>
class Singleton {
 public:
  static T& Instance() {
    static T ins;
    return ins;
  }
};

namespace Vantorel {

// With an initialisation hook and an explicit release.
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

// For components: found in the scene, or made on an object of its own under the persistent object "Boot".
// One on a root object survives scene loads. Below others it lives as long as they do.
template <class T>
class MonoSingleton : public engine::Component {
 public:
  static T& Instance() {
    if (!mInstance) {
      engine::World& world = engine::World::Get();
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
  // Through Instance() it makes sure that there is one.
  void Startup() {}
  void DestroySelf() {
    Dispose();
    mInstance = nullptr;
    engine::World::Get().Destroy(GetSceneObject());
  }

  virtual void Init() {}
  virtual void Dispose() {}
  void OnCreated() override {
    if (!mInstance) mInstance = static_cast<T*>(this);
    if (!GetTransform().GetParent()) engine::World::Get().KeepAcrossScenes(GetSceneObject());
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
