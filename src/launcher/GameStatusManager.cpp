/*
 * Sets one flag as the message of each step arrives and clears all three when a view is unloaded,
 * so that scripts can poll them through Instance.
 */
#include "launcher/GameStatusManager.h"

#include "core/MessengerEvents.h"

namespace launcher {

void GameStatusManager::Describe(engine::TypeBuilder<GameStatusManager>& type) {
  using Self = GameStatusManager;
  type.Base<Component>().StaticProperties<&Instance>();
  type.Properties<&Self::isViewLoaded, &Self::isLoadingCompleted, &Self::isEnteredScene>();
}

void GameStatusManager::OnCreated() {
  Instance = this;
  Listen(MessengerEvents::ON_VIEW_LOADED, &GameStatusManager::OnViewLoaded);
  Listen(MessengerEvents::ON_VIEW_UNLOADED, &GameStatusManager::OnClearView);
  Listen(MessengerEvents::ON_LODING_COMPLETEED, &GameStatusManager::OnLoadingCompleted);
  Listen(MessengerEvents::ON_ENTER_SCENE, &GameStatusManager::OnEnterScene);
}

void GameStatusManager::OnViewLoaded(std::string) {
  viewLoaded_ = true;
}

void GameStatusManager::OnClearView(engine::Value) {
  // Ignores which view was unloaded: all three steps have to be reported again before their flags
  // are true.
  viewLoaded_ = loadingCompleted_ = enteredScene_ = false;
}

}  // namespace launcher
