// Measures the letters of a text and breaks it into lines.
#pragma once

#include "engine/ui/BitmapFont.h"
#include "engine/ui/FontFace.h"
#include "engine/ui/Markup.h"

namespace engine::ui {

// Sets for each byte of `text` whether a line may end behind it.
void FindLineBreaks(std::string_view text, std::vector<char>& breaks);

class TextLayout {
 public:
  // Lengths are fractions of the font size, so that another size needs no new measuring.
  struct Letter {
    enum class Kind : uint8_t { Outline, Bitmap, Symbol, Newline };
    Kind kind;
    bool space;           // invisible, and may hang over the end of a line
    bool breakAfter;      // a line may end here
    uint32_t glyph;       // index in its font, or among the bitmap font's glyphs or symbols
    uint32_t byteOffset;  // byte of the text where the letter begins
    uint32_t span;        // index in Markup::spans
    float advance;
    Vector2 offset;
  };
  struct Line {
    size_t first, end;  // indices of letters
    float width;        // without the spaces at the end of the line
  };
  struct Style {
    const FontFace* face = nullptr;
    const BitmapFont* bitmap = nullptr;  // used instead of `face` when set
    bool bold = false;
    bool symbols = true;
  };

  void Read(const Markup& markup, const Style& style);
  // Breaks the text into lines of at most `width`. If that is 0 or less, only newlines end a line.
  void Wrap(float size, float spacing, float width);

  std::vector<Letter> letters;
  std::vector<Line> lines;   // at least one
  bool splitsWords = false;  // a line ends inside a word

 private:
  void ReadBitmap(const Markup& markup, const Style& style);
  void ReadOutlines(const Markup& markup, const Style& style);
  void TakeBreaks(std::string_view text);

  std::vector<FontFace::Letter> shaped_;
  std::vector<char> breaks_;
};

}  // namespace engine::ui
