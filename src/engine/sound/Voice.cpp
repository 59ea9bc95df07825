#include "engine/sound/Voice.h"

#include <AL/al.h>
#include <AL/alext.h>

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

// Longest sound, in seconds, that is decoded as a whole before it plays. Music would start late and take much
// memory, so longer sounds are decoded while they play.
constexpr double kLongestWhole = 10;

int StateOf(uint32_t source) {
  ALint state = AL_STOPPED;
  alGetSourcei(source, AL_SOURCE_STATE, &state);
  return state;
}

}  // namespace

void FillBuffer(uint32_t buffer, std::span<const int16_t> samples, const SoundFile& format) {
  alBufferData(buffer, format.GetChannels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
               static_cast<ALsizei>(samples.size_bytes()), format.GetFrequency());
}

// Decodes a long sound while it plays, always one second ahead.
class Voice::Stream {
 public:
  Stream(const SoundFile& sound, bool loops, double position, uint32_t source)
      : sound_(sound), loops_(loops), reader_(sound.GetBytes()), source_(source) {
    reader_.Seek(static_cast<int64_t>(position * sound.GetFrequency()));
    alGenBuffers(static_cast<ALsizei>(buffers_.size()), buffers_.data());
    for (const uint32_t buffer : buffers_) Queue(buffer);
  }
  ~Stream() {
    alSourcei(source_, AL_BUFFER, 0);
    alDeleteBuffers(static_cast<ALsizei>(buffers_.size()), buffers_.data());
  }

  // Refills the buffers that have been played. False once the whole sound was played.
  bool Refill() {
    ALint heard = 0;
    alGetSourcei(source_, AL_BUFFERS_PROCESSED, &heard);
    for (; heard > 0; --heard) {
      uint32_t buffer = 0;
      alSourceUnqueueBuffers(source_, 1, &buffer);
      --queued_;
      Queue(buffer);
    }
    if (queued_ == 0) return false;
    // In a long frame the source may run out of buffers and stop: start it again.
    if (StateOf(source_) == AL_STOPPED) alSourcePlay(source_);
    return true;
  }

 private:
  void Queue(uint32_t buffer) {
    const auto channels = static_cast<size_t>(sound_.GetChannels());
    samples_.resize(static_cast<size_t>(sound_.GetFrequency() / 4) * channels);
    size_t filled = reader_.Read(samples_) * channels;
    if (loops_ && filled < samples_.size()) {
      reader_.Seek(0);
      filled += reader_.Read(std::span(samples_).subspan(filled)) * channels;
    }
    if (filled == 0) return;
    FillBuffer(buffer, std::span(samples_).first(filled), sound_);
    alSourceQueueBuffers(source_, 1, &buffer);
    ++queued_;
  }

  const SoundFile& sound_;
  const bool loops_;
  SoundReader reader_;
  const uint32_t source_;
  std::array<uint32_t, 4> buffers_{};
  int queued_ = 0;
  std::vector<int16_t> samples_;
};

Voice::Voice(std::shared_ptr<const SoundFile> sound, bool loops) : sound_(std::move(sound)), loops_(loops) {}

Voice::~Voice() {
  Leave();
}

void Voice::Prepare(SoundOutput& output, const std::shared_ptr<const SoundFile>& sound) {
  const double length = sound->GetLength();
  if (length > 0 && length <= kLongestWhole) output.GetBuffer(sound);
}

void Voice::Leave() {
  if (!source_) return;
  alSourceStop(source_);
  stream_.reset();
  alDeleteSources(1, &source_);
  source_ = 0;
}

void Voice::Step(SoundOutput* output, double seconds) {
  if (sound_->GetLength() <= 0) over_ = true;  // damaged
  if (over_) return;
  if (begun_ && !paused) Advance(output, seconds);
  begun_ = true;
  if (over_) return Leave();
  if (!source_ && output && !paused) Join(*output);
  if (source_) Apply();
}

void Voice::Advance(SoundOutput* output, double seconds) {
  position_ += seconds * static_cast<double>(pitch);
  const bool atEnd = position_ >= sound_->GetLength();
  if (atEnd && loops_) position_ = std::fmod(position_, sound_->GetLength());
  if (!source_) {
    over_ = atEnd && !loops_;
  } else {
    // When the device is lost all sources stop, but their sounds aren't over.
    const bool heard = stream_ ? !stream_->Refill() : StateOf(source_) == AL_STOPPED;
    over_ = heard && output->IsConnected();
  }
}

void Voice::Join(SoundOutput& output) {
  alGetError();
  alGenSources(1, &source_);
  if (alGetError() != AL_NO_ERROR) {
    source_ = 0;  // the output already plays as many sounds as it can
    return;
  }
  if (sound_->GetLength() > kLongestWhole) {
    stream_ = std::make_unique<Stream>(*sound_, loops_, position_, source_);
  } else {
    alSourcei(source_, AL_BUFFER, static_cast<ALint>(output.GetBuffer(sound_)));
    alSourcei(source_, AL_LOOPING, loops_ ? AL_TRUE : AL_FALSE);
    if (position_ > 0) alSourcef(source_, AL_SEC_OFFSET, static_cast<float>(position_));
  }
  Apply();
  alSourcePlay(source_);
}

void Voice::Apply() const {
  alSourcef(source_, AL_GAIN, std::max(0.0f, gain));
  alSourcef(source_, AL_PITCH, pitch);
  alSourcei(source_, AL_SOURCE_RELATIVE, place ? AL_FALSE : AL_TRUE);
  if (place) {
    alSourcei(source_, AL_SOURCE_SPATIALIZE_SOFT, AL_TRUE);
    alSourcef(source_, AL_REFERENCE_DISTANCE, place->nearest);
    alSourcef(source_, AL_MAX_DISTANCE, place->farthest);
    alSourcefv(source_, AL_POSITION, MirrorForSound(place->position).data());
  }
  if (paused && StateOf(source_) == AL_PLAYING) alSourcePause(source_);
  if (!paused && StateOf(source_) == AL_PAUSED) alSourcePlay(source_);
}

}  // namespace engine
