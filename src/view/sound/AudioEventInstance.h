// One playing of an audio event: its kind, the volume that is wanted, and what a fade leaves of that.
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
  // Change of volume in 10 ms; 0 for none.
  const float fadeInStep;
  const float fadeOutStep;
  engine::Ref<AudioEventSource> audioSource;

  // Whether a clip plays until it is stopped.
  static bool Loops(const AudioEventClip& clip);

  bool isValid() const { return audioInstance_.IsValid(); }
  bool isPlaying() const;
  // Waits for the banks.
  bool isPending() const;

  // True when it plays then.
  bool LoadAndPlay(AudioEventSource& source);
  // Fades out first when it has a step for that. With `remove` it leaves its source's list at the end.
  void Stop(bool remove);
  void StopNow(bool remove);
  void Pause(bool pause);
  void UpdatePosition(engine::Vector3 position);

  // A running fade goes on towards the new volume.
  float volume() const { return wanted_; }
  void volume(float value);
  // What is heard now.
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
