// A font of the content, loaded to measure and paint letters. Lengths are fractions of the font size.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/scene/assets/Font.h"

namespace engine::ui {

class FontFace {
 public:
  struct Letter {
    uint32_t glyph;
    uint32_t byteOffset;  // byte of the text where its character begins
    float advance;
    Vector2 offset;  // distance from the pen; y points up
  };
  // The picture of a glyph: one byte of opacity a pixel, rows from the top.
  struct Picture {
    int32_t left, top;  // place of the first pixel relative to the pen; `top` points up
    int32_t width, height, pitch;
    const uint8_t* pixels;
  };

  // Null when the file can't be read, which is logged once.
  static FontFace* Find(const Font* font);
  FontFace(const TextAsset& file);
  ~FontFace();

  // Adds the letters of `text`, which is one line in one style. Characters that the font lacks get a visible
  // replacement.
  void Shape(std::string_view text, std::vector<Letter>& letters) const;
  // How far the base line lies above the bottom of a line, as a fraction of the font size.
  float GetBaseLine() const { return baseLine_; }
  // Paints a glyph. The result is valid until the next call.
  Picture Paint(uint32_t glyph, int32_t pixels, bool bold, bool italic) const;
  uint32_t GetId() const { return id_; }

 private:
  static FontFace& FindSame(const TextAsset& file);
  void FindSubstitute();
  struct Parts;
  std::unique_ptr<Parts> parts_;
  float baseLine_ = 0.2f;
  uint32_t id_;
  uint32_t substitute_ = 0;  // glyph for characters that the font lacks
};

}  // namespace engine::ui
