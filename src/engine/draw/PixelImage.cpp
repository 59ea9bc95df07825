/*
 * Converts between PNG or JPEG bytes and RGBA pixels, and halves pictures. Both formats start at
 * the top row while PixelImage starts at the bottom, so each read and write asks its library to
 * flip the rows. Errors from the libraries become std::runtime_error, and smart pointers free the
 * libraries' objects then too.
 */
#include "engine/draw/PixelImage.h"

#include <png.h>
#include <turbojpeg.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

#include "engine/base/Format.h"

namespace engine::draw {
namespace {

// Checked before memory is taken for the pixels: at the limit a picture needs 16384 * 16384 * 4
// bytes, which is 1 GiB.
constexpr uint32_t kLargestSide = 16384;

using PngImage = std::unique_ptr<png_image, decltype(&png_image_free)>;

PixelImage ReadPng(std::string_view bytes) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  const PngImage freed(&image, &png_image_free);
  PixelImage picture;
  if (png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) {
    if (image.width > kLargestSide || image.height > kLargestSide)
      throw std::runtime_error("the picture is too large");
    // Set before the size is worked out: PNG_IMAGE_SIZE depends on the format, and the library
    // converts to four bytes per pixel.
    image.format = PNG_FORMAT_RGBA;
    picture = {static_cast<int32_t>(image.width), static_cast<int32_t>(image.height), {}};
    picture.rgba.resize(PNG_IMAGE_SIZE(image));
    // With a negative row length the library writes the bottom row first.
    png_image_finish_read(&image, nullptr, picture.rgba.data(), -picture.width * 4, nullptr);
  }
  // Failures of both calls end up here; mere warnings don't count.
  if (PNG_IMAGE_FAILED(image)) throw std::runtime_error(image.message);
  return picture;
}

PixelImage ReadJpeg(std::string_view bytes) {
  const std::unique_ptr<void, decltype(&tjDestroy)> reader(tjInitDecompress(), &tjDestroy);
  const auto* const data = reinterpret_cast<const unsigned char*>(bytes.data());
  const auto check = [&](int result) {
    if (result != 0) throw std::runtime_error(tjGetErrorStr2(reader.get()));
  };
  int width = 0, height = 0, sampling = 0, colors = 0;
  check(tjDecompressHeader3(reader.get(), data, bytes.size(), &width, &height, &sampling, &colors));
  if (width > static_cast<int>(kLargestSide) || height > static_cast<int>(kLargestSide))
    throw std::runtime_error("the picture is too large");
  PixelImage picture{width, height, {}};
  picture.rgba.resize(static_cast<size_t>(width) * static_cast<size_t>(height) * 4);
  // The 0 means rows without gaps. JPEG has no alpha, so the library fills in 255.
  check(tjDecompress2(reader.get(), data, bytes.size(), picture.rgba.data(), width, 0, height, TJPF_RGBA,
                      TJFLAG_BOTTOMUP));
  return picture;
}

}  // namespace

PixelImage Halve(const PixelImage& picture) {
  PixelImage half{std::max(picture.width / 2, 1), std::max(picture.height / 2, 1), {}};
  half.rgba.reserve(static_cast<size_t>(half.width) * static_cast<size_t>(half.height) * 4);
  for (int32_t y = 0; y < half.height; ++y) {
    // A side of 1 stays 1, and its only row or column counts twice. With a larger odd side the
    // last one is left out, as 5 becomes 2. The picture needs at least one pixel.
    const int32_t above = std::min(2 * y + 1, picture.height - 1);
    for (int32_t x = 0; x < half.width; ++x) {
      const int32_t right = std::min(2 * x + 1, picture.width - 1);
      const auto a = picture.At(2 * x, 2 * y), b = picture.At(right, 2 * y);
      const auto c = picture.At(2 * x, above), d = picture.At(right, above);
      // Adding 2 rounds to the nearest: a sum of 6 gives 2, not 1.
      for (size_t i = 0; i < 4; ++i)
        half.rgba.push_back(static_cast<uint8_t>((a[i] + b[i] + c[i] + d[i] + 2) / 4));
    }
  }
  return half;
}

PixelImage ReadPicture(std::string_view bytes) {
  // Whatever lacks the start of the PNG signature goes to the JPEG reader, which throws if it
  // can't read it.
  return bytes.starts_with("\x89PNG") ? ReadPng(bytes) : ReadJpeg(bytes);
}

std::string WritePng(const PixelImage& picture) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.format = PNG_FORMAT_RGBA;
  image.width = static_cast<uint32_t>(picture.width);
  image.height = static_cast<uint32_t>(picture.height);
  const PngImage freed(&image, &png_image_free);
  // The macro gives an upper bound, so one write is enough; `size` then holds the true length.
  std::string bytes(PNG_IMAGE_PNG_SIZE_MAX(image), '\0');
  png_alloc_size_t size = bytes.size();
  if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, picture.rgba.data(), -picture.width * 4,
                                 nullptr))
    throw std::runtime_error(Format("Cannot write the picture: {0}", image.message));
  bytes.resize(size);
  return bytes;
}

std::string WriteJpeg(const PixelImage& picture) {
  constexpr int kQuality = 75;
  const std::unique_ptr<void, decltype(&tjDestroy)> writer(tjInitCompress(), &tjDestroy);
  unsigned char* bytes = nullptr;
  unsigned long size = 0;
  const int result = tjCompress2(writer.get(), picture.rgba.data(), picture.width, 0, picture.height,
                                 TJPF_RGBA, &bytes, &size, TJSAMP_420, kQuality, TJFLAG_BOTTOMUP);
  // The library allocates the buffer. It is owned before the result is checked, so a failure frees
  // it too.
  const std::unique_ptr<unsigned char, decltype(&tjFree)> freed(bytes, &tjFree);
  if (result != 0) throw std::runtime_error(tjGetErrorStr2(writer.get()));
  return {reinterpret_cast<const char*>(bytes), size};
}

}  // namespace engine::draw
