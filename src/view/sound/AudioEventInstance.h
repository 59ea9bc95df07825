// One playing of a sound. Knows its type, the volume it should have, and its present volume during a fade.
#pragma once

#include "engine/Component.h"
#include "engine/sound/EventInstance.h"
#include "lockstep/states/Effects.h"

namespace battle {

class AudioEventSource;

enum class AudioEventType : int32_t { Sound, Music, Voice };

class AudioEventInstance : public std::enable_shared_from_this<AudioEventInstance> {
 public:
  AudioEventInstance(AudioEventClip clip, AudioEventType type, float volume, float fadeInStep,
                     float fadeOutStep)
      : clip(std::move(clip)),
        type(type),
        fadeInStep(fadeInStep),
        fadeOutStep(fadeOutStep),
        wanted_(volume),
        level_(volume) {}

  const AudioEventClip clip;
  const AudioEventType type;
  // How much the volume changes per 10 ms during a fade; 0 for no fade.
  const float fadeInStep;
  const float fadeOutStep;
  engine::Ref<AudioEventSource> audioSource;

  // Returns whether the clip repeats until it is stopped.
  static bool Loops(const AudioEventClip& clip);

  bool isValid() const { return audioInstance_.IsValid(); }
  bool isPlaying() const;
  // Returns whether this sound is waiting until the sound banks are loaded.
  bool IsPending() const;

  // Starts the sound. Returns whether it is playing now.
  bool LoadAndPlay(AudioEventSource& source);
  // Stops the sound, after fading out if `fadeOutStep` isn't 0. If `remove` is true, the sound is then
  // removed from its source.
  void Stop(bool remove);
  void StopNow(bool remove);
  void Pause(bool pause);
  void UpdatePosition(engine::Vector3 position);

  // The volume that the sound should have. If it is changed during a fade-in, the fade goes on to the new
  // value.
  float volume() const { return wanted_; }
  void volume(float value);
  // The volume that the sound has now. During a fade it differs from `volume()`.
  float level() const { return level_; }
  void level(float value);

  enum class Fade : uint8_t { None, In, Out };
  Fade fade = Fade::None;
  engine::RoutineHandle fadeRoutine;

 private:
  void Load();
  void Start();

  engine::EventInstance audioInstance_;
  float wanted_;
  float level_;
};
using AudioEventInstancePtr = std::shared_ptr<AudioEventInstance>;

}  // namespace battle
