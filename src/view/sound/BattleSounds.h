// Plays what designers attach to states, hits and projectiles. The simulation calls it in its ticks, so no
// error leaves it.
#pragma once

#include <set>

#include "lockstep/states/Effects.h"

namespace battle {

class BattleSounds final : public SoundPlayer {
 public:
  engine::Component* Play(const BaseAudioInfo& audio, engine::SceneObject& owner) override;
  void Stop(const BaseAudioInfo& audio, engine::Component& source) override;
  void Pause(const BaseAudioInfo& audio, engine::Component& source, bool paused) override;

 private:
  // After a delay many ticks run in one frame; the same sound from the same place is heard once then.
  using Key = std::pair<int32_t, std::string>;
  std::set<Key> started_;
  int64_t frame_ = -1;
};

}  // namespace battle
