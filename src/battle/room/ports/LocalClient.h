// What a battle asks of the client that shows it: its player's language and quality, music, what it has
// loaded. Each device answers differently. This class itself answers as a client without a screen does.
#pragma once

#include <string>

#include "core/GameQuality.h"
#include "engine/SceneObject.h"
#include "engine/base/Port.h"

namespace battle {

struct AudioEventClip;

class LocalClient : public engine::Port<LocalClient> {
 public:
  virtual ~LocalClient() = default;

  // This client shows the arena, and has loaded it.
  virtual bool IsEnteredScene() const { return false; }
  virtual bool IsLoadingCompleted() const { return false; }
  virtual bool IsTestScene() const { return false; }

  // The text of that key in the player's language.
  virtual std::string GetText(const std::string& key) const { return key; }
  // A level of GameQuality.
  virtual int32_t GetQuality() const { return core::GameQuality::High; }

  // In a room the interface's own ear is closed.
  virtual void EnableGUIAudioListener(bool /*enabled*/) {}
  virtual void PlayMusic(const AudioEventClip& /*clip*/, float /*volume*/) {}
  virtual void FadeOutMusic() {}

  // Whether effects are kept for reuse. Those that aren't are made ready in another way.
  virtual bool IsFXPooled() const { return true; }
  virtual void PreloadFX(const engine::SceneObject& /*effect*/) {}
};

}  // namespace battle
