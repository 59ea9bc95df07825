// Fills the label on its object with a text that scripts provide.
#pragma once

#include "battle/data/ScriptDataManagers.h"
#include "engine/SceneObject.h"
#include "engine/ui/Label.h"

namespace interface {

class NPCTextLoader final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<NPCTextLoader>& type) {
    type.Base<Component>().Fields<&NPCTextLoader::textID>();
  }
  std::string textID;

  void OnEnabled() override {
    const engine::Ref<engine::ui::Label> label = GetComponent<engine::ui::Label>();
    if (!label) return;
    label->SetText({});
    battle::UIDataManager::GetNPCText(textID, [label](std::string text) {
      if (label) label->SetText(std::move(text));
    });
  }
};

}  // namespace interface
