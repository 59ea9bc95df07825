// The ear of a scene, whose source plays everything that has no place. Of several the last enabled one
// listens and the others are disabled; when it goes, the one before takes over. Music moves along.
#pragma once

#include "view/sound/AudioEventSource.h"

namespace battle {

class AudioEventListener final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AudioEventListener>& type);
  // Null when nobody listens.
  static AudioEventListener* instance() { return current_.Get(); }

  // Where it stands; else at the main camera's first child.
  engine::Ref<engine::Transform> followTarget;
  AudioEventSource* audio() const { return audio_.Get(); }

  void OnEnabled() override;
  void OnLateFrame() override;
  void OnDisabled() override;
  void OnQuit() override { isPlaying_ = false; }

 private:
  void HandOver();

  static inline engine::Ref<AudioEventListener> current_;
  // Those whose place others have taken, the last one at the end.
  static inline std::vector<engine::Ref<AudioEventListener>> waiting_;
  engine::Ref<AudioEventSource> audio_;
  engine::Ref<engine::Component> listener_;
  bool isPlaying_ = true;
};

}  // namespace battle
