#include "app/ConsoleLauncher.h"

#include <map>
#include <sstream>

#include "VTPackSystem/ConfigLoader.h"
#include "engine/Application.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "launcher/LauncherManager.h"
#include "launcher/LauncherScreen.h"

namespace app {
namespace {

std::map<std::string, std::string, std::less<>> texts;

// Each line is a key, a comma and its text.
void ReadTexts(const std::string& data) {
  texts.clear();
  std::istringstream lines(data);
  for (std::string line; std::getline(lines, line);) {
    const size_t comma = line.find(',');
    if (comma != line.npos) texts[line.substr(0, comma)] = line.substr(comma + 1);
  }
}

}  // namespace

void ConsoleLauncher::Install() {
  VTPackSystem::ConfigLoader::InstallLocalization = &ReadTexts;
  launcher::LauncherScreen::GetText = [](const std::string& key) {
    const auto found = texts.find(key);
    return found == texts.end() ? std::string() : found->second;
  };
  launcher::LauncherScreen::Load = [](const std::string& name, const auto& loaded) {
    engine::SceneObject& screen = engine::World::Get().CreateObject(name);
    screen.AddComponent<ConsoleLauncher>();
    loaded(&screen);
  };
}

void ConsoleLauncher::OnStarted() {
  LauncherManager::Instance->onUpdateState.Add(&OnUpdateState);
  LauncherManager::Instance->FetchServerConfig();
}

void ConsoleLauncher::OnUpdateState(UpdateState state, std::string text) {
  switch (state) {
    case UpdateState::Prepare:
      LauncherManager::Instance->StartUpdate();
      break;
    case UpdateState::CheckVersionFailed:
    case UpdateState::CheckSumFailed:
    case UpdateState::HasNewMainVersion:
    case UpdateState::ForceUpdate:
      engine::Log::Error("The start ends at {0} {1}", NameOf(state), text);
      engine::Service<engine::Application>().Quit();
      break;
    default:
      break;
  }
}

}  // namespace app
