/*
 * Packs painted glyphs into rows of one alpha texture and remembers where each lies. Find looks a
 * glyph up and, when it is new, has the face paint it, takes a place from FindRoom and copies the
 * pixels with Paint. When no place is left, Restart empties the sheet, enlarging it up to a limit,
 * and has the widgets redrawn. That makes earlier texture coordinates and references from Find
 * invalid, which the rising generation shows.
 */
#include "engine/ui/GlyphSheet.h"

#include <algorithm>

#include "engine/ui/Widget.h"

namespace engine::ui {
namespace {

constexpr int32_t kSmallest = 512, kLargest = 2048;
// Side in pixels of the white square in the top left corner of the sheet.
constexpr int32_t kWhite = 4;

}  // namespace

size_t GlyphSheet::Hash::operator()(const Key& key) const {
  // The parts may overlap for large values. That costs only collisions, as the map still compares
  // whole keys.
  uint64_t mixed = key.glyph | uint64_t{key.face} << 24 | static_cast<uint64_t>(key.pixels) << 40 |
                   uint64_t{key.bold} << 62 | uint64_t{key.italic} << 63;
  mixed *= 0x9e3779b97f4a7c15;
  return static_cast<size_t>(mixed ^ mixed >> 32);
}

std::unique_ptr<GlyphSheet> GlyphSheet::Make() {
  return std::unique_ptr<GlyphSheet>(new GlyphSheet);
}

GlyphSheet::GlyphSheet() : texture_(PixelTexture::Make(kSmallest, kSmallest, PixelTexture::Format::Alpha)) {
  texture_->name = "Letters";
  texture_->wrapMode = Texture::Wrap::Clamp;
  Restart(kSmallest);
}

// Also serves the constructor for the first filling. The size must be set before the pixels are
// fetched, since the white square is written with the new row length.
void GlyphSheet::Restart(int32_t size) {
  ++generation_;
  glyphs_.clear();
  rows_.clear();
  texture_->Resize(size, size);
  // Leaves one row free below the white square, so the first glyphs begin at row 5.
  bottom_ = kWhite + 1;
  const auto pixels = texture_->ChangePixels();
  for (int32_t y = 0; y < kWhite; ++y)
    std::fill_n(pixels.begin() + static_cast<ptrdiff_t>(y) * size, kWhite, uint8_t{255});
  Widget::RedrawAll();
}

Vector2 GlyphSheet::GetWhite() const {
  const auto size = static_cast<float>(texture_->width);
  // The middle of the square. Rows count from the top but texture coordinates from the bottom, so
  // a sheet of 512 gives 2 / 512 and 1 - 2 / 512.
  return {kWhite * 0.5f / size, 1 - kWhite * 0.5f / size};
}

bool GlyphSheet::FindRoom(int32_t width, int32_t height, Vector2Int& place) {
  const int32_t size = texture_->width;
  Row* best = nullptr;
  for (Row& row : rows_) {
    // Limits the waste above low glyphs: a height of 20 goes into rows from 20 to 34 high. Among
    // those the lowest is taken.
    if (row.height < height || row.height > height + height / 2 + 4 || row.used + width > size) continue;
    if (!best || row.height < best->height) best = &row;
  }
  if (!best) {
    // Nothing has changed yet on failure, so the caller can restart and ask again.
    if (bottom_ + height > size || width > size) return false;
    best = &rows_.emplace_back(Row{bottom_, height, 0});
    bottom_ += height;
  }
  place = {best->used, best->y};
  best->used += width;
  return true;
}

const GlyphSheet::Glyph& GlyphSheet::Find(const FontFace& face, uint32_t glyph, int32_t pixels, bool bold,
                                          bool italic) {
  const Key key{face.GetId(), glyph, pixels, bold, italic};
  const auto known = glyphs_.find(key);
  if (known != glyphs_.end()) return known->second;

  const FontFace::Picture picture = face.Paint(glyph, pixels, bold, italic);
  // Blank glyphs are remembered too, so a space isn't painted again each time.
  if (picture.width == 0 || picture.height == 0) return glyphs_[key] = {};
  // Leave an empty pixel between glyphs, so that no glyph shows a part of its neighbour at the edge.
  Vector2Int place;
  const int32_t width = picture.width + 1, height = picture.height + 1;
  while (!FindRoom(width, height, place)) {
    const uint64_t frame = Widget::GetFrame();
    // Grows from 512 to 1024 to 2048. At the largest size the sheet is cleared at most once a
    // frame, and not for a glyph that needs 1024 pixels or more either way; otherwise the glyph
    // stays empty until the next restart.
    if (texture_->width < kLargest) {
      Restart(texture_->width * 2);
    } else if (restartFrame_ != frame && std::max(width, height) < kLargest / 2) {
      restartFrame_ = frame;
      Restart(kLargest);
    } else {
      return glyphs_[key] = {};
    }
  }
  return glyphs_[key] = Paint(picture, place);
}

GlyphSheet::Glyph GlyphSheet::Paint(const FontFace::Picture& picture, Vector2Int place) {
  const int32_t size = texture_->width;
  const auto pixels = texture_->ChangeRows(place.y, picture.height);
  for (int32_t y = 0; y < picture.height; ++y) {
    // Copies row by row, as the rows of the picture are `pitch` bytes apart and those of the sheet
    // `size`.
    std::copy_n(picture.pixels + static_cast<ptrdiff_t>(y) * picture.pitch, picture.width,
                pixels.begin() + static_cast<ptrdiff_t>(place.y + y) * size + place.x);
  }
  const auto part = [&](int32_t value) { return static_cast<float>(value) / static_cast<float>(size); };
  const auto left = static_cast<float>(picture.left), top = static_cast<float>(picture.top);
  const auto width = static_cast<float>(picture.width), height = static_cast<float>(picture.height);
  // The rectangle starts at its lower edge: row 5 and height 20 in a sheet of 512 give 487 / 512.
  // The corners are relative to the pen with y up, so a top of 15 and a height of 20 reach down to
  // -5.
  return {{part(place.x), part(size - place.y - picture.height), part(picture.width), part(picture.height)},
          {left, top - height},
          {left + width, top}};
}

}  // namespace engine::ui
