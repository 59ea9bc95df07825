#include "app/BattleView.h"

#include "launcher/GameHooks.h"
#include "launcher/GameManager.h"
#include "launcher/identity/GameSettings.h"
#include "view/View.h"
#include "view/effects/FXManager.h"
#include "view/screen/NewBloom.h"

namespace app {

void ShowBattles() {
  battle::View::EnableGUI = [](bool enabled) {
    if (Vantorel::GameManager::Instance) Vantorel::GameManager::Instance->EnableGUI(enabled);
  };
  battle::FXManager::IsEnabled = [] { return GameSettings::playFX; };
  battle::NewBloom::GetQuality = [] { return GameSettings::quality; };
  launcher::GameHooks::UpdateEffects = &battle::View::UpdateEffects;
  launcher::GameHooks::UpdateCamera = &battle::View::UpdateCamera;
  battle::View::Install();
}

}  // namespace app
