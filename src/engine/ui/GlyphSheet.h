// The texture that holds the letters of all labels, each painted when it is first drawn. When it is full, it
// is cleared and filled again with the letters in use.
#pragma once

#include <unordered_map>

#include "engine/scene/rendering/PixelTexture.h"
#include "engine/ui/FontFace.h"

namespace engine::ui {

class GlyphSheet {
 public:
  struct Glyph {
    Rect uv;
    Vector2 low, high;  // corners of the glyph relative to the pen, in pixels
  };
  static std::unique_ptr<GlyphSheet> Make();

  // Returns where the glyph is in the texture, and paints it there if it is new. The result is empty for a
  // space, and when the letters in use don't fit the largest texture.
  const Glyph& Find(const FontFace& face, uint32_t glyph, int32_t pixels, bool bold, bool italic);
  // A point in the texture that is all white, for drawing lines.
  Vector2 GetWhite() const;
  PixelTexture& GetTexture() const { return *texture_; }
  // Rises when all letters have moved within the texture, so that labels must be drawn again.
  uint32_t GetEdition() const { return generation_; }

 private:
  struct Key {
    bool operator==(const Key&) const = default;
    uint32_t face, glyph;
    int32_t pixels;
    bool bold, italic;
  };
  struct Hash {
    size_t operator()(const Key& key) const;
  };
  GlyphSheet();
  void Restart(int32_t size);
  bool FindRoom(int32_t width, int32_t height, Vector2Int& place);
  Glyph Paint(const FontFace::Picture& picture, Vector2Int place);

  std::unique_ptr<PixelTexture> texture_;
  std::unordered_map<Key, Glyph, Hash> glyphs_;
  // Rows of letters of about the same height.
  struct Row {
    int32_t y, height, used;
  };
  std::vector<Row> rows_;
  int32_t bottom_ = 0;
  uint32_t generation_ = 0;
  uint64_t restartFrame_ = 0;  // number of the frame that last cleared the sheet
};

}  // namespace engine::ui
