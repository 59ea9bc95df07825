#include "battle/room/ports/Shows.h"

#include <ranges>

#include "battle/room/InMatch.h"
#include "core/OnlyShown.h"

namespace battle {

void StageShow::CreateHidden(const engine::SceneObject& stage) {
  std::vector<engine::Ref<StageShow>> shows;
  for (StageShow* const show : stage.GetComponentsInChildren<StageShow>(true)) shows.emplace_back(show);
  // Lower ones first, so that each is created together with the show above it.
  for (const auto& show : shows | std::views::reverse) {
    if (!show || show->wasHidden_) continue;
    // In a group that is off, `OnCreated` comes only later.
    show->GetSceneObject().GetOrAddComponent<core::OnlyShown>();
    show->GetSceneObject().SetActive(true);
  }
}

void StageShow::CreateBelowHidden(engine::SceneObject& object) {
  if (!IsActiveInMatch(object)) return;
  std::vector<engine::Ref<engine::SceneObject>> hidden;
  for (const engine::Transform* at = &object.GetTransform(); at; at = at->GetParent()) {
    if (!at->GetSceneObject().IsActiveSelf()) hidden.emplace_back(&at->GetSceneObject());
  }
  // Parts below these may have been switched on while the object was off.
  for (const StageShow* const show : object.GetComponentsInChildren<StageShow>(true)) {
    if (!show->GetSceneObject().IsActiveSelf()) hidden.emplace_back(&show->GetSceneObject());
  }
  // Only objects that are active are created. No frame is drawn before they are hidden again.
  for (const auto& show : hidden) {
    if (show) show->SetActive(true);
  }
  for (const auto& show : hidden) {
    if (show) show->SetActive(false);
  }
}

void StageShow::OnCreated() {
  GetSceneObject().GetOrAddComponent<core::OnlyShown>();
  // A component that was saved disabled would never hide its object.
  SetEnabled(true);
}

void StageShow::OnEnabled() {
  if (!std::exchange(wasHidden_, true) && !IsPlaying()) GetSceneObject().SetActive(false);
}

CutsceneRoot* CutsceneRoot::Mark(engine::SceneObject& configuration) {
  const engine::Transform* const named = configuration.GetTransform().Find("CutsceneRoot");
  // It may have been saved inactive, as cameras are.
  if (named) named->GetSceneObject().SetActive(true);
  const engine::SceneObject& place = named ? named->GetSceneObject() : configuration;
  auto* const cutscene = place.GetComponentInChildren<engine::CutscenePlayer>();
  if (!named && !cutscene) return nullptr;
  if (cutscene) {
    for (const auto& actor : cutscene->actors) {
      if (!actor || actor->GetComponent<StageShow>()) continue;
      actor->SetActive(true);
      actor->AddComponent<StageShow>();
    }
  }
  engine::SceneObject& object = named ? named->GetSceneObject() : cutscene->GetSceneObject();
  auto& root = object.AddComponent<CutsceneRoot>();
  root.cutscene = cutscene;
  return &root;
}

}  // namespace battle
