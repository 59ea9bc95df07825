// The place in the scene from which sounds are heard. If several listeners are enabled, the one enabled last
// counts.
#pragma once

#include "engine/Component.h"
#include "engine/InterfaceParts.h"

namespace engine {

class SoundListener final : public Component, public AudioListener {
 public:
  static void Describe(TypeBuilder<SoundListener>& type);
  static inline SoundListener* current = nullptr;
  void SetListening(bool listening) override { SetEnabled(listening); }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;

 private:
  static inline std::vector<SoundListener*> enabled_;
};

// Registers the sound classes that scenes, templates and scripts may use.
void RegisterSoundTypes();

}  // namespace engine
