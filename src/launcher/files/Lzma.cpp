/*
 * Converts files to and from the .lzma format with liblzma. Each direction opens both files, sets
 * up an `lzma_stream` as encoder or decoder, and hands it to `Code`, which pumps blocks through it
 * until liblzma reports the end. The compressor writes the 13 bytes of header itself and uses a
 * raw encoder for the rest, while the decoder parses the header on its own. Failures are thrown as
 * exceptions.
 */
#include <lzma.h>

#include <algorithm>
#include <array>
#include <fstream>
#include <memory>
#include <stdexcept>
#include <vector>

#include "launcher/files/ResourceUtil.h"

namespace VTPackSystem::ResourceUtil {
namespace {

constexpr size_t kProperties = 5;
constexpr size_t kLength = 8;
constexpr size_t kBlock = size_t{64} << 10;
// Limits the memory for unpacking, as a damaged file could ask for any amount.
constexpr uint64_t kMostMemory = uint64_t{256} << 20;

// `LZMA_STREAM_END` counts as success, because the loop in `Code` needs to see it to stop.
void Check(lzma_ret result, const Path& file) {
  if (result == LZMA_OK || result == LZMA_STREAM_END) return;
  throw std::runtime_error(file.string() + ": LZMA error " + std::to_string(result));
}

std::ifstream OpenInput(const Path& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw std::runtime_error("Could not read " + path.string());
  return file;
}

std::ofstream OpenOutput(const Path& path) {
  std::ofstream file(path, std::ios::binary | std::ios::trunc);
  if (!file) throw std::runtime_error("Could not write " + path.string());
  return file;
}

// Compresses or unpacks the rest of `input` into `output`, depending on how `stream` was set up.
void Code(lzma_stream& stream, std::ifstream& input, std::ofstream& output, const Path& source,
          const Path& target) {
  std::vector<char> in(kBlock), out(kBlock);
  // Frees liblzma's memory on every way out, including the exceptions below. The stream must
  // therefore already be set up when it is passed in, and can't be used afterwards.
  const std::unique_ptr<lzma_stream, decltype(&lzma_end)> closer(&stream, lzma_end);
  for (lzma_ret result = LZMA_OK; result != LZMA_STREAM_END;) {
    // New data is read only once the last block is used up, since `next_in` points into `in`.
    if (stream.avail_in == 0 && input) {
      input.read(in.data(), static_cast<std::streamsize>(in.size()));
      stream.next_in = reinterpret_cast<uint8_t*>(in.data());
      stream.avail_in = static_cast<size_t>(input.gcount());
    }
    stream.next_out = reinterpret_cast<uint8_t*>(out.data());
    stream.avail_out = out.size();
    // `input` turns false when a read hits the end of the file, and `LZMA_FINISH` then tells
    // liblzma that nothing follows. A file of exactly 64 KB fills the first block without reaching
    // the end; the second read returns 0 bytes and switches to `LZMA_FINISH`. Input that is cut
    // short makes no more progress and ends in an error instead of an endless loop.
    result = lzma_code(&stream, input ? LZMA_RUN : LZMA_FINISH);
    Check(result, source);
    output.write(out.data(), static_cast<std::streamsize>(out.size() - stream.avail_out));
    if (!output) throw std::runtime_error("Could not write " + target.string());
  }
}

}  // namespace

void CompressFileLZMA(const Path& inFile, const Path& outFile) {
  std::ifstream input = OpenInput(inFile);
  const uint64_t length = std::filesystem::file_size(inFile);
  lzma_options_lzma options;
  lzma_lzma_preset(&options, LZMA_PRESET_DEFAULT);
  // The header contains the length, so no end marker is written.
  options.ext_flags = 0;
  options.ext_size_low = static_cast<uint32_t>(length);
  options.ext_size_high = static_cast<uint32_t>(length >> 32);
  const std::array filters = {lzma_filter{LZMA_FILTER_LZMA1EXT, &options},
                              lzma_filter{LZMA_VLI_UNKNOWN, nullptr}};

  std::array<uint8_t, kProperties + kLength> header{};
  const lzma_filter plain{LZMA_FILTER_LZMA1, &options};
  Check(lzma_properties_encode(&plain, header.data()), inFile);
  // Stores the length with its lowest byte first: 300 becomes 44, 1 and six zeros.
  for (size_t i = 0; i < kLength; ++i) header[kProperties + i] = static_cast<uint8_t>(length >> (8 * i));

  std::ofstream output = OpenOutput(outFile);
  output.write(reinterpret_cast<const char*>(header.data()), header.size());
  lzma_stream stream = LZMA_STREAM_INIT;
  Check(lzma_raw_encoder(&stream, filters.data()), inFile);
  Code(stream, input, output, inFile, outFile);
}

void DecompressFileLZMA(const Path& inFile, const Path& outFile) {
  std::ifstream input = OpenInput(inFile);
  std::ofstream output = OpenOutput(outFile);
  lzma_stream stream = LZMA_STREAM_INIT;
  // The memory limit takes effect as an error code, which `Check` turns into an exception.
  Check(lzma_alone_decoder(&stream, kMostMemory), inFile);
  Code(stream, input, output, inFile, outFile);
}

}  // namespace VTPackSystem::ResourceUtil
