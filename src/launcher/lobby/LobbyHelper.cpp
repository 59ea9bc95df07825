/*
 * Forwards calls from scripts to the lobby and login objects that are current at that moment.
 * Nothing is kept between calls, so scripts can call these functions in any order and across scene
 * changes.
 */
#include "launcher/lobby/LobbyHelper.h"

#include "engine/Input.h"
#include "engine/Service.h"
#include "launcher/lobby/Lobby.h"
#include "launcher/lobby/Login.h"

namespace launcher {

namespace {

void EnableContent(bool enabled) {
  // `current` is cleared when the lobby is destroyed, not here, so a later call can switch the
  // same lobby on again.
  if (Lobby::current) Lobby::current->GetSceneObject().SetActive(enabled);
}

void EnableGyro(bool enabled) {
  // The switch belongs to the input service, not to the lobby, so it keeps its value after the
  // lobby is gone.
  if (Lobby::current) engine::Service<engine::Input>().gyroscope = enabled;
}

void EnablePoint(const std::string& name) {
  if (Lobby::current) Lobby::current->EnablePoint(name);
}

void ShowAvatar(engine::SceneObject* avatar, const std::string& pointName) {
  if (Lobby::current) Lobby::current->ShowAvatar(avatar, pointName);
}

engine::Transform* GetCameraRoot() {
  return Lobby::current ? Lobby::current->GetCameraRoot() : nullptr;
}

void PlayLoginAnimation(const engine::Delegate<void()>& onCompleted) {
  if (Login::current) {
    Login::current->PlayAnimation(onCompleted);
  } else if (onCompleted) {
    // Without a login scene the callback still runs, or a script that waits for the animation
    // would never go on.
    onCompleted();
  }
}

}  // namespace

void LobbyHelper::Describe(engine::TypeBuilder<LobbyHelper>& type) {
  type.StaticMethods<&EnableContent, &EnableGyro, &EnablePoint>();
  // Accepts the call and ignores it, so scripts that make it keep working.
  type.StaticMethod("EnableBlur", [](bool) {});
  type.StaticMethods<&ShowAvatar, &GetCameraRoot, &PlayLoginAnimation>();
}

void ServerConsole::Describe(engine::TypeBuilder<ServerConsole>& type) {
  type.Constructor<>();
  // There is never an instance; the cast only gives the null pointer its type.
  type.StaticProperty("inst", [] { return static_cast<ServerConsole*>(nullptr); });
  for (const char* name : {"Update", "UpdateEx"}) type.Method(name, [](ServerConsole&) {});
  type.Method("SetIshowWindow", [](ServerConsole&, bool) {});
  type.Method("Print", [](ServerConsole&, const std::string&) {});
}

}  // namespace launcher
