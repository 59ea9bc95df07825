/*
 * Packs assets into the bundle format, reads them back and opens bundle files on a separate
 * thread. An `AssetBundle` reads through a callback and keeps only the index in memory; `Read`
 * fetches a content when asked and compares its checksum. Offsets aren't stored but summed up from
 * the sizes, so index and contents must have the same order. `OpenerThread` queues paths, checks
 * each bundle completely and passes the result on in a `BundleRequest`, whose `done` flag is set
 * last.
 */
#include "VTPackSystem/AssetBundle.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <cstring>
#include <deque>

#include "VTPackSystem/ResourcePathUtil.h"
#include "engine/base/JobThread.h"
#include "engine/base/Json.h"
#include "engine/base/LittleEndian.h"
#include "engine/base/Log.h"

namespace VTPackSystem {
namespace {

using engine::ContentKind;
using engine::Format;
using engine::Json;
using engine::ReadLittleEndian;

constexpr std::string_view kMagic = "VTBundle";
// 16 bytes: 8 of the magic, then two numbers of 4 bytes each.
constexpr size_t kHeader = kMagic.size() + 8;
// Indexed by ContentKind.
constexpr std::array<std::string_view, 4> kKinds{"Template", "Text", "Record", "Scene"};

uint32_t Crc(std::string_view bytes) {
  return static_cast<uint32_t>(
      crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), static_cast<z_size_t>(bytes.size())));
}

void AppendNumber(std::string& out, uint32_t number) {
  // Shifting makes the result independent of the machine's byte order: 0x01020304 becomes 04 03 02
  // 01.
  for (int shift = 0; shift < 32; shift += 8) out += static_cast<char>(number >> shift & 0xff);
}

std::string ReadText(const AssetBundle::ReadAt& file, uint64_t offset, uint64_t size) {
  std::string text(size, '\0');
  file(offset, text);
  return text;
}

class OpenFile {
 public:
  explicit OpenFile(const std::filesystem::path& path) : file_(open(path.c_str(), O_RDONLY | O_CLOEXEC)) {
    // When the constructor throws, the destructor doesn't run, so `close` never gets a negative
    // descriptor.
    if (file_ < 0) Fail(path);
  }
  ~OpenFile() { close(file_); }
  OpenFile(const OpenFile&) = delete;

  uint64_t GetSize(const std::filesystem::path& path) const {
    struct stat about {};
    if (fstat(file_, &about) != 0) Fail(path);
    return static_cast<uint64_t>(about.st_size);
  }
  void ReadAt(uint64_t offset, std::span<char> bytes) const {
    while (!bytes.empty()) {
      // `pread` may deliver less than requested, hence the loop. It doesn't use the shared file
      // position, so reads can't disturb each other. A count of 0 is the end of the file and must
      // throw, or the loop would never finish.
      const ssize_t count = pread(file_, bytes.data(), bytes.size(), static_cast<off_t>(offset));
      if (count < 0 && errno == EINTR) continue;
      if (count < 0) throw BundleError(std::strerror(errno));
      if (count == 0) throw BundleError("it ends too early");
      bytes = bytes.subspan(static_cast<size_t>(count));
      offset += static_cast<uint64_t>(count);
    }
  }

 private:
  [[noreturn]] static void Fail(const std::filesystem::path& path) {
    throw BundleError(Format("The bundle {0} cannot be opened: {1}", path.string(), std::strerror(errno)));
  }
  int file_;
};

// Requires `offset <= end`, otherwise the subtraction below would wrap around. Comparing the size
// with the remaining space also avoids an overflow of `offset + size`. Each accepted entry ends
// within the file, so the condition holds for the next one too.
AssetBundle::Entry ReadEntry(const Json& json, uint64_t offset, uint64_t end) {
  const auto kind = std::ranges::find(kKinds, json[size_t{0}].String());
  const int64_t size = json[2].ToInt64();
  const int64_t crc = json[3].ToInt64();
  if (kind == kKinds.end() || size < 0 || static_cast<uint64_t>(size) > end - offset || crc < 0 ||
      crc > std::numeric_limits<uint32_t>::max())
    throw BundleError("its index is damaged");
  return {static_cast<ContentKind>(kind - kKinds.begin()), json[1].String(), offset,
          static_cast<uint64_t>(size), static_cast<uint32_t>(crc)};
}

}  // namespace

std::string MakeBundle(std::span<const BundleAsset> assets) {
  Json list = Json::Array();
  for (const BundleAsset& asset : assets) {
    list.Elements().Add(Json::Array(
        {kKinds.at(static_cast<size_t>(asset.kind)), asset.name, asset.content.size(), Crc(asset.content)}));
  }
  const std::string index = Json::Object({{"assets", list}}).Write();
  std::string bytes(kMagic);
  AppendNumber(bytes, static_cast<uint32_t>(index.size()));
  AppendNumber(bytes, Crc(index));
  bytes += index;
  // Must follow the order of the index, from which the reader derives the offsets.
  for (const BundleAsset& asset : assets) bytes += asset.content;
  return bytes;
}

AssetBundle::AssetBundle(ReadAt file, uint64_t size, std::string name)
    : file_(std::move(file)), name_(std::move(name)) {
  try {
    // One read gets header and index of most bundles.
    constexpr uint64_t kFirstRead = 1024;
    std::string start = ReadText(file_, 0, std::min(size, kFirstRead));
    if (start.size() < kHeader || !start.starts_with(kMagic)) throw BundleError("it is no bundle");
    const uint32_t indexSize = ReadLittleEndian<uint32_t>(std::string_view(start).substr(kMagic.size()));
    const uint32_t indexCrc = ReadLittleEndian<uint32_t>(std::string_view(start).substr(kMagic.size() + 4));
    // The check above ensures that `size` is at least `kHeader`, so the difference can't wrap
    // around.
    if (indexSize > size - kHeader) throw BundleError("it ends too early");
    // A longer index is read again from the start to get it in one piece. With an index of 1500
    // bytes, 1516 are needed and 1024 were read.
    if (kHeader + indexSize > start.size()) start = ReadText(file_, 0, kHeader + indexSize);
    const std::string_view index = std::string_view(start).substr(kHeader, indexSize);
    if (Crc(index) != indexCrc) throw BundleError("its index is damaged");

    uint64_t offset = kHeader + indexSize;
    const Json list = Json::Parse(index)["assets"];
    for (const Json& entry : list.Elements()) {
      entries_.push_back(ReadEntry(entry, offset, size));
      offset += entries_.back().size;
    }
    // The contents must fill the file exactly: if they begin at byte 100 and have 30 and 20 bytes,
    // the file must have 150.
    if (offset != size) throw BundleError("it is longer than its index says");
  } catch (const std::exception& error) {
    throw DamagedBundle(Format("The bundle {0} cannot be used: {1}", name_, error.what()));
  }
}

std::shared_ptr<AssetBundle> AssetBundle::Open(const std::filesystem::path& path) {
  // The callback shares ownership of the file, so the descriptor is closed when the last copy of
  // the callback is gone.
  const auto file = std::make_shared<OpenFile>(path);
  return std::make_shared<AssetBundle>(
      [file](uint64_t offset, std::span<char> bytes) { file->ReadAt(offset, bytes); }, file->GetSize(path),
      path.string());
}

// Assets of different kinds may have the same name; among equal ones the first wins. The result
// points into this bundle and must not outlive it.
const AssetBundle::Entry* AssetBundle::Find(std::string_view name, ContentKind kind) const {
  const auto found =
      std::ranges::find_if(entries_, [&](const Entry& e) { return e.kind == kind && e.name == name; });
  return found == entries_.end() ? nullptr : &*found;
}

bool AssetBundle::HoldsScenes() const {
  return std::ranges::find(entries_, ContentKind::Scene, &Entry::kind) != entries_.end();
}

std::string AssetBundle::Read(const Entry& entry) const {
  try {
    std::string content = ReadText(file_, entry.offset, entry.size);
    if (Crc(content) != entry.crc) throw BundleError("its content is damaged");
    return content;
  } catch (const std::exception& error) {
    throw DamagedBundle(
        Format("\"{0}\" in the bundle {1} cannot be used: {2}", entry.name, name_, error.what()));
  }
}

// ---- Opening bundles on another thread

namespace {

// The queue is accessed through `thread_.Change` and in `TakeNext`. The request is shared with the
// caller, so either side may drop it first.
class OpenerThread final : public BundleOpener {
 public:
  ~OpenerThread() override {
    // The thread has to end first, so that it takes no more jobs. The remaining requests are then
    // marked as done without a bundle, which wakes those who wait for them.
    thread_.End();
    for (const Job& job : waiting_) End(*job.request);
  }
  std::shared_ptr<BundleRequest> Open(std::string path) override {
    auto request = std::make_shared<BundleRequest>();
    thread_.Change([&] { waiting_.push_back({std::move(path), request}); });
    return request;
  }
  void OpenNext(const BundleRequest& request) override {
    thread_.Change([&] {
      const auto job =
          std::ranges::find_if(waiting_, [&](const Job& each) { return each.request.get() == &request; });
      // Moves the job to the front and keeps the order of the others: A B C D becomes C A B D. A
      // job that was already taken isn't found, and nothing changes.
      if (job != waiting_.end()) std::rotate(waiting_.begin(), job, job + 1);
    });
  }

 private:
  struct Job {
    std::string path;
    std::shared_ptr<BundleRequest> request;
  };

  engine::JobThread::Next TakeNext() {
    if (waiting_.empty()) return {};
    Job job = std::move(waiting_.front());
    waiting_.pop_front();
    return {[job = std::move(job)] { Work(job); }, {}};
  }

  static void Work(const Job& job) {
    BundleRequest& request = *job.request;
    try {
      auto bundle = AssetBundle::Open(job.path);
      const size_t count = bundle->GetEntries().size();
      for (size_t i = 0; i < count; ++i) {
        // The content is dropped; what counts is that a wrong checksum throws here. After the
        // second of four entries, progress is 0.5. An empty bundle skips the loop and thus the
        // division by zero.
        bundle->Read(bundle->GetEntries()[i]);
        request.progress = static_cast<float>(i + 1) / static_cast<float>(count);
      }
      request.bundle = std::move(bundle);
    } catch (const DamagedBundle& error) {
      engine::Log::Error("{0}", error.what());
      ResourcePathUtil::OnDamaged(job.path);
    } catch (const std::exception& error) {
      engine::Log::Error("{0}", error.what());
    }
    End(request);
  }

  static void End(BundleRequest& request) {
    request.progress = 1;
    // Set after `bundle`, as other threads read that once they see `done`, and before the
    // notification, or a woken thread would go on waiting.
    request.done = true;
    request.done.notify_all();
  }

  std::deque<Job> waiting_;
  engine::JobThread thread_{[this] { return TakeNext(); }};  // last member: uses the others from the start
};

}  // namespace

std::unique_ptr<BundleOpener> BundleOpener::Make() {
  return std::make_unique<OpenerThread>();
}

}  // namespace VTPackSystem
