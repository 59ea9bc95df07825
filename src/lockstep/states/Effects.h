// Effects and sounds that designers attach to states, and the interfaces that play them. The simulation never
// depends on them.
#pragma once

#include "engine/Component.h"

namespace battle {

enum class FXBindType : int32_t { Actor, ActorOnce, Bone, BoneOnce, ActorRotateOnce, BoneRotateOnce };

// Handle of an effect that was played. The serial tells effects apart.
struct PlayedFX {
  engine::Ref<engine::SceneObject> instance;
  uint32_t serial = 0;
  explicit operator bool() const { return bool(instance); }
  bool operator==(const PlayedFX&) const = default;
};

struct BaseFX {
  static void Describe(engine::TypeBuilder<BaseFX>& type);

  // Data of one played effect. The effect may be stopped before its object is created.
  struct Run {
    PlayedFX played;
    bool wanted = true;
    bool keepOnEnd = false;
  };

  bool IsValid() const { return !stateFXName.empty(); }

  std::string stateFXName;
  FXBindType bindType = FXBindType::Actor;
  bool bindRotation = false;
  engine::Ref<engine::Transform> bindBone;  // used when `bindBoneName` is empty
  std::string bindBoneName;
  std::string bindBoneName2;
  engine::Vector3 translate;
  engine::Vector3 rotation;
  engine::Vector3 scale = engine::Vector3::One();
  bool showForEnemy = false;
  bool placeOnGround = false;

  bool isPlaying = false;
  std::shared_ptr<Run> run;
};

struct StateFX : BaseFX {
  static void Describe(engine::TypeBuilder<StateFX>& type);
  int32_t startFrame = 0;
  float startTime = 0;  // seconds; replaces `startFrame` when above 0
  // Continues after the state ends, if that happens at `keepAfterFrame` or later.
  bool keepOnEnd = false;
  int32_t keepAfterFrame = 0;
};

struct ProjectileFX : BaseFX {
  static void Describe(engine::TypeBuilder<ProjectileFX>& type);
  float startTime = 0;     // seconds
  bool keepOnEnd = false;  // continues after the state ends
};

struct AudioEventClip {
  static void Describe(engine::TypeBuilder<AudioEventClip>& type);
  bool isValid() const { return !eventName.empty(); }
  std::string eventName;
};

struct BaseAudioInfo {
  static void Describe(engine::TypeBuilder<BaseAudioInfo>& type);

  AudioEventClip audioClip;
  float audioVolume = 1;
  float fadeInStep = 0;
  float fadeOutStep = 0;
  bool is2D = false;

  engine::Ref<engine::Component> audioSource;  // component that played the sound last
  bool isPlaying = false;
};

struct AudioInfo : BaseAudioInfo {
  static void Describe(engine::TypeBuilder<AudioInfo>& type);
  int32_t startFrame = 0;
  float startTime = 0;  // seconds; replaces `startFrame` unless 0
  bool keepOnEnd = false;
  int32_t keepAfterFrame = 0;
  bool pauseOnGamePaused = false;
  bool loop = false;  // starts again with each repetition of the animation
  int32_t pass = 0;   // repetition of the animation in which the sound played last
};

struct ProjectileAudioInfo : BaseAudioInfo {
  static void Describe(engine::TypeBuilder<ProjectileAudioInfo>& type);
  float startTime = 0;     // seconds
  bool keepOnEnd = false;  // continues after the state ends
};

class EffectPlayer {
 public:
  // Null in programs that don't render battles.
  static inline EffectPlayer* current = nullptr;

  virtual ~EffectPlayer() = default;
  using ReadyCallback = std::function<void(const PlayedFX&)>;
  // `ready` is called at once, later, or never.
  virtual void Play(const BaseFX& fx, engine::SceneObject& owner, ReadyCallback ready) = 0;
  // Does nothing for a finished effect.
  virtual void Stop(const PlayedFX& played) = 0;
  virtual bool IsPlaying(const PlayedFX& played) const { return bool(played); }
  // Hides the effect until the result is released. Null if the effect has ended.
  virtual std::shared_ptr<void> Hide(const PlayedFX& /*played*/) { return nullptr; }
  // Leaves the effect where it is when its owner moves.
  virtual void StopFollowing(const PlayedFX& /*played*/) {}
};

class SoundPlayer {
 public:
  // Null without sound output.
  static inline SoundPlayer* current = nullptr;

  virtual ~SoundPlayer() = default;
  // Returns the source that plays the sound; null if it can't be played.
  virtual engine::Component* Play(const BaseAudioInfo& audio, engine::SceneObject& owner) = 0;
  virtual void Stop(const BaseAudioInfo& audio, engine::Component& source) = 0;
  virtual void Pause(const BaseAudioInfo& audio, engine::Component& source, bool paused) = 0;
  // Stops the looping sounds that `Play` has started.
  virtual void StopLoops() {}
};

}  // namespace battle
