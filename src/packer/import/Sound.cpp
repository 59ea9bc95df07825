/*
 * Decodes a sound once from start to end to check it, then returns a record with its properties
 * and a text asset with the unchanged bytes. The samples are dropped; only the number of frames is
 * kept, for the length.
 */
#include "engine/scene/assets/AudioClip.h"
#include "engine/sound/SoundFile.h"
#include "packer/import/Imported.h"

namespace packer {

std::vector<ImportedAsset> ImportSound(const std::string& bytes, const std::string& name) {
  engine::SoundReader reader(bytes);
  // Read everything, as the sound may be damaged near the end.
  int64_t frames = 0;
  // Has room for 4096 frames, which are 8192 samples in stereo.
  std::vector<int16_t> block(static_cast<size_t>(reader.GetChannels()) * 4096);
  while (const size_t read = reader.Read(block)) frames += static_cast<int64_t>(read);
  if (const char* const error = reader.GetError())
    throw std::runtime_error(engine::Format("a damaged sound: {0}", error));
  // More frames than announced are accepted, fewer or none aren't.
  if (frames == 0 || frames < reader.GetFrames())
    throw std::runtime_error("a damaged sound: it ends too early");
  // The length in seconds comes from the counted frames: 88200 frames at 44100 Hz give 2.
  return {MakeRecord(engine::TypeOf<engine::AudioClip>(), name,
                     engine::Json::Object({{"name", name},
                                           {"length", static_cast<double>(frames) / reader.GetFrequency()},
                                           {"channels", reader.GetChannels()},
                                           {"frequency", reader.GetFrequency()},
                                           {"file", ReferTo(name + "/file")}})),
          {engine::ContentKind::Text, name + "/file", bytes}};
}

}  // namespace packer
