/*
 * Packs a hand-written bank record together with its sound files, and reads the packed bytes back.
 * Both directions parse the record with ReadBankRecord, so they accept the same JSON. Pack checks
 * the values of each event and collects the sounds; Read rebuilds the bank, then makes sure that
 * no event lacks a sound. EventInstance::Run relies on that last check when it starts a voice.
 */
#include "engine/sound/SoundBank.h"

#include <algorithm>

#include "engine/ObjectFile.h"
#include "engine/scene/ByteStream.h"

namespace engine {
namespace {

const std::string kBankMark = "SoundBank1";

// Resolves no references to other content: the record of a bank refers to sounds by name only.
class NoOtherContent final : public Assets {
 public:
  Object* Find(std::string_view, const Type&) override { return nullptr; }
};

// The type must be registered before the record is read. The cast turns away valid records of
// another type, and `file` serves only the error message.
std::shared_ptr<SoundBank> ReadBankRecord(std::string_view text, std::string_view file) {
  Registry::Add<SoundBank>();
  NoOtherContent none;
  std::shared_ptr<Object> record = ReadRecord(text, file, none);
  auto bank = std::dynamic_pointer_cast<SoundBank>(record);
  if (!bank) throw FileError(Format("{0} is no Engine.SoundBank", file));
  return bank;
}

}  // namespace

void SoundEvent::Describe(TypeBuilder<SoundEvent>& type) {
  using Self = SoundEvent;
  type.In("Engine")
      .Fields<&Self::path, &Self::sounds, &Self::volume, &Self::lowestPitch, &Self::highestPitch,
              &Self::loops, &Self::fadeOut, &Self::farthest, &Self::nearest>();
}

void SoundEventNames::Describe(TypeBuilder<SoundEventNames>& type) {
  type.In("Engine");
  type.Fields<&SoundEventNames::bank, &SoundEventNames::events>();
}

void SoundBank::Describe(TypeBuilder<SoundBank>& type) {
  type.In("Engine").Base<Object>();
  // `sounds` isn't a field of the record: Read fills it from the files that follow the JSON text.
  type.Fields<&SoundBank::events, &SoundBank::names>();
}

std::string SoundBank::Pack(std::string_view record, std::string_view file,
                            const std::function<const std::string*(const std::string& name)>& findSound) {
  // Holds each sound once, even if several events play it, and in order of names, so equal input
  // gives equal bytes. The strings that `findSound` returns must stay alive until they are written
  // below.
  std::map<std::string, const std::string*> files;
  const auto bank = ReadBankRecord(record, file);
  for (const SoundEvent& event : bank->events) {
    const auto check = [&](bool good, const char* what) {
      if (!good) throw FileError(Format("{0}: the event \"{1}\" {2}", file, event.path, what));
    };
    check(event.path.starts_with("event:/"), "must begin with \"event:/\"");
    check(!event.sounds.empty(), "has no sounds");
    // A range from 0.9 to 1.1 passes; one from 1.2 to 1.0 doesn't.
    check(event.lowestPitch > 0 && event.lowestPitch <= event.highestPitch, "needs a pitch above 0");
    // With `nearest` 5, a `farthest` of 5 fails too, as it leaves no distance over which to fade.
    check(event.farthest == 0 || event.farthest > event.nearest, "ends nearer than it begins to fade");
    for (const std::string& sound : event.sounds) {
      files[sound] = findSound(sound);
      if (!files[sound]) throw FileError(Format("{0}: there is no sound \"{1}\"", file, sound));
    }
  }
  ByteWriter bytes;
  bytes.Write(kBankMark);
  bytes.Write(std::string(record));
  // The cast fixes the size of the count at 4 bytes, as the file format demands.
  bytes.Write(static_cast<uint32_t>(files.size()));
  for (const auto& [name, content] : files) {
    bytes.Write(name);
    bytes.Write(*content);
  }
  return bytes.Take();
}

std::shared_ptr<const SoundBank> SoundBank::Read(std::string_view bytes) {
  ByteReader reader(bytes);
  if (reader.ReadText() != kBankMark) throw std::runtime_error("this is no sound bank");
  auto bank = ReadBankRecord(reader.ReadText(), "a sound bank");
  for (uint32_t left = reader.ReadCount(); left > 0; --left) {
    const std::string name = reader.ReadText();
    bank->sounds[name] = std::make_shared<const SoundFile>(name, reader.ReadText());
  }
  reader.End();
  // Possible only now, when all sounds of the bank are in the map.
  for (const SoundEvent& event : bank->events) {
    const auto known = [&](const std::string& sound) { return bank->sounds.contains(sound); };
    if (event.sounds.empty() || !std::ranges::all_of(event.sounds, known))
      throw std::runtime_error(Format("the event {0} misses a sound", event.path));
  }
  return bank;
}

const SoundEvent* SoundBank::Find(std::string_view path) const {
  // The first of several events with the same path wins. The result points into `events`, so the
  // caller must keep the bank as long as it uses the event.
  const auto found = std::ranges::find(events, path, &SoundEvent::path);
  return found == events.end() ? nullptr : &*found;
}

void SoundSettings::Describe(TypeBuilder<SoundSettings>& type) {
  using Self = SoundSettings;
  type.In("Engine").Base<Object>();
  type.Fields<&Self::masterBanks, &Self::banks, &Self::automaticEventLoading,
              &Self::automaticSampleLoading>();
}

}  // namespace engine
