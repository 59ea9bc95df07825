// An open bundle file. It holds texts, templates, records and scenes by name:
//
//   "VTBundle"  size and CRC-32 of the index, each 4 bytes, low byte first
//   index       JSON: {"assets": [["Template", "Big Boss", size, CRC-32], ...]}
//   contents    one after another, in the order of the index, to the end of the file
#pragma once

#include <atomic>
#include <filesystem>

#include "engine/Content.h"

namespace VTPackSystem {

// A file that cannot be used, and why.
class BundleError : public engine::FileError {
 public:
  using FileError::FileError;
};

struct BundleAsset {
  engine::ContentKind kind;
  std::string name;
  std::string content;
};
// The same assets give the same bytes.
std::string MakeBundle(std::span<const BundleAsset> assets);

class AssetBundle {
 public:
  struct Entry {
    engine::ContentKind kind;
    std::string name;
    uint64_t offset;
    uint64_t size;
    uint32_t crc;
  };

  // Fills `bytes` from that place of the file, or throws.
  using ReadAt = std::function<void(uint64_t offset, std::span<char> bytes)>;

  // Reads the index; `name` stands in errors.
  AssetBundle(ReadAt file, uint64_t size, std::string name);
  static std::shared_ptr<AssetBundle> Open(const std::filesystem::path& path);

  const std::string& GetName() const { return name_; }
  // In the order they were packed. The first is the main asset.
  const std::vector<Entry>& GetEntries() const { return entries_; }
  const Entry* Find(std::string_view name, engine::ContentKind kind) const;
  bool HoldsScenes() const;

  // A damaged content is an error.
  std::string Read(const Entry& entry) const;

 private:
  ReadAt file_;
  std::string name_;
  std::vector<Entry> entries_;
};

// An opening that another thread works on. The bundle is there once `done` is true, or none when the file
// cannot be used; that was logged then.
struct BundleRequest {
  std::atomic<bool> done = false;
  std::atomic<float> progress = 0;
  std::shared_ptr<AssetBundle> bundle;
};

// Opens bundles beside the main thread, one after another, and reads each through, so that damage shows
// before anybody uses it and its content is in memory when the main thread asks for it.
class BundleOpener {
 public:
  static std::unique_ptr<BundleOpener> Make();
  virtual ~BundleOpener() = default;
  virtual std::shared_ptr<BundleRequest> Open(std::string path) = 0;
};

}  // namespace VTPackSystem
