#include "battle/combat/triggers/HeardEvent.h"

#include <algorithm>

#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/Player.h"
#include "core/MessengerEvents.h"
#include "core/ScriptChanges.h"
#include "engine/As.h"
#include "engine/base/Log.h"
#include "lockstep/loop/LockstepManager.h"

namespace battle {
namespace {

// Sent only by the client whose own player is meant.
bool IsForOwnPlayer(std::string_view name) {
  constexpr std::string_view kNames[] = {MessengerEvents::ON_ENTER_SCENE.name,
                                         MessengerEvents::ON_SELF_CANNOT_WEAPONBOX_STORE.name,
                                         MessengerEvents::ON_SELF_CANNOT_BUY_WEAPON.name};
  return std::ranges::find(kNames, name) != std::end(kNames);
}

}  // namespace

void HeardEvent::Listen(engine::Component& owner, const std::string& eventName) {
  name_ = eventName;
  if (name_.empty()) return;
  if (name_ == MessengerEvents::ON_SELF_PLAYER_DAMAGED.name) {
    // Each client sends this event for another player, so any hurt person counts.
    const auto onDamaged = [this](FightableCharacter*, FightableCharacter* hurt, int32_t) {
      const auto* const player = engine::As<Player>(hurt);
      isHeard_ |= player && player->playerData.IsPerson();
    };
    core::Messenger::AddListener(
        MessengerEvents::ON_CHARACTER_DAMAGED,
        core::Callback<FightableCharacter*, FightableCharacter*, int32_t>(&owner, onDamaged));
    return;
  }
  core::Messenger::AddListener(core::Message<>{name_},
                               core::Callback<>(&owner, [this, &owner] { OnHeard(owner); }));
}

void HeardEvent::OnHeard(const engine::Component& owner) {
  const LockstepManager* const loop = LockstepManager::Instance.Get();
  // A client that returns to a running match sends "OnStageStart" again.
  if (name_ == MessengerEvents::ON_STAGE_START.name && loop && loop->HasTicked()) return;
  if (core::onScriptChange) core::onScriptChange(owner.GetType().GetName(), name_);
  isHeard_ = true;
}

bool HeardEvent::IsHeard() {
  const LockstepManager* const loop = LockstepManager::Instance.Get();
  // Asked only now: "OnEnterScene" is sent before it is known whether others take part.
  if (isHeard_ && loop && loop->IsOnline() && IsForOwnPlayer(name_)) {
    engine::Log::Warning("The event [{0}] doesn't count in a match with others: only one client hears it",
                         name_);
    isHeard_ = false;
  }
  return isHeard_;
}

}  // namespace battle
