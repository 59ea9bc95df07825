/*
 * Keeps the list of players in a patch of grass and updates who can be seen there. Contacts of the
 * collider proxy reach FuncOnTriggerEvent, which filters them and calls AddPlayerToGrass or
 * RemovePlayerFromGrass. These notify the player and, when a friend of the own team comes or goes,
 * reveal or hide the other side's players. `occOp_` holds the see-through look and also serves as
 * a sign that a friend came in.
 */
#include "battle/fighters/CloakGrass.h"

#include "battle/data/GameGlobalSettings.h"
#include "battle/data/GameLayer.h"
#include "battle/fighters/BodyLayer.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"

namespace battle {

void CloakGrass::Describe(engine::TypeBuilder<CloakGrass>& type) {
  type.Base<Component>().Fields<&CloakGrass::shader>();
}

void CloakGrass::OnCreated() {
  engine::SceneObject& object = GetSceneObject();
  object.SetLayer(engine::Layers::Find(GameLayer::Name::CloakGrass));
  object.SetTag(GameTag::CloakGrass);
  if (auto* const proxy = object.GetComponent<VTColliderProxy>()) {
    proxy->OnTriggerEvent.Add({this, &CloakGrass::FuncOnTriggerEvent});
  }
}

void CloakGrass::OnStarted() {
  Battlefield::current->AddGrass(*this);
}

void CloakGrass::FuncOnTriggerEvent(VTColliderProxy& other, Lockstep::Collision::ECollisionEvent type) {
  constexpr const char* kCheckLayers[] = {GameLayer::Name::Player, GameLayer::Name::Monster,
                                          GameLayer::Name::CloakGrass, GameLayer::Name::SelfPlayer,
                                          GameLayer::Name::Float};
  // The collider may belong to a child object of the player, so the parents are searched too.
  auto* const player = other.GetSceneObject().GetComponentInParent<Player>(true);
  if (!player) return;
  const std::string_view layer = engine::Layers::GetName(GetLayerForAreas(*player, other));
  // `layer` is a string_view, so this compares the text of the names and not their pointers.
  if (std::ranges::find(kCheckLayers, layer) == std::end(kCheckLayers)) return;
  if (type == Lockstep::Collision::ECollisionEvent::Enter) AddPlayerToGrass(*player);
  if (type == Lockstep::Collision::ECollisionEvent::Exit) RemovePlayerFromGrass(*player);
}

// Compares ids, so a mount also counts as its rider. References in the list can be null.
bool CloakGrass::IsPlayerInThere(int32_t playerID) const {
  return std::ranges::any_of(enterPlayers_,
                             [&](const auto& player) { return player && player->playerID() == playerID; });
}

void CloakGrass::AddPlayerToGrass(Player& player) {
  // Compare objects, not ids: a mount has its rider's id.
  if (std::ranges::find(enterPlayers_, &player) != enterPlayers_.end()) return;
  enterPlayers_.push_back(&player);
  player.OnEnterGrass(*this);
  if (!FactionManager::IsSelfTeamFriend(player)) return;
  ShowThrough();
  // Loops over a copy, so that the calls may change `enterPlayers_` without breaking the loop.
  for (const auto& other : std::vector(enterPlayers_)) {
    if (other && !FactionManager::IsSelfTeamFriend(*other)) other->stealth.OnCloakBeFound();
  }
}

void CloakGrass::RemovePlayerFromGrass(Player& player) {
  if (std::ranges::find(enterPlayers_, &player) == enterPlayers_.end()) return;
  // Has to come before `friendStays` is computed, or the leaving player would count as staying.
  // References that have become null are dropped as well.
  std::erase_if(enterPlayers_, [&](const auto& other) { return !other || other == &player; });
  player.OnPlayExitGrass(*this);
  const auto isFriend = [](const auto& other) { return other && FactionManager::IsSelfTeamFriend(*other); };
  const bool friendStays = std::ranges::any_of(enterPlayers_, isFriend);
  // `player` may have changed sides. It came as a friend if the grass is still see-through (`occOp_` is set)
  // although no friend is left in it.
  const bool friendLeaves = FactionManager::IsSelfTeamFriend(player) || (occOp_ && !friendStays);
  // Only now, because `friendLeaves` above still needs the old `occOp_`.
  if (!friendStays) occOp_.reset();
  if (!friendLeaves) return;
  for (const auto& other : std::vector(enterPlayers_)) {
    // Done for each friend who leaves, even if another stays, as the counterpart to OnCloakBeFound
    // on entering. Players in the sight of the own team are left out.
    if (other && !isFriend(other) && !Battlefield::current->IsInSelfTeamEyeSight(other->networkID())) {
      other->stealth.OnReCloak();
    }
  }
}

void CloakGrass::ShowThrough() {
  // Releases the old look before the new one is requested; assigning alone would release it
  // afterwards. Without a view or settings, none remains.
  occOp_.reset();
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  if (!CharacterView::current || !settings) return;
  occOp_ = CharacterView::current->Cloak(GetSceneObject(), settings->rendererOperatorPriority.cloakOperator,
                                         shader.empty() ? settings->cloakLogicSetting.shader : shader,
                                         settings->cloakLogicSetting.grassCloakAlpha);
}

}  // namespace battle
