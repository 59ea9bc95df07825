/*
 * Binds parts of an interface object to places in the scene, so that they float over creatures.
 * Each binding finds a child by name and gives it a `UIFollowTarget`. The parts `LevelUpTip` and
 * `HangupResTip` also get a click handler that broadcasts the creature's id; they start hidden,
 * and nothing here shows them. The tutorial part has no handler and is shown at once.
 */
#include "interface/lobby/CreatureLandUI.h"

#include "core/MessengerEvents.h"
#include "core/SceneOperations.h"
#include "engine/ui/input/EventListener.h"
#include "interface/followers/UIFollowTarget.h"

namespace interface {

using core::Messenger;
using engine::SceneObject;

namespace {

SceneObject* Follow(SceneObject* root, const char* name, engine::Transform* target) {
  SceneObject* const tip = CommonExtern::FindChild(root, name);
  if (!tip) return nullptr;
  // The component may be there already, so a second call for the same part only gives it a new
  // target.
  auto& follower = tip->GetOrAddComponent<UIFollowTarget>();
  follower.target = target;
  follower.followInitDir = false;
  return tip;
}

// Makes the part `name` of `root` a tip over `target`. The tip is hidden at first; once shown, it stays
// visible even if `target` is out of view. Clicks on its part `background` call `clicked`.
void MakeTip(SceneObject* root, const char* name, const char* background, engine::Transform* target,
             engine::ui::EventListener::VoidDelegate clicked) {
  SceneObject* const tip = Follow(root, name, target);
  if (!tip) return;
  // `Follow` has made sure that the component exists, so the result needs no check.
  tip->GetComponent<UIFollowTarget>()->disableIfInvisible = false;
  if (SceneObject* const area = CommonExtern::FindChild(tip, background))
    engine::ui::EventListener::Of(*area).onClick = std::move(clicked);
  tip->SetActive(false);
}

}  // namespace

void CreatureLandUI::Describe(engine::TypeBuilder<CreatureLandUI>& type) {
  type.Base<Component>();
  type.Fields<&CreatureLandUI::tipTemplate>();
}

void CreatureLandUI::OnCreated() {
  Instance = this;
  if (tipTemplate) tipTemplate->SetActive(false);
}

void CreatureLandUI::InitCreatureCardLevelUpTip(int32_t creatureID, SceneObject* root,
                                                Transform* followTarget) {
  // The handler outlives this call, so it holds the id by value. The message carries the id as
  // text.
  MakeTip(root, "LevelUpTip", "LevelUpTipBg", followTarget, [creatureID](SceneObject*) {
    Messenger::Broadcast(MessengerEvents::ON_CLICK_CREATURE_LEVELUP_UI, engine::ToText(int64_t{creatureID}));
  });
}

void CreatureLandUI::InitCreatureHangUpTip(int32_t creatureID, SceneObject* root, Transform* followTarget) {
  // Here the id stays a number, and the receivers also get the transform of the clicked object.
  MakeTip(root, "HangupResTip", "Bg", followTarget, [creatureID](SceneObject* clicked) {
    Messenger::Broadcast(MessengerEvents::ON_CLICK_HANGUPTIP, creatureID, &clicked->GetTransform());
  });
}

void CreatureLandUI::InitTutorialFollowUI(SceneObject* root, Transform* followTarget) {
  if (SceneObject* const tip = Follow(root, "FollowTarget", followTarget)) tip->SetActive(true);
}

void CreatureLandUI::GetTipUIRoot(int32_t treeID, int32_t creatureID, const Found& cb) const {
  const auto tree = cachedTips_.find(treeID);
  if (tree == cachedTips_.end() || !cb) return;
  const auto tip = tree->second.find(creatureID);
  if (tip != tree->second.end() && tip->second) cb(&tip->second->GetTransform());
}

}  // namespace interface
