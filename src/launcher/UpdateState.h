// State of the launcher. Names of the values are also keys of the texts that the launcher displays.
#pragma once

#include "engine/SpelledNames.h"

namespace launcher {

enum class UpdateState : int32_t {
  Check = 0,
  CheckVersionOK = 1,
  CheckVersionFailed = 2,
  Prepare = 3,
  Downloading = 4,
  Completed = 5,
  CheckFileSum = 6,
  CheckSumFailed = 7,
  UnzipUpdateZip = 8,
  Timeout = 9,
  HasNewMainVersion = 10,
  CheckVersion = 11,
  ForceUpdate = 12,
};

inline std::string NameOf(UpdateState state) {
  return engine::NameOf(state);
}

}  // namespace launcher
