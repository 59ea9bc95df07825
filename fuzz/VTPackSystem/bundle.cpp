// Reads bundle files. Each input is read twice: unchanged, and with a checksum that fits its index. Random
// bytes hardly ever have the right checksum, so without that the index would not be tested.
#include <zlib.h>

#include <cstdlib>

#include "VTPackSystem/AssetBundle.h"

static void Read(const std::string& bytes) {
  using VTPackSystem::AssetBundle;
  // AssetBundle must never read beyond the end of the file.
  const auto read = [&](uint64_t offset, std::span<char> out) {
    if (offset > bytes.size() || out.size() > bytes.size() - offset) std::abort();
    bytes.copy(out.data(), out.size(), offset);
  };
  try {
    const AssetBundle bundle(read, bytes.size(), "fuzz");
    uint64_t sum = 0;
    for (const AssetBundle::Entry& entry : bundle.GetEntries()) {
      sum += entry.size;
      try {
        if (bundle.Read(entry) != bytes.substr(entry.offset, entry.size)) std::abort();
      } catch (const VTPackSystem::BundleError&) {
      }
    }
    if (sum > bytes.size()) std::abort();
  } catch (const VTPackSystem::BundleError&) {
  }
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  constexpr size_t kHeader = 16;
  std::string bytes(reinterpret_cast<const char*>(data), size);
  Read(bytes);
  if (size < kHeader) return 0;
  const size_t index = std::min<size_t>(data[8] | data[9] << 8, size - kHeader);
  const auto crc = static_cast<uint32_t>(crc32(0, data + kHeader, static_cast<uInt>(index)));
  for (size_t i = 0; i < 4; ++i) bytes[12 + i] = static_cast<char>(crc >> (8 * i) & 0xff);
  Read(bytes);
  return 0;
}
