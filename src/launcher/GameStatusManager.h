// Remembers which steps of entering a scene are done: view loaded, loading completed, scene entered.
#pragma once

#include "engine/Component.h"

namespace launcher {

class GameStatusManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<GameStatusManager>& type);
  static inline engine::Ref<GameStatusManager> Instance;

  bool isViewLoaded() const { return viewLoaded_; }
  bool isLoadingCompleted() const { return loadingCompleted_; }
  bool isEnteredScene() const { return enteredScene_; }

  void OnCreated() override;

 private:
  void OnViewLoaded(std::string view);
  void OnClearView(engine::Value view);
  void OnLoadingCompleted() { loadingCompleted_ = true; }
  void OnEnterScene() { enteredScene_ = true; }

  bool viewLoaded_ = false;
  bool loadingCompleted_ = false;
  bool enteredScene_ = false;
};

}  // namespace launcher
