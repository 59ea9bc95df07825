// Effects and sounds as designers attach them to states, and who plays them. Nothing simulated depends on
// them.
#pragma once

#include "engine/Component.h"

namespace battle {

enum class FXBindType : int32_t { Actor, ActorOnce, Bone, BoneOnce, ActorRotateOnce, BoneRotateOnce };

// One playing of an effect. Its object is used again afterwards, by then for somebody else's: the serial says
// whose it is.
struct PlayedFX {
  engine::Ref<engine::SceneObject> instance;
  uint32_t serial = 0;
  explicit operator bool() const { return bool(instance); }
  bool operator==(const PlayedFX&) const = default;
};

struct BaseFX {
  static void Describe(engine::TypeBuilder<BaseFX>& type);

  // One playing of the effect. Its instance may arrive after the state has let go of it.
  struct Run {
    PlayedFX played;
    bool wanted = true;
    bool keepOnEnd = false;
  };

  bool IsValid() const { return !stateFXName.empty(); }

  std::string stateFXName;
  FXBindType bindType = FXBindType::Actor;
  bool bindRotation = false;
  engine::Ref<engine::Transform> bindBone;  // when no name is given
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
  float startTime = 0;  // seconds; counts in place of the frame when above 0
  // Plays on after the state, if that has reached the frame.
  bool keepOnEnd = false;
  int32_t keepAfterFrame = 0;
};

struct ProjectileFX : BaseFX {
  static void Describe(engine::TypeBuilder<ProjectileFX>& type);
  float startTime = 0;     // seconds
  bool keepOnEnd = false;  // plays on after the state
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

  engine::Ref<engine::Component> audioSource;  // that it last played on
  bool isPlaying = false;
};

struct AudioInfo : BaseAudioInfo {
  static void Describe(engine::TypeBuilder<AudioInfo>& type);
  int32_t startFrame = 0;
  float startTime = 0;  // seconds; counts in place of the frame unless 0
  bool keepOnEnd = false;
  int32_t keepAfterFrame = 0;
  bool pauseOnGamePaused = false;
  bool loop = false;  // with the animation
  int32_t pass = 0;   // of the animation, in which it last played
};

struct ProjectileAudioInfo : BaseAudioInfo {
  static void Describe(engine::TypeBuilder<ProjectileAudioInfo>& type);
  float startTime = 0;     // seconds
  bool keepOnEnd = false;  // plays on after the state
};

class EffectPlayer {
 public:
  // Null where nobody watches.
  static inline EffectPlayer* current = nullptr;

  virtual ~EffectPlayer() = default;
  using Ready = std::function<void(const PlayedFX&)>;
  // `ready` is called now or later, or never.
  virtual void Play(const BaseFX& fx, engine::SceneObject& owner, Ready ready) = 0;
  // What is over already stays over.
  virtual void Stop(const PlayedFX& played) = 0;
  virtual bool IsPlaying(const PlayedFX& played) const { return bool(played); }
  // It stays where it is, whatever its owner does.
  virtual void StopFollowing(const PlayedFX& /*played*/) {}
};

class SoundPlayer {
 public:
  // Null where nobody listens.
  static inline SoundPlayer* current = nullptr;

  virtual ~SoundPlayer() = default;
  // The source it plays on; null for a clip that cannot play.
  virtual engine::Component* Play(const BaseAudioInfo& audio, engine::SceneObject& owner) = 0;
  virtual void Stop(const BaseAudioInfo& audio, engine::Component& source) = 0;
  virtual void Pause(const BaseAudioInfo& audio, engine::Component& source, bool paused) = 0;
};

}  // namespace battle
