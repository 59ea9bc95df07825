/*
 * Holds back the login scene's animation until it is asked for, and announces lobby buildings to
 * whoever draws their labels. The animation's progress comes back through the
 * AnimationEventListener on the animator's object.
 */
#include "launcher/lobby/Login.h"

#include "core/MessengerEvents.h"
#include "launcher/identity/GameConsts.h"
#include "launcher/lobby/AnimationEventListener.h"

namespace launcher {

void Login::Describe(engine::TypeBuilder<Login>& type) {
  type.Base<Component>().Fields<&Login::animator>();
}

void Login::OnCreated() {
  current = this;
  // An enabled animator would start without waiting for PlayAnimation.
  if (animator) animator->SetEnabled(false);
}

void Login::PlayAnimation(engine::Delegate<void()> onCompleted) {
  // A missing animator and a missing listener are treated alike, as neither could ever report an
  // event.
  auto* const listener = animator ? animator->GetComponent<AnimationEventListener>() : nullptr;
  if (!listener) {
    if (onCompleted) onCompleted();
    return;
  }
  // Set before the animator is enabled, so that no event is missed. It replaces the callback of an
  // earlier call.
  listener->onEvent = [onCompleted](const std::string&) {
    if (onCompleted) onCompleted();
  };
  animator->SetEnabled(true);
}

void LobbyBuilding::Describe(engine::TypeBuilder<LobbyBuilding>& type) {
  using Self = LobbyBuilding;
  type.Base<Component>();
  type.Fields<&Self::buildingName, &Self::buildingNameLocalizeKey>();
  type.Properties<&Self::buildingName, &Self::buildingNameLocalizeKey>();
}

void LobbyBuilding::OnCreated() {
  // Without such a child, the label goes to the building's own position.
  engine::Transform* place = GetTransform().Find(GameConsts::HUD_TEXT_PIVOT);
  if (!place) place = &GetTransform();
  core::Messenger::Broadcast(MessengerEvents::ON_ADD_BUILDING_HUD_TEXT, &GetSceneObject(), place);
}

}  // namespace launcher
