// Writes zip archives for tests, including damaged and malicious ones.
#pragma once

#include <zlib.h>

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

struct ZipEntry {
  std::string name;
  std::string content;
  // What the archive says of the size, where it lies.
  std::optional<uint32_t> announced = {};
};

// Collects the local headers with their data in archive and the matching central entries in
// directory, then joins both and adds the end record.
inline std::string ZipText(const std::vector<ZipEntry>& entries) {
  // Little-endian, as zip wants it: number(300, 2) gives the bytes 44 and 1.
  const auto number = [](uint64_t value, int bytes) {
    std::string text;
    for (int i = 0; i < bytes; ++i) text += static_cast<char>(value >> (8 * i));
    return text;
  };
  std::string archive, directory;
  for (const ZipEntry& entry : entries) {
    z_stream stream{};
    // Negative window bits give raw deflate data without the zlib header, which zip entries don't
    // have.
    deflateInit2(&stream, 9, Z_DEFLATED, -MAX_WBITS, 8, Z_DEFAULT_STRATEGY);
    // deflateBound is the upper limit of the packed size, so one call with Z_FINISH is enough.
    std::string packed(deflateBound(&stream, entry.content.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(entry.content.data()));
    stream.avail_in = static_cast<uInt>(entry.content.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);

    const auto* const bytes = reinterpret_cast<const Bytef*>(entry.content.data());
    // The fields that both headers share, from the needed version to the length of the extra
    // field. Method 8 is deflate.
    const std::string facts =
        number(20, 2) + number(0, 2) + number(8, 2) + number(0, 4) +
        number(crc32(0, bytes, static_cast<uInt>(entry.content.size())), 4) + number(packed.size(), 4) +
        number(entry.announced.value_or(static_cast<uint32_t>(entry.content.size())), 4) +
        number(entry.name.size(), 2) + number(0, 2);
    // archive.size() is the offset of this entry's local header, so this must happen before
    // archive grows.
    directory += "PK\1\2" + number(20, 2) + facts + number(0, 8) + number(0, 2) + number(archive.size(), 4) +
                 entry.name;
    archive += "PK\3\4" + facts + entry.name + packed;
  }
  return archive + directory + "PK\5\6" + number(0, 4) + number(entries.size(), 2) +
         number(entries.size(), 2) + number(directory.size(), 4) + number(archive.size(), 4) + number(0, 2);
}
