/*
 * Joins URLs, formats file sizes, and creates archives through `ZipHelper` or the external 7z
 * program.
 */
#include "launcher/files/ResourceUtil.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <filesystem>

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "launcher/files/FilePathUtil.h"

namespace VTPackSystem::ResourceUtil {

std::string CombineUrl(std::initializer_list<std::string_view> urls) {
  std::string url;
  for (std::string_view part : urls) {
    // Slashes are stripped from both ends of a part, but kept inside it: "cdn/", "/a/b/" and "c"
    // give "cdn/a/b/c". A last part of "/" leaves one slash at the end.
    if (!url.empty() && !part.empty()) url += '/';
    const size_t begin = part.find_first_not_of('/');
    if (begin == part.npos) continue;
    url += part.substr(begin, part.find_last_not_of('/') + 1 - begin);
  }
  return url;
}

std::string HumanReadableFilesize(double size) {
  constexpr std::array kUnits = {"B", "KB", "MB", "GB", "TB", "PB"};
  size_t unit = 0;
  // 1572864 is divided twice and gives "1.50MB". Stops at the last unit, so larger sizes just get
  // more digits.
  for (; size >= 1024 && unit + 1 < kUnits.size(); ++unit) size /= 1024;
  return engine::Format("{0:F2}{1}", size, kUnits[unit]);
}

void ZipFile(const Path& inFile, const Path& outFile) {
  FilePathUtil::DeleteFile(outFile);
  ZipHelper::ZipFile(inFile, outFile);
}

void SevenZipFolder(const Path& sourceDir, const Path& outFile) {
  // Absolute paths can't be mistaken for options.
  std::array<std::string, 4> words = {"7z", "a", std::filesystem::absolute(outFile).string(),
                                      std::filesystem::absolute(sourceDir).string()};
  engine::Log::Info("{0} {1} {2} {3}", words[0], words[1], words[2], words[3]);
  // One element more than `words`: the last pointer stays null, which marks the end of the
  // arguments. The pointers refer to the texts in `words`, which must outlive the start of the
  // process.
  std::array<char*, 5> arguments{};
  std::ranges::transform(words, arguments.begin(), [](std::string& word) { return word.data(); });
  pid_t process = 0;
  // No shell is involved, so spaces in paths need no quotes. The error is the return value, not
  // `errno`.
  if (const int error = posix_spawnp(&process, "7z", nullptr, nullptr, arguments.data(), environ))
    throw std::system_error(error, std::generic_category(), "Could not start 7z");
  int status = 0;
  waitpid(process, &status, 0);
}

}  // namespace VTPackSystem::ResourceUtil
