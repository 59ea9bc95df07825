#include "battle/room/SavedPlayers.h"

#include "engine/As.h"
#include "math/LMathExtension.h"

namespace battle {

using Lockstep::Math::LMathExtension;

void SavedPlayers::Save(Player& player) {
  State& state = states_[player.playerID()];
  // For a mount, save the rider's HP and SP (spent on skills). Keep the old values if the rider is gone.
  const Player* const own = player.lastPlayer.WasSet() ? player.lastPlayer.Get() : &player;
  // A walk that was ordered during the ride replaces the rider's.
  const Player* const walker = player.orders.GetWalk().done ? &player : own;
  state = {.source = &player,
           .position = player.transform3D()->position(),
           .rotation = player.transform3D()->rotation(),
           .curHP = own ? own->curHP() : state.curHP,
           .maxHP = player.maxHP(),
           .curSP = own ? own->curSP() : state.curSP,
           .moveDir = player.GetInputManager().MoveDir(),
           .keys = player.GetInputManager().GetBattleKeyStates(),
           .movable = player.movable,
           .foodBuffs = {},
           .isMount = player.isMount,
           .lastPlayer = player.lastPlayer,
           .lastWeaponInfos = player.lastWeaponInfos,
           .walker = walker ? walker : state.walker.Get(),
           .walk = walker ? walker->orders.GetWalk() : state.walk};
  const auto* const controller = engine::As<StatusController>(player.statusController());
  if (!controller) return;
  for (const auto& effect : controller->GetStatusEffects()) {
    if (effect && effect->buffType == BuffType::FoodBuff) {
      state.foodBuffs.push_back(
          {effect->name, effect->duration, effect->remainDuration, effect->effectData, effect->maker});
    }
  }
}

void SavedPlayers::Restore(Player& player) const {
  const auto found = states_.find(player.playerID());
  if (found == states_.end()) return;
  const State state = found->second;
  // Take the current key states of the player object that was saved, as a cutscene may have cleared them
  // since. If that object is gone, take the saved key states.
  player.GetInputManager().SetBattleKeyStates(
      state.source ? state.source->GetInputManager().GetBattleKeyStates() : state.keys);
  if (state.source.Get() != &player) player.GetInputManager().OnChangeWeapon();
  // The rider's own body is no mount, even if scripts save the state before they end the ride.
  const bool isMount = state.isMount && state.lastPlayer.Get() != &player;
  // A mount may have no skills. Its rider would cast the one that was tapped meanwhile.
  const bool endsRide = !isMount && state.lastPlayer.WasSet();
  if (endsRide && player.GetInputManager().IsBattleKeyUp(BattleKeyType::Skill))
    player.GetInputManager().SetBattleKey(BattleKeyType::Skill, BattleKeyState::KeyNone);
  player.SetMovable(state.movable);
  player.GetInputManager().SetRawMoveDir(state.moveDir);
  player.transform3D()->position(state.position);
  player.transform3D()->rotation(state.rotation);
  // Set the rendered transform, too. Otherwise the model would glide to the new position, and the camera with
  // it.
  player.GetTransform().SetPosition(LMathExtension::ToVector3(state.position));
  player.GetTransform().SetRotation(LMathExtension::ToQuaternion(state.rotation));
  player.isMount = isMount;
  player.lastPlayer = isMount ? state.lastPlayer : nullptr;
  player.lastWeaponInfos = state.lastWeaponInfos;
  // Riders walk on after the ride, unless they have arrived since.
  if (state.source.Get() != &player && !isMount)
    player.orders.TakeOver(state.walker ? state.walker->orders.GetWalk() : state.walk);
  player.InitController();
  // A rider's own body still has the power-ups from before the ride.
  if (state.source.Get() != &player && player.statusController()) {
    player.statusController()->RemoveAllStatuses(
        [](const CharacterEffect& effect) { return effect.buffType == BuffType::FoodBuff; });
  }
  for (const auto& buff : state.foodBuffs) {
    // Don't add the effect for the time that is left: bonuses would prolong that again, and the next effect
    // of this name would last no longer.
    player.AddStatusEffect(buff.name, buff.duration, buff.effectData, buff.maker.Get(), {},
                           BuffType::FoodBuff);
    if (auto* const effect = static_cast<StatusEffect*>(player.GetStatusEffect(buff.name)))
      effect->Resume(buff.remainDuration);
  }
  if (!player.isMount) UpdatePlayerHPSP(&player, state.curSP, state.curHP, state.maxHP, true);
}

void UpdatePlayerHPSP(Player* player, int32_t oldSP, int32_t oldHP, int32_t oldMaxHP, bool mountToPlayer) {
  if (!player) return;
  const auto changeTo = [&](int32_t hp) {
    player->ChangeHP(hp - player->curHP(), nullptr, ChangeStatus::None);
  };
  const LFloat ratio = player->playerData.recoverHPRatio;
  if (oldMaxHP > 0) {
    if (ratio == LFloat::zero) {
      // Rounding down must not kill.
      const int64_t scaled = int64_t{oldHP} * player->maxHP() / oldMaxHP;
      changeTo(mountToPlayer ? oldHP : std::max(oldHP > 0 ? 1 : 0, static_cast<int32_t>(scaled)));
    }
    player->ChangeSP(oldSP - player->curSP(), ChangeStatus::RecSPCommon);
  }
  if (ratio <= LFloat::zero) return;
  if (mountToPlayer) {
    changeTo(oldHP);
  } else if (!player->isMount) {
    player->ChangeHP((ratio * player->maxHP()).ToInt(), nullptr, ChangeStatus::None);
  }
}

}  // namespace battle
