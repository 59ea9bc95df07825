/*
 * Checks a PNG or JPEG picture and turns it into a texture record and a text asset with the
 * unchanged bytes. The first bytes decide which decoder runs. Each decoder reads the header, has
 * the size checked and then decodes into memory that is thrown away, so that only the size
 * remains. Damage is reported by an exception, and no asset is created then.
 */
#include <png.h>
#include <turbojpeg.h>

#include <memory>

#include "engine/scene/rendering/Texture.h"
#include "packer/import/Imported.h"

namespace packer {
namespace {

struct Size {
  int width, height;
};

// The client loads no larger pictures.
void CheckSize(Size size) {
  constexpr int kLargestSide = 16384;
  if (size.width > kLargestSide || size.height > kLargestSide)
    throw std::runtime_error(engine::Format("the picture is larger than {0} pixels", kLargestSide));
}

// CheckPng and CheckJpeg decode the whole picture, as it may be damaged anywhere.
Size CheckPng(const std::string& bytes) {
  png_image image{};
  // libpng refuses the picture if the version isn't set before the first call.
  image.version = PNG_IMAGE_VERSION;
  // Frees libpng's data however the function is left, also when CheckSize throws.
  const std::unique_ptr<png_image, decltype(&png_image_free)> freed(&image, &png_image_free);
  if (png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) {
    // Must come before the pixels are allocated: the largest accepted picture already takes 16384
    // * 16384 * 4 bytes, which is 1 GiB.
    CheckSize({static_cast<int>(image.width), static_cast<int>(image.height)});
    image.format = PNG_FORMAT_RGBA;
    std::vector<png_byte> pixels(PNG_IMAGE_SIZE(image));
    png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr);
  }
  // Covers a failure of either call above. Warnings count as damage too.
  if (image.warning_or_error)
    throw std::runtime_error(engine::Format("a damaged PNG picture: {0}", image.message));
  return {static_cast<int>(image.width), static_cast<int>(image.height)};
}

Size CheckJpeg(const std::string& bytes) {
  const std::unique_ptr<void, decltype(&tjDestroy)> reader(tjInitDecompress(), &tjDestroy);
  const auto* const data = reinterpret_cast<const unsigned char*>(bytes.data());
  const auto check = [&](int result) {
    if (result != 0)
      throw std::runtime_error(engine::Format("a damaged JPEG picture: {0}", tjGetErrorStr2(reader.get())));
  };
  int width = 0, height = 0, sampling = 0, colors = 0;
  check(tjDecompressHeader3(reader.get(), data, bytes.size(), &width, &height, &sampling, &colors));
  CheckSize({width, height});
  std::vector<unsigned char> pixels(static_cast<size_t>(width) * static_cast<size_t>(height) * 3);
  // The 0 after the width stands for rows without gaps, which matches the 3 bytes per pixel
  // allocated above.
  check(tjDecompress2(reader.get(), data, bytes.size(), pixels.data(), width, 0, height, TJPF_RGB, 0));
  return {width, height};
}

}  // namespace

std::vector<ImportedAsset> ImportPicture(const std::string& bytes, const std::string& name) {
  // Anything that doesn't begin like a PNG goes to the JPEG decoder, which reports an error for
  // other formats.
  const Size size = bytes.starts_with("\x89PNG") ? CheckPng(bytes) : CheckJpeg(bytes);
  return {MakeRecord(engine::TypeOf<engine::Texture>(), name,
                     engine::Json::Object({{"name", name},
                                           {"width", size.width},
                                           {"height", size.height},
                                           {"image", ReferTo(name + "/image")}})),
          {engine::ContentKind::Text, name + "/image", bytes}};
}

}  // namespace packer
