// One play of an audio event, with its type, its set volume, and its present volume during fades.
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
  // Change of volume per 10 ms; 0 for no fade.
  const float fadeInStep;
  const float fadeOutStep;
  engine::Ref<AudioEventSource> audioSource;

  // Whether the clip plays until it is stopped.
  static bool Loops(const AudioEventClip& clip);

  bool isValid() const { return audioInstance_.IsValid(); }
  bool isPlaying() const;
  // Whether the instance waits for the sound banks.
  bool IsPending() const;

  // Returns whether the instance plays afterwards.
  bool LoadAndPlay(AudioEventSource& source);
  // Fades out first if `fadeOutStep` is set. With `remove` the instance is then removed from its source.
  void Stop(bool remove);
  void StopNow(bool remove);
  void Pause(bool pause);
  void UpdatePosition(engine::Vector3 position);

  // The set volume. A running fade goes on towards a new one.
  float volume() const { return wanted_; }
  void volume(float value);
  // The present volume during a fade.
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
