#include "interface/Install.h"

#include "engine/Instantiate.h"
#include "engine/scene/rendering/Graphics.h"
#include "interface/hud/sprites/HpBar.h"
#include "interface/widgets/UIClickableCollider.h"
#include "view/looks/BattleLooks.h"

namespace interface {
namespace {

// Lists the materials of the health bars, so that they are prepared while the battle loads. The bars would
// otherwise create them when first shown.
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
}

}  // namespace interface
