/*
 * Gives characters a floating name and guild text. Adding one clones the template under the combat
 * text root, makes the clone follow an anchor, and stores it with its labels in a static map. The
 * setters and the removal are static and look the entry up with `Find`, so they need no instance;
 * adding needs one, because the template is its field.
 */
#include "interface/hud/widgets/HudFloatingText.h"

#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/ui/AddChild.h"
#include "interface/followers/UIFollowTarget.h"
#include "interface/toolkit/CombatTextRoot.h"

namespace interface {

using engine::SceneObject;

void HudFloatingText::Describe(engine::TypeBuilder<HudFloatingText>& type) {
  using Self = HudFloatingText;
  type.Base<Component>().Fields<&Self::floatingTextTemplate>();
  type.Methods<&Self::OnAddFloatingText>();
  type.Method("OnRemoveFloatingText",
              [](Self&, const SceneObject* character) { OnRemoveFloatingText(character); });
  type.StaticMethods<&Self::SetFloatingName, &Self::SetFloatingTextGuildInfo>();
}

void HudFloatingText::OnStarted() {
  // Without a root there is no parent for the texts, so the component removes itself.
  if (!CombatTextRoot::go) engine::Service<engine::World>().Destroy(*this);
}

const HudFloatingText::Entry* HudFloatingText::Find(const SceneObject* character) {
  const auto found = character ? floatingTexts_.find(character->GetName()) : floatingTexts_.end();
  return found != floatingTexts_.end() && found->second.widget ? &found->second : nullptr;
}

void HudFloatingText::OnAddFloatingText(const SceneObject* character, engine::Transform* anchor) {
  // A live widget under the same object name makes this call do nothing, so adding twice doesn't
  // stack texts. An entry whose widget is gone doesn't count, and the assignment below replaces
  // it.
  if (!character || !floatingTextTemplate || !anchor || !CombatTextRoot::go || Find(character)) return;
  SceneObject& widget = engine::ui::AddChild(CombatTextRoot::go->GetTransform(), *floatingTextTemplate);
  widget.AddComponent<UIFollowTarget>().target = anchor;
  const auto label = [&](const char* name) {
    const engine::Transform* const child = widget.GetTransform().Find(name);
    // A template may lack either label: the reference stays null and the setter for it does
    // nothing.
    return child ? child->GetComponent<engine::ui::Label>() : nullptr;
  };
  floatingTexts_[character->GetName()] = {&widget, label("CharacterName"), label("GuildInfo")};
}

void HudFloatingText::OnRemoveFloatingText(const SceneObject* character) {
  if (const Entry* const entry = Find(character)) engine::Service<engine::World>().Destroy(*entry->widget);
  // Erase even if `Find` returned null, so that an entry whose widget is gone leaves the map too.
  if (character) floatingTexts_.erase(character->GetName());
}

void HudFloatingText::SetFloatingName(const SceneObject* character, const std::string& name) {
  const Entry* const entry = Find(character);
  if (!entry)
    return engine::Log::Info("not found instance:{0}", character ? character->GetName() : std::string());
  if (entry->name) entry->name->SetText(name);
}

void HudFloatingText::SetFloatingTextGuildInfo(const SceneObject* character, const std::string& guildInfo) {
  const Entry* const entry = Find(character);
  if (entry && entry->guildInfo) entry->guildInfo->SetText(guildInfo);
}

}  // namespace interface
