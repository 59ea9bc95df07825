// The file that a battle's frames are recorded to and played from: one frame as JSON in each line.
#pragma once

#include <fstream>

#include "lockstep/loop/LockstepFrame.h"

namespace battle {

class ReplayFile {
 public:
  // Replaces the recording before. When that fails it is logged, and nothing is recorded.
  void Create();
  void Close() { inputsLogStream_.close(); }
  // On disk when it returns, so that a crash keeps all that was received.
  void Append(const LockstepFrame& frame);

  // The frames in their order. A file or line that can't be read is logged, and gives none at all.
  static std::vector<LockstepFrame> Read();

 private:
  std::ofstream inputsLogStream_;
};

}  // namespace battle
