#include "launcher/Types.h"

#include "launcher/GameManager.h"
#include "launcher/GameStatusManager.h"
#include "launcher/LauncherManager.h"
#include "launcher/PanelManager.h"
#include "launcher/framework/Util.h"
#include "launcher/identity/AppData.h"
#include "launcher/identity/Const.h"
#include "launcher/identity/GameConfig.h"
#include "launcher/identity/GameSettings.h"
#include "launcher/lobby/AnimationEventListener.h"
#include "launcher/lobby/Lobby.h"
#include "launcher/lobby/LobbyHelper.h"
#include "launcher/lobby/Login.h"
#include "launcher/update/ResourceUpdaterHelper.h"

namespace launcher {

void RegisterTypes() {
  using engine::Registry;
  Registry::Add<AppData>();
  Registry::Add<Const>();
  Registry::Add<GameConfig>();
  Registry::Add<GameSettings>();
  Registry::Add<ScriptFramework::AppConst>();
  Registry::Add<ScriptFramework::Util>();
  Registry::Add<ScriptFramework::Main>();
  Registry::Add<Vantorel::PanelManager>();
  Registry::Add<GameStatusManager>();
  Registry::Add<VTPackSystem::WebRequestFile>();
  Registry::Add<VTPackSystem::VersionFileInfo>();
  Registry::Add<VTPackSystem::Downloader>();
  Registry::Add<VTPackSystem::ResourceUpdater>();
  Registry::Add<VTPackSystem::ResourceUpdaterHelper>();
  Registry::Add<AnimationEventListener>();
  Registry::Add<Lobby>();
  Registry::Add<Login>();
  Registry::Add<LobbyBuilding>();
  Registry::Add<LobbyHelper>();
  Registry::Add<ServerConsole>();
  Registry::Add<LauncherManager>();
  Registry::Add<Vantorel::GameManager>();
}

}  // namespace launcher
