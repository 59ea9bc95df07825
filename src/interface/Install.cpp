#include "interface/Install.h"

#include "engine/Instantiate.h"
#include "engine/stage/rendering/Graphics.h"
#include "engine/ui/Localization.h"
#include "engine/ui/input/EventListener.h"
#include "interface/hud/sprites/HpBar.h"
#include "interface/launcher/UILauncher.h"
#include "interface/widgets/UIClickableCollider.h"
#include "launcher/LauncherScreen.h"
#include "launcher/framework/Util.h"
#include "view/looks/BattleLooks.h"

namespace interface {

using engine::ui::Localization;
using launcher::LauncherScreen;

namespace {

// Health bars make their material when they first show.
void CollectBarLooks(std::vector<engine::Graphics::Look>& looks) {
  for (const engine::Transform* const root : engine::GetBlanks()) {
    for (const auto* const bar : root->GetSceneObject().GetComponentsInChildren<HpBar>(true))
      looks.push_back({engine::Shader::Find(bar->shader), bar->GetSceneObject().GetLayer(), true});
  }
}

}  // namespace

void Install() {
  engine::Graphics::onPrepare.Add(&CollectBarLooks);
  battle::BattleLooks::OnListenClick = [](engine::SceneObject& object, std::function<void()> clicked) {
    object.GetOrAddComponent<UIClickableCollider>().onClick = std::move(clicked);
  };
  ScriptFramework::Util::ListenClick = [](engine::SceneObject& go, std::function<void()> clicked) {
    auto& onClick = engine::ui::EventListener::Of(go).onClick;
    onClick = [before = onClick, clicked = std::move(clicked)](engine::SceneObject* object) {
      if (before) before(object);
      clicked();
    };
  };
  LauncherScreen::GetText = [](const std::string& key) {
    return Localization::Exists(key) ? Localization::Get(key) : std::string();
  };
  LauncherScreen::Load = [without = LauncherScreen::Load](const std::string& name, const auto& loaded) {
    if (!engine::Graphics::current && without) return without(name, loaded);
    loaded(UILauncher::Load(name));
  };
}

}  // namespace interface
