// Loads the sound banks out of the game's resources. One that is missing or damaged is logged, and the others
// play.
#pragma once

#include <functional>

#include "engine/sound/SoundBank.h"

namespace battle {

struct AudioBankLoader {
  // Plays wait until then.
  static inline bool banksLoaded = false;
  static void LoadBanks(const engine::SoundSettings& settings, std::function<void()> completed = {});

 private:
  static void LoadBank(const std::string& bankName, bool loadSamples, std::function<void()> done);
};

}  // namespace battle
