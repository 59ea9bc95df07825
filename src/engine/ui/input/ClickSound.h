// Plays a clip when its object is clicked.
#pragma once

#include "engine/Component.h"
#include "engine/scene/assets/AudioClip.h"

namespace engine::ui {

class ClickSound final : public Component {
 public:
  static void Describe(TypeBuilder<ClickSound>& type) {
    using Self = ClickSound;
    type.In("Engine.UI").Base<Component>().Fields<&Self::audioClip, &Self::volume, &Self::pitch>();
    type.Methods<&Self::OnClick>();
  }
  Ref<AudioClip> audioClip;
  float volume = 1;
  float pitch = 1;

  void OnClick() {
    // Stays silent when the component is disabled or its object inactive, when no clip is set, and
    // when there is no current InterfaceSounds, which is why that pointer is tested before its
    // use.
    if (IsActiveAndEnabled() && audioClip && InterfaceSounds::current)
      InterfaceSounds::current->Play(*audioClip, volume, pitch);
  }
};

}  // namespace engine::ui
