// The parts of the hot update that work on files alone, off the main thread.
#pragma once

#include <atomic>
#include <filesystem>
#include <stop_token>
#include <vector>

#include "engine/TypeBuilder.h"
#include "launcher/update/VersionFileList.h"

namespace VTPackSystem {

class ResourceUpdaterHelper {
 public:
  using Files = std::vector<VersionFileInfo>;

  static void Describe(engine::TypeBuilder<ResourceUpdaterHelper>& type);

  // Adds what the remote list has anew or with another checksum. Folders that come in the update's archive
  // are left out of a minimal package.
  static void AnalyzeVersionFileList(Files& versionFileList, const Files& localVersionFileList,
                                     const Files& remoteVersionFileList);

  // Whether every staged file has its checksum, each being read by one of several threads. Deletes those that
  // are wrong; what is only cut short stays and is fetched on later.
  static bool CheckPatchFilesMD5(const Files& assetList, const std::filesystem::path& staging,
                                 const std::stop_token& stop = {});

  // How far the archive is unpacked, for a display.
  static inline std::atomic<int64_t> extractProc{0};
  static inline std::atomic<int64_t> updateZipFileLen{0};
};

}  // namespace VTPackSystem
