// What a battle needs from the client that shows it: language, quality, music, loaded scenes. Answers differ
// between devices. The defaults here are for a client without a screen.
#pragma once

#include <string>

#include "core/GameQuality.h"
#include "engine/SceneObject.h"
#include "engine/base/Provided.h"

namespace battle {

struct AudioEventClip;

class LocalClient {
 public:
  static inline engine::Provided<LocalClient> current;

  virtual ~LocalClient() = default;

  // Whether this client shows the arena and has loaded it.
  virtual bool IsEnteredScene() const { return false; }
  virtual bool IsLoadingCompleted() const { return false; }
  virtual bool IsTestScene() const { return false; }

  // The text of that key in the player's language.
  virtual std::string GetText(const std::string& key) const { return key; }
  // One of `core::GameQuality`.
  virtual int32_t GetQuality() const { return core::GameQuality::High; }

  // Switches the interface's audio listener. It is off during a battle, as the scene has its own listener.
  virtual void EnableGUIAudioListener(bool /*enabled*/) {}
  virtual void PlayMusic(const AudioEventClip& /*clip*/, float /*volume*/) {}
  virtual void FadeOutMusic() {}

  // Whether effects come from a pool. If not, `PreloadFX` prepares them.
  virtual bool IsFXPooled() const { return true; }
  virtual void PreloadFX(const engine::SceneObject& /*effect*/) {}
};

}  // namespace battle
