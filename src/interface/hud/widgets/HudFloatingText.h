// Shows name and guild over characters. The texts are found by the names of the characters' objects, in a
// list that all instances share.
#pragma once

#include <map>

#include "engine/ui/Label.h"

namespace interface {

class HudFloatingText final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<HudFloatingText>& type);

  engine::Ref<engine::SceneObject> floatingTextTemplate;

  void OnAddFloatingText(const engine::SceneObject* character, engine::Transform* anchor);
  static void OnRemoveFloatingText(const engine::SceneObject* character);
  static void SetFloatingName(const engine::SceneObject* character, const std::string& name);
  static void SetFloatingTextGuildInfo(const engine::SceneObject* character, const std::string& guildInfo);

  void OnStarted() override;

 private:
  struct Entry {
    engine::Ref<engine::SceneObject> widget;
    engine::Ref<engine::ui::Label> name;
    engine::Ref<engine::ui::Label> guildInfo;
  };
  // Null if there is none, or if it was destroyed with its scene.
  static const Entry* Find(const engine::SceneObject* character);
  static inline std::map<std::string, Entry> floatingTexts_;
};

}  // namespace interface
