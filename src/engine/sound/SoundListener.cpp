#include "engine/sound/SoundListener.h"

#include "engine/Service.h"
#include "engine/Transform.h"
#include "engine/sound/SoundSystem.h"

namespace engine {

void SoundListener::Describe(TypeBuilder<SoundListener>& type) {
  type.Name("Engine.SoundListener").Base<Component>().Base<AudioListener>();
}

void SoundListener::OnLateFrame() {
  if (GetCurrent() != this) return;
  Service<SoundSystem>().SetListener(GetTransform().GetPosition(), GetTransform().GetRotation());
}

void RegisterSoundTypes() {
  Registry::Add<SoundListener>();
  Registry::Add<SoundBank>();
  Registry::Add<SoundSettings>();
}

}  // namespace engine
