/*
 * Wraps an OpenAL device and its context, either a real device or a loopback device that renders
 * into memory. The constructor makes the context current, and the later OpenAL calls here act on
 * it. Decoded sounds are kept as OpenAL buffers, which GetBuffer creates on demand and removes
 * once their SoundFile is gone. A memory output moves on only through Advance.
 */
#include "engine/sound/SoundOutput.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <cstdlib>
#include <filesystem>

#include "engine/sound/Voice.h"

namespace engine {
namespace {

constexpr int kMemoryFrequency = 44100;
// Pairs of a key and a value, ended by 0. Advance relies on two channels of floats.
constexpr ALCint kMemoryFormat[] = {ALC_FORMAT_CHANNELS_SOFT,
                                    ALC_STEREO_SOFT,
                                    ALC_FORMAT_TYPE_SOFT,
                                    ALC_FLOAT_SOFT,
                                    ALC_FREQUENCY,
                                    kMemoryFrequency,
                                    0};

// Without a device the sound library and its drivers log many errors, so check first.
bool MayHaveDevice() {
#ifdef __ANDROID__
  return true;
#else
  if (std::filesystem::exists("/dev/snd") || std::getenv("PULSE_SERVER")) return true;
  // The PulseAudio server keeps its socket in this folder.
  const char* const runtime = std::getenv("XDG_RUNTIME_DIR");
  return runtime && std::filesystem::exists(std::filesystem::path(runtime) / "pulse");
#endif
}

}  // namespace

std::unique_ptr<SoundOutput> SoundOutput::OpenDevice() {
  if (!MayHaveDevice()) return nullptr;
  ALCdevice* const device = alcOpenDevice(nullptr);
  return std::unique_ptr<SoundOutput>(device ? new SoundOutput(device, false) : nullptr);
}

std::unique_ptr<SoundOutput> SoundOutput::OpenMemory() {
  ALCdevice* const device = alcLoopbackOpenDeviceSOFT(nullptr);
  return std::unique_ptr<SoundOutput>(device ? new SoundOutput(device, true) : nullptr);
}

SoundOutput::SoundOutput(ALCdevice* device, bool inMemory)
    : device_(device),
      context_(alcCreateContext(device, inMemory ? kMemoryFormat : nullptr)),
      inMemory_(inMemory) {
  alcMakeContextCurrent(context_);
  // The volume falls evenly to 0 at the far end of a sound's reach.
  alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
}

SoundOutput::~SoundOutput() {
  // Buffers must go while the context is current, and the context before its device. OpenAL
  // refuses to delete a buffer that a source still uses, so the voices must have left by now.
  for (const auto& [sound, buffer] : buffers_) alDeleteBuffers(1, &buffer.name);
  alcMakeContextCurrent(nullptr);
  alcDestroyContext(context_);
  alcCloseDevice(device_);
}

bool SoundOutput::IsConnected() const {
  // Stays false if the query fails.
  ALCint connected = ALC_FALSE;
  alcGetIntegerv(device_, ALC_CONNECTED, 1, &connected);
  return connected == ALC_TRUE;
}

void SoundOutput::SetPaused(bool paused) {
  // A memory output needs no pause: it stands still when Advance isn't called.
  if (!inMemory_) (paused ? &alcDevicePauseSOFT : &alcDeviceResumeSOFT)(device_);
}

void SoundOutput::SetListener(Vector3 position, Quaternion rotation) {
  alListenerfv(AL_POSITION, MirrorForSound(position).data());
  const auto forward = MirrorForSound(rotation * Vector3::Forward());
  const auto up = MirrorForSound(rotation * Vector3::Up());
  // OpenAL wants the forward direction and then the up direction in one array.
  const float orientation[] = {forward[0], forward[1], forward[2], up[0], up[1], up[2]};
  alListenerfv(AL_ORIENTATION, orientation);
}

void SoundOutput::Advance(double seconds) {
  if (!inMemory_) return;
  // A step of 1/64 second is 689.0625 frames: 689 are mixed and 0.0625 is kept, so the sixteenth
  // step mixes one more. Without the rest the sound would lag behind the time.
  rest_ += seconds * kMemoryFrequency;
  const auto frames = static_cast<int>(rest_);
  rest_ -= frames;
  // Two samples per frame. A step too short for a whole frame leaves this empty.
  mixed_.resize(static_cast<size_t>(frames) * 2);
  if (frames > 0) alcRenderSamplesSOFT(device_, mixed_.data(), frames);
}

uint32_t SoundOutput::GetBuffer(const std::shared_ptr<const SoundFile>& sound) {
  const auto known = buffers_.find(sound.get());
  // A new SoundFile may get the address of a deleted one. The expired pointer tells them apart,
  // and DropUnusedBuffers then removes the old entry before its name is overwritten.
  if (known != buffers_.end() && !known->second.sound.expired()) return known->second.name;
  DropUnusedBuffers();
  SoundReader reader(sound->GetBytes());
  std::vector<int16_t> samples(static_cast<size_t>(reader.GetFrames()) *
                               static_cast<size_t>(reader.GetChannels()));
  // The file may promise more frames than can be decoded: of 1000 stereo frames with 900 readable,
  // 1800 samples remain.
  samples.resize(reader.Read(samples) * static_cast<size_t>(reader.GetChannels()));
  uint32_t name = 0;
  alGenBuffers(1, &name);
  FillBuffer(name, samples, *sound);
  buffers_[sound.get()] = {sound, name};
  return name;
}

void SoundOutput::DropUnusedBuffers() {
  std::erase_if(buffers_, [](const auto& entry) {
    if (!entry.second.sound.expired()) return false;
    alDeleteBuffers(1, &entry.second.name);
    return true;
  });
}

}  // namespace engine
