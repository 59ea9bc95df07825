// A font whose letters are pictures of an atlas. It may also have symbols: pictures that are shown in place
// of short character sequences.
#pragma once

#include "engine/scene/assets/Atlas.h"

namespace engine::ui {

class BitmapFont final : public Object {
 public:
  struct Glyph {
    static void Describe(TypeBuilder<Glyph>& type);
    std::string letter;  // one character
    Rect rect;           // pixels of the font's sprite, from its top left
    Vector2 offset;      // place of the picture: x to the right of the pen, y down from the line's top
    float advance = 0;
  };
  struct Symbol {
    static void Describe(TypeBuilder<Symbol>& type);
    std::string sequence;
    std::string sprite;
    Vector2 offset;
    float advance = 0;  // how far the pen moves on; 0 for the width of `sprite`
  };
  struct Kerning {
    static void Describe(TypeBuilder<Kerning>& type);
    std::string first, second;
    float amount = 0;
  };
  static void Describe(TypeBuilder<BitmapFont>& type);

  const Glyph* FindGlyph(std::string_view letter) const;
  // The longest symbol whose sequence `text` begins with; null without one.
  const Symbol* FindSymbol(std::string_view text) const;
  float GetKerning(std::string_view first, std::string_view second) const;

  std::string name;
  Ref<Atlas> atlas;
  std::string sprite;  // name of the atlas's sprite that holds all letters
  int32_t size = 20;   // pixels from line to line
  std::vector<Glyph> glyphs;
  std::vector<Symbol> symbols;
  std::vector<Kerning> kernings;
};

}  // namespace engine::ui
