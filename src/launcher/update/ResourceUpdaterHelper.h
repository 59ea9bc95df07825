// File operations of the hot update that run outside the main thread.
#pragma once

#include <atomic>
#include <filesystem>
#include <vector>

#include "engine/TypeBuilder.h"
#include "engine/base/Thread.h"
#include "launcher/update/VersionFileList.h"

namespace VTPackSystem {

class ResourceUpdaterHelper {
 public:
  using Files = std::vector<VersionFileInfo>;

  static void Describe(engine::TypeBuilder<ResourceUpdaterHelper>& type);

  // Appends to `versionFileList` the remote files that are missing locally or have another checksum. Skips
  // the files in `archiveFolders`, which are downloaded as one archive.
  static void AnalyzeVersionFileList(Files& versionFileList, const Files& localVersionFileList,
                                     const Files& remoteVersionFileList,
                                     const std::vector<std::string>& archiveFolders);

  // Whether all staged files have the right checksum; they are read by several threads. Deletes wrong files.
  // Files that are too short remain, as their download can continue.
  static bool CheckPatchFilesMD5(const Files& assetList, const std::filesystem::path& staging,
                                 const engine::StopToken& stop = {});

  // Bytes unpacked and length of the archive, for displaying progress.
  static inline std::atomic<int64_t> extractProc{0};
  static inline std::atomic<int64_t> updateZipFileLen{0};
  static inline std::atomic<int64_t> extractProgress{0};  // used only by scripts
};

}  // namespace VTPackSystem
