// Plays all effects of a battle: loads the templates, moves the effects with their targets in every frame,
// and ends them with their owners. Effect objects are reused, so `PlayedFX` identifies one play.
#pragma once

#include "core/Singleton.h"
#include "view/effects/EffectSequencer.h"
#include "view/effects/FXInfo.h"

namespace battle {

class FXManager final : public Vantorel::Singleton<FXManager>, public EffectPlayer {
 public:
  // Loads a template and calls back with it or null, now or later. Tests replace `Load`.
  using LoadCallback = std::function<void(engine::SceneObject*)>;
  static void LoadResource(const std::string& name, LoadCallback loaded);
  static inline void (*Load)(const std::string& name, LoadCallback loaded) = &LoadResource;

  void Play(FXInfo info, ReadyCallback ready);
  void Play(const BaseFX& fx, engine::SceneObject& owner, ReadyCallback ready) override;
  void Stop(const PlayedFX& played) override;
  bool IsPlaying(const PlayedFX& played) const override;
  void StopFollowing(const PlayedFX& played) override;
  // Call it late in every frame.
  void UpdateEffects();
  // The record of an effect that follows an object; null for all other effects.
  const FXInfo* GetFxPlayFXInfo(const engine::SceneObject& instance) const;

 private:
  struct FXPlayContext {
    PlayedFX played;
    FXInfo info;
    engine::Ref<EffectSequencer> seq;
    engine::Ref<ResourceOwner> owner;
  };

  void Begin(const engine::SceneObject& original, FXInfo info, const ReadyCallback& ready);
  static void Setup(engine::SceneObject& instance, const FXInfo& info);
  // False when the effect is over.
  static bool Update(FXPlayContext& context, float delta);
  static void End(const FXPlayContext& context);
  std::vector<FXPlayContext>::iterator Find(const PlayedFX& played);

  // In the order of their start. Effects without owner and target stay until they are stopped.
  std::vector<FXPlayContext> fxPlayContexts_;
  uint32_t serial_ = 0;
};

}  // namespace battle
