/*
 * Answers the launcher's state changes without a page. Load puts the component on a new object.
 * Once started, it subscribes to the launcher's states and fetches the server configuration, and
 * from then on OnUpdateState either starts the update or quits.
 */
#include "app/ConsoleLauncher.h"

#include "engine/Application.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "launcher/LauncherManager.h"

namespace app {

engine::SceneObject* ConsoleLauncher::Load(const std::string& name) {
  engine::SceneObject& screen = engine::Service<engine::World>().CreateObject(name);
  screen.AddComponent<ConsoleLauncher>();
  return &screen;
}

void ConsoleLauncher::OnStarted() {
  // Subscribe first, or a state reported during the fetch would be missed.
  launcher::LauncherManager::Instance->onUpdateState.Add(&OnUpdateState);
  launcher::LauncherManager::Instance->FetchServerConfig();
}

void ConsoleLauncher::OnUpdateState(launcher::UpdateState state, std::string text) {
  switch (state) {
    case launcher::UpdateState::Prepare:
      launcher::LauncherManager::Instance->StartUpdate();
      break;
    case launcher::UpdateState::CheckVersionFailed:
    case launcher::UpdateState::CheckSumFailed:
    case launcher::UpdateState::HasNewMainVersion:
    case launcher::UpdateState::ForceUpdate:
      engine::Log::Error("The start ends at {0} {1}", NameOf(state), text);
      engine::Service<engine::Application>().Quit();
      break;
    // Other states need no answer.
    default:
      break;
  }
}

}  // namespace app
