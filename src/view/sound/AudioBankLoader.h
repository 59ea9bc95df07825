// Loads the sound banks from the game's resources. Missing or damaged banks are logged and skipped.
#pragma once

#include <functional>

#include "engine/sound/SoundBank.h"

namespace battle {

struct AudioBankLoader {
  // False until `LoadBanks` has finished; sounds wait for it.
  static inline bool banksLoaded = false;
  static void LoadBanks(const engine::SoundSettings& settings, std::function<void()> completed = {});

 private:
  static void LoadBank(const std::string& bankName, bool loadSamples, std::function<void()> done);
};

}  // namespace battle
