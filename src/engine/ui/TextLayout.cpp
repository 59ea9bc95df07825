#include "engine/ui/TextLayout.h"

#include <linebreak.h>

namespace engine::ui {
namespace {

size_t LengthOfCharacter(std::string_view text) {
  size_t length = 1;
  while (length < text.size() && (static_cast<uint8_t>(text[length]) & 0xc0) == 0x80) ++length;
  return length;
}

// Returns the code point that begins at byte `at` if that is a Thai one, else 0. Thai code points are U+0E00
// to U+0E7F, of three bytes.
uint32_t ThaiAt(std::string_view text, size_t at) {
  const auto byte = [&](size_t i) { return static_cast<uint8_t>(text[at + i]); };
  if (at + 3 > text.size() || byte(0) != 0xe0 || (byte(1) != 0xb8 && byte(1) != 0xb9)) return 0;
  return 0xe00u + ((byte(1) & 1u) << 6) + (byte(2) & 0x3fu);
}

// A vowel that is written before the consonant that it follows in speech.
bool IsLeadingVowel(uint32_t letter) {
  return letter >= 0xe40 && letter <= 0xe44;
}

bool IsThaiLetter(uint32_t letter) {
  constexpr uint32_t kCurrency = 0xe3f, kLast = 0xe4e;  // digits follow
  return letter > 0xe00 && letter <= kLast && letter != kCurrency;
}

// Thai has no spaces between words, and finding their ends takes a dictionary. But a leading vowel always
// begins a syllable.
void AddThaiBreaks(std::string_view text, std::vector<char>& breaks) {
  for (size_t at = 3; (at = text.find('\xe0', at)) != text.npos; ++at) {
    const uint32_t before = ThaiAt(text, at - 3);
    if (IsLeadingVowel(ThaiAt(text, at)) && IsThaiLetter(before) && !IsLeadingVowel(before))
      breaks[at - 1] = true;
  }
}

}  // namespace

void FindLineBreaks(std::string_view text, std::vector<char>& breaks) {
  static const bool ready = (init_linebreak(), true);
  static_cast<void>(ready);
  breaks.resize(text.size());
  if (text.empty()) return;
  set_linebreaks_utf8(reinterpret_cast<const utf8_t*>(text.data()), text.size(), nullptr, breaks.data());
  for (char& end : breaks) end = end == LINEBREAK_MUSTBREAK || end == LINEBREAK_ALLOWBREAK;
  AddThaiBreaks(text, breaks);
}

void TextLayout::Read(const Markup& markup, const Style& style) {
  letters.clear();
  if (style.bitmap) {
    ReadBitmap(markup, style);
  } else if (style.face) {
    ReadOutlines(markup, style);
  }
  TakeBreaks(markup.text);
}

void TextLayout::ReadBitmap(const Markup& markup, const Style& style) {
  const BitmapFont& font = *style.bitmap;
  const float unit = 1 / static_cast<float>(std::max(font.size, 1));
  const std::string_view text = markup.text;
  std::string_view previous;
  uint32_t span = 0;
  for (size_t at = 0; at < text.size();) {
    while (markup.spans[span].end <= at) ++span;
    Letter letter{Letter::Kind::Bitmap, false, false, 0, static_cast<uint32_t>(at), span, 0, {}};
    const BitmapFont::Symbol* const symbol = style.symbols ? font.FindSymbol(text.substr(at)) : nullptr;
    const std::string_view character = text.substr(at, LengthOfCharacter(text.substr(at)));
    if (symbol) {
      const Atlas::Sprite* const sprite = font.atlas ? font.atlas->Find(symbol->sprite) : nullptr;
      letter.kind = Letter::Kind::Symbol;
      letter.glyph = static_cast<uint32_t>(symbol - font.symbols.data());
      letter.advance = (symbol->advance != 0 ? symbol->advance : sprite ? sprite->rect.width : 0) * unit;
      previous = {};
      at += symbol->sequence.size();
    } else if (character == "\n") {
      letter.kind = Letter::Kind::Newline;
      previous = {};
      ++at;
    } else {
      at += character.size();
      const BitmapFont::Glyph* const glyph = font.FindGlyph(character);
      if (!glyph) continue;
      letter.glyph = static_cast<uint32_t>(glyph - font.glyphs.data());
      letter.space = character == " ";
      letter.offset.x = font.GetKerning(previous, character) * unit;
      letter.advance = glyph->advance * unit + letter.offset.x;
      previous = character;
    }
    letters.push_back(letter);
  }
}

void TextLayout::ReadOutlines(const Markup& markup, const Style& style) {
  const std::string_view text = markup.text;
  size_t at = 0;
  for (uint32_t span = 0; span < markup.spans.size(); ++span) {
    const size_t end = markup.spans[span].end;
    const float bolder = style.bold || markup.spans[span].style.bold ? 1.0f / 24 : 0;
    while (at < end) {
      if (text[at] == '\n') {
        letters.push_back({Letter::Kind::Newline, false, false, 0, static_cast<uint32_t>(at++), span, 0, {}});
        continue;
      }
      const size_t stop = std::min(text.find('\n', at), end);
      shaped_.clear();
      style.face->Shape(text.substr(at, stop - at), shaped_);
      for (const FontFace::Letter& letter : shaped_) {
        const size_t place = at + letter.byteOffset;
        const bool space = text[place] == ' ' || text.substr(place).starts_with("\u3000");
        letters.push_back({Letter::Kind::Outline, space, false, letter.glyph, static_cast<uint32_t>(place),
                           span, letter.advance + (space || letter.advance == 0 ? 0 : bolder),
                           letter.offset});
      }
      at = stop;
    }
  }
}

void TextLayout::TakeBreaks(std::string_view text) {
  FindLineBreaks(text, breaks_);
  for (size_t i = 0; i < letters.size(); ++i) {
    // FindLineBreaks marks a possible break at the last byte before the next letter.
    const size_t end = i + 1 < letters.size() ? letters[i + 1].byteOffset : text.size();
    letters[i].breakAfter = end > letters[i].byteOffset && breaks_[end - 1];
  }
}

void TextLayout::Wrap(float size, float spacing, float width) {
  lines.clear();
  splitsWords = false;
  // `pen` is the width of the line up to letter i, `ink` the same without spaces at the end. `fitEnd` and
  // `fitInk` are the letter index and the `ink` at the last place where the line may be broken.
  size_t first = 0, fitEnd = 0;
  float pen = 0, ink = 0, fitInk = 0;
  const auto endLine = [&](size_t end, float lineWidth) {
    lines.push_back({first, end, lineWidth});
    first = fitEnd = end;
    pen = ink = fitInk = 0;
  };
  for (size_t i = 0; i < letters.size(); ++i) {
    const Letter& letter = letters[i];
    if (letter.kind == Letter::Kind::Newline) {
      endLine(i, ink);
      first = fitEnd = i + 1;
      continue;
    }
    const float next = pen + letter.advance * size;
    // Allow 0.05 % more than `width`: when it was measured from the same letters, rounding may have made it
    // too small.
    if (width > 0 && !letter.space && next > width * 1.0005f && i > first) {
      const bool atBreak = fitEnd > first;
      splitsWords |= !atBreak;
      endLine(atBreak ? fitEnd : i, atBreak ? fitInk : ink);
      i = first - 1;
      continue;
    }
    if (!letter.space) ink = next;
    pen = next + spacing;
    if (letter.breakAfter) {
      fitEnd = i + 1;
      fitInk = ink;
    }
  }
  endLine(letters.size(), ink);
}

}  // namespace engine::ui
