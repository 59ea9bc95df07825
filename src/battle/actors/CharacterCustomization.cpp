/*
 * Assembles a character's visible model from templates, then merges the AI states that its weapons
 * and scroll bring along. `Setup` starts the loads of the parts; those that need a template go
 * through `LoadResource`, and an answer is used only if the part's `wanted` name still matches.
 * Once enough parts have reported, `LoadCharacterAIs` collects the state templates, adds them to
 * the state machine and ends in `FinishSetup`, which clears `setup_`. Callbacks may come late or
 * during the very call that asked for them, so `wanted` and the generation counters tell current
 * answers from outdated ones.
 */
#include "battle/actors/CharacterCustomization.h"

#include "battle/actors/PlayerResourceCache.h"
#include "battle/actors/loaders/EquipmentFXLoader.h"
#include "battle/actors/loaders/PartLoading.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/Latches.h"
#include "core/SceneOperations.h"
#include "core/ScriptTableAccess.h"
#include "engine/Instantiate.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "lockstep/loop/StepGuard.h"

namespace battle {

using CommonExtern::SafeCall;
using Done = CharacterCustomization::Callback;

void CharacterCustomization::Describe(engine::TypeBuilder<CharacterCustomization>& type) {
  using Self = CharacterCustomization;
  type.Base<ModelAssembly>();
  type.Fields<&Self::headNode, &Self::bodyNode, &Self::faceRoot, &Self::mainWeaponRoot,
              &Self::mainWeaponRoot2, &Self::mainWeaponRoot3, &Self::secondaryWeaponRoot,
              &Self::playerOfMountRoot>();
}

// ---- Creation and end

void CharacterCustomization::OnCreated() {
  aiMgr_ = GetComponent<AIBehaviorManager>();
  player_ = GetComponent<Player>();
  // Not one of the described fields, so it starts from the designers' first root. `EquipWeapon`
  // later moves it to the root that the weapon asks for.
  curMainWeaponRoot = mainWeaponRoot;
}

// The templates are registered first, while `data` still lists the weapons: `DestroyWeapons`
// empties those records.
void CharacterCustomization::OnDespawned(engine::ObjectPool&) {
  CacheForPlayer();
  DestroyWeapons();
  for (EquipFX& fx : fxInsMap_) StopEquipFX(fx);
}

void CharacterCustomization::OnDestroyed() {
  for (EquipFX& fx : fxInsMap_) StopEquipFX(fx);
  CacheForPlayer();
}

void CharacterCustomization::CacheForPlayer() {
  // The exchange sets the id to 0 before registering, so an object that is despawned and later
  // destroyed registers its templates once.
  if (cachedFor_ != 0) PlayerResourceCache::RegisterCache(std::exchange(cachedFor_, 0), data);
}

// ---- Set-up of the whole model

void CharacterCustomization::Setup(const CustomizationConfig& config, Callback completed) {
  resLoading_.clear();
  // Stays true until `FinishSetup`. Meanwhile `isBuilding` reports it and `DoUpdate` watches for
  // the moment when nothing is left to load.
  setup_ = true;
  curMainWeaponRoot = mainWeaponRoot;
  // Remember the id: `player_` may be gone when the parts are cached.
  cachedFor_ = player_ && player_->resourceCacheable() ? player_->playerID() : 0;
  const bool inBattle = player_ ? player_->interactive() : Battlefield::current->IsInBattleRoom();
  // In a battle the latch waits for head, body, face and one completion per weapon slot, so two
  // weapons give 2 + 3 = 5. A slot with an unknown weapon id is counted down by hand below.
  const auto slots = static_cast<int32_t>(config.weapons.size());
  const engine::LifeRef<CharacterCustomization> self(this);
  // In a battle the second weapon completes the set-up, elsewhere the latch.
  const auto latch = std::make_shared<core::CountDownLatch>(inBattle ? slots + 3 : 4,
                                                            [self, done = inBattle ? Callback() : completed] {
                                                              // The weapons' own completions may already have
                                                              // loaded the AI states and ended the set-up. Then
                                                              // there is nothing left to start here.
                                                              if (self && self->setup_)
                                                                self->LoadCharacterAIs();
                                                              SafeCall(done);
                                                            });
  // Outside battles the latch holds its own copy of `completed`, so this member stays empty and
  // `OnCompleted` does nothing.
  onSetupCompleted_ = inBattle ? std::move(completed) : nullptr;
  const auto change = [&](const std::string& resName, auto&& operation) {
    // Entered before the operation starts, because the operation may call back at once and would
    // then find no name to remove.
    resLoading_.push_back(resName);
    operation([self, latch, resName] {
      if (!self) return;
      latch->Done();
      // Removes one entry per completion, so two slots that share a template are tracked as two
      // loads. The name may be absent, as a newer `Setup` clears the list.
      const auto found = std::ranges::find(self->resLoading_, resName);
      if (found != self->resLoading_.end()) self->resLoading_.erase(found);
    });
  };

  change(config.head, [&](Done done) { ChangeHead(config.head, std::move(done)); });
  change(config.body, [&](Done done) { ChangeBody(config.body, std::move(done)); });
  change(config.face, [&](Done done) { ChangeFace(config.face, std::move(done)); });
  if (const ScrollData* const scroll = ScrollDataManager::GetScrollData(config.scroll)) {
    change(scroll->prefab, [&](Done done) { EquipScroll(scroll->prefab, config.scroll, std::move(done)); });
  } else {
    // A configuration without a known scroll must also remove the objects of the scroll from an
    // earlier set-up.
    data.scroll.Destroy();
  }
  for (int32_t slot = 0; slot < (inBattle ? slots : std::min(slots, 1)); ++slot) {
    const int32_t weaponID = config.weapons[static_cast<size_t>(slot)];
    if (const WeaponData* const weapon = WeaponDataManager::GetWeaponData(weaponID)) {
      change(weapon->prefab,
             [&](Done done) { ChangeWeapon(weapon->prefab, slot, weaponID, std::move(done)); });
    } else {
      latch->Done();
      // `ChangeWeapon` isn't called for an unknown id, so the second slot has to complete the
      // set-up here, or the caller would wait forever.
      if (slot == 1) OnCompleted();
    }
  }
}

void CharacterCustomization::OnCompleted() {
  // Weapons are still being set up, so a script's error must not end the call.
  if (const Callback completed = std::exchange(onSetupCompleted_, nullptr)) GuardStep(*this, completed);
}

void CharacterCustomization::DoUpdate() {
  // Starts the AI states if the set-up is still open and neither parts nor state templates are
  // pending. Both lists have to be empty, or a running load would be restarted on each update.
  if (setup_ && resLoading_.empty() && remainAIResToLoad_.empty()) LoadCharacterAIs();
  // Iterate by index: a weapon's recovery may call listeners that change the weapons.
  for (size_t i = 0; i < data.weapons.size(); ++i) {
    if (Weapon* const weapon = data.weapons[i].weapon.Get()) weapon->DoUpdate();
  }
}

void CharacterCustomization::LoadResource(const std::string& resName, ResourceType type,
                                          LoadCallback loaded) {
  // With an empty name or no resource manager the caller is answered at once, inside this call,
  // with the cached template or null. Callers must therefore have their state ready before they
  // call.
  engine::SceneObject* const cached = PlayerResourceCache::GetResourcePrefab(resName);
  if (resName.empty() || !VTPackSystem::ResourceManager::isValid()) return loaded(cached);
  // Queue the request even for a cached template, so that all clients create their objects in the same order.
  if (cached) VTPackSystem::ResourceManager::Instance->Keep(resName, type, *cached);
  LoadPart(*this, resName, type,
           [self = engine::LifeRef<CharacterCustomization>(this), resName,
            loaded = std::move(loaded)](engine::SceneObject* prefab) {
             if (!prefab) engine::Log::Error("Cannot find resource: [{0}]", resName);
             // The callback is dropped if this object is gone, which is why the callbacks passed
             // in by the methods below can hold a plain `this`.
             if (self) loaded(prefab);
           });
}

// ---- Head, body and face

void CharacterCustomization::ChangeHead(const std::string& resName, Callback done) {
  ChangeMesh(data.head, headNode.Get(), EquipFXPos::Head, resName, std::move(done));
}

void CharacterCustomization::ChangeBody(const std::string& resName, Callback done) {
  ChangeMesh(data.body, bodyNode.Get(), EquipFXPos::Body, resName, std::move(done));
}

void CharacterCustomization::ChangeMesh(ResInfo& part, engine::SceneObject* node, EquipFXPos fxPos,
                                        const std::string& resName, Callback done) {
  if (resName.empty()) return SafeCall(done);
  // Records the latest wish before any early return. Say A is worn, B is requested and then A
  // again: the second call sets `wanted` back to A and returns, and when B arrives it no longer
  // matches and changes nothing.
  part.wanted = resName;
  const engine::Ref<engine::SkinnedMeshRenderer> target =
      node ? node->GetComponentInChildren<engine::SkinnedMeshRenderer>(true) : nullptr;
  if (part.IsSame(resName) || !target) return SafeCall(done);
  LoadResource(resName, ResourceType::Equipment,
               [this, &part, target, fxPos, resName, done = std::move(done)](engine::SceneObject* prefab) {
                 // The renderer is tested again because it may have been destroyed during the
                 // load. `done` runs in either case.
                 if (prefab && target && part.wanted == resName) {
                   part.resName = resName;
                   part.prefab = prefab;
                   part.resObj = &target->GetSceneObject();
                   UpdateSkinnedMesh(*prefab, *target);
                   SetEquipFX(fxPos, *prefab);
                 }
                 SafeCall(done);
               });
}

void CharacterCustomization::UpdateSkinnedMesh(const engine::SceneObject& prefab,
                                               engine::SkinnedMeshRenderer& target) {
  const auto* const source = prefab.GetComponentInChildren<engine::SkinnedMeshRenderer>(true);
  if (!source) {
    engine::Log::Error("Connot find any SkinnedMeshRenderer in resource [{0}]", prefab.GetName());
    return;
  }
  // Bind the part to this character's bones by name. If names repeat, the last one counts.
  std::unordered_map<std::string_view, engine::Transform*> own;
  for (engine::Transform* const bone : GetSceneObject().GetComponentsInChildren<engine::Transform>(true)) {
    own[bone->GetSceneObject().GetName()] = bone;
  }
  std::vector<engine::Ref<engine::Transform>> bones;
  for (const auto& bone : source->bones) {
    // A bone that this character lacks becomes a null entry instead of being left out, as the mesh
    // refers to bones by index. With source bones Hip, Tail, Head and no Tail here, the list is
    // Hip, null, Head, and Head keeps index 2.
    const auto found = bone ? own.find(bone->GetSceneObject().GetName()) : own.end();
    bones.emplace_back(found == own.end() ? nullptr : found->second);
  }
  const auto uncovered = CharacterView::Uncover(target.GetSceneObject());
  target.sharedMesh = source->sharedMesh;
  target.SetMaterials(source->GetSharedMaterials());
  target.bones = std::move(bones);
  // The bounds are the same for each part, whatever the size of the mesh it brings.
  target.localBounds = {{}, {1, 1, 2}};
}

// The count goes up even if nothing is playing, since an effect may still be loading. The record
// is emptied before the player is told to stop it.
void CharacterCustomization::StopEquipFX(EquipFX& fx) {
  ++fx.generation;
  const PlayedFX played = std::exchange(fx.played, {});
  if (EffectPlayer::current) EffectPlayer::current->Stop(played);
}

void CharacterCustomization::SetEquipFX(EquipFXPos fxPos, const engine::SceneObject& source) {
  // The enum value is the index: Head is 0 and Body is 1, matching the two entries of `fxInsMap_`.
  // A new position needs a larger array.
  const auto index = static_cast<size_t>(fxPos);
  // Stops the old effect even if the new part has none. A first change raises the count from 0 to
  // 1 and its load remembers 1; a second change raises it to 2, so the first effect is stopped on
  // arrival.
  StopEquipFX(fxInsMap_[index]);
  const auto* const loader = source.GetComponent<EquipmentFXLoader>();
  if (!loader) return;
  loader->Load(GetSceneObject(), [self = engine::Ref<CharacterCustomization>(this), index,
                                  turn = fxInsMap_[index].generation](const PlayedFX& played) {
    if (!self || self->fxInsMap_[index].generation != turn) {
      // An outdated effect is already playing and no record refers to it, so this is the last
      // chance to stop it.
      if (EffectPlayer::current) EffectPlayer::current->Stop(played);
      return;
    }
    CommonExtern::SetLayerIncludeChildren(*played.instance, self->GetSceneObject().GetLayer());
    self->fxInsMap_[index].played = played;
  });
}

void CharacterCustomization::ChangeFace(const std::string& resName, Callback done) {
  if (resName.empty()) return SafeCall(done);
  data.face.wanted = resName;
  if (data.face.IsSame(resName)) return SafeCall(done);
  LoadResource(resName, ResourceType::Equipment,
               [this, resName, done = std::move(done)](engine::SceneObject* prefab) {
                 if (prefab && data.face.wanted == resName) {
                   // Unlike head and body, which swap the mesh of an existing renderer, the face
                   // is an object of its own, so the old one has to be destroyed.
                   if (data.face.resObj) engine::Service<engine::World>().Destroy(*data.face.resObj);
                   data.face = {resName, resName, prefab, NewCharacterPart(*prefab, faceRoot.Get())};
                 }
                 SafeCall(done);
               });
}

// Without a root the new object keeps its own parent and layer, but its renderers are still added
// to the player.
engine::SceneObject* CharacterCustomization::NewCharacterPart(const engine::SceneObject& prefab,
                                                              engine::Transform* root) {
  const auto uncovered = CharacterView::Uncover(GetSceneObject());
  engine::SceneObject& part = engine::Instantiate(prefab);
  if (root) {
    CommonExtern::AttachToParent(part.GetTransform(), *root, core::AttachScaleMode::Identify);
    CommonExtern::SetLayerIncludeChildren(part, root->GetSceneObject().GetLayer());
    if (player_) player_->ShareLayer(part);
  }
  if (player_) player_->AddRenderers(part);
  return &part;
}

// ---- AI states from the templates of the weapons and the scroll, the item that calls a mount

void CharacterCustomization::LoadCharacterAIs(const Callback& merged) {
  // Give the player the weapon again if there is nothing in hand, for instance after the scroll is used up.
  // The hands of a rider on a mount stay empty.
  if (player_ && !player_->isMount && !player_->IsCarried() && !player_->equipObj) {
    player_->equipObj = player_->weapon;
  }
  if (!aiMgr_) {
    // Without a state machine there is nothing to merge, so the set-up ends at once and the caller
    // is still told.
    FinishSetup();
    return SafeCall(merged);
  }
  // Makes the completions of earlier loads outdated: they may no longer remove names from the new
  // list or end the set-up.
  const uint32_t turn = ++generation_;
  aiLoadInfos_.Clear();
  // A mount takes no states from weapons. It leaves without calling `merged` and without ending
  // the set-up.
  if (player_ && player_->isMount) return;
  for (size_t slot = 0; slot < data.weapons.size(); ++slot) {
    if (data.weapons[slot].weapon) data.weapons[slot].weapon->GetAILoadInfos(aiLoadInfos_, slot == 0);
  }
  if (HoldsScroll()) data.scroll.scroll->GetAILoadInfos(aiLoadInfos_, true);
  if (aiLoadInfos_.Empty()) {
    FinishSetup();
    return SafeCall(merged);
  }

  remainAIResToLoad_.clear();
  // The full list has to exist before the first load, since a load that answers at once removes
  // its name and would otherwise find it missing.
  for (const auto& [name, info] : aiLoadInfos_) remainAIResToLoad_.push_back(name);
  const engine::Ref<CharacterCustomization> self(this);
  const auto latch =
      std::make_shared<core::CountDownLatch>(static_cast<int32_t>(aiLoadInfos_.Size()), [self] {
        // Runs once, when the last template has arrived and been handed over. With two templates
        // the state machine is refreshed on the second arrival, not after each.
        if (self && self->aiMgr_) self->aiMgr_->GoRefresh();
      });
  const auto all = std::make_shared<core::CountDownLatch>(static_cast<int32_t>(aiLoadInfos_.Size()), merged);
  const auto done = [self, all, turn](const std::string& name) {
    if (!self) return;
    if (turn == self->generation_) self->OnAILoaded(name);
    // Counted even for an outdated load, so that `merged` still runs after all of its templates
    // are done.
    all->Done();
  };
  // Copy the list: the last completion clears it.
  const auto infos = aiLoadInfos_;
  for (const auto& [name, info] : infos) {
    LoadResource(name, ResourceType::WeaponAI,
                 [self, latch, done, name = name, priority = info.priority](engine::SceneObject* prefab) {
                   if (prefab && self->aiMgr_) {
                     self->KeepAIDetail(self->aiMgr_->AddCooperatedAi(prefab, false, priority,
                                                                      [done, name] { done(name); }));
                   } else {
                     // A template that failed to load is reported as done, or the set-up would
                     // wait for it without end.
                     done(name);
                   }
                   latch->Done();
                 });
  }
}

void CharacterCustomization::KeepAIDetail(const std::shared_ptr<AIDetail>& detail) {
  for (const WeaponInfo& info : data.weapons) {
    // Matched by AI name, so two weapons with the same `aiName` both receive the detail.
    // `EnterHeldState` and `IsInStateOfWeapon` read it later.
    if (info.weapon && info.weapon->weaponData && info.weapon->weaponData->aiName == detail->name) {
      info.weapon->aiDetail = detail;
    }
  }
  if (!HoldsScroll()) return;
  Scroll& scroll = *data.scroll.scroll;
  if (scroll.scrollData && scroll.scrollData->aiName == detail->name) scroll.aiDetail = detail;
}

void CharacterCustomization::OnAILoaded(const std::string& aiName) {
  const auto found = std::ranges::find(remainAIResToLoad_, aiName);
  if (found == remainAIResToLoad_.end()) {
    engine::Log::Error("Mismatched load callback of AI [{0}].", aiName);
    return;
  }
  remainAIResToLoad_.erase(found);
  if (remainAIResToLoad_.empty()) FinishSetup();
}

void CharacterCustomization::FinishSetup() {
  setup_ = false;
  aiLoadInfos_.Clear();
  remainAIResToLoad_.clear();
  // Shows the first weapon and makes it the attacking one, unless a scroll is in the player's
  // hand.
  if (!HoldsScroll()) EnableSkillWeapon(0);
}

}  // namespace battle
