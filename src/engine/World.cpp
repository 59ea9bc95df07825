/*
 * Carries objects and components through their lives. Placing or activating objects collects the
 * changed components, and Run takes these through OnCreated and OnEnabled. New ones then wait in
 * `toStart_` for OnStarted, and only after it does Enlist put them in the lists that Frame walks.
 * Destroying detaches an object at once and queues it in `ending_`; its memory is released only in
 * Flush, after the end callbacks. Callbacks may create, destroy or deactivate other objects, so
 * the loops around them work with checked handles, indices and cursors kept in members, and set
 * their flags before the call.
 */
#include "engine/World.h"

#include <algorithm>

#include "engine/GeometryTypes.h"
#include "engine/Guard.h"
#include "engine/Input.h"
#include "engine/ObjectPool.h"
#include "engine/Preferences.h"
#include "engine/Service.h"
#include "engine/TextAsset.h"

namespace engine {
namespace {

// Most fixed steps in one frame, so that a long halt doesn't cause another one.
constexpr int kMostFixedSteps = 16;

// ---- First calls of new components

// Components added to the per-frame lists since the OnFrame calls of the current frame began; empty between
// frames.
std::vector<Ref<Component>> newcomers;
// On from just before the OnFrame pass until the first calls are done. Components that start
// earlier in the frame are in the lists already and get the normal passes.
bool collectsNewcomers = false;
// New components may create others in their first calls. Up to this many generations get their first calls in
// one frame.
constexpr int kMostGenerations = 3;

void CallNewcomers(size_t first, size_t end, Component::Callback kind, void (Component::*callback)()) {
  for (size_t i = first; i < end; ++i) {
    // Copies the handle, as a callback may enlist more components and so move the vector's items.
    const Ref<Component> component = newcomers[i];
    if (!component || !component->IsActiveAndEnabled() || !(component->GetType().GetCallbacks() & kind))
      continue;
    Guard(*component, [&] { (component.Get()->*callback)(); });
  }
}

// Objects created during a frame are drawn at its end, and would still look like their templates. So their
// components get their frame callbacks once before that, with a frame time of 0 and without input.
void RunFirstCalls(FrameTime& time, const std::function<void()>& runStarts) {
  const float delta = std::exchange(time.delta, 0.0f);
  const double realDelta = std::exchange(time.realDelta, 0);
  Service<Input>().HideDuring([&] {
    size_t first = 0;
    for (int generation = 0; generation < kMostGenerations; ++generation) {
      runStarts();
      // Taken after the starts, so that it includes what they enlisted. If generation 0 covers
      // places 0 to 2 and its callbacks create two more components, the next round starts those
      // and covers 3 to 4. What the last round creates stays in `toStart_` for the next frame.
      const size_t end = newcomers.size();
      CallNewcomers(first, end, Component::kFrame, &Component::OnFrame);
      CallNewcomers(first, end, Component::kAnimate, &Component::OnAnimate);
      CallNewcomers(first, end, Component::kLateFrame, &Component::OnLateFrame);
      first = end;
    }
  });
  time.delta = delta;
  time.realDelta = realDelta;
}

}  // namespace

World::World() {
  if (Exists()) throw std::logic_error("A world exists already");
  standIn_.emplace(*this);
  AssertMainThread();
  RegisterGeometry();
  AddTypes<Component, Transform, SceneObject, ObjectPool, Preferences, TextAsset>();
  // The first scene must stay the persistent one: KeepAcrossScenes moves objects into it and
  // UnloadScene refuses it.
  scenes_.push_back(std::make_unique<Scene>("persistent"));
  activeScene_ = &CreateScene("");
}

World::~World() {
  // New objects stay outside every scene while `closing_`, so that the loops below end.
  closing_ = true;
  // Limit the index again, as callbacks may unload scenes.
  for (size_t i = scenes_.size(); i > 0; i = std::min(i - 1, scenes_.size())) Clear(*scenes_[i - 1]);
  // Ends the objects that are in no scene. The end callbacks in Flush may create further ones,
  // hence the outer loop.
  while (!blanks_.empty() || !ending_.empty()) {
    while (!blanks_.empty()) Destroy(blanks_.back()->GetSceneObject());
    Flush();
  }
  standIn_.reset();
}

std::unique_ptr<World> World::Make() {
  throw std::logic_error("There is no world");
}

SceneObject* World::MakeObject(std::string name) {
  auto* object = new SceneObject;
  object->type_ = &TypeOf<SceneObject>();
  object->name_ = std::move(name);
  object->transform_ = &object->AddComponent<Transform>();
  return object;
}

// Makes an object outside every scene. `blanks_` records it, so that the destructor can find it
// even if it is never placed.
SceneObject& World::CreateBlank(std::string name, Transform* parent) {
  SceneObject* const object = MakeObject(std::move(name));
  blanks_.push_back(object->transform_);
  if (parent) object->transform_->SetParent(parent, false);
  return *object;
}

SceneObject& World::CreateObject(std::string name, Transform* parent) {
  SceneObject& object = CreateBlank(std::move(name));
  Place(object, parent);
  return object;
}

void World::Place(SceneObject& blank, Transform* parent) {
  Transform& transform = blank.GetTransform();
  // A destroyed parent counts as none: the object then becomes a root of the active scene.
  if (parent && parent->IsAlive()) {
    transform.SetParent(parent, false);
    return;
  }
  Transform* const list[] = {&transform};
  Place(list, *activeScene_);
}

void World::Place(std::span<Transform* const> blanks, Scene& scene) {
  // Checks all blanks before it moves the first, so that an error leaves none of them placed.
  for (const Transform* blank : blanks) {
    if (blank->GetSceneObject().scene_ || blank->parent_)
      throw std::logic_error(Format("[{0}] is in a scene already", blank->GetSceneObject().GetName()));
  }
  if (closing_) return;
  std::vector<Ref<Component>> changed;
  for (Transform* blank : blanks) {
    if (!blank->IsAlive()) continue;
    blank->MoveTo(scene);
    blank->GetSceneObject().TakeActive(true, changed);
  }
  // Runs callbacks only when all blanks are in the scene and active, so that the first callback
  // can already find the others.
  Run(changed, true);
}

// ---- Callbacks

void World::Run(std::span<const Ref<Component>> components, bool active) {
  if (!active) {
    for (const auto& component : components) {
      // Checks the state again, as the OnDisabled of an earlier component may have switched this
      // one back on.
      if (component && !component->IsActiveAndEnabled()) Stop(*component);
    }
    return;
  }
  // All components get OnCreated before the first gets OnEnabled.
  Create(components);
  for (const auto& component : components) {
    // `ready_` is set only after OnCreated returns. If OnCreated itself causes another Run, that
    // one leaves the component alone, and the outer Run enables it afterwards.
    if (component && component->ready_ && component->IsActiveAndEnabled()) Start(*component);
  }
}

// Each callback may destroy or deactivate the next components.
void World::Create(std::span<const Ref<Component>> components) {
  for (const auto& component : components) {
    if (!component || component->created_ || !component->object_->active_) continue;
    // Set before the call, so that a nested Run can't call OnCreated a second time.
    component->created_ = true;
    Guard(*component, [&, it = component.Get()] { it->OnCreated(); });
    if (component) component->ready_ = true;
  }
}

// Enables a component that isn't running yet. The first time, it queues the component for
// OnStarted; on later occasions the component returns to the frame lists at once.
void World::Start(Component& component) {
  if (component.running_ || !component.IsAlive()) return;
  component.running_ = true;
  const Ref<Component> self(&component);
  Guard(component, [&] { component.OnEnabled(); });
  // OnEnabled may have destroyed or disabled the component.
  if (!self || !component.running_) return;
  // A component that was disabled and enabled again before its OnStarted is still in the queue, so
  // it needs neither branch.
  if (!component.started_ && !component.waiting_) {
    component.waiting_ = true;
    toStart_.push_back(self);
  } else if (component.started_) {
    Enlist(component);
  }
}

void World::Enlist(Component& component) {
  const uint32_t callbacks = component.GetType().GetCallbacks();
  for (int list = 0; list < kLists; ++list) {
    // Bit n of the mask stands for list n: a mask of 5 selects lists 0 and 2. An index of 0 or
    // more means that the component is listed already.
    if (!(callbacks & (1u << list)) || component.listIndices_[list] >= 0) continue;
    component.listIndices_[list] = static_cast<int32_t>(lists_[list].size());
    lists_[list].push_back(&component);
  }
  if (collectsNewcomers && callbacks) newcomers.emplace_back(&component);
}

void World::Stop(Component& component) {
  // Comes before the check of `running_`, as a component that isn't running may still have
  // routines. Disabling just the component, while its object stays active, stops none of them
  // here.
  if (component.routineCount_ > 0) {
    if (!component.IsAlive()) {
      routines_.StopAll(component);
    } else if (!component.object_->active_) {
      routines_.StopActive(component);
    }
  }
  if (!component.running_) return;
  component.running_ = false;
  for (int list = 0; list < kLists; ++list) {
    int32_t& place = component.listIndices_[list];
    // Leaves a gap instead of erasing, as RunList may be walking this list and the other
    // components' indices must stay right. RunList closes the gaps after its pass.
    if (place >= 0) lists_[list][static_cast<size_t>(place)] = nullptr;
    place = -1;
  }
  Guard(component, [&] { component.OnDisabled(); });
}

void World::RunStarts() {
  // Components that are added during the pass start in the same pass.
  while (nextStart_ < toStart_.size()) {
    // The cursor is a member, so a nested call goes on behind this entry instead of starting it
    // twice. Once that call has emptied the queue, this loop ends too.
    const Ref<Component> component = toStart_[nextStart_++];
    if (!component) continue;
    // Cleared even if the component isn't running now, so that Start can queue it again when it is
    // next enabled.
    component->waiting_ = false;
    if (!component->running_ || component->started_) continue;
    component->started_ = true;
    Guard(*component, [&] { component->OnStarted(); });
    // Enlisted only after OnStarted, so that no frame callback comes before it.
    if (component && component->running_) Enlist(*component);
  }
  toStart_.clear();
  nextStart_ = 0;
}

void World::RunEnds() {
  // Callbacks may destroy more objects, which then end in the same pass.
  while (nextEnd_ < ending_.size()) {
    // Copies the entry, as callbacks may make `ending_` grow. The entries stay in place until
    // Flush deletes their objects.
    const Ending ending = ending_[nextEnd_++];
    if (!ending.hooksDone) RunEnd(*ending.object);
  }
}

// Repeats both passes until neither queue has work, as starts may destroy objects and ends may
// create some. Unlike Flush it releases no memory.
void World::Settle() {
  while (nextStart_ < toStart_.size() || nextEnd_ < ending_.size()) {
    RunStarts();
    RunEnds();
  }
}

void World::RunList(List list, void (Component::*callback)()) {
  auto& components = lists_[list];
  // Components added during the pass wait for the next one.
  const size_t count = components.size();
  for (size_t i = 0; i < count; ++i) {
    Component* const component = components[i];
    // A destroyed component keeps its place until its end callbacks run, so it must be skipped
    // here.
    if (component && component->IsAlive()) Guard(*component, [&] { (component->*callback)(); });
  }
  // Closes the gaps and keeps the order: [A, null, C] becomes [A, C], and the index of C changes
  // from 2 to 1. Components added during the pass are kept as well.
  size_t kept = 0;
  for (Component* component : components) {
    if (!component) continue;
    component->listIndices_[list] = static_cast<int32_t>(kept);
    components[kept++] = component;
  }
  components.resize(kept);
}

void World::Frame(double seconds) {
  time_.realDelta = seconds;
  time_.realNow += seconds;
  // The limit applies before the scale: with a limit of 0.1 and a scale of 2, a frame of 0.5
  // seconds gives 0.2, while `realDelta` stays 0.5.
  time_.delta = std::min(static_cast<float>(seconds), time_.longestDelta) * time_.scale;
  time_.now += time_.delta;
  time_.sinceSceneLoad += time_.delta;
  ++time_.frame;

  RunStarts();
  // Time too short for a whole step is carried over: with steps of 0.02, a rest of 0.05 gives two
  // steps and leaves 0.01.
  fixedRest_ += time_.delta;
  for (int step = 0; step < kMostFixedSteps && fixedRest_ >= time_.fixedDelta; ++step) {
    fixedRest_ -= time_.fixedDelta;
    RunList(kFixedList, &Component::OnFixedStep);
    routines_.Run(RoutineWait::Moment::FixedStep, time_);
  }
  // Drops what the step limit left over, except for one step. With steps of 0.02, a rest of 0.5
  // runs 16 steps, and the remaining 0.18 is cut to 0.02.
  fixedRest_ = std::min<double>(fixedRest_, time_.fixedDelta);
  collectsNewcomers = true;
  RunList(kFrameList, &Component::OnFrame);
  routines_.Run(RoutineWait::Moment::Frame, time_);
  RunList(kAnimateList, &Component::OnAnimate);
  RunList(kLateList, &Component::OnLateFrame);
  routines_.Run(RoutineWait::Moment::EndOfFrame, time_);
  if (!toStart_.empty() || !newcomers.empty()) RunFirstCalls(time_, [this] { RunStarts(); });
  collectsNewcomers = false;
  newcomers.clear();
  Flush();
}

template <class F>
void World::ForEachComponent(F&& call) {
  // Collects handles first, as the calls may create or destroy components.
  std::vector<Ref<Component>> all;
  for (Component* component : FindComponents<Component>()) all.emplace_back(component);
  for (const auto& component : all) {
    if (component && component->created_) Guard(*component, [&] { call(*component); });
  }
}

void World::Pause(bool paused) {
  ForEachComponent([=](Component& component) { component.OnPaused(paused); });
}
void World::Quit() {
  ForEachComponent([](Component& component) { component.OnQuit(); });
}

// ---- Ends

void World::Retire(SceneObject& object) {
  object.Object::Retire();
  // Also makes Create skip components of this tree that haven't had their OnCreated yet.
  object.active_ = false;
  for (Component* component : object.components_) component->Object::Retire();
  for (Transform* child : object.GetTransform().children_) Retire(child->GetSceneObject());
}

void World::Detach(Object& object) {
  if (auto* component = dynamic_cast<Component*>(&object)) {
    if (dynamic_cast<Transform*>(component)) throw std::logic_error("A transform ends only with its object");
    // The object forgets the component, but `object_` stays set, as RunEnd needs the owner.
    std::erase(component->object_->components_, component);
    component->Object::Retire();
    return;
  }
  auto& sceneObject = dynamic_cast<SceneObject&>(object);
  Transform& transform = sceneObject.GetTransform();
  // Unlinks only the top of the tree. The links below it stay, as RunEnd walks them later.
  transform.LeaveSiblings();
  Retire(sceneObject);
}

void World::RunEnd(Object& object) {
  auto* const component = dynamic_cast<Component*>(&object);
  SceneObject& owner = component ? *component->object_ : static_cast<SceneObject&>(object);
  // Handles to the destroyed tree must work during its callbacks. If one of these callbacks has called this
  // function, they work already and must continue to do so.
  const bool hidden = !owner.ShowsInHandles();
  if (hidden) ShowTree(owner, true);
  if (component) {
    // Detach has taken the component out of its object's list, so ShowTree doesn't reach it.
    component->ShowInHandles(true);
    Stop(*component);
    End(*component);
    component->ShowInHandles(false);
  } else {
    // Two walks, so that all components of the tree get OnDisabled before the first gets
    // OnDestroyed.
    StopTree(owner);
    EndTree(owner);
  }
  if (hidden) ShowTree(owner, false);
}

void World::ShowTree(SceneObject& object, bool shown) {
  object.ShowInHandles(shown);
  for (Component* component : object.components_) component->ShowInHandles(shown);
  for (Transform* child : object.GetTransform().children_) ShowTree(child->GetSceneObject(), shown);
}

// Loops by index, as callbacks may add components. The children of a destroyed object don't change.
void World::StopTree(SceneObject& object) {
  for (size_t i = 0; i < object.components_.size(); ++i) Stop(*object.components_[i]);
  for (Transform* child : object.GetTransform().children_) StopTree(child->GetSceneObject());
}

void World::EndTree(SceneObject& object) {
  for (size_t i = 0; i < object.components_.size(); ++i) End(*object.components_[i]);
  for (Transform* child : object.GetTransform().children_) EndTree(child->GetSceneObject());
}

void World::End(Component& component) {
  // Only a component that had OnCreated gets OnDestroyed, and clearing the flag first prevents a
  // second call.
  if (std::exchange(component.created_, false)) Guard(component, [&] { component.OnDestroyed(); });
}

// The object counts as destroyed at once, but its end callbacks wait for RunEnds. A second call
// does nothing, so an object is queued only once.
void World::Destroy(Object& object) {
  if (!object.IsAlive()) return;
  Detach(object);
  ending_.push_back({&object, false});
}

void World::DestroyNow(Object& object) {
  if (!object.IsAlive()) return;
  Detach(object);
  // The memory stays until the end of the frame, as callers may be inside the object.
  ending_.push_back({&object, true});
  RunEnd(object);
}

void World::Flush() {
  RunEnds();
  const std::vector<Ending> gone = std::exchange(ending_, {});
  nextEnd_ = 0;
  const auto scenes = std::exchange(endedScenes_, {});
  // Deletes only after all end callbacks, as the end of a component uses its owner. The unloaded
  // scenes are released on return, after their objects.
  for (const Ending& ending : gone) delete ending.object;
}

// ---- Scenes and look-ups

Scene& World::CreateScene(std::string name, Json settings) {
  time_.sinceSceneLoad = 0;
  // The reference stays valid when `scenes_` grows, as each scene has its own allocation.
  return *scenes_.emplace_back(std::make_unique<Scene>(std::move(name), std::move(settings)));
}

Scene* World::FindScene(std::string_view name) const {
  for (const auto& scene : scenes_) {
    if (!scene->unloading_ && scene->GetName() == name) return scene.get();
  }
  return nullptr;
}

void World::Clear(Scene& scene) {
  while (!scene.roots_.empty()) DestroyNow(scene.roots_.front()->GetSceneObject());
}

void World::UnloadScene(Scene& scene) {
  if (&scene == scenes_.front().get())
    throw std::logic_error("The scene of persistent objects cannot be unloaded");
  // A callback that unloads the same scene again returns here.
  if (std::exchange(scene.unloading_, true)) return;
  // Replace the active scene first, as callbacks may make new objects in it.
  if (&scene == activeScene_) {
    // Picks the newest scene that isn't unloading and leaves out the persistent one, which is last
    // in reverse order. With persistent, A and B, unloading B activates A; unloading A as well
    // then creates an unnamed scene.
    const auto next = std::find_if(scenes_.rbegin(), scenes_.rend() - 1,
                                   [](const auto& entry) { return !entry->unloading_; });
    activeScene_ = next == scenes_.rend() - 1 ? &CreateScene("") : next->get();
  }
  Clear(scene);
  for (const auto& callback : std::exchange(scene.whenUnloaded_, {})) callback();
  // Searched only now, as the callbacks may have added or removed scenes.
  const auto place = std::ranges::find(scenes_, &scene, &std::unique_ptr<Scene>::get);
  // Kept until Flush, as destroyed objects of the scene still wait there.
  endedScenes_.push_back(std::move(*place));
  scenes_.erase(place);
}

void World::KeepAcrossScenes(SceneObject& root) {
  if (!root.IsAlive()) return;
  Transform& transform = root.GetTransform();
  if (transform.parent_ || !root.scene_)
    throw std::logic_error(Format("[{0}] is no root of a scene", root.GetName()));
  transform.MoveTo(*scenes_.front());
}

namespace {

// Searches depth first, an object before its children. An inactive object hides its whole subtree.
SceneObject* FindActive(Transform& at, const auto& accept) {
  SceneObject& object = at.GetSceneObject();
  if (!object.IsActiveInHierarchy()) return nullptr;
  if (SceneObject* found = accept(object)) return found;
  for (Transform* child : at.GetChildren()) {
    if (SceneObject* found = FindActive(*child, accept)) return found;
  }
  return nullptr;
}

// The active object at `path`, whose first name must be that of `object`; else null.
SceneObject* AtActivePath(SceneObject& object, std::string_view path) {
  // For "a/b/c", compares "a" with this object and passes "b/c" to the children. If the first
  // child named "b" has no "c", the next one of that name is tried.
  const size_t slash = path.find('/');
  if (!object.IsActiveInHierarchy() || object.GetName() != path.substr(0, slash)) return nullptr;
  if (slash == path.npos) return &object;
  for (Transform* child : object.GetTransform().GetChildren()) {
    if (SceneObject* found = AtActivePath(child->GetSceneObject(), path.substr(slash + 1))) return found;
  }
  return nullptr;
}

SceneObject* FindActive(const World& world, const auto& accept) {
  for (const auto& scene : world.GetScenes()) {
    for (Transform* root : scene->GetRoots()) {
      if (SceneObject* found = FindActive(*root, accept)) return found;
    }
  }
  return nullptr;
}

}  // namespace

SceneObject* World::Find(std::string_view path) const {
  // "/a/b" matches only if "a" is a root, while "a/b" may begin at any depth.
  const bool fromRoot = path.starts_with('/');
  if (fromRoot) path.remove_prefix(1);
  return FindActive(*this, [&](SceneObject& object) {
    return fromRoot && object.GetTransform().GetParent() ? nullptr : AtActivePath(object, path);
  });
}

}  // namespace engine
