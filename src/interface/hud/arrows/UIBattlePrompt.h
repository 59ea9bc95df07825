// Marks at the left and right of the screen, which show how many near opponents are out of view on that side.
#pragma once

#include "battle/fighters/FactionManager.h"
#include "engine/scene/rendering/Camera.h"
#include "engine/ui/Label.h"

namespace interface {

class UIBattlePrompt final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIBattlePrompt>& type);

  float detectDistance = 10;
  float updateInterval = 0.1f;  // seconds between two updates

  void OnCreated() override;
  void OnFrame() override;

 private:
  struct Side {
    engine::Ref<engine::SceneObject> mark;
    engine::Ref<engine::ui::Label> amount;
    void Find(const engine::Transform& above, const char* path);
    void Show(int32_t count) const;
  };
  void Refresh();

  Side left_, right_;
  float updateRemainTime_ = 0;
  battle::FactionManager::Fighters opponents_;  // reused to avoid allocations
};

}  // namespace interface
