// The player's settings, kept across restarts. Each setter stores the value and broadcasts a message without
// arguments.
#pragma once

#include "core/GameQuality.h"
#include "engine/TypeBuilder.h"

namespace launcher {

class GameSettings {
 public:
  static void Describe(engine::TypeBuilder<GameSettings>& type);

  static constexpr int32_t VERSION = 1;
  static std::string MakeKey(std::string_view name);

  // Loads all settings; stores the default for those that were never stored.
  static void Init();

  static void SetSound(bool value);
  static void SetMusic(bool value);
  static void SetVoice(bool value);
  static void SetMapIndicator(bool value);
  static void SetIgnoreLowFPSTip(bool value);
  // From 0 to 1.
  static void SetSoundFactor(float value);
  static void SetMusicFactor(float value);
  static void SetVoiceFactor(float value);
  // Values outside 0..2 are ignored.
  static void SetQuality(int32_t value);
  static void SetJoystickMode(int32_t value);

  // Current values. Change them only through the setters above, which also store and broadcast them.
  static inline bool enableSound = true;
  static inline bool enableMusic = true;
  static inline bool enableVoice = true;
  static inline float soundFactor = 1;
  static inline float musicFactor = 1;
  static inline float voiceFactor = 1;
  static inline int32_t joystickMode = 0;
  static inline int32_t quality = core::GameQuality::High;
  static inline bool mapIndicator = true;
  static inline bool ignoreLowFPSTip = false;
  static inline bool playFX = true;
  static inline bool fxUsePool = true;

  // Keys of the preferences.
  static inline const std::string SOUND_KEY = MakeKey("EnableSound");
  static inline const std::string MUSIC_KEY = MakeKey("EnableMusic");
  static inline const std::string VOICE_KEY = MakeKey("EnableVoice");
  static inline const std::string SOUND_FACTOR = MakeKey("SoundFacotr");
  static inline const std::string MUSIC_FACTOR = MakeKey("MusicFactor");
  static inline const std::string VOICE_FACTOR = MakeKey("VoiceFactor");
  static inline const std::string JOYSTICK_KEY = MakeKey("JoystickMode");
  static inline const std::string QUALITY_KEY = MakeKey("QualityMode");
  static inline const std::string MAP_INDICATOR_KEY = MakeKey("MapIndicator");
  static inline const std::string IGNORE_LOW_FPS_TIP = MakeKey("IgnoreLowFPSTip");
};

// Identity of the application package.
struct PlayerSettingsInfo {
  static inline std::string bundleIdentifier = "com.example.client";
  static inline std::string bundleVersion = "1.0.7";
  static inline std::string bundleVersionCode = "1700000000";
  static constexpr bool useAPKExpansionFiles = true;
  static constexpr int32_t packageSizeMode = 4;
};

}  // namespace launcher
