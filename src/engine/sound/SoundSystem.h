// Plays the events of sound banks, and single clips. Without an output, at first or after its loss, sounds
// start, go on and end as usual, but silently. Main thread only.
#pragma once

#include "engine/scene/assets/AudioClip.h"
#include "engine/sound/EventInstance.h"
#include "engine/sound/SoundBank.h"
#include "engine/sound/Voice.h"

namespace engine {

class SoundSystem final : public InterfaceSounds {
 public:
  static std::unique_ptr<SoundSystem> Make() { return std::make_unique<SoundSystem>(); }
  SoundSystem();
  ~SoundSystem() override;

  // Plays into the output that `open` returns. When `open` returns null or the output is lost later, `open`
  // is called again every few seconds.
  using Open = std::function<std::unique_ptr<SoundOutput>()>;
  bool UseOutput(Open open);
  SoundOutput* GetOutput() const { return output_.get(); }
  // Closes the output, for instance when its device was removed.
  void LoseOutput();

  SoundResult LoadBank(const std::string& name, std::string_view bytes, bool loadSamples);
  bool HasBank(const std::string& name) const { return banks_.contains(name); }
  SoundResult CreateInstance(std::string_view path, EventInstance& instance);
  // False for an unknown event.
  bool Loops(std::string_view path) const;

  void Play(const AudioClip& clip, float volume, float pitch) override;

  void SetListener(Vector3 position, Quaternion rotation);
  // Called when the program goes to the background, and when it comes back.
  void SetPaused(bool paused);
  // Called once a frame with the real seconds since the last call.
  void Update(double seconds);

 private:
  struct ClipFile {
    Ref<const AudioClip> clip;
    std::shared_ptr<const SoundFile> file;
  };
  struct FoundEvent {
    SoundResult result = SoundResult::EventNotFound;
    std::shared_ptr<const SoundBank> bank;
    const SoundEvent* event = nullptr;  // owned by `bank`; null unless `result` is `Ok`
  };
  FoundEvent FindEvent(std::string_view path) const;
  void TryOutput(double seconds);

  Open open_;
  double untilNextTry_ = 0;
  // Declared before the sounds, which must be destroyed first.
  std::unique_ptr<SoundOutput> output_;
  bool paused_ = false;
  Vector3 ear_;
  Quaternion earRotation_;
  std::map<std::string, std::shared_ptr<const SoundBank>> banks_;
  std::map<std::string, std::string, std::less<>> bankOfEvent_;
  std::vector<std::shared_ptr<EventInstance::Run>> runs_;
  std::map<int32_t, ClipFile> clipFiles_;
  std::vector<std::unique_ptr<Voice>> clips_;
};

}  // namespace engine
