// A bank of sound events, with the sound files that the events play. The events are written by hand as a
// JSON file; the packer joins it with the sound files:
//
//   "SoundBank1"  events (JSON)  number of sound files, then name and content of each
//
// Each text and each file is preceded by its length. All numbers have 4 bytes, low byte first.
//
// A master bank comes with a second bank, "<name>.strings", that lists which bank holds which event. The
// program finds events only through this list.
#pragma once

#include <functional>
#include <map>

#include "engine/TypeBuilder.h"
#include "engine/sound/SoundFile.h"

namespace engine {

struct SoundEvent {
  static void Describe(TypeBuilder<SoundEvent>& type);
  std::string path;                 // "event:/battle/step"
  std::vector<std::string> sounds;  // each start plays one of them, chosen at random
  float volume = 1;
  float lowestPitch = 1;  // each start takes a random pitch from `lowestPitch` to `highestPitch`
  float highestPitch = 1;
  bool loops = false;
  float fadeOut = 0;  // seconds in which the sound fades after a stop
  // Distance at which the sound can't be heard any more; 0 for sounds without a position.
  float farthest = 0;
  float nearest = 1;  // distance up to which the volume is full
};

// Lists the events of one bank.
struct SoundEventNames {
  static void Describe(TypeBuilder<SoundEventNames>& type);
  std::string bank;
  std::vector<std::string> events;
};

class SoundBank final : public Object {
 public:
  static void Describe(TypeBuilder<SoundBank>& type);

  // Resource name of the bank. The prefix keeps it apart from resources of other kinds.
  static std::string GetResourceName(std::string_view bank) { return "SoundBank/" + std::string(bank); }

  // Joins the JSON text `record` with its sound files. `findSound` returns the bytes of a sound file, or null
  // if there is none of that name. Throws for a missing sound or a wrong record; `file` names the record in
  // the error.
  static std::string Pack(std::string_view record, std::string_view file,
                          const std::function<const std::string*(const std::string& name)>& findSound);
  // Throws when the bytes are damaged.
  static std::shared_ptr<const SoundBank> Read(std::string_view bytes);

  const SoundEvent* Find(std::string_view path) const;

  std::vector<SoundEvent> events;
  std::vector<SoundEventNames> names;
  std::map<std::string, std::shared_ptr<const SoundFile>, std::less<>> sounds;
};

// Which banks the program loads at its start.
class SoundSettings final : public Object {
 public:
  static void Describe(TypeBuilder<SoundSettings>& type);
  std::vector<std::string> masterBanks;
  std::vector<std::string> banks;
  bool automaticEventLoading = true;
  bool automaticSampleLoading = false;
};

}  // namespace engine
