// All scenes and objects of the running program and the frame loop that calls their components.
// One world exists at a time, reached as Service<World>(); tests make their own and step it by hand.
#pragma once

#include <algorithm>
#include <limits>
#include <memory>
#include <optional>

#include "engine/Routines.h"
#include "engine/SceneObject.h"
#include "engine/Service.h"

namespace engine {

// A named set of root objects, in their order.
class Scene {
 public:
  explicit Scene(std::string name, Json settings = {})
      : name_(std::move(name)), settings_(std::move(settings)) {}
  const std::string& GetName() const { return name_; }
  // "settings" of the scene's file, which the code that draws the scene reads.
  const Json& GetSettings() const { return settings_; }
  std::span<Transform* const> GetRoots() const { return roots_; }
  // Calls `callback` once the scene is unloaded and its objects are destroyed.
  void WhenUnloaded(std::function<void()> callback) { whenUnloaded_.push_back(std::move(callback)); }

 private:
  friend class Transform;
  friend class World;
  std::string name_;
  Json settings_;
  std::vector<Transform*> roots_;
  std::vector<std::function<void()>> whenUnloaded_;
  bool unloading_ = false;
};

// Clocks of the frame loop in seconds. Scaled ones stop with `scale` 0.
struct FrameTime {
  float delta = 0;
  // A longer frame counts as this many seconds, before `scale` is applied.
  float longestDelta = std::numeric_limits<float>::infinity();
  float fixedDelta = 0.02f;
  float scale = 1;
  double now = 0;
  double realDelta = 0;
  double realNow = 0;
  double sinceSceneLoad = 0;
  int64_t frame = 0;

  // Unscaled seconds of this frame, at most `longestDelta`, so that a pause of the program doesn't count.
  double GetPlayedDelta() const { return std::min<double>(realDelta, longestDelta); }
};

class World {
 public:
  World();
  ~World();
  World(const World&) = delete;
  // What Service<World>() calls without a world: throws, as none is made on demand.
  static std::unique_ptr<World> Make();
  static bool Exists() { return ServiceStandIn<World>::Exists(); }

  // An empty, active object at identity pose, as a root of the active scene or below `parent`.
  SceneObject& CreateObject(std::string name, Transform* parent = nullptr);
  // Creates an object outside every scene: it is never active and gets no callbacks. Templates are such
  // objects. So are objects that are set up in several steps, until Place.
  SceneObject& CreateBlank(std::string name, Transform* parent = nullptr);
  // Brings a root outside all scenes into a scene; created and enabled callbacks run before it returns.
  void Place(SceneObject& blank, Transform* parent = nullptr);
  // Brings several roots outside all scenes into a scene together: each callback finds all of them there.
  void Place(std::span<Transform* const> blanks, Scene& scene);

  // Ends a component, or an object with everything below. At once it leaves its parent, is inactive, and
  // handles to it and everything below read as null. Disabled callbacks of the whole tree, then its destroyed
  // ones, run with the next Settle, at the latest at the end of the frame; then memory is freed. Destroying a
  // transform throws.
  void Destroy(Object& object);
  // Like Destroy, but runs the callbacks before it returns.
  void DestroyNow(Object& object);

  Scene& CreateScene(std::string name, Json settings = {});
  Scene* FindScene(std::string_view name) const;
  // Destroys the scene's objects now, in their order. If the scene was active, the scene loaded last becomes
  // active.
  void UnloadScene(Scene& scene);
  Scene& GetActiveScene() const { return *activeScene_; }
  void SetActiveScene(Scene& scene) { activeScene_ = &scene; }
  // All scenes in load order; the first holds objects that survive scene loads.
  std::span<const std::unique_ptr<Scene>> GetScenes() const { return scenes_; }
  // Moves a root to the first scene, which is never unloaded.
  void KeepAcrossScenes(SceneObject& root);

  // Finds an active object by name or by path "Parent/Child": scenes in load order, depth first. A path that
  // starts with a slash begins at a root.
  SceneObject* Find(std::string_view path) const;
  template <class T>
  std::vector<T*> FindComponents(bool includeInactive = false) const {
    std::vector<T*> found;
    for (const auto& scene : scenes_) {
      for (const Transform* root : scene->GetRoots())
        root->GetSceneObject().CollectBelow(found, includeInactive);
    }
    return found;
  }

  FrameTime& GetTime() { return time_; }
  // Runs one frame that takes `seconds` of real time: fixed steps, frame calls, routines that are due,
  // animation, late calls, end-of-frame routines, end callbacks.
  void Frame(double seconds);
  // Runs OnStarted of new components and the end callbacks of destroyed objects, until none is left. The
  // simulation calls this in each tick, so that their time doesn't depend on the frame rate.
  void Settle();
  void Pause(bool paused);
  // Runs the quit callbacks of all components, which are destroyed only with the world.
  void Quit();

 private:
  friend class Component;
  friend class SceneObject;
  friend class Transform;
  friend class TreeCopy;
  enum List { kFrameList, kLateList, kFixedList, kAnimateList, kLists };

  // Makes an object with its transform. The caller adds it to a scene, a parent or `blanks_`.
  static SceneObject* MakeObject(std::string name);
  void Start(Component& component);
  void Enlist(Component& component);
  void Stop(Component& component);
  void Run(std::span<const Ref<Component>> components, bool active);
  void Create(std::span<const Ref<Component>> components);
  void RunStarts();
  void RunEnds();
  void RunList(List list, void (Component::*callback)());
  void Retire(SceneObject& object);
  void Detach(Object& object);
  // Runs the end callbacks of a destroyed object: OnDisabled for its whole tree, then OnDestroyed.
  void RunEnd(Object& object);
  static void ShowTree(SceneObject& object, bool shown);
  void StopTree(SceneObject& object);
  void EndTree(SceneObject& object);
  void End(Component& component);
  void Clear(Scene& scene);
  void Flush();
  template <class F>
  void ForEachComponent(F&& call);

  FrameTime time_;
  double fixedRest_ = 0;
  std::vector<std::unique_ptr<Scene>> scenes_;
  Scene* activeScene_;
  std::vector<Transform*> blanks_;  // roots of objects in no scene: templates and copies in the making
  Routines routines_;
  // Positions of the running passes over `toStart_` and `ending_`. They are members because a callback may
  // start another pass, which goes on from there.
  std::vector<Ref<Component>> toStart_;
  size_t nextStart_ = 0;
  // For each per-frame callback, the running components that override it, in the order they were enabled.
  // Entries of disabled ones are null until the list is run next.
  std::vector<Component*> lists_[kLists];
  struct Ending {
    Object* object;
    bool hooksDone;
  };
  std::vector<Ending> ending_;
  size_t nextEnd_ = 0;
  // Unloaded scenes last as long as their objects: until the end of the frame.
  std::vector<std::unique_ptr<Scene>> endedScenes_;
  bool closing_ = false;
  // Service<World>() gives this world until the destructor resets `standIn_`.
  std::optional<ServiceStandIn<World>> standIn_;
};

}  // namespace engine
