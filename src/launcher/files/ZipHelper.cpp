/*
 * Unpacks, searches and writes zip archives with libzip. Unpacking first adds up the declared
 * sizes, then creates the folders and a list with one entry per target file, and finally lets
 * several threads copy entries from a `Reader` to an `Output`. `Reader` holds each entry to its
 * declared size, so the sum checked at the start also bounds what is really written. Packing
 * collects entries in a `Writer`; the archive reaches the disk only in `Finish`.
 */
#include "launcher/files/ZipHelper.h"

#include <fcntl.h>
#include <unistd.h>
#include <zip.h>

#include <algorithm>
#include <cerrno>
#include <ctime>
#include <map>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <system_error>
#include <vector>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "launcher/files/FilePathUtil.h"
#include "launcher/files/ForEachInParallel.h"
#include "launcher/files/RelativeName.h"

namespace ZipHelper {
namespace {

// Protects against archives made to fill the disk: real content grows at most fivefold when unpacked.
constexpr uint64_t kMostGrowth = 100;
// Lower bound of the limit, for small archives: one of 1000 bytes may unpack to 64 MB instead of
// 100000 bytes.
constexpr uint64_t kAlwaysAllowed = uint64_t{64} << 20;
// Limit for `FindEntry`, which keeps the whole entry in memory.
constexpr uint64_t kLargestBuffer = uint64_t{64} << 20;
constexpr size_t kBlock = size_t{256} << 10;

[[noreturn]] void Fail(const Path& archive, const std::string& cause) {
  throw std::runtime_error(archive.string() + ": " + cause);
}

// For errors of `zip_open`, which leaves no archive to ask for a text. The text is copied before
// `zip_error_fini` releases the error.
std::string TextOf(int code) {
  zip_error_t error;
  zip_error_init_with_code(&error, code);
  std::string text = zip_error_strerror(&error);
  zip_error_fini(&error);
  return text;
}

// Closes libzip's handles. `zip_discard` drops pending changes, so a `Writer` that is destroyed
// before `Finish` succeeds writes no archive.
struct Discard {
  void operator()(zip_t* archive) const { zip_discard(archive); }
  void operator()(zip_file_t* entry) const { zip_fclose(entry); }
};

// An archive opened for reading, together with the block that `Read` fills. Because both are
// shared by all calls, an object may serve only one thread at a time.
class Reader {
 public:
  Reader(const Path& archive, const std::string& password) : path_(archive) {
    int error = 0;
    archive_.reset(zip_open(archive.c_str(), ZIP_RDONLY, &error));
    if (!archive_) Fail(path_, TextOf(error));
    if (!password.empty()) zip_set_default_password(archive_.get(), password.c_str());
  }

  uint64_t Count() const { return static_cast<uint64_t>(zip_get_num_entries(archive_.get(), 0)); }
  std::string Name(uint64_t index) const {
    // An unreadable name becomes empty, which `RelativeName` rejects, so that `PrepareTargets`
    // skips the entry.
    const char* const name = zip_get_name(archive_.get(), index, ZIP_FL_ENC_GUESS);
    return name ? name : "";
  }
  uint64_t Size(uint64_t index) const {
    zip_stat_t facts;
    // The size counts only if libzip marks it as valid; otherwise `facts.size` has no meaning.
    if (zip_stat_index(archive_.get(), index, 0, &facts) != 0 || !(facts.valid & ZIP_STAT_SIZE))
      Fail(path_, "the size of " + Name(index) + " is missing");
    return facts.size;
  }

  // Passes the entry's data to `take` in blocks, never more than its declared size.
  template <class F>
  void Read(uint64_t index, F&& take) {
    const std::unique_ptr<zip_file_t, Discard> entry(zip_fopen_index(archive_.get(), index, 0));
    if (!entry) Fail(path_, zip_strerror(archive_.get()));
    uint64_t left = Size(index);
    while (true) {
      const zip_int64_t size = zip_fread(entry.get(), buffer_.data(), buffer_.size());
      if (size < 0) Fail(path_, Name(index) + ": " + zip_error_strerror(zip_file_get_error(entry.get())));
      if (size == 0) break;
      // Compared before the subtraction, as `left` is unsigned and would wrap around. It also
      // comes before `take`, so excess data never reaches the caller.
      if (static_cast<uint64_t>(size) > left) Fail(path_, Name(index) + " is larger than announced");
      left -= static_cast<uint64_t>(size);
      // The view points into `buffer_` and is valid only during this call; the next block
      // overwrites it.
      take(std::string_view(buffer_.data(), static_cast<size_t>(size)));
    }
    if (left > 0) Fail(path_, Name(index) + " is cut short");
  }

 private:
  const Path path_;
  std::unique_ptr<zip_t, Discard> archive_;
  std::vector<char> buffer_ = std::vector<char>(kBlock);
};

// A file being written, replacing any earlier content. It owns the descriptor and can't be copied,
// as two copies would close it twice.
class Output {
 public:
  explicit Output(const Path& path)
      : path_(path), file_(open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600)) {
    // An exception from the constructor skips the destructor, so the invalid descriptor isn't
    // closed.
    if (file_ < 0) FailToWrite();
  }
  ~Output() { close(file_); }
  Output(const Output&) = delete;

  void Write(std::string_view bytes) {
    while (!bytes.empty()) {
      // `write` may accept only part of the bytes, so the loop goes on with the rest.
      const ssize_t size = write(file_, bytes.data(), bytes.size());
      if (size < 0 && errno == EINTR) continue;
      if (size < 0) FailToWrite();
      bytes.remove_prefix(static_cast<size_t>(size));
    }
  }

 private:
  [[noreturn]] void FailToWrite() const {
    throw std::system_error(errno, std::generic_category(), "Could not write " + path_.string());
  }
  const Path path_;
  const int file_;
};

void CheckGrowth(const Path& archive, const Reader& reader) {
  const uint64_t limit = std::max(kAlwaysAllowed, std::filesystem::file_size(archive) * kMostGrowth);
  uint64_t total = 0;
  for (uint64_t i = 0; i < reader.Count(); ++i) {
    const uint64_t size = reader.Size(i);
    // `total` never exceeds `limit`, so the subtraction can't wrap around, whereas `total + size`
    // could overflow with a huge declared size.
    if (size > limit - total) Fail(archive, "it would unpack to more than a hundred times its size");
    total += size;
  }
}

struct UnzipTarget {
  Path target;
  uint64_t index;
};

// Creates all folders of the archive below `root` and returns where to write each file. If several entries
// have the same name, only the last one is written.
std::vector<UnzipTarget> PrepareTargets(const Reader& reader, const Path& root) {
  // One index per target keeps two threads from writing the same file. The names are normalized
  // before, so "a.txt" and "x/../a.txt" also share one key, and the later index wins.
  std::map<Path, uint64_t> files;
  std::filesystem::create_directories(root);
  for (uint64_t i = 0; i < reader.Count(); ++i) {
    const std::string name = reader.Name(i);
    const Path relative = launcher::RelativeName(name);
    if (relative.empty()) continue;
    const bool folder = name.ends_with('/') || name.ends_with('\\');
    // "a/b/" creates "a/b", while "a/b.txt" creates just "a". This has to be finished before the
    // threads start, as `Output` creates no folders.
    std::filesystem::create_directories(root / (folder ? relative : relative.parent_path()));
    if (!folder) files.insert_or_assign(root / relative, i);
  }
  std::vector<UnzipTarget> wanted;
  for (const auto& [target, index] : files) wanted.push_back({target, index});
  return wanted;
}

// Builds a new archive. `Add` only registers a file; libzip reads and compresses it when `Finish`
// closes the archive, so the source files must stay in place until then.
class Writer {
 public:
  Writer(const Path& target, std::string password, EntryTimes times)
      : target_(target), password_(std::move(password)), times_(times) {
    int error = 0;
    archive_.reset(zip_open(target.c_str(), ZIP_CREATE | ZIP_TRUNCATE, &error));
    if (!archive_) Fail(target_, TextOf(error));
  }

  void Add(const std::string& name, const Path& file) {
    zip_t* const archive = archive_.get();
    // The range from 0 with length -1 means the whole file.
    zip_source_t* const source = zip_source_file(archive, file.c_str(), 0, -1);
    if (!source) Fail(file, zip_strerror(archive));
    const zip_int64_t index =
        zip_file_add(archive, name.c_str(), source, ZIP_FL_ENC_UTF_8 | ZIP_FL_OVERWRITE);
    if (index < 0) {
      // The archive takes over the source only if adding succeeds; after a failure it is still
      // ours to free.
      zip_source_free(source);
      Fail(file, zip_strerror(archive));
    }
    const auto entry = static_cast<zip_uint64_t>(index);
    // Each step runs only if those before it succeeded, so the message below belongs to the first
    // failure.
    bool done = zip_set_file_compression(archive, entry, ZIP_CM_DEFLATE, 9) == 0 && SetTime(entry);
    if (!password_.empty())
      done = done && zip_file_set_encryption(archive, entry, ZIP_EM_TRAD_PKWARE, password_.c_str()) == 0;
    if (!done) Fail(file, zip_strerror(archive));
  }

  void Finish() {
    // libzip writes no file for an archive without entries, so write the end record of an empty archive.
    if (zip_get_num_entries(archive_.get(), 0) == 0) {
      // Gives up the libzip handle first, then writes the 22 bytes directly: 4 of signature and 18
      // zeros.
      archive_.reset();
      return engine::WriteFile(target_, std::string("PK\5\6") + std::string(18, '\0'));
    }
    if (zip_close(archive_.get()) != 0) Fail(target_, zip_strerror(archive_.get()));
    // A successful `zip_close` has already freed the handle, so `archive_` must let go of it
    // without discarding. After a failure the handle is still valid: it supplies the error text
    // and is then discarded.
    static_cast<void>(archive_.release());
  }

 private:
  bool SetTime(zip_uint64_t entry) const {
    zip_t* const archive = archive_.get();
    if (times_ == EntryTimes::Present) return zip_file_set_mtime(archive, entry, std::time(nullptr), 0) == 0;
    // The day is in the lowest 5 bits, the month in the next 4, and the years since 1980 above
    // them.
    constexpr zip_uint16_t kFirstDay = (1 << 5) | 1;  // January 1, 1980
    // Otherwise the archive would contain the permissions of the files.
    constexpr zip_uint32_t kPermissions = uint32_t{0100644} << 16;
    return zip_file_set_dostime(archive, entry, 0, kFirstDay, 0) == 0 &&
           zip_file_set_external_attributes(archive, entry, 0, ZIP_OPSYS_UNIX, kPermissions) == 0;
  }

  const Path target_;
  const std::string password_;
  const EntryTimes times_;
  std::unique_ptr<zip_t, Discard> archive_;
};

}  // namespace

bool UnZip(const Path& fileToUnZip, const Path& zippedFolder, const std::string& password, Counter* proc,
           const engine::StopToken& stop) {
  if (!std::filesystem::is_regular_file(fileToUnZip)) return false;
  Reader directory(fileToUnZip, password);
  // Runs before anything is created, so an archive that is refused leaves no files or folders
  // behind.
  CheckGrowth(fileToUnZip, directory);
  try {
    const std::vector<UnzipTarget> files = PrepareTargets(directory, zippedFolder);
    // Each thread needs its own Reader; `readers` keeps those that are free.
    std::mutex mutex;
    // A task takes a free `Reader` or opens another, and returns it at the end. So there are never
    // more than threads, however many files the archive has.
    std::vector<std::unique_ptr<Reader>> readers;
    launcher::ForEachInParallel(files.size(), [&](size_t i) {
      std::unique_ptr<Reader> reader;
      {
        const std::scoped_lock lock(mutex);
        if (!readers.empty()) {
          reader = std::move(readers.back());
          readers.pop_back();
        }
      }
      // Opened outside the lock, so that the other threads needn't wait for it.
      if (!reader) reader = std::make_unique<Reader>(fileToUnZip, password);
      Output output(files[i].target);
      reader->Read(files[i].index, [&](std::string_view bytes) {
        // Checked for each block, so that large files can be interrupted too. This exception isn't
        // a `system_error`; it passes the handler below and reaches the caller.
        if (stop.IsStopRequested()) throw std::runtime_error("stopped");
        output.Write(bytes);
        if (proc) *proc += static_cast<int64_t>(bytes.size());
      });
      const std::scoped_lock lock(mutex);
      readers.push_back(std::move(reader));
    });
    return true;
  } catch (const std::system_error& error) {
    // Receives failures of `Output` and of creating folders, as `filesystem_error` is a
    // `system_error`. Errors from `Fail` are plain `runtime_error` and go on to the caller. Files
    // unpacked so far remain.
    engine::Log::Error("{0} could not be unpacked: {1}", fileToUnZip.string(), error.what());
    return false;
  }
}

std::optional<std::string> FindEntry(const Path& zipArchive, const std::string& entry,
                                     const std::string& password) {
  if (!std::filesystem::is_regular_file(zipArchive)) return {};
  try {
    Reader reader(zipArchive, password);
    for (uint64_t i = 0; i < reader.Count(); ++i) {
      // Compares the name exactly as stored, without normalizing it. Among entries with the same
      // name the first one is returned, whereas `UnZip` keeps the last.
      if (reader.Name(i) != entry) continue;
      std::string data;
      reader.Read(i, [&](std::string_view bytes) {
        // Checked before appending, so `data` never grows beyond the limit. The exception is
        // caught below and ends in nullopt.
        if (data.size() + bytes.size() > kLargestBuffer) throw std::length_error(entry + " is too large");
        data += bytes;
      });
      return data;
    }
  } catch (const std::exception& error) {
    engine::Log::Error("Entry2Buffer Get Error: {0}", error.what());
  }
  return {};
}

bool ZipDirectory(const Path& fileToZip, const Path& zippedFile, bool includeRoot,
                  const std::string& password, EntryTimes times) {
  if (!std::filesystem::is_directory(fileToZip)) return false;
  // Appending "" adds a slash at the end, which `parent_path` removes again. So "data", "data/"
  // and "data/." all lead to ".../data", and `filename` below yields "data" rather than an empty
  // name.
  const Path folder = std::filesystem::absolute(fileToZip / "").lexically_normal().parent_path();
  const Path root = includeRoot ? folder.filename() : Path();
  const std::string ownName = zippedFile.filename().string();
  Writer writer(zippedFile, password, times);
  for (const std::string& file : FilePathUtil::GetFileList(folder, {ownName}))
    writer.Add((root / Path(file).lexically_relative(folder)).generic_string(), file);
  writer.Finish();
  return true;
}

// Unlike `ZipDirectory`, which passes exceptions on, this logs them and returns false. The entry
// gets the bare file name without its folders.
bool ZipFile(const Path& fileToZip, const Path& zippedFile, const std::string& password, EntryTimes times) {
  if (!std::filesystem::is_regular_file(fileToZip)) return false;
  try {
    Writer writer(zippedFile, password, times);
    writer.Add(fileToZip.filename().string(), fileToZip);
    writer.Finish();
    return true;
  } catch (const std::exception& error) {
    engine::Log::Error("{0}", error.what());
    return false;
  }
}

}  // namespace ZipHelper
