/*
 * Runs all sounds: instances of events from the loaded banks, and single clips. Update drives
 * everything, looking after the output first, then moving each voice on, then dropping what is
 * finished. The output may be missing at any time; runs and clips go on without it, and the
 * listener's place is remembered for the next one. Events are found in two steps, from the path to
 * the name of a bank and from there to the bank.
 */
#include "engine/sound/SoundSystem.h"

#include "engine/base/Log.h"
#include "engine/sound/EventRun.h"

namespace engine {
namespace {

// Seconds until a missing output is opened again. Opening a device takes a while, so don't try more often.
constexpr double kSecondsBetweenTries = 5;

}  // namespace

SoundSystem::SoundSystem() = default;
SoundSystem::~SoundSystem() {
  // EventInstance handles may outlive this object, and their voices must not use the output then.
  LoseOutput();
}

bool SoundSystem::UseOutput(Open open) {
  LoseOutput();
  output_ = open();
  // Kept even if opening failed, so that TryOutput can try again.
  open_ = std::move(open);
  if (output_) output_->SetListener(ear_, earRotation_);
  return output_ != nullptr;
}

// The voices must leave before the output is destroyed. They stay in their lists and go on with
// the next output.
void SoundSystem::LoseOutput() {
  for (const auto& run : runs_) {
    if (run->voice) run->voice->Leave();
  }
  for (const auto& voice : clips_) voice->Leave();
  output_.reset();
  untilNextTry_ = kSecondsBetweenTries;
}

void SoundSystem::TryOutput(double seconds) {
  if (output_ && !output_->IsConnected()) {
    Log::Warning("The sound device is gone");
    LoseOutput();
  }
  if (output_ || !open_) return;
  // In steps of 1 second, the fifth call after a loss opens the output, counting the call that
  // noticed it.
  untilNextTry_ -= seconds;
  if (untilNextTry_ > 0) return;
  untilNextTry_ = kSecondsBetweenTries;
  output_ = open_();
  if (output_) output_->SetListener(ear_, earRotation_);
}

SoundResult SoundSystem::LoadBank(const std::string& name, std::string_view bytes, bool loadSamples) {
  if (HasBank(name)) return SoundResult::BankAlreadyLoaded;
  std::shared_ptr<const SoundBank> bank;
  try {
    // Reading comes before any change, so a damaged bank leaves the system as it was.
    bank = SoundBank::Read(bytes);
  } catch (const std::exception& error) {
    Log::Warning("The sound bank {0} can't be used: {1}", name, error.what());
    return SoundResult::BankDamaged;
  }
  for (const SoundEventNames& names : bank->names) {
    // The listed bank is usually another one and may not be loaded yet. Its name here must equal
    // the `name` under which LoadBank gets it. If two lists name the same event, the later one
    // counts.
    for (const std::string& event : names.events) bankOfEvent_[event] = names.bank;
  }
  if (loadSamples && output_) {
    for (const auto& [file, sound] : bank->sounds) Voice::Prepare(*output_, sound);
  }
  banks_[name] = std::move(bank);
  return SoundResult::Ok;
}

SoundSystem::FoundEvent SoundSystem::FindEvent(std::string_view path) const {
  const auto name = bankOfEvent_.find(path);
  if (name == bankOfEvent_.end()) return {};
  const auto bank = banks_.find(name->second);
  // The event is known from a list, but its bank is absent, which callers can tell from an unknown
  // path.
  if (bank == banks_.end()) return {SoundResult::EventNotLoaded, nullptr, nullptr};
  const SoundEvent* const event = bank->second->Find(path);
  if (!event) return {};
  return {SoundResult::Ok, bank->second, event};
}

SoundResult SoundSystem::CreateInstance(std::string_view path, EventInstance& instance) {
  instance = {};
  const FoundEvent found = FindEvent(path);
  if (!found.event) return found.result;
  // The run shares ownership of the bank, because it holds a plain reference to an event inside
  // it.
  runs_.push_back(std::make_shared<EventInstance::Run>(found.bank, *found.event));
  instance = EventInstance(runs_.back());
  return SoundResult::Ok;
}

bool SoundSystem::Loops(std::string_view path) const {
  const FoundEvent found = FindEvent(path);
  return found.event && found.event->loops;
}

void SoundSystem::Play(const AudioClip& clip, float volume, float pitch) {
  ClipFile& known = clipFiles_[clip.GetInstanceID()];
  if (!known.file) {
    // Leaves an entry without a clip, which the next Update removes.
    if (!clip.file) return;
    known = {&clip, std::make_shared<const SoundFile>(clip.name, clip.file->GetText())};
  }
  clips_.push_back(std::make_unique<Voice>(known.file, false));
  // The general volume is read once, so a later change doesn't affect clips that already play.
  clips_.back()->gain = volume * InterfaceSounds::volume;
  clips_.back()->pitch = pitch;
}

void SoundSystem::SetListener(Vector3 position, Quaternion rotation) {
  ear_ = position;
  earRotation_ = rotation;
  if (output_) output_->SetListener(position, rotation);
}

void SoundSystem::SetPaused(bool paused) {
  paused_ = paused;
  if (output_) output_->SetPaused(paused);
}

void SoundSystem::Update(double seconds) {
  if (paused_) return;
  TryOutput(seconds);
  // Mixes the elapsed time with the voices as the last Update left them; the steps below prepare
  // the next stretch.
  if (output_) output_->Advance(seconds);
  for (const auto& run : runs_) run->Step(output_.get(), seconds);
  for (const auto& voice : clips_) voice->Step(output_.get(), seconds);
  std::erase_if(runs_,
                [](const auto& run) { return run.use_count() == 1 && run->state == PlaybackState::Stopped; });
  std::erase_if(clips_, [](const auto& voice) { return voice->IsOver(); });
  std::erase_if(clipFiles_, [](const auto& entry) { return !entry.second.clip; });
}

}  // namespace engine
