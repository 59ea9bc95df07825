#include "script_bridge/framework/LuaHelper.h"

#include <cmath>

#include "battle/room/Room.h"
#include "engine/SceneObject.h"
#include "engine/ValueArray.h"
#include "engine/base/Log.h"
#include "engine/lua/LuaState.h"
#include "launcher/GameManager.h"
#include "launcher/framework/Facade.h"
#include "script_bridge/framework/SceneObjectSwitch.h"

namespace ScriptFramework {
namespace {

using engine::Component;
using engine::Log;
using engine::Registry;
using engine::SceneObject;

template <class T>
T Convert(const engine::Value& value) {
  return value.To<T>();
}

// A manager's name as a template argument. Scripts have a function without arguments for each manager, and
// `GetManager` makes these functions.
template <size_t N>
struct ManagerName {
  constexpr ManagerName(const char (&name)[N]) { std::copy_n(name, N, text); }
  char text[N];
};
template <ManagerName kName>
Component* GetManager() {
  return Facade::GetManager(kName.text);
}

Component* GetGameManager() {
  Vantorel::GameManager* const instance = Vantorel::GameManager::Instance.Get();
  return instance && instance->mainSettings.testScene ? instance : Facade::GetManager("GameManager");
}

Component* GetComponent(SceneObject* object, const std::string& classname) {
  const engine::Type* const type = Registry::Find(classname);
  return object && type ? object->GetComponent(*type) : nullptr;
}

// Finds the components of this class on the object and on all objects below it. Leaves out inactive objects.
std::vector<Component*> FindInChildren(SceneObject* object, const std::string& classname) {
  std::vector<Component*> found;
  const engine::Type* const type = Registry::Find(classname);
  if (!object || !type) return found;
  for (Component* component : object->GetComponentsInChildren<Component>()) {
    if (component->GetType().Is(*type)) found.push_back(component);
  }
  return found;
}

// Returns a list for scripts. Returns nil if the object or the class doesn't exist.
engine::Value GetComponentsInChildren(SceneObject* object, const std::string& classname) {
  if (!object || !Registry::Find(classname)) return {};
  return engine::Value::Of(FindInChildren(object, classname));
}

Component* GetComponentInChildren(SceneObject* object, const std::string& classname) {
  const std::vector<Component*> found = FindInChildren(object, classname);
  return found.empty() ? nullptr : found.front();
}

std::vector<engine::Transform*> GetAllChild(SceneObject* object) {
  if (!object) return {};
  const auto children = object->GetTransform().GetChildren();
  return {children.begin(), children.end()};
}

void PauseGame(bool paused) {
  battle::Room::WarnOutsideTick("LuaHelper", "PauseGame");
  if (!battle::Room::current) return;
  paused ? battle::Room::current->Pause() : battle::Room::current->Resume();
}

void OnCallLuaFunc(const std::string& data, const engine::Delegate<void(std::string)>& func) {
  if (func) func(data);
  Log::Warning("OnCallLuaFunc length:>>{0}", data.size());
}

void OnJsonCallFunc(const std::string& data, const engine::Delegate<void(std::string)>& func) {
  Log::Warning("OnJsonCallback data:>>{0} lenght:>>{1}", data, data.size());
  if (func) func(data);
}

void DescribeManagers(engine::TypeBuilder<LuaHelper>& type) {
  type.StaticMethod("GetPanelManager", &GetManager<"PanelManager">);
  type.StaticMethod("GetResManager", &GetManager<"ResourceManager">);
  type.StaticMethod("GetNetManager", &GetManager<"NetworkManager">);
  type.StaticMethod("GetSoundManager", &GetManager<"SoundManager">);
  type.StaticMethod("GetPomeloClientManager", &GetManager<"PomeloClientManager">);
  type.StaticMethod("GetPushNotificationManager", &GetManager<"PushNotificationManager">);
  type.StaticMethod("GetGameCenterManager", &GetManager<"GameCenterManager">);
  type.StaticMethod("GetHTMLManager", &GetManager<"HTMLManager">);
  type.StaticMethod("GetLuaManager", &GetManager<"LuaManager">);
  type.StaticMethods<&GetGameManager>();
}

}  // namespace

void LuaHelper::Describe(engine::TypeBuilder<LuaHelper>& type) {
  DescribeManagers(type);
  // These functions convert a number to a plain one. Some of the game's numbers are encrypted in memory.
  type.StaticMethod("GetInt", &Convert<int32_t>).StaticMethod("GetFloat", &Convert<float>);
  type.StaticMethod("GetDouble", &Convert<double>);
  // Returns the class that scripts know by this name; nil if there is none.
  type.StaticMethod("GetType", [](const std::string& classname) {
    engine::LuaState* const lua = engine::LuaState::current;
    return lua && Registry::Find(classname) ? lua->Get(classname) : engine::Value();
  });
  type.StaticMethods<&GetComponent, &GetComponentInChildren, &GetComponentsInChildren, &GetAllChild>();
  type.StaticMethod("Action", [](const engine::Delegate<void()>& func) { return func; });
  type.StaticMethod("VoidDelegate", [](const engine::Delegate<void(SceneObject*)>& func) { return func; });
  type.StaticMethod("CallAction", [](const engine::Delegate<void()>& act) {
    if (act) act();
  });
  type.StaticMethods<&PauseGame, &script_bridge::EnableSceneObject>();
  type.StaticMethod("IsResourceCached", [](const std::string&) { return true; });
  type.StaticMethods<&OnCallLuaFunc, &OnJsonCallFunc>();
}

}  // namespace ScriptFramework

namespace script_bridge {

std::vector<std::string> LuaTimeHelper::TimeSpanLua(double seconds) {
  const int64_t whole = std::llround(seconds * 1000) / 1000;
  std::vector<std::string> parts;
  for (const int64_t part : {whole / 86400, whole / 3600 % 24, whole / 60 % 60, whole % 60})
    parts.push_back(engine::Format("{0:D2}", part));
  return parts;
}

}  // namespace script_bridge
