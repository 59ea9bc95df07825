#include "engine/sound/SoundListener.h"

#include "engine/Service.h"
#include "engine/Transform.h"
#include "engine/sound/SoundSystem.h"

namespace engine {

void SoundListener::Describe(TypeBuilder<SoundListener>& type) {
  type.In("Engine").Base<Component>().Base<AudioListener>();
}

void SoundListener::OnLateFrame() {
  if (GetCurrent() != this) return;
  Service<SoundSystem>().SetListener(GetTransform().GetPosition(), GetTransform().GetRotation());
}

void RegisterSoundTypes() {
  AddTypes<SoundListener, SoundBank, SoundSettings>();
}

}  // namespace engine
