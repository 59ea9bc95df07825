/*
 * Keeps each setting twice: in a static field for quick reads and in the engine's preferences for
 * the next start. Init copies the preferences into the fields, and the setters pass through
 * Change, which stores a new value and then tells listeners. Run Init before any setter, because
 * Change compares with the field: if false is stored and the field still has its initial true,
 * setting true would store nothing and the next Init would bring false back.
 */
#include "launcher/identity/GameSettings.h"

#include <algorithm>
#include <cmath>

#include "core/MessengerEvents.h"
#include "engine/Preferences.h"
#include "engine/Service.h"

namespace launcher {

namespace {

engine::Preferences& Stored() {
  return engine::Service<engine::Preferences>();
}

void Store(const std::string& key, int32_t value) {
  Stored().SetInt(key, value);
}
// A bool is kept as the integer 1 or 0. Read takes only 1 for true, so both must change together.
void Store(const std::string& key, bool value) {
  Stored().SetInt(key, value ? 1 : 0);
}
void Store(const std::string& key, float value) {
  Stored().SetFloat(key, value);
}

// Reads a setting, or stores its default `first` if it was never stored.
template <class T>
void Read(const std::string& key, T& setting, T first) {
  // Asks for the key first, since a stored 0 or false must not be mistaken for a missing value and
  // replaced by the default.
  if (!Stored().Has(key)) {
    Store(key, setting = first);
  } else if constexpr (std::is_same_v<T, float>) {
    setting = Stored().GetFloat(key);
  } else if constexpr (std::is_same_v<T, bool>) {
    setting = Stored().GetInt(key) == 1;
  } else {
    setting = Stored().GetInt(key);
  }
}

// Does nothing for an equal value, which spares a write and a message. An event with an empty name
// means that no message is sent.
template <class T>
void Change(const std::string& key, T& setting, T value, core::Message<> event = {}) {
  if (setting == value) return;
  // The field is set before the broadcast, so listeners that read it get the new value.
  Store(key, setting = value);
  if (!event.name.empty()) core::Messenger::Broadcast(event);
}

void ChangeFactor(const std::string& key, float& setting, float value, core::Message<> event) {
  // A slider of length 0 yields NaN, which can't be stored.
  if (std::isnan(value)) return;
  // Clamping comes before the comparison: with the factor at 1, a value of 1.7 becomes 1 and
  // counts as no change.
  Change(key, setting, std::clamp(value, 0.0f, 1.0f), event);
}

// Unlike a factor, a level out of range isn't clamped: 3 leaves the setting as it was.
void ChangeLevel(const std::string& key, int32_t& setting, int32_t value, core::Message<> event) {
  if (value >= 0 && value <= 2) Change(key, setting, value, event);
}

}  // namespace

void GameSettings::Describe(engine::TypeBuilder<GameSettings>& type) {
  type.StaticMethods<&Init>().StaticProperties<&VERSION>();
  type.StaticMethod("MakeKey", [](const std::string& name) { return MakeKey(name); });
  type.StaticMethods<&SetSound, &SetMusic, &SetVoice, &SetMapIndicator, &SetIgnoreLowFPSTip, &SetSoundFactor,
                     &SetMusicFactor, &SetVoiceFactor, &SetQuality, &SetJoystickMode>();

  type.StaticProperties<&enableSound, &enableMusic, &enableVoice, &soundFactor, &musicFactor, &voiceFactor,
                        &joystickMode, &quality, &mapIndicator, &ignoreLowFPSTip, &playFX, &fxUsePool>();

  type.StaticProperties<&SOUND_KEY, &MUSIC_KEY, &VOICE_KEY, &SOUND_FACTOR, &MUSIC_FACTOR, &VOICE_FACTOR,
                        &JOYSTICK_KEY, &QUALITY_KEY, &MAP_INDICATOR_KEY, &IGNORE_LOW_FPS_TIP>();
}

// MakeKey("EnableSound") gives "app-EnableSound-1". Raising VERSION changes the keys, so Init
// finds nothing stored under them and starts from the defaults again.
std::string GameSettings::MakeKey(std::string_view name) {
  return engine::Format("{0}-{1}-{2}", "app", name, VERSION);
}

// Broadcasts nothing, so code that depends on a setting must read its field after this.
void GameSettings::Init() {
  // These two aren't stored; each call turns them on again.
  playFX = fxUsePool = true;
  Read(SOUND_KEY, enableSound, true);
  Read(MUSIC_KEY, enableMusic, true);
  Read(VOICE_KEY, enableVoice, true);
  Read(SOUND_FACTOR, soundFactor, 1.0f);
  Read(MUSIC_FACTOR, musicFactor, 1.0f);
  Read(VOICE_FACTOR, voiceFactor, 1.0f);
  Read(JOYSTICK_KEY, joystickMode, 0);
  Read(QUALITY_KEY, quality, core::GameQuality::High);
  Read(MAP_INDICATOR_KEY, mapIndicator, true);
  Read(IGNORE_LOW_FPS_TIP, ignoreLowFPSTip, false);
}

void GameSettings::SetSound(bool value) {
  Change(SOUND_KEY, enableSound, value, MessengerEvents::ON_APPLY_SOUND);
}
void GameSettings::SetMusic(bool value) {
  Change(MUSIC_KEY, enableMusic, value, MessengerEvents::ON_APPLY_MUSIC);
}
void GameSettings::SetVoice(bool value) {
  Change(VOICE_KEY, enableVoice, value, MessengerEvents::ON_APPLY_VOICE);
}
void GameSettings::SetMapIndicator(bool value) {
  // The map indicator has no event of its own, so the one for music is sent.
  Change(MAP_INDICATOR_KEY, mapIndicator, value, MessengerEvents::ON_APPLY_MUSIC);
}
void GameSettings::SetIgnoreLowFPSTip(bool value) {
  Change(IGNORE_LOW_FPS_TIP, ignoreLowFPSTip, value);
}
void GameSettings::SetSoundFactor(float value) {
  ChangeFactor(SOUND_FACTOR, soundFactor, value, MessengerEvents::ON_APPLY_SOUND);
}
void GameSettings::SetMusicFactor(float value) {
  ChangeFactor(MUSIC_FACTOR, musicFactor, value, MessengerEvents::ON_APPLY_MUSIC);
}
void GameSettings::SetVoiceFactor(float value) {
  ChangeFactor(VOICE_FACTOR, voiceFactor, value, MessengerEvents::ON_APPLY_VOICE);
}
void GameSettings::SetQuality(int32_t value) {
  ChangeLevel(QUALITY_KEY, quality, value, MessengerEvents::ON_APPLY_QUALITY);
}
void GameSettings::SetJoystickMode(int32_t value) {
  ChangeLevel(JOYSTICK_KEY, joystickMode, value, MessengerEvents::ON_APPLY_JOYSTICK_MODE);
}

}  // namespace launcher
