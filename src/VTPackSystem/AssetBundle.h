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

// Thrown for a bundle that can't be read; the message says why.
class BundleError : public engine::FileError {
 public:
  using FileError::FileError;
};

// Thrown for a bundle that can be opened, but holds other bytes than were packed.
class DamagedBundle final : public BundleError {
 public:
  using BundleError::BundleError;
};

struct BundleAsset {
  engine::ContentKind kind;
  std::string name;
  std::string content;
};
// Deterministic: equal assets give equal bytes.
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

  // Reads `bytes.size()` bytes at `offset` into `bytes`, or throws.
  using ReadAt = std::function<void(uint64_t offset, std::span<char> bytes)>;

  // Reads the index; throws DamagedBundle if that fails. `name` appears in error messages.
  AssetBundle(ReadAt file, uint64_t size, std::string name);
  static std::shared_ptr<AssetBundle> Open(const std::filesystem::path& path);

  const std::string& GetName() const { return name_; }
  // The assets in the order in which they were packed. The first one is the main asset.
  const std::vector<Entry>& GetEntries() const { return entries_; }
  const Entry* Find(std::string_view name, engine::ContentKind kind) const;
  bool HoldsScenes() const;

  // Throws DamagedBundle if the content can't be read whole.
  std::string Read(const Entry& entry) const;

 private:
  ReadAt file_;
  std::string name_;
  std::vector<Entry> entries_;
};

// A bundle that another thread opens. When `done` is true, `bundle` is set, or null after a logged error.
struct BundleRequest {
  std::atomic<bool> done = false;
  std::atomic<float> progress = 0;
  std::shared_ptr<AssetBundle> bundle;
};

// Opens bundles one after another on another thread. Reads each one completely: damage is found before use,
// and the main thread then reads from memory. Destroying it ends the requests that still wait, without a
// bundle.
class BundleOpener {
 public:
  static std::unique_ptr<BundleOpener> Make();
  virtual ~BundleOpener() = default;
  virtual std::shared_ptr<BundleRequest> Open(std::string path) = 0;
  // Opens this bundle before all others that still wait.
  virtual void OpenNext(const BundleRequest& /*request*/) {}
};

}  // namespace VTPackSystem
