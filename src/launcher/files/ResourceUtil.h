// Addresses, sizes for people, and compressed files.
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "launcher/files/ZipHelper.h"

namespace VTPackSystem::ResourceUtil {

using Path = std::filesystem::path;

// Parts joined by single slashes.
std::string CombineUrl(std::initializer_list<std::string_view> urls);
// "1.50KB"
std::string HumanReadableFilesize(double size);

inline bool UnzipFile(const Path& inFile, const Path& outPath, ZipHelper::Counter* proc = nullptr) {
  return ZipHelper::UnZip(inFile, outPath, {}, proc);
}
inline std::string Entry2Buffer(const Path& zipArchive, const std::string& entry) {
  return ZipHelper::Entry2Buffer(zipArchive, entry);
}
inline bool ZipFolder(const Path& sourceDir, const Path& outFile) {
  return ZipHelper::ZipDirectory(sourceDir, outFile, false);
}
void ZipFile(const Path& inFile, const Path& outFile);
// By the machine's 7z program; waits for its end.
void SevenZipFolder(const Path& sourceDir, const Path& outFile);

// The classic .lzma form: 5 bytes of properties, the length in 8 bytes, the stream.
void CompressFileLZMA(const Path& inFile, const Path& outFile);
void DecompressFileLZMA(const Path& inFile, const Path& outFile);

}  // namespace VTPackSystem::ResourceUtil
