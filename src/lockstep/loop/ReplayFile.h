// The file to which a battle's frames are recorded, and from which they are replayed: one JSON frame a line.
#pragma once

#include <fstream>

#include "lockstep/loop/LockstepFrame.h"

namespace battle {

class ReplayFile {
 public:
  // Replaces the last recording. On failure logs an error, and `Append` does nothing.
  void Create();
  void Close() { inputsLogStream_.close(); }
  // Flushes each frame, so that a crash loses none.
  void Append(const LockstepFrame& frame);

  // Frames in the order of recording. Logs an error and returns none when a line can't be read.
  static std::vector<LockstepFrame> Read();

 private:
  std::ofstream inputsLogStream_;
};

}  // namespace battle
