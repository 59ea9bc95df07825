#include "battle/room/ports/Shows.h"

#include "battle/room/InMatch.h"
#include "core/OnlyShown.h"

namespace battle {

void StageShow::CreateHidden(engine::SceneObject& stage) {
  std::vector<engine::Ref<StageShow>> shows;
  for (StageShow* const show : stage.GetComponentsInChildren<StageShow>(true)) shows.emplace_back(show);
  if (IsActiveInMatch(stage)) stage.CreateHidden();
  for (const auto& show : shows) {
    if (show) show->Create();
  }
}

void StageShow::Create() {
  engine::SceneObject& object = GetSceneObject();
  // In a group that is off, `OnCreated` comes only later.
  object.GetOrAddComponent<core::OnlyShown>();
  if (IsActiveInMatch(object)) {
    // A show that was saved inactive is first enabled when it plays.
    wasHidden_ = wasHidden_ || !object.IsActiveSelf();
    object.CreateHidden();
  } else if (!wasHidden_) {
    object.SetActive(true);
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
  auto* const first = named ? nullptr : configuration.GetComponentInChildren<engine::CutscenePlayer>();
  if (!named && !first) return nullptr;
  engine::SceneObject& object = named ? named->GetSceneObject() : first->GetSceneObject();
  auto& root = object.AddComponent<CutsceneRoot>();
  // The root may have been saved inactive, as cameras are.
  root.Create();
  root.cutscene = FindInMatch<engine::CutscenePlayer>(object, &IsActiveInMatch);
  if (!root.cutscene) return &root;
  for (const auto& actor : root.cutscene->actors) {
    if (actor && !actor->GetComponent<StageShow>()) actor->AddComponent<StageShow>().Create();
  }
  return &root;
}

}  // namespace battle
