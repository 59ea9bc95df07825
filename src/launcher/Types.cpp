/*
 * Hands the classes of the launcher, lobby, update and script framework code to the engine's type
 * registry in a single call, so that they can be found by their registered names.
 */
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
  // A new type of this layer has to be added to this list, and its header included above, since
  // the template needs the complete class. LauncherManager and PanelManager, for example, declare
  // their names, methods and fields in a static Describe.
  engine::AddTypes<AppData, Const, GameConfig, GameSettings, ScriptFramework::AppConst, ScriptFramework::Util,
                   ScriptFramework::Main, Vantorel::PanelManager, GameStatusManager,
                   VTPackSystem::WebRequestFile, VTPackSystem::VersionFileInfo, VTPackSystem::Downloader,
                   VTPackSystem::ResourceUpdater, VTPackSystem::ResourceUpdaterHelper, AnimationEventListener,
                   Lobby, Login, LobbyBuilding, LobbyHelper, ServerConsole, LauncherManager,
                   Vantorel::GameManager>();
}

}  // namespace launcher
