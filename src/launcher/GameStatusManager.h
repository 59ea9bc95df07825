// How far the view of the game is loaded, as other parts announce it.
#pragma once

#include "engine/Component.h"

class GameStatusManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<GameStatusManager>& type);
  static inline engine::Ref<GameStatusManager> Instance;

  bool isViewLoaded() const { return view_loaded_; }
  bool isLoadingCompleted() const { return loading_completed_; }
  bool isEnteredScene() const { return entered_scene_; }

  void OnCreated() override;

 private:
  void OnViewLoaded(std::string view);
  void OnClearView(engine::Value view);
  void OnLoadingCompleted() { loading_completed_ = true; }
  void OnEnterScene() { entered_scene_ = true; }

  bool view_loaded_ = false;
  bool loading_completed_ = false;
  bool entered_scene_ = false;
};
