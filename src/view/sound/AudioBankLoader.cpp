/*
 * Collects the names of the banks that the settings ask for, loads them, and reports once when the
 * last one is finished. Each load ends by counting a shared latch down, whether it succeeded or
 * not. The latch lives as long as a callback still holds it, so the loads may end after
 * `LoadBanks` has returned.
 */
#include "view/sound/AudioBankLoader.h"

#include "VTPackSystem/ResourceManager.h"
#include "core/Latches.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "engine/sound/SoundSystem.h"

namespace battle {

void AudioBankLoader::LoadBanks(const engine::SoundSettings& settings, std::function<void()> completed) {
  std::vector<std::string> names;
  // With one master bank "Main" and two other banks, this gives "Main.strings", "Main" and the
  // two. Without automatic event loading, only "Main.strings" is left.
  for (const std::string& master : settings.masterBanks) {
    names.push_back(master + ".strings");
    if (settings.automaticEventLoading) names.push_back(master);
  }
  if (settings.automaticEventLoading) names.insert(names.end(), settings.banks.begin(), settings.banks.end());

  // The latch calls `completed` when it has counted down to 0. Start one higher than the number of banks: it
  // then ends only after all loads have been started, and also if there are no banks.
  const auto latch =
      std::make_shared<core::CountDownLatch>(static_cast<int32_t>(names.size()) + 1, [completed] {
        // Set this before calling `completed`, so that sounds played there start without waiting.
        banksLoaded = true;
        if (completed) completed();
        engine::Log::Info("[Audio] The banks are loaded");
      });
  for (const std::string& name : names)
    LoadBank(name, settings.automaticSampleLoading, [latch] { latch->Done(); });
  latch->Done();
}

void AudioBankLoader::LoadBank(const std::string& bankName, bool loadSamples, std::function<void()> done) {
  if (engine::Service<engine::SoundSystem>().HasBank(bankName)) return done();
  using namespace VTPackSystem;
  // The callback has its own copy of the name, since the list in `LoadBanks` may be gone when it
  // runs.
  ResourceManager::Instance->LoadResource(
      engine::SoundBank::GetResourceName(bankName), ResourceType::AudioBank,
      [bankName, loadSamples, done](const ResourcePtr& resource) {
        if (const auto* const file = dynamic_cast<engine::TextAsset*>(resource->mainObject())) {
          const auto result =
              engine::Service<engine::SoundSystem>().LoadBank(bankName, file->GetText(), loadSamples);
          engine::Log::Info("[Audio] Bank {0}: {1}", bankName, engine::ToText(result));
        } else {
          engine::Log::Warning("[Audio] There is no bank {0}", bankName);
        }
        // Also needed after a failure: otherwise the latch would never reach 0, and all waiting
        // sounds would stay silent.
        done();
      });
}

}  // namespace battle
