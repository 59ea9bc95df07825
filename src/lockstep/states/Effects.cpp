#include "lockstep/states/Effects.h"

#include "engine/World.h"

namespace battle {

void DescribeType(engine::TypeBuilder<FXBindType>& type) {
  type.Name("FXBindType");
  type.Enumerator("Actor", FXBindType::Actor).Enumerator("ActorOnce", FXBindType::ActorOnce);
  type.Enumerator("Bone", FXBindType::Bone).Enumerator("BoneOnce", FXBindType::BoneOnce);
  type.Enumerator("ActorRotateOnce", FXBindType::ActorRotateOnce);
  type.Enumerator("BoneRotateOnce", FXBindType::BoneRotateOnce);
}

void BaseFX::Describe(engine::TypeBuilder<BaseFX>& type) {
  engine::Registry::Add<FXBindType>();
  type.Name("BaseFX");
  type.Field("stateFXName", &BaseFX::stateFXName).Field("bindType", &BaseFX::bindType);
  type.Field("bindRotation", &BaseFX::bindRotation).Field("bindBone", &BaseFX::bindBone);
  type.Field("bindBoneName", &BaseFX::bindBoneName).Field("bindBoneName2", &BaseFX::bindBoneName2);
  type.Field("translate", &BaseFX::translate).Field("rotation", &BaseFX::rotation);
  type.Field("scale", &BaseFX::scale);
  type.Field("showForEnemy", &BaseFX::showForEnemy).Field("placeOnGround", &BaseFX::placeOnGround);
}

void StateFX::Describe(engine::TypeBuilder<StateFX>& type) {
  type.Name("StateFX").Base<BaseFX>();
  type.Field("startFrame", &StateFX::startFrame).Field("startTime", &StateFX::startTime);
  type.Field("keepOnEnd", &StateFX::keepOnEnd).Field("keepAfterFrame", &StateFX::keepAfterFrame);
}

void ProjectileFX::Describe(engine::TypeBuilder<ProjectileFX>& type) {
  type.Name("ProjectileFX").Base<BaseFX>();
  type.Field("startTime", &ProjectileFX::startTime).Field("keepOnEnd", &ProjectileFX::keepOnEnd);
}

void AudioEventClip::Describe(engine::TypeBuilder<AudioEventClip>& type) {
  type.Name("AudioEventClip").Constructor<>();
  type.Field("eventName", &AudioEventClip::eventName).Property("eventName", &AudioEventClip::eventName);
}

void BaseAudioInfo::Describe(engine::TypeBuilder<BaseAudioInfo>& type) {
  engine::Registry::Add<AudioEventClip>();
  type.Name("BaseAudioInfo");
  type.Field("audioClip", &BaseAudioInfo::audioClip).Field("audioVolume", &BaseAudioInfo::audioVolume);
  type.Field("fadeInStep", &BaseAudioInfo::fadeInStep).Field("fadeOutStep", &BaseAudioInfo::fadeOutStep);
  type.Field("is2D", &BaseAudioInfo::is2D);
}

void AudioInfo::Describe(engine::TypeBuilder<AudioInfo>& type) {
  type.Name("AudioInfo").Base<BaseAudioInfo>();
  type.Field("startFrame", &AudioInfo::startFrame).Field("startTime", &AudioInfo::startTime);
  type.Field("keepOnEnd", &AudioInfo::keepOnEnd).Field("keepAfterFrame", &AudioInfo::keepAfterFrame);
  type.Field("pauseOnGamePaused", &AudioInfo::pauseOnGamePaused).Field("loop", &AudioInfo::loop);
}

void ProjectileAudioInfo::Describe(engine::TypeBuilder<ProjectileAudioInfo>& type) {
  type.Name("ProjectileAudioInfo").Base<BaseAudioInfo>();
  type.Field("startTime", &ProjectileAudioInfo::startTime);
  type.Field("keepOnEnd", &ProjectileAudioInfo::keepOnEnd);
}

}  // namespace battle
