// Plays all effects of a battle. Loads their templates, moves them with their targets in every frame, and
// ends them with their owners.
#pragma once

#include "core/HeldSwitch.h"
#include "core/Single.h"
#include "view/effects/EffectSequencer.h"
#include "view/effects/FXInfo.h"

namespace battle {

class FightableCharacter;

class FXManager final : public EffectPlayer {
 public:
  static constexpr core::ReleasableSingle<FXManager> Instance{};

  // Loads the template of an effect, and calls `loaded` with it, perhaps within this call. Tests replace
  // `Load`.
  using LoadCallback = std::function<void(engine::SceneObject*)>;
  static void LoadResource(const std::string& name, LoadCallback loaded);
  static inline void (*Load)(const std::string& name, LoadCallback loaded) = &LoadResource;

  void Play(FXInfo info, ReadyCallback ready);
  void Play(const BaseFX& fx, engine::SceneObject& owner, ReadyCallback ready) override;
  void Stop(const PlayedFX& played) override;
  bool IsPlaying(const PlayedFX& played) const override;
  std::shared_ptr<void> Hide(const PlayedFX& played) override;
  void StopFollowing(const PlayedFX& played) override;
  // Call it late in every frame.
  void UpdateEffects();
  // Returns the description of the effect that uses this object. Null if it isn't playing or follows nothing.
  const FXInfo* GetFxPlayFXInfo(const engine::SceneObject& instance) const;

 private:
  struct FXPlayContext {
    PlayedFX played;
    FXInfo info;
    engine::Ref<EffectSequencer> seq;
    engine::Ref<ResourceOwner> owner;
    // The fighter that the effect follows or has followed. Its cloak hides the effect even after that.
    engine::Ref<FightableCharacter> fighter = {};
    bool hadBody = false;  // the followed fighter was visible at some time since the effect began
    // Set while the effect hides with its fighter. Declared before `visible`, which must end first: else the
    // end of this hold would show an effect that is back in its pool.
    std::shared_ptr<void> hiddenWithFighter = {};
    std::unique_ptr<core::HeldSwitch> visible;  // held by everything that hides the effect
  };

  void Begin(const engine::SceneObject& original, FXInfo info, const ReadyCallback& ready);
  static void Setup(engine::SceneObject& instance, const FXInfo& info);
  // Moves one effect. Returns false when it has ended.
  static bool Update(FXPlayContext& context, float delta);
  static void HideWithFighter(FXPlayContext& context);
  static bool LacksBody(FXPlayContext& context, const FightableCharacter& followed);
  static void End(const FXPlayContext& context);
  std::vector<FXPlayContext>::iterator Find(const PlayedFX& played);

  // Playing effects, in the order in which they were started.
  std::vector<FXPlayContext> fxPlayContexts_;
  uint32_t serial_ = 0;
};

}  // namespace battle
