/*
 * Counts, at intervals, the near opponents that the game's camera does not show, and sorts them to
 * its left or right. `OnCreated` finds both marks, `OnFrame` runs the timer, and `Refresh` counts
 * from zero and passes each sum to `Side::Show`.
 */
#include "interface/hud/arrows/UIBattlePrompt.h"

#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/UtilExTools.h"
#include "engine/World.h"
#include "view/camera/GameMainCamera.h"

namespace interface {

using engine::Vector3;

void UIBattlePrompt::Describe(engine::TypeBuilder<UIBattlePrompt>& type) {
  using Self = UIBattlePrompt;
  type.Base<Component>().Fields<&Self::detectDistance, &Self::updateInterval>();
}

void UIBattlePrompt::Side::Find(const engine::Transform& above, const char* path) {
  const engine::Transform* const found = above.Find(path);
  // A missing mark leaves both references null, and `Show` then does nothing for this side.
  if (!found) return;
  mark = &found->GetSceneObject();
  mark->SetActive(false);
  if (const auto* const label = found->Find("Amount")) amount = label->GetComponent<engine::ui::Label>();
}

void UIBattlePrompt::Side::Show(int32_t count) const {
  if (mark) mark->SetActive(count > 0);
  if (!amount || count <= 0) return;
  // A single opponent shows the mark alone; the number appears from two upwards.
  amount->GetSceneObject().SetActive(count > 1);
  if (count > 1) amount->SetText(UtilEx::ConvertIntToStringNoGC_x0_To_x100(count));
}

void UIBattlePrompt::OnCreated() {
  left_.Find(GetTransform(), "Frame/Left");
  right_.Find(GetTransform(), "Frame/Right");
}

void UIBattlePrompt::OnFrame() {
  if (!battle::Battlefield::current) return;
  // The remaining time starts at 0, so the first frame with a battlefield already refreshes.
  updateRemainTime_ -= engine::Service<engine::World>().GetTime().delta;
  if (updateRemainTime_ > 0) return;
  updateRemainTime_ = updateInterval;
  Refresh();
}

void UIBattlePrompt::Refresh() {
  const engine::Camera* const camera = battle::GameMainCamera::Instance->camera();
  battle::Player* const self = battle::Battlefield::current->GetSelfPlayer();
  int32_t left = 0, right = 0;
  // Clearing comes before the conditions: without a camera or a living player the list stays
  // empty, both counts are 0 and both marks disappear.
  opponents_.clear();
  // A dead player gets no warning.
  if (camera && self && !self->isDead)
    battle::FactionManager::Instance->GetLOpponents(self, opponents_, true);
  for (const battle::FightableCharacter* const opponent : opponents_) {
    const Vector3 place = opponent->GetTransform().GetPosition();
    const Vector3 seen = camera->WorldToViewportPoint(place);
    // The visible part of the viewport runs from 0 to 1 on both axes. The check of z is needed
    // because a point behind the camera can also fall into that range.
    if (seen.z > 0 && seen.x >= 0 && seen.x <= 1 && seen.y >= 0 && seen.y <= 1) continue;
    // Distance counts from the player, not from the camera. Both sides of the comparison are
    // squared, which saves the root.
    const float distance = (place - self->GetTransform().GetPosition()).SquaredLength();
    if (distance > detectDistance * detectDistance) continue;
    // The side comes from the camera's right axis, which also works for opponents behind it. With
    // right = (1, 0, 0) and a way of (-3, 0, 4) the product is -3, so the opponent counts as left;
    // a product of 0 counts as right.
    Vector3 way = place - camera->GetTransform().GetPosition();
    way.y = 0;
    if (way.SquaredLength() == 0) way = Vector3::Forward();
    (camera->GetTransform().GetRight().Dot(way) < 0 ? left : right) += 1;
  }
  left_.Show(left);
  right_.Show(right);
}

}  // namespace interface
