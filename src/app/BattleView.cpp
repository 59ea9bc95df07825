/*
 * Connects the battle view to the launcher's GUI switch and built-in materials, then installs it.
 */
#include "app/BattleView.h"

#include <algorithm>

#include "launcher/GameManager.h"
#include "launcher/framework/BuiltIn.h"
#include "view/View.h"
#include "view/aim/DrawMeshManager.h"

namespace app {

void ShowBattles() {
  battle::View::EnableGUI = [](bool enabled) {
    if (Vantorel::GameManager::Instance) Vantorel::GameManager::Instance->EnableGUI(enabled);
  };
  battle::DrawMeshManager::FindMaterial = [](std::string path) {
    // Built-in materials are looked up with forward slashes: "a\b" becomes "a/b".
    std::ranges::replace(path, '\\', '/');
    return launcher::BuiltIn::Find<engine::Material>(path);
  };
  battle::View::Install();
}

}  // namespace app
