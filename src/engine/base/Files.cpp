/*
 * Reads and writes whole files, reporting failures as exceptions built from errno. WriteFile fills
 * a temporary file beside the target, forces it to disk and only then renames it over the target.
 */
#include "engine/base/Files.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <system_error>

namespace engine {
namespace {

[[noreturn]] void Fail(const char* what, const std::filesystem::path& path) {
  throw std::system_error(errno, std::generic_category(), what + path.string());
}

void WriteAll(int file, std::string_view content, const std::filesystem::path& path) {
  while (!content.empty()) {
    const ssize_t written = write(file, content.data(), content.size());
    // A signal may interrupt the call before a byte is written; that calls for a retry, not an
    // error.
    if (written < 0 && errno == EINTR) continue;
    if (written < 0) Fail("Could not write ", path);
    content.remove_prefix(static_cast<size_t>(written));
  }
  // Without this, a crash after the rename could leave the new name on incomplete content.
  if (fsync(file) != 0) Fail("Could not write ", path);
}

}  // namespace

std::string ReadFile(const std::filesystem::path& path) {
  std::string content;
  errno = 0;
  // An ifstream also opens a folder, but can't read from it.
  std::ifstream file(path, std::ios::binary | std::ios::ate);
  // The file was opened at its end, so the position is the size.
  const std::streamoff size = file ? static_cast<std::streamoff>(file.tellg()) : -1;
  if (size < 0 || std::filesystem::is_directory(path)) {
    if (errno == 0) errno = EISDIR;
    Fail("Could not read ", path);
  }
  content.resize(static_cast<size_t>(size));
  file.seekg(0);
  if (!file.read(content.data(), size)) Fail("Could not read ", path);
  return content;
}

void WriteFile(const std::filesystem::path& path, std::string_view content) {
  if (path.has_parent_path()) std::filesystem::create_directories(path.parent_path());
  // In the same folder, because rename can't move a file to another file system.
  std::string temporary = path.string() + ".XXXXXX";
  const int file = mkstemp(temporary.data());
  if (file < 0) Fail("Could not create ", path);
  try {
    WriteAll(file, content, path);
  } catch (...) {
    close(file);
    unlink(temporary.c_str());
    throw;
  }
  if (close(file) != 0 || std::rename(temporary.c_str(), path.c_str()) != 0) {
    // Keep the cause, as unlink may overwrite errno before Fail reads it.
    const int error = errno;
    unlink(temporary.c_str());
    errno = error;
    Fail("Could not write ", path);
  }
}

}  // namespace engine
