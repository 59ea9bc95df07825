/*
 * Moves the gate's state machine between its open and closed states and plays an effect when this
 * device's own player pushes against it. Stage behaviours use `Open` and `Close`, which act only
 * from the opposite pair of states, while a room message can set a state directly. The trigger
 * callbacks share a timer and the place of the last effect, which together limit how often the
 * effect repeats.
 */
#include "battle/stage/Gate.h"

#include "battle/room/Room.h"
#include "battle/room/RoomEvents.h"
#include "engine/World.h"

namespace battle {

void Gate::OnEnabled() {
  StageMachine::OnEnabled();
  Listen(MessengerEvents::ON_RECEIVE_CUSTOM_ROOM_MESSAGE, &Gate::OnReceiveCustomRoomMessage);
}

void Gate::OnDisabled() {
  StopListening(MessengerEvents::ON_RECEIVE_CUSTOM_ROOM_MESSAGE, &Gate::OnReceiveCustomRoomMessage);
}

bool Gate::IsIn(std::string_view state, std::string_view other) const {
  const BaseState* const current = fsm_ ? fsm_->GetCurrentState() : nullptr;
  return current && (current->name == state || current->name == other);
}

void Gate::Open() {
  // Enter the initial state first: a stage may call `Open` before the gate's first tick.
  if (fsm_) fsm_->ChangeInitState();
  // A null `fsm_` makes `IsIn` false, so the pointer is set here. A gate that is still closing can
  // be reopened.
  if (IsInCloseStates()) fsm_->ChangeActiveStateByName("Opening", nullptr);
}

void Gate::Close() {
  if (fsm_) fsm_->ChangeInitState();
  if (IsInOpenStates()) fsm_->ChangeActiveStateByName("Closing", nullptr);
}

void Gate::OnReceiveCustomRoomMessage(const CustomRoomMessage& message) {
  const std::string& text = message.message;
  // The text is the gate's object name, a bar and a state: "Door|Opening" has its bar at 4 and
  // gives "Door" and "Opening". The first bar counts, so a gate with a bar in its name never
  // matches.
  const size_t bar = text.find('|');
  if (message.type != "GateCommand" || !fsm_ || bar == std::string::npos ||
      text.substr(0, bar) != GetSceneObject().GetName()) {
    return;
  }
  const std::string state = text.substr(bar + 1);
  // Other state names are ignored. Unlike `Open` and `Close`, this doesn't look at the current
  // state.
  for (const char* const own : {"Opening", "Opened", "Closing", "Closed"}) {
    if (state == own) fsm_->ChangeActiveStateByName(state, nullptr);
  }
}

// ---- Effects on this device

namespace {

// Null if the collider isn't that of this device's player.
Player* FindSelf(const engine::EngineCollider& collider) {
  Player* const player = collider.GetComponent<Player>();
  return player && player->isSelf() ? player : nullptr;
}

}  // namespace

void Gate::OnTriggerEnter(engine::EngineCollider& other) {
  if (Player* const player = FindSelf(other)) GenerateEffect(*player);
}

void Gate::OnTriggerStay(engine::EngineCollider& other) {
  Player* const player = FindSelf(other);
  // The wait doesn't run down while the player stands exactly where the last effect was requested.
  if (!player || player->GetTransform().GetPosition() == lastHitPos_) return;
  nextTriggerTime_ -= engine::Service<engine::World>().GetTime().fixedDelta;
  if (nextTriggerTime_ <= 0) GenerateEffect(*player);
}

void Gate::GenerateEffect(Player& player) {
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  if (!settings) return;
  // Restarts the wait for effects from `OnTriggerEnter` too, which don't check it themselves.
  nextTriggerTime_ = settings->playerOptions.hitGateEffectPlayInterval;
  if (!EffectPlayer::current) return;
  BaseFX fx;
  fx.stateFXName = settings->playerOptions.hitGateEffectName;
  fx.bindType = FXBindType::ActorOnce;
  EffectPlayer::current->Play(
      fx, player.GetSceneObject(),
      [self = engine::Ref<Gate>(this), hitter = engine::Ref<Player>(&player),
       place = player.GetTransform().GetPosition()](const PlayedFX& played) {
        if (hitter && played.instance)
          played.instance->GetTransform().SetPosition(hitter->GetTransform().GetPosition());
        // Stores the place at the time of the request, though the effect itself goes to where the
        // player is now.
        if (self) self->lastHitPos_ = place;
      });
}

}  // namespace battle
