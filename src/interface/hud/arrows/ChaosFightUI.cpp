/*
 * Keeps one arrow for the devil and one for each friend, and turns them towards targets that are
 * out of view. Messages fill the state: a new devil stores an id and a player, a new player object
 * replaces stored references with its id, and the start of a battle rebuilds the friends' arrows
 * from the template. Each late frame then chooses a world position for every arrow and hands it to
 * `Point`, which projects it with the game's camera and hides the arrow while that position is on
 * screen.
 */
#include "interface/hud/arrows/ChaosFightUI.h"

#include "battle/data/FoodData.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/ports/Battlefield.h"
#include "engine/As.h"
#include "engine/Instantiate.h"
#include "engine/Screen.h"
#include "engine/Service.h"
#include "interface/hud/ListenSafely.h"
#include "interface/hud/arrows/EdgeArrow.h"
#include "interface/toolkit/UIUtils.h"
#include "view/camera/GameMainCamera.h"

namespace interface {

using battle::Battlefield;
using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

namespace {

Vector2 ScreenSize() {
  const auto& screen = engine::Service<engine::Screen>();
  return {static_cast<float>(screen.width), static_cast<float>(screen.height)};
}

}  // namespace

void ChaosFightUI::Describe(engine::TypeBuilder<ChaosFightUI>& type) {
  using Self = ChaosFightUI;
  type.Base<Component>().Fields<&Self::devilsArrow, &Self::friendArrow, &Self::updateCrown>();
}

void ChaosFightUI::OnCreated() {
  Instance = this;
  if (devilsArrow) devilsArrow->SetActive(false);
  // The template stays hidden from here on. `UpdateArrow` works on its copies, which
  // `AddFriendArrow` makes.
  if (friendArrow) friendArrow->SetActive(false);
  ListenSafely(*this, MessengerEvents::ON_DEVILS_CHANGED, &ChaosFightUI::OnDevilsChanged);
  ListenSafely(*this, MessengerEvents::ON_PLAYER_INIT, &ChaosFightUI::OnPlayerInitialize);
  ListenSafely(*this, MessengerEvents::ON_BATTLE_START, &ChaosFightUI::OnBattleStart);
}

// ---- Players

bool ChaosFightUI::CheckPlayerIsDevils(const Player* player) const {
  // Compares ids, not pointers, so a new object of the same player still counts as the devil. A
  // null on either side gives false.
  return player && devilsPlayer_ && player->playerID() == devilsPlayer_->playerID();
}

void ChaosFightUI::OnDevilsChanged(std::string newDevilsPlayerID) {
  try {
    // Text that is not a number counts as id 0, which means that nobody plays the devil.
    devilsPlayerID_ = engine::ParseInt32(newDevilsPlayerID);
  } catch (const engine::ConversionError&) {
    devilsPlayerID_ = 0;
  }
  // The id is kept beside the reference: if the player's object arrives later,
  // `OnPlayerInitialize` recognises it by the id and fills the reference in.
  devilsPlayer_ = Battlefield::current->GetPlayer(devilsPlayerID_);
}

// Lets the arrows point to the new player object, which may replace an old one with the same id.
void ChaosFightUI::OnPlayerInitialize(Player* player) {
  // No arrow points to this device's own player, so his new object needs no entry here.
  if (!player || player->isSelf()) return;
  if (devilsPlayerID_ != 0 && devilsPlayerID_ == player->playerID()) devilsPlayer_ = player;
  for (FriendArrow& known : friendArrows_)
    if (known.playerID == player->playerID()) known.player = player;
}

void ChaosFightUI::OnBattleStart() {
  // Destroy the copies of an earlier start before the list is cleared, because the list holds the
  // references to them. Without this, old arrows would stay in the scene beside the new ones.
  for (const FriendArrow& old : friendArrows_)
    if (old.arrow) engine::Service<engine::World>().Destroy(*old.arrow);
  friendArrows_.clear();
  Player* const self = Battlefield::current->GetSelfPlayer();
  if (!friendArrow || !self) return;
  battle::FactionManager::Fighters friends;
  battle::FactionManager::Instance->GetLFriends(self, friends, false);
  // Friends that are not players are skipped: an entry needs a player id.
  for (battle::FightableCharacter* const fighter : friends)
    if (auto* const player = engine::As<Player>(fighter)) AddFriendArrow(*player);
}

void ChaosFightUI::AddFriendArrow(Player& player) {
  engine::Transform* const above = friendArrow->GetTransform().GetParent();
  SceneObject& arrow = engine::Instantiate(*friendArrow, above);
  // The copy takes the local scale of its parent, not that of the template. A template without a
  // parent leaves the scale as it was copied.
  if (above) arrow.GetTransform().SetLocalScale(above->GetLocalScale());
  friendArrows_.push_back({player.playerID(), &player, &arrow});
}

// ---- Arrows

void ChaosFightUI::OnLateFrame() {
  // The crown can replace a missing devil, but never a missing friend.
  UpdateArrow(devilsArrow.Get(), devilsPlayer_.Get(), updateCrown);
  for (const FriendArrow& known : friendArrows_) UpdateArrow(known.arrow.Get(), known.player.Get(), false);
}

void ChaosFightUI::UpdateArrow(SceneObject* arrow, const Player* target, bool orCrown) {
  if (!arrow) return;
  const Player* const self = Battlefield::current->GetSelfPlayer();
  // The crown counts only while there is no target. A target with the network id of this device's
  // player hides the arrow, so a player who is the devil himself sees none.
  if (!target && orCrown) {
    if (const auto crown = FindCrown()) Point(*arrow, *crown, self);
  } else if (self && target && target->networkID() != self->networkID()) {
    Point(*arrow, target->GetTransform().GetPosition(), self);
  } else {
    arrow->SetActive(false);
  }
}

std::optional<Vector3> ChaosFightUI::FindCrown() {
  // The vector is reused, so drop the pointers of the previous search first.
  crowns_.clear();
  Battlefield::current->GetFoods(static_cast<int32_t>(battle::EFoodType::Crown), crowns_);
  if (crowns_.empty()) return {};
  // If several crowns lie on the ground, the first in the list wins, not the nearest.
  return crowns_.front()->GetTransform().GetPosition();
}

bool ChaosFightUI::CheckTargetVisibleInView(const engine::Camera&, Vector3 screenPoint) {
  // Uses the same margin as the arrows: on a screen 1000 pixels wide, a point at x = 40 counts as
  // not visible, because it lies within 50 pixels of the edge.
  return EdgeArrow::IsOnScreen(screenPoint, ScreenSize());
}

void ChaosFightUI::Point(SceneObject& arrow, Vector3 place, const Player* self) {
  const engine::Camera* const camera = battle::GameMainCamera::Instance->camera();
  if (!camera || !self) return arrow.SetActive(false);
  const Vector3 from = camera->WorldToScreenPoint(self->GetTransform().GetPosition());
  // On a 1000 x 600 screen with the player at (500, 300) and the target at (1500, 300), the
  // direction is (1, 0), the way to the margin is 950 - 500 = 450, and the arrow lands at (950,
  // 300).
  const auto shown = EdgeArrow::Towards(camera->WorldToScreenPoint(place), from, ScreenSize());
  arrow.SetActive(shown.has_value());
  if (!shown) return;
  engine::Transform& transform = arrow.GetTransform();
  // The arrow's picture points up; turn it towards the target.
  transform.SetLocalRotation(
      engine::Quaternion::FromToRotation(Vector3::Up(), {shown->direction.x, shown->direction.y, 0}));
  // `shown->place` is in screen pixels, so the camera that draws the arrow, not the game's camera,
  // must convert it to a world position.
  if (const engine::Camera* const drawing = UIUtils::GetCamera(arrow)) {
    transform.SetPosition(drawing->ScreenToWorldPoint({shown->place.x, shown->place.y, 0}));
    const Vector3 local = transform.GetLocalPosition();
    // Conversion at depth 0 gives a point at that camera's own depth. Setting the local z to 0
    // puts the arrow back into the plane of its parent.
    transform.SetLocalPosition({local.x, local.y, 0});
  }
}

}  // namespace interface
