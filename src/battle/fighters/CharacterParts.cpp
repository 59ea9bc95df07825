// Looks of a character: colliders on its model, shadow, effects, speech bubbles and bars; also preloading for
// its states.
#include "VTPackSystem/ResourceManager.h"
#include "battle/data/DialogueManager.h"
#include "battle/data/GameGlobalSettings.h"
#include "battle/data/GameLayer.h"
#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/CharacterColliderComponent.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "collision/ColliderLookup.h"
#include "core/MathHelper.h"
#include "core/SceneOperations.h"
#include "core/UtilExTools.h"
#include "engine/As.h"
#include "engine/Instantiate.h"
#include "engine/LifeRef.h"
#include "engine/World.h"
#include "engine/scene/physics/EngineCollider.h"

namespace battle {

using core::Messenger;

namespace {

// The template must carry the collider that `colliderType` asks for. If it has another one,
// nothing is changed and the copy keeps the template's shape.
void Shape(engine::SceneObject& object, const CharacterCollider& info) {
  if (info.colliderType == CharacterCollider::Type::Box) {
    auto* const box = object.GetComponent<engine::BoxCollider>();
    if (!box) return;
    box->center = info.center;
    box->size = info.size;
  } else if (auto* const capsule = object.GetComponent<engine::CapsuleCollider>()) {
    capsule->center = info.center;
    capsule->radius = info.radius;
    capsule->height = info.height;
    capsule->direction = static_cast<engine::CapsuleCollider::Axis>(info.direction);
  }
}

}  // namespace

// ---- Colliders on the model

void Character::CreateCharacterCollider() {
  CreateCharacterColliderCore(characterColliders, characterColliderObjs_);
}

void Character::CreateDefenceCollider() {
  CreateCharacterColliderCore(characterDefenceColliders, defenceColliderObjs_);
}

void Character::CreateCharacterColliderCore(std::span<const CharacterCollider> infos,
                                            std::vector<engine::Ref<engine::SceneObject>>& objects) {
  for (size_t i = 0; i < infos.size(); ++i) {
    const CharacterCollider& info = infos[i];
    if (!info.collider) continue;
    engine::SceneObject& copy = engine::Instantiate(*info.collider);
    objects.push_back(&copy);
    engine::Transform& transform = copy.GetTransform();
    // Passing false gives up the copy's world pose, and the resets below clear its local one. So
    // the collider sits exactly at the bind point, whatever pose the template had, and only the
    // centre in `info` shifts it.
    transform.SetParent(info.bindPoint ? info.bindPoint.Get() : &GetTransform(), false);
    transform.SetLocalScale(engine::Vector3::One());
    transform.SetLocalPosition({});
    transform.SetLocalRotation({});
    Shape(copy, info);
    if (auto* const component = copy.GetComponent<CharacterColliderComponent>()) {
      component->ColliderName = info.colliderName;
      // The index counts entries of `infos`, not created objects. If the second of three entries
      // has no template, the two objects get the indices 0 and 2, so an index must not be used to
      // look into `objects`.
      component->ColliderIndex = static_cast<int32_t>(i);
    }
  }
}

void Character::EnableCharacterColliders(std::span<const engine::Ref<engine::SceneObject>> objects,
                                         bool enabled) {
  for (const auto& object : objects) {
    if (object) object->SetActive(enabled);
  }
}

// Switches only the colliders whose names are listed and leaves the others as they are. Defence
// colliders are kept in another list and aren't reached from here.
void Character::EnableCharacterColliders(std::span<const std::string> names, bool enabled) {
  for (const auto& object : characterColliderObjs_) {
    const auto* const component = object ? object->GetComponent<CharacterColliderComponent>() : nullptr;
    if (component && std::ranges::find(names, component->ColliderName) != names.end()) {
      object->SetActive(enabled);
    }
  }
}

// ---- Looks

void Character::ShowOnScreen(bool shown) {
  // This must be read before the base class takes over the new value. Listeners are told only of
  // real changes, while the ground marks are refreshed on each call.
  const bool changes = shown != IsShownOnScreen();
  NetObject::ShowOnScreen(shown);
  UpdateGroundMarks();
  if (changes) Messenger::Broadcast(MessengerEvents::ON_SHOW_CHARACTER, this, shown);
}

void Character::IsCarried(bool carried) {
  NetObject::IsCarried(carried);
  UpdateGroundMarks();
}

void Character::EnableShadow(bool enabled) {
  isShadowEnabled_ = enabled;
  UpdateGroundMarks();
}

void Character::SetShadowAvailable(bool available) {
  shadowAvaiable = available;
  // Only the loss of the shadow takes effect at once. After `available` turns true, the shadow
  // returns with the next call that updates the ground marks.
  if (!available) UpdateGroundMarks();
}

void Character::CloakGroundMarks(bool cloaked) {
  areGroundMarksCloaked_ = cloaked;
  UpdateGroundMarks();
}

void Character::UpdateGroundMarks() {
  // Each reason for hiding has its own flag, so ending one doesn't cancel another: a character
  // that is put down while cloaked still shows no marks. The shadow has two further conditions,
  // which don't affect the faction effect.
  const bool shown = IsShownOnScreen() && !IsCarried() && !areGroundMarksCloaked_;
  if (shadow_) shadow_->GetSceneObject().SetActive(shown && isShadowEnabled_ && shadowAvaiable);
  if (factionEffect) factionEffect->SetActive(shown);
}

void Character::UpdateRenderingRelevant() {
  if (enablePlanarShadow) UpdatePlannerShadow();
}

void Character::PlayFX(const std::string& fxName, FXBindType bindType, const std::string& boneName,
                       engine::Vector3 offset, engine::Vector3 rotation, engine::Vector3 scale) {
  // Without an effect player the request is dropped, not kept for later.
  if (!EffectPlayer::current) return;
  BaseFX fx;
  fx.stateFXName = fxName;
  fx.bindType = bindType;
  fx.bindBoneName = boneName;
  fx.bindRotation = true;
  fx.translate = offset;
  fx.rotation = rotation;
  fx.scale = scale;
  EffectPlayer::current->Play(fx, GetSceneObject(), [](const PlayedFX&) {});
}

void Character::PlayFX(const std::string& fxName) {
  PlayFX(fxName, FXBindType::Actor, {}, {}, {}, engine::Vector3::One());
}

void Character::CreateFactionEffect() {
  ShowFaction();
  const auto* const player = engine::As<Player>(this);
  // Other characters stop here; only this device's own player goes on to refresh the rest.
  if (!player || !player->isSelf()) return;
  // The effects of the others depend on this player's side, which may have changed.
  for (const auto& fighter : std::vector(Battlefield::current->GetFightableCharacters())) {
    // A recorded name, even an empty one, means that ShowFaction got as far as choosing an effect
    // for this fighter. Players are included without one, because ShowFaction leaves them out
    // while the own player is missing.
    const bool isMarked = fighter && (fighter->factionEffectName_ || engine::As<Player>(fighter.Get()));
    // ShowFaction is enough here: the fighter's effect is chosen anew without starting another
    // round over all fighters.
    if (isMarked && fighter.Get() != this) fighter->ShowFaction();
  }
}

void Character::ShowFaction() {
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  if (!settings || !VTPackSystem::ResourceManager::isValid()) return;
  const auto& effects = settings->characterOptions.factionEffects;
  if (!effects.enableFactionEffect) return;
  const auto* const player = engine::As<Player>(this);
  // The effect shows whether a fighter is on the side of this device's player. While that player is missing,
  // do nothing for players: the battle's start calls this function again.
  if (player && !Battlefield::current->GetSelfPlayer()) return;
  const auto* const fighter = engine::As<FightableCharacter>(this);
  // A character that is no fighter counts as no friend and so gets the opponents' effect.
  const bool isFriend = fighter && FactionManager::IsSelfTeamFriend(*fighter);
  LoadFactionEffect(player && player->isSelf() ? effects.selfFactionEffect
                    : isFriend                 ? effects.friendFactionEffect
                                               : effects.oppoFactionEffect);
}

void Character::LoadFactionEffect(const std::string& name) {
  // The name is recorded before loading starts, so a repeated request for the same effect ends
  // here even while the first is still loading. An unset name differs from an empty one.
  if (std::exchange(factionEffectName_, name) == name) return;
  if (factionEffect) engine::Service<engine::World>().Destroy(*factionEffect);
  // The callback below attaches an effect only while this is null.
  factionEffect = nullptr;
  if (name.empty()) return;
  // The callback may run after the character is gone, so it holds a LifeRef and checks it instead
  // of relying on `this`.
  VTPackSystem::ResourceManager::Instance->LoadEffect(
      name, [self = engine::LifeRef<Character>(this), name](engine::SceneObject* original) {
        // Drops results that are no longer wanted. If A, B and A again are requested before
        // anything has loaded, B fails the name comparison; both results for A pass it, but the
        // second finds `factionEffect` set. So one effect is attached.
        if (!self || !original || self->factionEffect || self->factionEffectName_ != name) return;
        // The template's rotation is applied again after attaching, so the effect keeps its
        // designed tilt relative to the character.
        const engine::Quaternion rotation = original->GetTransform().GetRotation();
        engine::SceneObject* const effect = self->AttachCopy(original);
        self->factionEffect = effect;
        engine::Transform& transform = effect->GetTransform();
        const engine::Vector3 scale = self->fxScale();
        transform.SetLocalScale(UtilEx::IsValidScale(scale) ? scale : engine::Vector3::One());
        transform.SetLocalPosition({0, 0.01f, 0});
        transform.SetLocalRotation(rotation);
        // The character may have been hidden, carried or cloaked while the effect was loading, so
        // the new object needs the current visibility.
        self->UpdateGroundMarks();
      });
}

// ---- Bubbles and bars

engine::Transform& Character::GetFloatingPivot(std::string_view name) {
  // Used while there are no settings: one unit above the character. With settings, a name that
  // isn't listed below, such as "HudPivot", gets the offset of the HUD.
  engine::Vector3 offset{0, 1, 0};
  if (const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get()) {
    const auto& options = settings->characterOptions;
    offset = name == "FloatingTextPivot"         ? options.floatingPivotOffset
             : name == "CreatureLevelUpTipPivot" ? options.creatureLevelUpTipPivotOffest
             : name == "CreatureHangUpTipPivot"  ? options.creatureHangUpTipPivotOffest
             : name == "TutorialCreaturePivot"   ? options.creatureTutorialFollowPivotOffest
             : name == "ExpTipsPivotOffset"      ? options.expTipsPivotOffset
                                                 : options.hudPivotOffset;
  }
  return UtilEx::GetFloatingPivot(GetTransform(), std::string(name), offset);
}

void Character::InitUI() {
  Messenger::Broadcast(MessengerEvents::INIT_CHARACTER_DIALOGUE3D, this, &GetFloatingPivot("HudPivot"));
}

void Character::UnintUI() {
  Messenger::Broadcast(MessengerEvents::ON_DESTROY_DIALOGUE3D, this);
}

void Character::OpenDiagloue3D(const std::string& dialogueID, const Dialogue3DOptions* options) {
  if (options) {
    // The chance is tested before the dialogue is recorded, so a failed roll doesn't use up a
    // dialogue that may appear only once. Without options the dialogue is opened unconditionally
    // and not recorded.
    if (!Lockstep::Math::MathHelper::TestRatio(options->probability)) return;
    if (options->triggerOnce) {
      // The record belongs to this character, so another one can still show the same dialogue
      // once.
      if (std::ranges::find(triggeredDialogue3Ds_, dialogueID) != triggeredDialogue3Ds_.end()) return;
      triggeredDialogue3Ds_.push_back(dialogueID);
    }
  }
  OpenDialouge3D(dialogueID, OpenDialogueEventArgs::TextType::DialogueID);
}

void Character::OpenDialouge3D(const std::string& text, OpenDialogueEventArgs::TextType textType) {
  // The text itself serves as the only entry of `texts` at first. Plain and rich text keep it; for
  // a dialogue ID it is replaced below by the texts of the table row.
  OpenDialogueEventArgs args{&GetSceneObject(), this, &GetFloatingPivot("HudPivot"), text, textType, {text}};
  if (!args.isValid()) return;
  // `texts()` draws from the battle's random numbers, so it is called even when nobody sees the bubble.
  if (textType == OpenDialogueEventArgs::TextType::DialogueID) {
    const Dialogue3DData* const row = DialogueManager::GetDialogue3DData(text);
    // An unknown ID leaves the list empty, and the event is still sent, so listeners must cope
    // with having no text.
    args.texts = row ? row->texts() : std::vector<std::string>();
  }
  Messenger::Broadcast(MessengerEvents::ON_OPEN_DIALOGUE3D, args);
}

void Character::OpenDialogue3DWithText(const std::string& text, bool isRichText) {
  using TextType = OpenDialogueEventArgs::TextType;
  OpenDialouge3D(text, isRichText ? TextType::RichText : TextType::PlainText);
}

void Character::CloseDialogue3D() {
  Messenger::Broadcast(MessengerEvents::ON_CLOSE_DIALOGUE3D, this);
}

// ---- Preloading for states

void Character::PreloadProjectileInfos() const {
  // The search also covers states that aren't yet in the state machine's list, so preloading
  // doesn't have to wait until the common states are merged.
  for (const auto* const state : GetCharacterStates(GetSceneObject())) state->PreloadProjectileInfo();
}

void Character::CollectPreloadFXInfos(FXNames& names) const {
  for (const auto* const state : GetCharacterStates(GetSceneObject())) state->CollectPreloadFXs(names);
}

void Character::CollectPreloadPuppetInfos(std::set<int32_t>& puppetIDs) const {
  // The states share one set, so a puppet that several of them need is listed once.
  for (const auto* const state : GetCharacterStates(GetSceneObject())) {
    state->CollectPreloadPuppets(puppetIDs);
  }
}

}  // namespace battle
