// Loads the files that contain the game's sounds (sound banks). Missing or damaged ones are logged and
// skipped.
#pragma once

#include <functional>

#include "engine/sound/SoundBank.h"

namespace battle {

struct AudioBankLoader {
  // True when all sound banks have been loaded. Sounds that are started earlier wait for this.
  static inline bool banksLoaded = false;
  static void LoadBanks(const engine::SoundSettings& settings, std::function<void()> completed = {});

 private:
  static void LoadBank(const std::string& bankName, bool loadSamples, std::function<void()> done);
};

}  // namespace battle
