// Shows a character's name and guild over its head. Finds the texts by the name of the character's object, in
// a list shared by all instances.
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
  // Returns the character's texts; null if there are none, or if they were destroyed with their scene.
  static const Entry* Find(const engine::SceneObject* character);
  static inline std::map<std::string, Entry> floatingTexts_;
};

}  // namespace interface
