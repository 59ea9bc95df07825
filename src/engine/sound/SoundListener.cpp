/*
 * Keeps the enabled listeners in the order of their enabling, and each frame gives the place of
 * the newest to the SoundSystem.
 */
#include "engine/sound/SoundListener.h"

#include "engine/Service.h"
#include "engine/Transform.h"
#include "engine/sound/SoundSystem.h"

namespace engine {

void SoundListener::Describe(TypeBuilder<SoundListener>& type) {
  type.In("Engine").Base<Component>().Base<AudioListener>();
}

void SoundListener::OnEnabled() {
  enabled_.push_back(this);
  current = this;
}

void SoundListener::OnDisabled() {
  std::erase(enabled_, this);
  // If A and then B were enabled, disabling B makes A current again.
  current = enabled_.empty() ? nullptr : enabled_.back();
}

void SoundListener::OnLateFrame() {
  if (current != this) return;
  Service<SoundSystem>().SetListener(GetTransform().GetPosition(), GetTransform().GetRotation());
}

void RegisterSoundTypes() {
  AddTypes<SoundListener, SoundBank, SoundSettings>();
}

}  // namespace engine
