/*
 * Writes frames to one text file in the persistent data folder and parses them back line by line.
 * Recording stops at the first failed write, while reading is all or nothing.
 */
#include "lockstep/loop/ReplayFile.h"

#include "engine/Folders.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"

namespace battle {
namespace {

std::filesystem::path Path() {
  return engine::Service<engine::Folders>().persistentData / "lockstep_replay.txt";
}

}  // namespace

void ReplayFile::Create() {
  Close();
  inputsLogStream_.clear();
  inputsLogStream_.open(Path(), std::ios::binary | std::ios::trunc);
  if (!inputsLogStream_) engine::Log::Error("Cannot record the battle to {0}", Path().string());
}

void ReplayFile::Append(const LockstepFrame& frame) {
  if (!inputsLogStream_.is_open()) return;
  inputsLogStream_ << frame.ToJson().Write() << '\n' << std::flush;
  // The flush above makes a failed write show here, while its frame is known.
  if (inputsLogStream_) return;
  engine::Log::Error("The recording of the battle ends before frame {0}", frame.frameID);
  Close();
}

std::vector<LockstepFrame> ReplayFile::Read() {
  std::vector<LockstepFrame> frames;
  try {
    const std::string text = engine::ReadFile(Path());
    for (size_t begin = 0; begin < text.size();) {
      // A last line without a line break ends at the end of the text.
      const size_t end = std::min(text.find('\n', begin), text.size());
      frames.emplace_back().FromJson(engine::Json::Parse(std::string_view(text).substr(begin, end - begin)));
      begin = end + 1;
    }
  } catch (const std::exception& error) {
    // The frame is added before its line is parsed, so the size is the failing line's number,
    // counted from 1.
    engine::Log::Error("Cannot replay line {0} of the recorded battle: {1}", frames.size(), error.what());
    frames.clear();
  }
  return frames;
}

}  // namespace battle
