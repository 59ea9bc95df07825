// The place in the scene from which sounds are heard. If several listeners are enabled, the one enabled last
// counts.
#pragma once

#include "engine/Component.h"
#include "engine/InterfaceParts.h"

namespace engine {

class SoundListener final : public Component, public AudioListener {
 public:
  static void Describe(TypeBuilder<SoundListener>& type);
  static SoundListener* GetCurrent() { return enabled_.empty() ? nullptr : enabled_.back(); }
  void SetListening(bool listening) override { SetEnabled(listening); }

  void OnEnabled() override { enabled_.push_back(this); }
  void OnDisabled() override { std::erase(enabled_, this); }
  void OnLateFrame() override;

 private:
  static inline std::vector<SoundListener*> enabled_;
};

// Registers the sound classes that scenes, templates and scripts may use.
void RegisterSoundTypes();

}  // namespace engine
