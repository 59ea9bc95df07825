/*
 * Brings the application's messages to objects of the game. Send moves the three texts into a task
 * for the main thread, where Deliver finds the object by name and calls its method.
 */
#include "device/host/HostMessages.h"

#include "core/DispatcherEx.h"
#include "engine/base/Log.h"

using engine::Log;
using engine::World;

namespace device {
namespace {

void Deliver(const std::string& object, const std::string& method, const std::string& text) {
  // A message may arrive while there is no world; it is then logged and dropped.
  engine::SceneObject* const receiver = World::Exists() ? engine::Service<World>().Find(object) : nullptr;
  const engine::Value argument = engine::Value::Of(text);
  if (!receiver || !receiver->SendMessage(method, {&argument, 1}))
    Log::Warning("Nobody takes the application's message {0}.{1}", object, method);
}

}  // namespace

void HostMessages::Send(std::string object, std::string method, std::string text) {
  core::DispatcherEx::RunOnMainThread([object = std::move(object), method = std::move(method),
                                       text = std::move(text)] { Deliver(object, method, text); });
}

engine::SceneObject& HostMessages::FindOrMake(const std::string& name) {
  World& world = engine::Service<World>();
  // An object that already has this name is returned as it is; only a new one is marked to stay
  // across scenes here.
  if (engine::SceneObject* const found = world.Find(name)) return *found;
  engine::SceneObject& made = world.CreateObject(name);
  world.KeepAcrossScenes(made);
  return made;
}

}  // namespace device
