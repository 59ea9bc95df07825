#include "launcher/GameStatusManager.h"

#include "core/Messenger.h"
#include "core/MessengerEvents.h"

using core::Messenger;
using core::MessengerEvents;

void GameStatusManager::Describe(engine::TypeBuilder<GameStatusManager>& type) {
  type.Name("GameStatusManager").Base<Component>().StaticProperty("Instance", &Instance);
  type.Property("isViewLoaded", &GameStatusManager::isViewLoaded);
  type.Property("isLoadingCompleted", &GameStatusManager::isLoadingCompleted);
  type.Property("isEnteredScene", &GameStatusManager::isEnteredScene);
}

void GameStatusManager::OnCreated() {
  Instance = this;
  Messenger::AddListener(MessengerEvents::ON_VIEW_LOADED, this, &GameStatusManager::OnViewLoaded);
  Messenger::AddListener(MessengerEvents::ON_VIEW_UNLOADED, this, &GameStatusManager::OnClearView);
  Messenger::AddListener("LoadingCompleted", this, &GameStatusManager::OnLoadingCompleted);
  Messenger::AddListener("OnEnterScene", this, &GameStatusManager::OnEnterScene);
}

void GameStatusManager::OnDestroyed() {
  Messenger::RemoveListener(MessengerEvents::ON_VIEW_LOADED, this, &GameStatusManager::OnViewLoaded);
  Messenger::RemoveListener(MessengerEvents::ON_VIEW_UNLOADED, this, &GameStatusManager::OnClearView);
  Messenger::RemoveListener("LoadingCompleted", this, &GameStatusManager::OnLoadingCompleted);
  Messenger::RemoveListener("OnEnterScene", this, &GameStatusManager::OnEnterScene);
}

void GameStatusManager::OnViewLoaded(std::string) {
  view_loaded_ = true;
}

void GameStatusManager::OnClearView(engine::Value) {
  view_loaded_ = loading_completed_ = entered_scene_ = false;
}
