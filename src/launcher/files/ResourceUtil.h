// URLs, readable file sizes, and compressed files.
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "launcher/files/ZipHelper.h"

namespace VTPackSystem::ResourceUtil {

using Path = std::filesystem::path;

// Joins the parts by single slashes.
std::string CombineUrl(std::initializer_list<std::string_view> urls);
// Returns a text such as "1.50KB" for a size in bytes.
std::string HumanReadableFilesize(double size);

void ZipFile(const Path& inFile, const Path& outFile);

// ---- Nothing in the program calls these.
inline bool UnzipFile(const Path& inFile, const Path& outPath, ZipHelper::Counter* proc = nullptr) {
  return ZipHelper::UnZip(inFile, outPath, {}, proc);
}
inline std::string Entry2Buffer(const Path& zipArchive, const std::string& entry) {
  return ZipHelper::Entry2Buffer(zipArchive, entry);
}
inline bool ZipFolder(const Path& sourceDir, const Path& outFile) {
  return ZipHelper::ZipDirectory(sourceDir, outFile, false);
}
// Runs the installed 7z program and waits for it.
void SevenZipFolder(const Path& sourceDir, const Path& outFile);
// The .lzma format: 5 bytes of properties, 8 bytes of length, then the compressed data.
void CompressFileLZMA(const Path& inFile, const Path& outFile);
void DecompressFileLZMA(const Path& inFile, const Path& outFile);

}  // namespace VTPackSystem::ResourceUtil
