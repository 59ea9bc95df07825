// The ear in the scene. Of several enabled ones the last enabled hears.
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

// For scenes, templates and scripts.
void RegisterSoundTypes();

}  // namespace engine
