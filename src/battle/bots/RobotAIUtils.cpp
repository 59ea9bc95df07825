/*
 * Finds pickups and grass for a bot to walk to. FindFood and FindWeapon collect candidates from
 * the battlefield and hand them to FindWanted, which drops those that the bot can't get and
 * measures from the player's position. FindGrass searches the room's grasses by itself.
 */
#include "battle/bots/RobotAIUtils.h"

#include "battle/combat/triggers/DistanceToTargetTrigger.h"
#include "battle/room/Room.h"
#include "engine/As.h"
#include "engine/base/Log.h"

namespace battle::RobotAIUtils {
namespace {

Pickup* FindWanted(const Player& player, std::vector<Pickup*>& pickups, std::optional<LFloat> radius,
                   CharacterFindMode mode) {
  const auto* const brain = engine::As<RobotAI>(player.robotAI());
  // Only a player with a RobotAI has this filter; for others the whole list stays in the choice.
  if (brain) std::erase_if(pickups, [&](const Pickup* pickup) { return !brain->CanGet(*pickup); });
  return FindPickup(pickups, player.transform3D()->position(), radius, mode);
}

}  // namespace

Pickup* FindFood(const Player* player, EFoodType type, std::optional<LFloat> radius, CharacterFindMode mode) {
  if (!player || mode == CharacterFindMode::Random) return nullptr;
  std::vector<Pickup*> foods;
  Battlefield::current->GetFoods(static_cast<int32_t>(type), foods);
  return FindWanted(*player, foods, radius, mode);
}

Pickup* FindWeapon(const Player* player, EWeaponType type, std::optional<LFloat> radius,
                   CharacterFindMode mode) {
  if (!player || mode == CharacterFindMode::Random) return nullptr;
  std::vector<Pickup*> weapons;
  Battlefield::current->GetWeapons(static_cast<int32_t>(type), weapons);
  return FindWanted(*player, weapons, radius, mode);
}

VTTransform* FindGrass(const Player* player) {
  if (!player || !Room::current) return nullptr;
  // The bot's last grass joins this list, as it would often still be the nearest one just after
  // the bot has left it.
  auto except = player->stealth.GetCurCloakGrass(true);
  if (const auto* const brain = engine::As<RobotAI>(player->robotAI()))
    except.push_back(brain->lastEnterGrass);
  VTTransform* nearest = nullptr;
  LFloat least;
  for (CloakGrass* const grass : Room::current->GetGrasses()) {
    if (std::ranges::find(except, grass) != except.end()) continue;
    auto* const pose = grass->GetComponent<VTTransform>();
    if (!pose) {
      engine::Log::Error("grass need setransform component");
      continue;
    }
    const LFloat distance = LVector3::Distance(player->transform3D()->position(), pose->position());
    // `least` means nothing until a first grass is found, so `nearest` is tested before it. Of two
    // grasses at the same distance the earlier one stays.
    if (nearest && distance >= least) continue;
    nearest = pose;
    least = distance;
  }
  return nearest;
}

}  // namespace battle::RobotAIUtils
