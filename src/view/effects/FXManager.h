// Plays all effects of a battle: loads their templates, keeps them where they belong in every frame, and ends
// them with their owners. Objects are used again, so whoever wants to stop one says which playing he means.
#pragma once

#include "core/Singleton.h"
#include "view/effects/EffectSequencer.h"
#include "view/effects/FXInfo.h"

namespace battle {

class FXManager final : public Vantorel::Singleton<FXManager>, public EffectPlayer {
 public:
  // Gives the template of that name, now or later, or null; from the resources unless a test has its own.
  using Loaded = std::function<void(engine::SceneObject*)>;
  static void LoadResource(const std::string& name, Loaded loaded);
  static inline void (*Load)(const std::string& name, Loaded loaded) = &LoadResource;

  void Play(FXInfo info, Ready ready);
  void Play(const BaseFX& fx, engine::SceneObject& owner, Ready ready) override;
  void Stop(const PlayedFX& played) override;
  bool IsPlaying(const PlayedFX& played) const override;
  void StopFollowing(const PlayedFX& played) override;
  // Late in every frame.
  void UpdateEffects();
  // Of an effect that follows something; else null.
  const FXInfo* GetFxPlayFXInfo(const engine::SceneObject& instance) const;

 private:
  struct FXPlayContext {
    PlayedFX played;
    FXInfo info;
    engine::Ref<EffectSequencer> seq;
    engine::Ref<ResourceOwner> owner;
  };

  void Begin(const engine::SceneObject& original, FXInfo info, const Ready& ready);
  static void Setup(engine::SceneObject& instance, const FXInfo& info);
  // False when it is over.
  static bool Update(FXPlayContext& context, float delta);
  static void End(const FXPlayContext& context);
  std::vector<FXPlayContext>::iterator Find(const PlayedFX& played);

  // In the order they began. Those that nobody's state asked for and that hang on nothing stay until somebody
  // stops them.
  std::vector<FXPlayContext> fxPlayContexts_;
  uint32_t serial_ = 0;
};

}  // namespace battle
