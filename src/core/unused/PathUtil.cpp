/*
 * Collects the regular files of a folder, or takes a single path as it is, then sorts the list and
 * calls back for those with a matching extension. The list is complete before the first callback,
 * so a callback may add or delete files without disturbing the iteration.
 */
#include "core/unused/PathUtil.h"

#include <algorithm>
#include <filesystem>
#include <vector>

#include "engine/base/Split.h"

namespace core {
namespace {

bool EndsWith(const std::string& path, const std::string& extension) {
  if (path.size() < extension.size()) return false;
  // Compares the last characters of the path, as many as the extension has; the size check above
  // keeps the start iterator inside the string.
  return std::equal(extension.begin(), extension.end(),
                    path.end() - static_cast<std::ptrdiff_t>(extension.size()),
                    [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); });
}

template <class Iterator>
void List(const std::string& path, std::vector<std::string>& files) {
  for (const auto& entry : Iterator(path)) {
    if (entry.is_regular_file()) files.push_back(entry.path().string());
  }
}

}  // namespace

void PathUtil::Walk(const std::string& path, const std::string& exts,
                    const std::function<void(const std::string&)>& callback, bool isAllDirectories) {
  if (!callback) return;
  const bool all = exts.empty() || exts == "*" || exts == "*.*";
  std::string endings = all ? "" : exts;
  // Turns "*.png|*.jpg" into ".png|.jpg", which are plain endings for EndsWith.
  std::erase(endings, '*');
  const std::vector<std::string> extensions = engine::Split(endings, '|');
  std::vector<std::string> files;
  // Also false for a path that doesn't exist, which is then treated like a single file.
  const bool folder = std::filesystem::is_directory(path);
  if (!folder) {
    files.push_back(path);
  } else if (isAllDirectories) {
    List<std::filesystem::recursive_directory_iterator>(path, files);
  } else {
    List<std::filesystem::directory_iterator>(path, files);
  }
  // Directory iterators give no particular order.
  std::sort(files.begin(), files.end());
  for (const std::string& file : files) {
    // With ".png|.PNG" the file a.png counts 2 matches; inside a folder they are reduced to one
    // callback.
    auto matches = std::count_if(extensions.begin(), extensions.end(),
                                 [&](const auto& ext) { return EndsWith(file, ext); });
    // If `path` is a file, the callback runs once for each extension that matches.
    if (folder) matches = std::min<std::ptrdiff_t>(matches, 1);
    for (; matches > 0; --matches) callback(file);
  }
}

}  // namespace core
