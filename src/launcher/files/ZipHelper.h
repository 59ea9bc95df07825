// Zip archives: unpacks the archive of the hot update, reads single entries, and packs files for the content
// tools. An empty password means no encryption.
#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

#include "engine/base/Thread.h"

namespace ZipHelper {

using Path = std::filesystem::path;

// Counts the bytes written so far. Atomic, so that another thread can display the progress.
using Counter = std::atomic<int64_t>;

// Unpacks all entries and replaces existing files. Skips entries whose path leads out of the folder. Returns
// false when the archive is missing, or when a file can't be written, which is logged. Throws when the
// archive is damaged, and when its content is too large to be genuine.
bool UnZip(const Path& fileToUnZip, const Path& zippedFolder, const std::string& password = {},
           Counter* proc = nullptr, const engine::StopToken& stop = {});

// Returns the content of one entry. Nullopt when the archive or the entry is missing, or when reading fails,
// which is logged.
std::optional<std::string> FindEntry(const Path& zipArchive, const std::string& entry,
                                     const std::string& password = {});
// Like FindEntry, but returns an empty text instead of nullopt.
inline std::string Entry2Buffer(const Path& zipArchive, const std::string& entry,
                                const std::string& password = {}) {
  return FindEntry(zipArchive, entry, password).value_or("");
}

// Times of the entries. With `Same`, equal files produce equal archives.
enum class EntryTimes { Present, Same };

// Packs all files below a folder; returns false when the folder is missing. With `includeRoot` the names of
// entries begin with the folder's name. `zippedFile` may be inside the folder; it isn't packed itself.
bool ZipDirectory(const Path& fileToZip, const Path& zippedFile, bool includeRoot,
                  const std::string& password = {}, EntryTimes times = EntryTimes::Present);
bool ZipFile(const Path& fileToZip, const Path& zippedFile, const std::string& password = {},
             EntryTimes times = EntryTimes::Present);

}  // namespace ZipHelper
