// Zip archives: unpacks the archive of the hot update, reads single entries, and packs files for the content
// tools. An empty password means no encryption.
#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <stop_token>
#include <string>

namespace ZipHelper {

using Path = std::filesystem::path;

// Bytes written so far; another thread may display them.
using Counter = std::atomic<int64_t>;

// Unpacks all entries and replaces existing files. Skips entries that would leave the folder. False when the
// archive is missing or a file can't be written, which is logged. Throws for a damaged archive and for one
// that unpacks to more than it declares or than any real content.
bool UnZip(const Path& fileToUnZip, const Path& zippedFolder, const std::string& password = {},
           Counter* proc = nullptr, const std::stop_token& stop = {});

// Nullopt when archive or entry is missing, or unreadable, which is logged.
std::optional<std::string> FindEntry(const Path& zipArchive, const std::string& entry,
                                     const std::string& password = {});
// Like FindEntry, but returns an empty text instead of nullopt.
inline std::string Entry2Buffer(const Path& zipArchive, const std::string& entry,
                                const std::string& password = {}) {
  return FindEntry(zipArchive, entry, password).value_or("");
}

// With `includeRoot` entry names begin with the folder's name. The archive may be inside the folder and skips
// itself. False without such a folder.
bool ZipDirectory(const Path& fileToZip, const Path& zippedFile, bool includeRoot,
                  const std::string& password = {});
bool ZipFile(const Path& fileToZip, const Path& zippedFile, const std::string& password = {});

}  // namespace ZipHelper
