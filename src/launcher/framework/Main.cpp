/*
 * Registers the start settings and creates the game's managers. When the component Main starts, it
 * hands over to the Facade. AddManagers walks a fixed table, looks up each type by name in the
 * registry and gives it to the Facade, with GameManager after all others.
 */
#include "launcher/framework/Main.h"

#include "engine/Device.h"
#include "engine/Service.h"
#include "launcher/GameManager.h"
#include "launcher/framework/Facade.h"

namespace launcher {

void MainSettings::Describe(engine::TypeBuilder<MainSettings>& type) {
  using Self = MainSettings;
  type.Fields<&Self::testScene, &Self::showLauncher, &Self::runLua>();
  type.Properties<&Self::testScene, &Self::showLauncher, &Self::runLua>();
}

}  // namespace launcher

namespace ScriptFramework {
namespace {

struct Entry {
  // Key under which the Facade keeps the manager. Util asks for "LuaManager" by this text, so a
  // change here must be made there too.
  const char* name;
  // Full name in the type registry, including the namespace if there is one.
  const char* type;
};
// Managers in the order in which they are created. Each one is initialized before the next one is created.
constexpr Entry kManagers[] = {
    {"LuaManager", "VTPackSystem.LuaManager"},
    {"PanelManager", "Vantorel.PanelManager"},
    {"ResourceManager", "VTPackSystem.ResourceManager"},
    {"PomeloClientManager", "PomeloClientManager"},
    {"GameCenterManager", "GameCenterManager"},
    {"HTMLManager", "HTMLManager"},
    {"DispatcherEx", "DispatcherEx"},
    {"AnimationTransitionManager", "AnimationTransitionManager"},
    {"ConfigLoader", "VTPackSystem.ConfigLoader"},
    {"ResourceUpdater", "VTPackSystem.ResourceUpdater"},
    {"GameStatusManager", "GameStatusManager"},
    {"PushNotificationManager", "PushNotificationManager"},
    {"LauncherManager", "LauncherManager"},
};

}  // namespace

void Main::Describe(engine::TypeBuilder<Main>& type) {
  engine::Registry::Add<launcher::MainSettings>();
  type.Base<Component>().Fields<&Main::mainSettings>();
  // Returns the address of the component's own settings, not of a copy.
  type.Property("mainSettings", [](Main& self) { return &self.mainSettings; });
}

void Main::OnStarted() {
  Facade::StartUp();
}

void AddManagers() {
  // Game Center exists only on Apple's systems; the entry is used only when the platform is
  // "IPhonePlayer".
  const bool hasGameCenter = engine::Service<engine::Device>().GetPlatform() == "IPhonePlayer";
  for (const Entry& entry : kManagers) {
    if (!hasGameCenter && std::string_view(entry.name) == "GameCenterManager") continue;
    if (const engine::Type* const type = engine::Registry::Find(entry.type))
      Facade::AddManager(entry.name, *type);
  }
  // Comes after the loop, so that the managers of the table exist by then. An existing instance is
  // kept, and no second one is added.
  if (!Vantorel::GameManager::Instance)
    Facade::AddManager("GameManager", engine::TypeOf<Vantorel::GameManager>());
}

}  // namespace ScriptFramework
