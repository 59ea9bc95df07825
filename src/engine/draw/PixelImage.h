// A picture as pixels in memory, with functions that read PNG and JPEG files and write PNG.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine::draw {

struct PixelImage {
  int32_t width = 0;
  int32_t height = 0;
  std::vector<uint8_t> rgba;  // rows from the bottom, as textures hold them

  // Red, green, blue and alpha of a pixel, counted from the bottom left.
  std::array<uint8_t, 4> At(int32_t x, int32_t y) const {
    const size_t place = (static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x)) * 4;
    return {rgba[place], rgba[place + 1], rgba[place + 2], rgba[place + 3]};
  }
};

// Returns the picture with half the width and height; each pixel is the mean of four.
PixelImage Halve(const PixelImage& picture);

// Reads PNG or JPEG. Damaged bytes throw.
PixelImage ReadPicture(std::string_view bytes);
std::string WritePng(const PixelImage& picture);
std::string WriteJpeg(const PixelImage& picture);

}  // namespace engine::draw
