/*
 * Carries out the visual requests that the simulation makes for a character through CharacterView.
 * Glow, head effects and cloaks are passed on to components and to RendererHolder, while map marks
 * are created and remembered here. The settings decide whether glow and marks appear at all. The
 * list of marks is the only state that an instance keeps, and each AddMiniMapMark call cleans it
 * up and colours it anew.
 */
#include "view/looks/BattleLooks.h"

#include "battle/data/GameGlobalSettings.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/SceneOperations.h"
#include "engine/As.h"
#include "engine/Guard.h"
#include "engine/Instantiate.h"
#include "view/effects/HeadFXController.h"
#include "view/looks/DamageGlow.h"
#include "view/looks/RendererHolder.h"

namespace battle {

void BattleLooks::OnDamaged(FightableCharacter& character) {
  const auto* const settings = GameGlobalSettings::Instance.Get();
  if (!settings || !settings->characterOptions.onDamagedSetting.enableOnDamagedColor) return;
  const auto& glow = settings->characterOptions.onDamagedSetting;
  engine::Guard("Damage glow", [&] {
    // Further hits reuse the component that the first one added, and call Begin on it again.
    character.GetSceneObject().GetOrAddComponent<DamageGlow>().Begin(glow.damageGlowColor,
                                                                     glow.damageColorDuration.ToFloat());
  });
}

HeadEffects* BattleLooks::GetHeadEffects(FightableCharacter& character, bool add) {
  engine::SceneObject& object = character.GetSceneObject();
  // Looks for the base type, so head effects of another kind are used as they are and no second
  // row is added. The result is null only if there are none and `add` is false.
  auto* const found = object.GetComponent<HeadEffects>();
  return found || !add ? found : &object.AddComponent<HeadFXController>();
}

HeadInfo* BattleLooks::GetLoadedHeadInfo(engine::SceneObject& object) {
  auto* const info = object.GetComponent<HeadInfo>();
  // Load is called on every request, not just the first. An object without head info gives null.
  if (info) engine::Guard("Head info", [&] { info->Load(); });
  return info;
}

std::shared_ptr<void> BattleLooks::Cloak(engine::SceneObject& object, int32_t priority,
                                         const std::string& shader, float alpha) {
  // Declared outside the guarded block so that it can be returned. It stays null if the block ends
  // before the assignment.
  std::shared_ptr<void> cloak;
  engine::Guard("Cloak", [&] {
    // End the glow before the cloak copies the materials. The copies would keep glowing.
    if (auto* const glow = object.GetComponent<DamageGlow>()) glow->End();
    cloak = RendererHolder::BuildOperator(object, priority, {shader, alpha, true});
  });
  return cloak;
}

std::shared_ptr<void> BattleLooks::UncoverMaterials(engine::SceneObject& object) {
  return RendererHolder::Uncover(object);
}

void BattleLooks::CastShadows(engine::SceneObject& object, bool active) {
  // Includes inactive renderers: a weapon may be put away in stealth grass and drawn outside.
  for (engine::Renderer* const renderer : object.GetComponentsInChildren<engine::Renderer>(true)) {
    // Range renderers keep the shadow setting they have, whatever `active` says.
    if (!RendererHolder::IsRange(*renderer)) renderer->castShadows = active;
  }
}

void BattleLooks::AddMiniMapMark(FightableCharacter& character) {
  const auto* const settings = GameGlobalSettings::Instance.Get();
  if (!settings || !settings->miniMapOptions.characterMark) return;
  const auto& options = settings->miniMapOptions;
  engine::Guard("Map mark", [&] {
    // Forget the marks of destroyed characters first, so that the search and the colouring below
    // deal only with living ones.
    std::erase_if(mapMarks_, [](const MapMark& old) { return !old.character; });
    // Called again when the character is set up anew. It then only needs its mark's colour.
    if (std::ranges::find(mapMarks_, &character, [](const MapMark& old) { return old.character.Get(); }) ==
        mapMarks_.end()) {
      engine::SceneObject& mark = engine::Instantiate(*options.characterMark);
      CommonExtern::AttachToParent(mark.GetTransform(), character.GetTransform(),
                                   core::AttachScaleMode::Identify);
      character.AddRenderers(mark);  // so that the mark is hidden together with the character
      // Recorded even if the mark has no mesh renderer. ColorMapMark then skips it, and a later
      // call doesn't create a second mark.
      mapMarks_.push_back({&character, mark.GetComponentInChildren<engine::MeshRenderer>(true)});
    }
    // Colour all marks again. Their colours depend on this device's player, who may have been added after
    // them.
    for (const MapMark& known : mapMarks_) ColorMapMark(known);
  });
}

// Does nothing while this device's player is unknown. The mark stays in the list, and the next
// AddMiniMapMark call tries again.
void BattleLooks::ColorMapMark(const MapMark& mark) {
  const Player* const self = Battlefield::current->GetSelfPlayer();
  if (!mark.renderer || !self || !mark.character) return;
  // A cloaked fighter's mark is covered, too.
  const auto uncovered = RendererHolder::Uncover(mark.renderer->GetSceneObject());
  engine::Material* const material = mark.renderer->GetMaterial();
  if (!material) return;
  // The settings aren't tested here, because the only caller has already done so.
  const auto& options = GameGlobalSettings::Instance->miniMapOptions;
  // The first case that fits decides, so the player's own mark gets `selfColor` before factions
  // are compared. A fighter who is neither friend nor opponent keeps the colour that the mark
  // already has.
  if (self == mark.character) {
    material->SetColor("_Color", options.selfColor);
  } else if (FactionManager::IsFriendlyFaction(self, mark.character.Get())) {
    material->SetColor("_Color", options.friendColor);
  } else if (FactionManager::IsAgainstFaction(*self, *mark.character)) {
    material->SetColor("_Color", options.opponentColor);
  }
}

void BattleLooks::ListenClick(engine::SceneObject& object, std::function<void()> clicked) {
  // If the interface hasn't set its function yet, the request is dropped and not kept for later.
  if (OnListenClick) OnListenClick(object, std::move(clicked));
}

}  // namespace battle
