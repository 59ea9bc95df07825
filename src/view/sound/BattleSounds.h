// Plays the sounds that designers have given to states, hits and projectiles. The battle calls it inside
// ticks, so errors are only logged.
#pragma once

#include <set>

#include "view/sound/AudioEventInstance.h"

namespace battle {

class BattleSounds final : public SoundPlayer {
 public:
  engine::Component* Play(const BaseAudioInfo& audio, engine::SceneObject& owner) override;
  void Stop(const BaseAudioInfo& audio, engine::Component& source) override;
  void Pause(const BaseAudioInfo& audio, engine::Component& source, bool paused) override;
  void StopLoops() override;

 private:
  // Sounds started in this frame, by the id of their source and their name. Many ticks may run in one frame;
  // each source then plays a sound only once.
  using Key = std::pair<int32_t, std::string>;
  std::set<Key> started_;
  int64_t frame_ = -1;
  std::vector<std::weak_ptr<AudioEventInstance>> loops_;
};

}  // namespace battle
