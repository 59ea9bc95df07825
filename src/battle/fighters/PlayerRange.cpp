// The mark on the ground that shows where an aimed attack would strike. For display only.
#include "battle/data/GameGlobalSettings.h"
#include "battle/data/SkillInitiativeData.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/Weapon.h"
#include "battle/fighters/ports/LocalControls.h"
#include "engine/scene/rendering/Renderer.h"
#include "math/LMathExtension.h"

namespace battle {
namespace {

// Children of `atkRange`, one for each shape of attack.
constexpr std::string_view kLineShape = "Atk_Warning_Circle_FX";
constexpr std::string_view kSectorShape = "IndicatorWithGradient";
constexpr std::string_view kCircleShape = "Circle";

}  // namespace

// Only the circle uses `axis`, and of it only the length. Calls that end early leave the mark as
// it was, except when the weapon has no attack data, which hides it.
void Player::ShowAttackRange(engine::Vector3 axis) {
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  if (!settings || !settings->playerControllerSetting.enableShowAttackRang || !atkRange || !equipObj) return;
  const SkillInitiativeData* const data = weapon ? weapon->GetIndicatorAttackData() : nullptr;
  if (!data) return HideAttackRange();
  const float distance = data->attackDistance.ToFloat();
  const float value = data->attackRangeValue.ToFloat();
  if (!isSelf() && !settings->playerControllerSetting.enableOtherAttackRange) return;
  // A distance above zero is also needed for the divisions in the circle branch.
  if (!data->IsValid() || distance <= 0) return;
  atkRange->SetActive(true);
  if (data->attackRangeType == AttackRangeType::Sector) {
    ShowRangeShape(kSectorShape);
    ScaleRange(distance, distance);
    const engine::Transform* const sector = atkRange->GetTransform().Find(kSectorShape);
    auto* const renderer =
        sector ? sector->GetSceneObject().GetComponentInChildren<engine::Renderer>() : nullptr;
    engine::Material* const material = renderer ? renderer->GetMaterial() : nullptr;
    // For a sector the range value is an angle, passed on without its fraction: 62.7 becomes 62.
    if (material) material->SetFloat("_Angle", std::trunc(value));
  } else if (data->attackRangeType == AttackRangeType::Line) {
    ShowRangeShape(kLineShape);
    ScaleRange(value, distance);
  } else if (data->attackRangeType == AttackRangeType::Circle) {
    ShowRangeShape(kCircleShape);
    // `distance` is a radius here, so the scale is the diameter: 4 gives 8.
    ScaleRange(2 * distance, 2 * distance);
    engine::Transform* const circle = atkRange->GetTransform().Find(kCircleShape);
    if (!circle || circle->GetChildCount() == 0) return;
    // Move the mark of the aimed point away from the player as far as the stick is pushed.
    engine::Transform& aim = circle->GetChild(0);
    // The parent's scale of `2 * distance` multiplies this one, which cancels the distance. With
    // distance 4 and value 1, 0.25 * 8 gives a width of 2, twice the value.
    aim.SetLocalScale({value / distance, value / distance, 2 * value / distance});
    // An axis of length 1 gives half the parent's size, which is the edge of the circle. The
    // direction comes from the rotation set in `AttackRangeLookTo`.
    aim.SetLocalPosition({0, -0.5f * axis.Length(), 0});
  }
}

void Player::HideAttackRange() {
  if (atkRange) atkRange->SetActive(false);
}

void Player::AttackRangeLookTo(const LVector3& direction, bool changeScale, engine::Vector2 axis) {
  constexpr float kMeleeRadius = 3;
  // An opponent within melee reach hides the mark. Once none is near, the next call finds the mark
  // inactive and shows it again.
  if (weapon && weapon->HasMeleeAttack() &&
      FactionManager::Instance->FindOpponent(this, {}, kMeleeRadius, CharacterFindMode::Closest)) {
    return HideAttackRange();
  }
  const SkillInitiativeData* const data = weapon ? weapon->GetIndicatorAttackData() : nullptr;
  if (!atkRange) return;
  // A circle is refreshed on each call because its aimed point follows the stick. Other shapes are
  // set up only when the mark is off.
  if (!atkRange->IsActiveSelf() || (data && data->attackRangeType == AttackRangeType::Circle)) {
    ShowAttackRange({axis.x, axis.y, 0});
  }
  // A zero direction has no rotation, so the mark keeps its last one.
  if (direction != LVector3::zero) {
    atkRange->GetTransform().SetRotation(
        engine::Quaternion::LookRotation(Lockstep::Math::LMathExtension::ToVector3(direction)));
  }
  if (!changeScale || !data || !LocalControls::current) return;
  const float charge = LocalControls::current->AttackStorageValue().ToFloat();
  const float distance = data->attackDistance.ToFloat();
  if (data->attackRangeType == AttackRangeType::Line) {
    // The multiple is the length at a charge of 1. With distance 6, multiple 2 and charge 0.5, the
    // line is 6 + 6 * 0.5 * 1 = 9 long.
    const float more = data->maxStoreMultiple.ToFloat() - 1;
    ScaleRange(data->attackRangeValue.ToFloat(), distance + distance * charge * more);
  } else if (data->attackRangeType == AttackRangeType::Sector) {
    // Both sides grow alike, so the sector keeps its angle. A charge of 1 makes distance 4 into 6.
    ScaleRange(distance + distance * charge * 0.5f, distance + distance * charge * 0.5f);
  }
}

// Needs `atkRange`. A shape that has no child object is skipped.
void Player::ShowRangeShape(std::string_view shape) {
  for (const std::string_view each : {kLineShape, kSectorShape, kCircleShape}) {
    if (engine::Transform* const part = atkRange->GetTransform().Find(each)) {
      part->GetSceneObject().SetActive(each == shape);
    }
  }
}

// Sizes are in world units, so the player's own scale is divided out.
void Player::ScaleRange(float width, float length) {
  // With an own scale of 2, a width of 4 is stored as 2. Neither `own.x` nor `own.z` may be zero.
  const engine::Vector3 own = GetTransform().GetLocalScale();
  atkRange->GetTransform().SetLocalScale({width / own.x, 1, length / own.z});
}

}  // namespace battle
