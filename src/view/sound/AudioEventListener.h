// The audio listener of a scene; its source also plays all sounds without a place. Only the listener enabled
// last is active. When it is disabled, the one before takes over, with the music.
#pragma once

#include "view/sound/AudioEventSource.h"

namespace battle {

class AudioEventListener final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AudioEventListener>& type);
  // The active listener; null for none.
  static AudioEventListener* instance() { return current_.Get(); }

  // Position of the listener; if unset, the main camera's first child.
  engine::Ref<engine::Transform> followTarget;
  AudioEventSource* audio() const { return audio_.Get(); }

  void OnEnabled() override;
  void OnLateFrame() override;
  void OnDisabled() override;
  void OnQuit() override { isPlaying_ = false; }

 private:
  void HandOver();

  static inline engine::Ref<AudioEventListener> current_;
  // Replaced listeners, the latest one last.
  static inline std::vector<engine::Ref<AudioEventListener>> waiting_;
  engine::Ref<AudioEventSource> audio_;
  engine::Ref<engine::Component> listener_;
  bool isPlaying_ = true;
};

}  // namespace battle
