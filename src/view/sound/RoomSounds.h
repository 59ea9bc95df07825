// Stage nodes (see `RoomBehavior`) that change the music, and small components for sounds.
#pragma once

#include "battle/stage/behaviors/RoomBehavior.h"
#include "view/sound/AudioEventSource.h"

namespace battle {

// A stage node that plays `clip` as the music.
class RoomPlayAudioBehavoir final : public RoomBehavior {
 public:
  static void Describe(engine::TypeBuilder<RoomPlayAudioBehavoir>& type);
  float audioVolume = 1;
  float delay = 0;  // seconds
  AudioEventClip clip;

 protected:
  void OnActivatedInternal() override;
};

// A stage node that fades out the music.
class RoomFadeOutAudioBehavior final : public RoomBehaviorRepeatable {
 public:
  static void Describe(engine::TypeBuilder<RoomFadeOutAudioBehavior>& type) {
    type.Base<RoomBehaviorRepeatable>();
  }

 protected:
  void OnActivatedInternal() override;
};

// Plays the sound of a skill. Stops the sound of the skill before.
class StateSkillSound final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<StateSkillSound>& type);
  static inline engine::Ref<StateSkillSound> Instance;
  std::string curName;
  engine::Ref<AudioEventSource> curAudioSource;

  void PlayeSound(engine::SceneObject* character, const std::string& eventName);
  void OnCreated() override { Instance = this; }
};

// Marks an object that sounds like a button when clicked.
class ButtonSound final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ButtonSound>& type) { type.Base<Component>(); }
};

// Sounds that a player makes when running, dodging and dying.
struct PlayerAudioInfo {
  static void Describe(engine::TypeBuilder<PlayerAudioInfo>& type);
  std::vector<AudioInfo> runAudioInfos;
  std::vector<AudioInfo> dodgeAudioInfos;
  std::vector<AudioInfo> deadAudioInfos;
};

}  // namespace battle
