#include "view/effects/FXManager.h"

#include <algorithm>

#include "VTPackSystem/ResourceManager.h"
#include "battle/data/GameLayer.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/UtilExTools.h"
#include "engine/As.h"
#include "engine/Guard.h"
#include "engine/Instantiate.h"
#include "engine/LifeRef.h"
#include "engine/ObjectPool.h"
#include "launcher/identity/GameSettings.h"

namespace battle {

// ---- Playing

void FXManager::LoadResource(const std::string& name, LoadCallback loaded) {
  if (!VTPackSystem::ResourceManager::isValid()) return;
  VTPackSystem::ResourceManager::Instance->LoadEffect(name, std::move(loaded));
}

void FXManager::Play(const BaseFX& fx, engine::SceneObject& owner, ReadyCallback ready) {
  engine::Guard("Effect", [&] { Play(FXInfo::Export(fx, owner), std::move(ready)); });
}

void FXManager::Play(FXInfo info, ReadyCallback ready) {
  if (info.name.empty() || !launcher::GameSettings::playFX) return;
  const auto* const player = engine::As<Player>(info.GetOwner());
  if (info.showForEnemy && player && FactionManager::IsSelfTeamFriend(*player)) return;
  const std::string name = info.name;
  // Drop the effect if its owner is destroyed or returned to its pool while the effect is loading: nothing
  // would stop it.
  const ResourceOwner* const owner = info.GetOwner();
  engine::SceneObject* const asker = owner ? &owner->GetSceneObject() : info.asker.Get();
  const LoadCallback begin = [this, info = std::move(info), ready = std::move(ready),
                              asked = asker != nullptr,
                              life = engine::LifeRef(asker)](engine::SceneObject* original) {
    engine::Guard("Effect", [&] {
      if (original && !info.IsOrphan() && (life || !asked)) Begin(*original, info, ready);
    });
  };
  // An effect without an owner is dropped if the room ends while the effect is loading.
  Load(name, asker ? begin : LoadCallback(VTPackSystem::ResourceManager::InThisRoom(begin)));
}

void FXManager::Begin(const engine::SceneObject& original, FXInfo info, const ReadyCallback& ready) {
  engine::ObjectPool* const pool =
      launcher::GameSettings::fxUsePool ? engine::ObjectPool::Find(PoolKey::FX) : nullptr;
  engine::SceneObject* const instance = pool ? pool->Spawn(&original) : &engine::Instantiate(original);
  if (!instance) return;
  Setup(*instance, info);
  const PlayedFX played{instance, ++serial_};
  auto* const seq = instance->GetComponent<EffectSequencer>();
  if (seq) {
    seq->placeOnGround = info.placeOnGround;
    seq->Init();
  }
  ResourceOwner* const owner = info.GetOwner();
  if (owner) owner->AddFX(played);
  fxPlayContexts_.push_back(
      {.played = played,
       .info = std::move(info),
       .seq = seq,
       .owner = owner,
       .visible = std::make_unique<core::HeldSwitch>([object = played.instance](bool on) {
         if (object) object->SetActive(on);
       })});
  if (ready) ready(played);
}

void FXManager::Setup(engine::SceneObject& instance, const FXInfo& info) {
  engine::Transform& transform = instance.GetTransform();
  if (!info.root) {
    transform.SetPosition(info.position);
    transform.SetEulerAngles(info.rotation);
  }
  if (UtilEx::IsValidScale(info.scale)) transform.SetLocalScale(info.scale);
  Battlefield::current->AttachToScene(instance);
}

// ---- Frames

void FXManager::UpdateEffects() {
  const float delta = engine::Service<engine::World>().GetTime().delta;
  // Use an index, not an iterator: updating an effect may start or stop others.
  for (size_t i = 0; i < fxPlayContexts_.size();) {
    const PlayedFX played = fxPlayContexts_[i].played;
    bool goesOn = false;
    engine::Guard("Effect", [&] { goesOn = Update(fxPlayContexts_[i], delta); });
    if (!goesOn) Stop(played);
    if (i < fxPlayContexts_.size() && fxPlayContexts_[i].played.serial == played.serial) ++i;
  }
}

bool FXManager::Update(FXPlayContext& context, float delta) {
  if (!context.played || context.info.IsOrphan()) return false;
  // An effect that follows no object (`root`) and was started by none (`asker`) stays until it is stopped.
  // Others end when their parts have ended.
  if (!context.info.root.WasSet() && !context.info.asker.WasSet()) return true;
  if (context.info.root) context.info.Follow(context.played.instance->GetTransform());
  if (context.seq && !context.seq->DoUpdate(delta)) return false;
  if (context.info.root) HideWithFighter(context);
  return true;
}

void FXManager::HideWithFighter(FXPlayContext& context) {
  if (context.seq && !context.seq->cloaking) return;
  // `root` may be a bone or a slot over the head.
  auto* const followed = context.info.root->GetSceneObject().GetComponentInParent<FightableCharacter>(true);
  if (followed) context.fighter = followed;
  const bool lacksBody = followed && LacksBody(context, *followed);
  const auto* const player = engine::As<Player>(context.fighter.Get());
  const bool isCloaked = player && player->stealth.IsHiddenOnScreen();
  if (!isCloaked && !lacksBody) {
    context.hiddenWithFighter = nullptr;
  } else if (!context.hiddenWithFighter) {
    context.hiddenWithFighter = context.visible->Hold();
  }
}

bool FXManager::LacksBody(FXPlayContext& context, const FightableCharacter& followed) {
  const bool isActive = followed.GetSceneObject().IsActiveInHierarchy();
  const bool hasBody = isActive && followed.IsShownOnScreen();
  context.hadBody |= hasBody;
  // An effect that began without a body shows where a hidden fighter is, such as a burrowing monster. One
  // that ends by itself, such as an explosion, may outlast the body.
  const bool loops = !context.seq || context.seq->Loops();
  return loops && !hasBody && (context.hadBody || !isActive);
}

// ---- The end

std::vector<FXManager::FXPlayContext>::iterator FXManager::Find(const PlayedFX& played) {
  return std::ranges::find(fxPlayContexts_, played.serial,
                           [](const FXPlayContext& context) { return context.played.serial; });
}

void FXManager::Stop(const PlayedFX& played) {
  const auto found = Find(played);
  if (found == fxPlayContexts_.end()) return;
  const FXPlayContext context = std::move(*found);
  fxPlayContexts_.erase(found);
  engine::Guard("Effect", [&] { End(context); });
}

void FXManager::End(const FXPlayContext& context) {
  if (context.owner) context.owner->RemoveFX(context.played);
  if (!context.played) return;
  if (context.seq) context.seq->DestroyReal();
  engine::ObjectPool::Release(PoolKey::FX, *context.played.instance);
}

bool FXManager::IsPlaying(const PlayedFX& played) const {
  return played && const_cast<FXManager*>(this)->Find(played) != fxPlayContexts_.end();
}

std::shared_ptr<void> FXManager::Hide(const PlayedFX& played) {
  const auto found = Find(played);
  return found == fxPlayContexts_.end() ? nullptr : found->visible->Hold();
}

void FXManager::StopFollowing(const PlayedFX& played) {
  const auto found = Find(played);
  if (found == fxPlayContexts_.end()) return;
  if (found->owner) found->owner->RemoveFX(played);
  found->owner = nullptr;
  // With its own object as `root`, the effect ends when its parts have ended, not with its former target.
  found->info.root = played ? &played.instance->GetTransform() : nullptr;
  found->info.posMode = found->info.rotMode = FXInfo::FollowMode::None;
}

const FXInfo* FXManager::GetFxPlayFXInfo(const engine::SceneObject& instance) const {
  const auto found = std::ranges::find_if(fxPlayContexts_, [&](const FXPlayContext& context) {
    return context.played.instance == &instance && context.info.root;
  });
  return found == fxPlayContexts_.end() ? nullptr : &found->info;
}

}  // namespace battle
