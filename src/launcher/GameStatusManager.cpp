#include "launcher/GameStatusManager.h"

#include "core/Messenger.h"
#include "core/MessengerEvents.h"

using core::MessengerEvents;

void GameStatusManager::Describe(engine::TypeBuilder<GameStatusManager>& type) {
  type.Name("GameStatusManager").Base<Component>().StaticProperty("Instance", &Instance);
  type.Property("isViewLoaded", &GameStatusManager::isViewLoaded);
  type.Property("isLoadingCompleted", &GameStatusManager::isLoadingCompleted);
  type.Property("isEnteredScene", &GameStatusManager::isEnteredScene);
}

void GameStatusManager::OnCreated() {
  Instance = this;
  Listen(MessengerEvents::ON_VIEW_LOADED, &GameStatusManager::OnViewLoaded);
  Listen(MessengerEvents::ON_VIEW_UNLOADED, &GameStatusManager::OnClearView);
  Listen("LoadingCompleted", &GameStatusManager::OnLoadingCompleted);
  Listen("OnEnterScene", &GameStatusManager::OnEnterScene);
}

void GameStatusManager::OnViewLoaded(std::string) {
  view_loaded_ = true;
}

void GameStatusManager::OnClearView(engine::Value) {
  view_loaded_ = loading_completed_ = entered_scene_ = false;
}
