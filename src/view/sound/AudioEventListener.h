// The point from which the player hears a scene. It also plays all sounds that have no place in the scene.
// Only the listener that was enabled last is active. When it is disabled, the one before it takes over and
// continues the music.
#pragma once

#include "view/sound/AudioEventSource.h"

namespace battle {

class AudioEventListener final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AudioEventListener>& type);
  // The active listener; null if there is none.
  static inline engine::Ref<AudioEventListener> instance;

  // The player hears the scene from this object's position. If unset, it is the first child of the main
  // camera.
  engine::Ref<engine::Transform> followTarget;
  AudioEventSource* audio() const { return audio_.Get(); }

  void OnEnabled() override;
  void OnLateFrame() override;
  void OnDisabled() override;
  void OnQuit() override { isPlaying_ = false; }

 private:
  void HandOver();

  // Listeners that aren't active because another one was enabled later. The latest is the last.
  static inline std::vector<engine::Ref<AudioEventListener>> waiting_;
  engine::Ref<AudioEventSource> audio_;
  engine::Ref<engine::Component> listener_;
  bool isPlaying_ = true;
};

}  // namespace battle
