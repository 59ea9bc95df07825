// Zip archives: unpacks the hot update's, reads single entries, and packs files for the content tools.
// An empty password is none.
#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <stop_token>
#include <string>

namespace ZipHelper {

using Path = std::filesystem::path;

// Bytes written so far, for a display on another thread.
using Counter = std::atomic<int64_t>;

// Unpacks all entries; existing files are replaced, entries that would lead out of the folder left out. False
// without an archive and when a file cannot be written, which is logged. A damaged archive throws, and so
// does one that grows beyond what it announces or beyond all measure.
bool UnZip(const Path& fileToUnZip, const Path& zipedFolder, const std::string& password = {},
           Counter* proc = nullptr, const std::stop_token& stop = {});

// None when there is no such archive or entry, or when it cannot be read, which is logged.
std::optional<std::string> FindEntry(const Path& zipArchive, const std::string& entry,
                                     const std::string& password = {});
// Empty in those cases.
inline std::string Entry2Buffer(const Path& zipArchive, const std::string& entry,
                                const std::string& password = {}) {
  return FindEntry(zipArchive, entry, password).value_or("");
}

// With `includeRoot` names begin with the folder's own. The archive may lie in the folder: it leaves itself
// out. False without such a folder.
bool ZipDirectory(const Path& fileToZip, const Path& zipedFile, bool includeRoot,
                  const std::string& password = {});
bool ZipFile(const Path& fileToZip, const Path& zipedFile, const std::string& password = {});

}  // namespace ZipHelper
