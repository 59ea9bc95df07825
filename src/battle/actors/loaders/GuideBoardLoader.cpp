/*
 * Turns enabling, disabling and the player's trigger contacts into broadcasts that show or clear a
 * board's text. Events go through `Check`, which compares them with the two configured conditions
 * and calls `Show`. Separately, `OnFrame` waits for a suitable collider and then announces the
 * pivot the text hangs on. `isShown_` links the two paths: it keeps a request that came before the
 * pivot was announced.
 */
#include "battle/actors/loaders/GuideBoardLoader.h"

#include "battle/data/ScriptDataManagers.h"
#include "battle/fighters/Player.h"
#include "collision/ColliderLookup.h"
#include "core/MessengerEvents.h"

namespace battle {

using core::Messenger;

void GuideBoardLoader::Describe(engine::TypeBuilder<GuideBoardLoader>& type) {
  using Self = GuideBoardLoader;
  engine::Registry::Add<Condition>();
  type.Base<Component>().Base<engine::TriggerListener>();
  type.Fields<&Self::guideBoardID, &Self::tipHeightOffset, &Self::openCondition, &Self::closeCondition>();
}

void GuideBoardLoader::Check(Condition con) {
  // Both conditions are tested. If they are set to the same value, the board shows and hides again
  // within one call.
  if (con == openCondition) Show(true);
  if (con == closeCondition) Show(false);
}

void GuideBoardLoader::Show(bool shown) {
  // Stored before the broadcast, as `ShowAgain` and `OnFrame` rely on it to repeat the message.
  // Hiding sends an empty text.
  isShown_ = shown;
  Messenger::Broadcast(MessengerEvents::ON_SHOW_TIP_TEXT, &GetSceneObject(), shown,
                       shown ? GuideBoardDataManager::GetGuideBoardText(guideBoardID) : std::string());
}

namespace {

// True if the object itself has a collider, or one of its children has a solid one.
bool HasInteractiveCollider(const engine::SceneObject& object) {
  const auto below = object.GetComponentsInChildren<engine::EngineCollider>(true);
  return object.GetComponent<engine::EngineCollider>() ||
         std::ranges::any_of(below, [](const auto* collider) { return !collider->isTrigger; });
}

}  // namespace

void GuideBoardLoader::OnFrame() {
  // The collider may appear later than this component, so the search repeats each frame until it
  // succeeds. The flag then keeps the pivot from being announced twice.
  if (isFlatingTipAdded_ || !HasInteractiveCollider(GetSceneObject())) return;
  isFlatingTipAdded_ = true;
  engine::Transform& pivot = UtilEx::GetFloatingPivot(GetTransform(), "HudTextPivot", tipHeightOffset);
  Messenger::Broadcast(MessengerEvents::ON_ADD_TIP_TEXT, &GetSceneObject(), &pivot);
  // If `Show` was called before the text had its pivot, show the text now.
  if (isShown_) Show(true);
}

void GuideBoardLoader::OnDestroyed() {
  Messenger::Broadcast(MessengerEvents::ON_REMOVE_TIP_TEXT, &GetSceneObject());
}

namespace {

bool IsSelf(const engine::EngineCollider& collider) {
  const auto* const player = collider.GetComponent<Player>();
  return player && player->isSelf();
}

}  // namespace

void GuideBoardLoader::OnTriggerEnter(engine::EngineCollider& other) {
  if (IsSelf(other)) Check(Condition::OnPlayerEnter);
}

void GuideBoardLoader::OnTriggerExit(engine::EngineCollider& other) {
  if (IsSelf(other)) Check(Condition::OnPlayerLeave);
}

}  // namespace battle
