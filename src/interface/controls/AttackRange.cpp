/*
 * Shows one of three child shapes of the player's atkRange object, sized by the attack data of the
 * weapon. LookTo is called while aiming: it hides the mark if a melee target is near, otherwise
 * has Show choose and size the shape when needed, then turns the mark and stretches it by the
 * charge. The class keeps no state but the reference to the player, who must outlive it; whether
 * the mark is visible is read from the scene object.
 */
#include "interface/controls/AttackRange.h"

#include "battle/data/GameGlobalSettings.h"
#include "battle/data/SkillInitiativeData.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/Weapon.h"
#include "engine/scene/rendering/Renderer.h"
#include "math/LMathExtension.h"

namespace interface {

using battle::AttackRangeType;
using battle::SkillInitiativeData;

namespace {

// Children of the player's `atkRange`, one for each shape of attack.
constexpr std::string_view kLineShape = "Atk_Warning_Circle_FX";
constexpr std::string_view kSectorShape = "IndicatorWithGradient";
// Not to be confused with kLineShape, whose child also has "Circle" in its name.
constexpr std::string_view kCircleShape = "Circle";

const SkillInitiativeData* GetAttack(const battle::Player& player) {
  return player.weapon ? player.weapon->GetIndicatorAttackData() : nullptr;
}

}  // namespace

void AttackRange::LookTo(const battle::LVector3& direction, engine::Vector2 axis,
                         std::optional<float> charge) {
  constexpr float kMeleeRadius = 3;
  if (player_.weapon && player_.weapon->HasMeleeAttack() &&
      battle::FactionManager::Instance->FindOpponent(&player_, {}, kMeleeRadius,
                                                     battle::CharacterFindMode::Closest)) {
    return Hide();
  }
  // Show, ShowShape and Scale use atkRange without testing it and rely on this line.
  if (!player_.atkRange) return;
  const SkillInitiativeData* const data = GetAttack(player_);
  // A circle is set up again on each call, because its inner mark follows the stick. The other
  // shapes need it only when the mark was hidden.
  if (!player_.atkRange->IsActiveSelf() || (data && data->attackRangeType == AttackRangeType::Circle))
    Show(axis);
  // A zero vector has no direction to look in, so the mark keeps its last rotation.
  if (direction != battle::LVector3::zero) {
    player_.atkRange->GetTransform().SetRotation(
        engine::Quaternion::LookRotation(Lockstep::Math::LMathExtension::ToVector3(direction)));
  }
  if (!charge || !data) return;
  const float distance = data->attackDistance.ToFloat();
  if (data->attackRangeType == AttackRangeType::Line) {
    // A full charge multiplies the length by maxStoreMultiple; the width stays. With a distance of
    // 6, a multiple of 1.5 and a charge of 0.5, the length is 6 + 6 * 0.5 * 0.5 = 7.5.
    const float more = data->maxStoreMultiple.ToFloat() - 1;
    Scale(data->attackRangeValue.ToFloat(), distance + distance * *charge * more);
  } else if (data->attackRangeType == AttackRangeType::Sector) {
    // Grows by up to half, from 4 to 6 for a full charge. Both sides grow alike, which keeps the
    // sector's angle.
    Scale(distance + distance * *charge * 0.5f, distance + distance * *charge * 0.5f);
  }
}

void AttackRange::Hide() {
  if (player_.atkRange) player_.atkRange->SetActive(false);
}

void AttackRange::Show(engine::Vector2 axis) {
  const battle::GameGlobalSettings* const settings = battle::GameGlobalSettings::Instance.Get();
  if (!settings || !settings->playerControllerSetting.enableShowAttackRang || !player_.equipObj) return;
  const SkillInitiativeData* const data = GetAttack(player_);
  // Missing attack data hides the mark, while the other early returns leave it as it is.
  if (!data) return Hide();
  const float distance = data->attackDistance.ToFloat();
  const float value = data->attackRangeValue.ToFloat();
  if (!player_.isSelf() && !settings->playerControllerSetting.enableOtherAttackRange) return;
  // A positive distance is also needed for the divisions in the circle's case.
  if (!data->IsValid() || distance <= 0) return;
  player_.atkRange->SetActive(true);
  engine::Transform& mark = player_.atkRange->GetTransform();
  if (data->attackRangeType == AttackRangeType::Sector) {
    ShowShape(kSectorShape);
    Scale(distance, distance);
    const engine::Transform* const sector = mark.Find(kSectorShape);
    auto* const renderer =
        sector ? sector->GetSceneObject().GetComponentInChildren<engine::Renderer>() : nullptr;
    engine::Material* const material = renderer ? renderer->GetMaterial() : nullptr;
    // For a sector, attackRangeValue is the angle, cut to a whole number: 60.9 becomes 60. For a
    // line it is the width.
    if (material) material->SetFloat("_Angle", std::trunc(value));
  } else if (data->attackRangeType == AttackRangeType::Line) {
    ShowShape(kLineShape);
    Scale(value, distance);
  } else if (data->attackRangeType == AttackRangeType::Circle) {
    ShowShape(kCircleShape);
    Scale(2 * distance, 2 * distance);
    engine::Transform* const circle = mark.Find(kCircleShape);
    if (!circle || circle->GetChildCount() == 0) return;
    // Move the mark of the aimed point away from the player as far as the stick is pushed.
    engine::Transform& aim = circle->GetChild(0);
    // This scale is relative to the mark. With a distance of 6 and a value of 1.5, the mark is
    // scaled to 12 and this child to 0.25, so it spans 3, provided the circle between them is
    // unscaled.
    aim.SetLocalScale({value / distance, value / distance, 2 * value / distance});
    aim.SetLocalPosition({0, -0.5f * axis.Length(), 0});
  }
}

void AttackRange::ShowShape(std::string_view shape) {
  for (const std::string_view each : {kLineShape, kSectorShape, kCircleShape}) {
    // A shape that the object lacks is skipped; the others are still switched off.
    if (engine::Transform* const part = player_.atkRange->GetTransform().Find(each)) {
      part->GetSceneObject().SetActive(each == shape);
    }
  }
}

// Sizes are in world units, so the player's own scale is divided out.
void AttackRange::Scale(float width, float length) {
  // For a width of 3, a player scaled by 2 gives 1.5. The height isn't corrected and follows the
  // player's scale.
  const engine::Vector3 own = player_.GetTransform().GetLocalScale();
  player_.atkRange->GetTransform().SetLocalScale({width / own.x, 1, length / own.z});
}

}  // namespace interface
