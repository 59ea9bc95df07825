/*
 * Tells the engine's type system which members of the effect and sound types are settings. Each
 * derived type names its base and adds just its own members, so a setting shared by states and
 * projectiles is listed once, in the base.
 */
#include "lockstep/states/Effects.h"

#include "engine/World.h"

namespace battle {

void BaseFX::Describe(engine::TypeBuilder<BaseFX>& type) {
  using Self = BaseFX;
  engine::Registry::Add<FXBindType>();
  // `isPlaying` and `run` are left out: they describe an effect being played, not its settings.
  type.Fields<&Self::stateFXName, &Self::bindType, &Self::bindRotation, &Self::bindBone, &Self::bindBoneName,
              &Self::bindBoneName2, &Self::translate, &Self::rotation, &Self::scale, &Self::showForEnemy,
              &Self::placeOnGround>();
}

void StateFX::Describe(engine::TypeBuilder<StateFX>& type) {
  using Self = StateFX;
  type.Base<BaseFX>();
  type.Fields<&Self::startFrame, &Self::startTime, &Self::keepOnEnd, &Self::keepAfterFrame>();
}

void ProjectileFX::Describe(engine::TypeBuilder<ProjectileFX>& type) {
  type.Base<BaseFX>();
  // Projectile effects have no frame settings; their start is given in seconds alone.
  type.Fields<&ProjectileFX::startTime, &ProjectileFX::keepOnEnd>();
}

void AudioEventClip::Describe(engine::TypeBuilder<AudioEventClip>& type) {
  type.Constructor<>();
  type.Fields<&AudioEventClip::eventName>().Properties<&AudioEventClip::eventName>();
}

void BaseAudioInfo::Describe(engine::TypeBuilder<BaseAudioInfo>& type) {
  using Self = BaseAudioInfo;
  engine::Registry::Add<AudioEventClip>();
  // `audioSource` and `isPlaying` change during playback and so aren't listed.
  type.Fields<&Self::audioClip, &Self::audioVolume, &Self::fadeInStep, &Self::fadeOutStep, &Self::is2D>();
}

void AudioInfo::Describe(engine::TypeBuilder<AudioInfo>& type) {
  using Self = AudioInfo;
  type.Base<BaseAudioInfo>();
  // `pass` is left out too, as it is a playback counter.
  type.Fields<&Self::startFrame, &Self::startTime, &Self::keepOnEnd, &Self::keepAfterFrame, &Self::loop>()
      .InertFields<&Self::pauseOnGamePaused>();
}

void ProjectileAudioInfo::Describe(engine::TypeBuilder<ProjectileAudioInfo>& type) {
  type.Base<BaseAudioInfo>();
  type.Fields<&ProjectileAudioInfo::startTime, &ProjectileAudioInfo::keepOnEnd>();
}

}  // namespace battle
