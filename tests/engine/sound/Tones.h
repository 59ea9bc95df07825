// Makes sounds for tests, and measures what is played.
#pragma once

#include <cmath>
#include <numbers>

#include "engine/Service.h"
#include "engine/scene/ByteStream.h"
#include "engine/sound/SoundSystem.h"

namespace engine {

constexpr int kToneFrequency = 8000;

// Makes a WAV file of `length` seconds. It has a tone between the seconds `from` and `to`, and is silent
// otherwise.
inline std::string MakeTone(double length, double from = 0, double to = 1e9) {
  std::vector<int16_t> samples(static_cast<size_t>(length * kToneFrequency));
  for (size_t i = 0; i < samples.size(); ++i) {
    const double at = static_cast<double>(i) / kToneFrequency;
    if (at >= from && at < to)
      samples[i] = static_cast<int16_t>(16000 * std::sin(at * 440 * 2 * std::numbers::pi));
  }
  const auto size = static_cast<uint32_t>(samples.size() * 2);
  ByteWriter header;
  header.Write(std::array{'R', 'I', 'F', 'F'});
  header.Write(size + 36);
  header.Write(std::array{'W', 'A', 'V', 'E', 'f', 'm', 't', ' '});
  header.Write(std::array<uint32_t, 4>{16, 0x10001, kToneFrequency, kToneFrequency * 2});
  header.Write(std::array<uint16_t, 2>{2, 16});
  header.Write(std::array{'d', 'a', 't', 'a'});
  header.Write(size);
  return header.Take() + std::string(reinterpret_cast<const char*>(samples.data()), size);
}

// Packs a sound bank. `events` and `names` are the JSON texts of these two fields.
inline std::string MakeBankBytes(const std::string& events, const std::map<std::string, std::string>& sounds,
                                 const std::string& names = "[]") {
  return SoundBank::Pack(
      R"({"type": "Engine.SoundBank", "fields": {"events": )" + events + R"(, "names": )" + names + "}}",
      "bank.json", [&](const std::string& name) {
        const auto found = sounds.find(name);
        return found == sounds.end() ? nullptr : &found->second;
      });
}

struct Heard {
  float left = 0;
  float right = 0;
  bool Any() const { return left + right > 0.01f; }
};

// A sound system that plays into memory.
struct SoundInMemory {
  SoundInMemory() { system.UseOutput(&SoundOutput::OpenMemory); }
  // The loudest of that time.
  Heard Listen(double seconds) {
    Heard heard;
    for (double left = seconds; left > 1e-6; left -= 0.02) {
      system.Update(std::min(left, 0.02));
      if (!system.GetOutput()) continue;
      const auto mixed = system.GetOutput()->GetMixed();
      for (size_t i = 0; i < mixed.size(); i += 2) {
        heard.left = std::max(heard.left, std::abs(mixed[i]));
        heard.right = std::max(heard.right, std::abs(mixed[i + 1]));
      }
    }
    return heard;
  }
  SoundSystem system;
  ServiceStandIn<SoundSystem> replace{system};
};

}  // namespace engine
