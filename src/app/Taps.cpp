#include "app/Taps.h"

#include <cstdio>
#include <optional>

#include "battle/actors/states/PlayerStates.h"
#include "battle/data/SkillDataManager.h"
#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/Weapon.h"
#include "battle/fighters/ports/Battlefield.h"
#include "engine/As.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "interface/controls/PlayerController.h"
#include "lockstep/loop/LockstepManager.h"

namespace app {
namespace {

using battle::BattleKeyState;
using battle::BattleKeyType;
using battle::LockstepManager;
using battle::Player;
using battle::StateKind;

// After the last effect, as another one may follow. Not in ticks: a late client runs many of them in a frame.
constexpr double kQuietSeconds = 0.2;
constexpr int32_t kPatienceTicks = 80;  // until a tap without an effect counts as lost
constexpr int32_t kHinderedTicks = 20;  // the same when something has happened to the fighter
// A key that is held for longer than a strike, or than a flinch that has broken it off, starts another one.
constexpr int32_t kStrikeTicks = 14;
constexpr int32_t kFlinchTicks = 6;

struct Tap {
  std::string name;
  engine::Ref<Player> player;
  engine::Ref<battle::Weapon> weapon;
  uint32_t connection = 0;
  int32_t ticks = 0;
  int32_t heldTicks = 0;
  int32_t attacks = 0;  // and objects opened in place of an attack
  int32_t changes = 0;  // of the weapon
  std::string event{};  // what else happened to the fighter; empty for nothing
  // Can't be counted: the fighter did something else, or a lost message held up the release.
  bool isDisturbed = false;

  bool Attacks() const { return name != "weapon"; }
  bool Changes() const { return name == "weapon" || name == "both"; }
  bool HasEffect() const { return (!Attacks() || attacks > 0) && (!Changes() || changes > 0); }
};
std::optional<Tap> tap;
double busyAt = 0;  // when the fighter last acted, or an input was on its way

Player* GetPlayer() {
  return battle::Battlefield::current ? battle::Battlefield::current->GetSelfPlayer() : nullptr;
}

bool IsFree(const Player& player) {
  const StateKind state = KindOf(player.GetCurrentState());
  return !player.isDead && !player.locked && (state == StateKind::Idle || state == StateKind::Run);
}

bool IsOpening(const Player& player) {
  return engine::As<battle::PlayerInteractState>(player.GetCurrentState()) != nullptr;
}

bool IsActing(const Player& player) {
  const StateKind state = KindOf(player.GetCurrentState());
  return state == StateKind::Attack || state == StateKind::Storage || IsOpening(player);
}

// Mounts, and the scrolls that call them, have strikes and cooldowns of their own.
bool FightsOnFoot(const Player& player) {
  return !player.isMount && player.equipObj.Get() == player.weapon.Get();
}

bool IsQuiet() {
  const Player* const player = GetPlayer();
  LockstepManager& loop = *LockstepManager::Instance;
  const double now = engine::Service<engine::World>().GetTime().realNow;
  const auto isInUse = [&](BattleKeyType key) {
    // A released key may still begin something.
    return !player->GetInputManager().IsBattkeKeyInState(key, BattleKeyState::KeyNone) ||
           loop.IsOnItsWay(key);
  };
  if (!player || interface::PlayerController::IsLocked() || !IsFree(*player) ||
      isInUse(BattleKeyType::Attack) || isInUse(BattleKeyType::Skill))
    busyAt = now;
  return now - busyAt >= kQuietSeconds;
}

void OnNewState(const std::string& name, battle::WeaponType, battle::StateFlag flag, const std::string&) {
  if (!tap) return;
  const Player* const player = tap->player.Get();
  if (flag != battle::StateFlag::AttackState && !(player && IsOpening(*player))) return;
  if (!tap->Attacks() || name == "LastBlow") {
    tap->isDisturbed = true;
  } else {
    ++tap->attacks;
  }
}

void OnGetWeapon() {
  if (!tap || !tap->player) return;
  tap->event = "pickup";
  tap->weapon = tap->player->weapon;
}

void NoteEvents(const Player& player) {
  if (interface::PlayerController::IsLocked() || player.locked) {
    tap->event = "lock";
  } else if (player.isDead) {
    tap->event = "death";
  } else if (!IsFree(player) && !IsActing(player)) {
    tap->event = "blow";
  } else if (IsOpening(player)) {
    tap->event = "box";
  }
  if (player.weapon == tap->weapon) return;
  tap->weapon = player.weapon;
  if (tap->Changes()) {
    ++tap->changes;
  } else {
    tap->isDisturbed = true;
  }
}

void OnTick(int32_t) {
  IsQuiet();
  if (!tap) return;
  ++tap->ticks;
  const Player* const player = GetPlayer();
  if (!player || player != tap->player.Get() || !FightsOnFoot(*player) || LockstepManager::IsCatchingUp() ||
      tap->connection != LockstepManager::Instance->GetConnectionCount()) {
    tap->isDisturbed = true;
    return;
  }
  NoteEvents(*player);
  if (player->GetInputManager().IsBattleKeyDown(BattleKeyType::Attack)) ++tap->heldTicks;
  // A shot is held until it is charged. Another weapon may strike all the time.
  const bool mayHold = tap->name == "shot" && tap->event != "pickup";
  if (!mayHold && tap->heldTicks > (tap->event.empty() ? kStrikeTicks : kFlinchTicks))
    tap->isDisturbed = true;
}

bool CanDo(const std::string& name, const Player& player) {
  const battle::Weapon* const weapon = player.weapon.Get();
  if (name == "both") {
    const battle::Weapon* const other =
        player.customization() ? player.customization()->GetWeapon(1) : nullptr;
    return weapon && weapon->IsCastable() && other && other->IsCastable();
  }
  if (name == "skill") {
    // The stick shows the cooldown by its own clock, which may be late.
    const auto& stick = interface::PlayerController::curSkillJoystick;
    if (stick && stick->IsCoolingDown()) return false;
    battle::SkillInitiativeData skill;
    if (!battle::SkillDataManager::GetEquippedSkillData(0, player.playerData, skill, false)) return false;
    const auto* const cooldown = player.cooldown.GetSkillCooldownDataBySkillID(skill.skillID);
    return !cooldown || cooldown->IsCastable();
  }
  if (name == "weapon") return player.weaponCount > 1;
  if (name == "shot") return weapon && weapon->IsCastable() && weapon->GetStorageAttackData();
  return !weapon || weapon->IsCastable();
}

}  // namespace

bool Taps::Begin(const std::string& name) {
  Player* const player = GetPlayer();
  if (!player) return false;
  // Once for each: fighters and the loop may be new in each match.
  player->onNewState.Remove(&OnNewState);
  player->onNewState.Add(&OnNewState);
  player->onGetWeapon.Remove(&OnGetWeapon);
  player->onGetWeapon.Add(&OnGetWeapon);
  LockstepManager::onTick.Remove(&OnTick);
  LockstepManager::onTick.Add(&OnTick);
  tap.reset();
  if (!IsQuiet() || !FightsOnFoot(*player) || !CanDo(name, *player)) return false;
  tap = {name, player, player->weapon, LockstepManager::Instance->GetConnectionCount()};
  return true;
}

bool Taps::IsOver() {
  if (!tap || tap->isDisturbed) {
    tap.reset();
    return true;
  }
  const int32_t patience = tap->event.empty() ? kPatienceTicks : kHinderedTicks;
  if (!IsQuiet() || (!tap->HasEffect() && tap->ticks < patience)) return false;
  const auto print = [](const std::string& name, int32_t effects) {
    std::printf("tap %s %d %s\n", name.c_str(), effects, tap->event.c_str());
  };
  if (tap->name == "both") {
    print("strike-by-change", tap->attacks);
    print("change-by-strike", tap->changes);
  } else {
    print(tap->name, tap->Attacks() ? tap->attacks : tap->changes);
  }
  tap.reset();
  return true;
}

}  // namespace app
