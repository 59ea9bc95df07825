/*
 * Keeps one speech bubble per character, in `container_` by network id, and drives it by messages.
 * `Init` sets the template, subscribes, and makes hidden bubbles for the fighters already there;
 * later ones get theirs through `OnInitCharacter`. Opening passes the texts to the bubble's
 * `Dialogue3DHandler`, while its `UIFollowTarget` is given the pivot to follow and the handler to
 * tell about visibility. `Uninit` destroys the bubbles, and `Init` can be called again after it.
 */
#include "interface/dialogue/UIDialogue3DHandler.h"

#include "battle/fighters/FightableCharacter.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/ports/Battlefield.h"
#include "engine/World.h"
#include "engine/ui/AddChild.h"
#include "interface/hud/ListenSafely.h"
#include "interface/toolkit/CombatTextRoot.h"
#include "lockstep/loop/LockstepManager.h"

namespace interface {

void UIDialogue3DHandler::Describe(engine::TypeBuilder<UIDialogue3DHandler>& type) {
  type.Base<Component>();
}

void UIDialogue3DHandler::Init(const engine::SceneObject* newTemplate) {
  bubbleTemplate_ = const_cast<engine::SceneObject*>(newTemplate);
  // `Uninit` leaves the listeners in place, so a later `Init` must not subscribe again.
  if (!std::exchange(listens_, true)) {
    ListenSafely(*this, MessengerEvents::ON_OPEN_DIALOGUE3D, &UIDialogue3DHandler::OnOpen);
    ListenSafely(*this, MessengerEvents::INIT_CHARACTER_DIALOGUE3D, &UIDialogue3DHandler::OnInitCharacter);
    ListenSafely(*this, MessengerEvents::ON_CLOSE_DIALOGUE3D, &UIDialogue3DHandler::OnClose);
    ListenSafely(*this, MessengerEvents::ON_DESTROY_DIALOGUE3D, &UIDialogue3DHandler::OnDestroyCharacter);
  }
  const auto fighters = battle::Battlefield::current->GetFightableCharacters();
  for (const auto& fighter : fighters)
    if (fighter) OnInitCharacter(fighter.Get(), &fighter->GetFloatingPivot("HudPivot"));
}

void UIDialogue3DHandler::Uninit() {
  // Without a template `OnInitCharacter` makes no bubbles, so messages that still arrive have no
  // effect.
  bubbleTemplate_ = nullptr;
  for (const auto& [id, info] : std::exchange(container_, {}))
    if (info.instance) engine::Service<engine::World>().Destroy(*info.instance);
}

UIDialogue3DHandler::Dialogue3DInfo* UIDialogue3DHandler::Find(const Character* character) {
  const auto found = character ? container_.find(character->networkID()) : container_.end();
  // The id alone isn't enough: an entry may belong to another character object with the same id,
  // or its bubble may be destroyed already.
  if (found == container_.end() || found->second.character != character || !found->second.instance)
    return nullptr;
  return &found->second;
}

UIDialogue3DHandler::Dialogue3DInfo UIDialogue3DHandler::MakeBubble() const {
  engine::Transform& root =
      CombatTextRoot::go ? CombatTextRoot::go->GetTransform() : GetSceneObject().GetTransform();
  engine::SceneObject& bubble = engine::ui::AddChild(root, *bubbleTemplate_);
  Dialogue3DInfo info{{}, &bubble, &bubble.GetOrAddComponent<UIFollowTarget>(), {}};
  info.handler = bubble.GetComponent<Dialogue3DHandler>();
  if (info.handler)
    info.followTarget->visibleStatusHandler = {info.handler.Get(), &Dialogue3DHandler::UpdateVisibleStatus};
  bubble.SetActive(false);
  return info;
}

void UIDialogue3DHandler::OnInitCharacter(Character* character, engine::Transform* pivot) {
  if (!character || !pivot || !bubbleTemplate_) return;
  Dialogue3DInfo& info = container_[character->networkID()];
  if (!info.instance) info = MakeBubble();
  // An entry whose id now belongs to another character keeps its bubble, but the former speech
  // must not stay visible.
  if (info.character != character) info.instance->SetActive(false);
  info.character = character;
  info.followTarget->target = pivot;
  if (info.handler) info.handler->owner = pivot;
}

void UIDialogue3DHandler::OnOpen(const battle::OpenDialogueEventArgs& args) {
  Dialogue3DInfo* const info = args.isValid() ? Find(args.character.Get()) : nullptr;
  // Speech of missed frames is over.
  if (!info || args.texts.empty() || battle::LockstepManager::IsCatchingUp()) return;
  info->instance->SetActive(true);
  if (!info->handler) return;
  const bool isRichText = args.textType == battle::OpenDialogueEventArgs::TextType::RichText;
  // A null target keeps the present speaker, which is at first the pivot from `OnInitCharacter`.
  info->handler->Begin(args.texts, isRichText, args.target.Get());
  info->followTarget->UpdateOnce(true);
}

void UIDialogue3DHandler::OnClose(Character* character) {
  if (const Dialogue3DInfo* const info = Find(character)) info->instance->SetActive(false);
}

void UIDialogue3DHandler::OnDestroyCharacter(Character* character) {
  const Dialogue3DInfo* const info = Find(character);
  if (!info) return;
  // `info` points into `container_`, so the bubble is destroyed before `erase` ends the entry.
  engine::Service<engine::World>().Destroy(*info->instance);
  container_.erase(character->networkID());
}

}  // namespace interface
