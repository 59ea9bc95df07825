#include "engine/ui/BitmapFont.h"

namespace engine::ui {

void BitmapFont::Glyph::Describe(TypeBuilder<Glyph>& type) {
  type.Name("Engine.UI.BitmapFont.Glyph").Field("letter", &Glyph::letter).Field("rect", &Glyph::rect);
  type.Field("offset", &Glyph::offset).Field("advance", &Glyph::advance);
}

void BitmapFont::Symbol::Describe(TypeBuilder<Symbol>& type) {
  type.Name("Engine.UI.BitmapFont.Symbol").Field("sequence", &Symbol::sequence);
  type.Field("sprite", &Symbol::sprite).Field("offset", &Symbol::offset);
  type.Field("advance", &Symbol::advance);
}

void BitmapFont::Kerning::Describe(TypeBuilder<Kerning>& type) {
  type.Name("Engine.UI.BitmapFont.Kerning").Field("first", &Kerning::first);
  type.Field("second", &Kerning::second).Field("amount", &Kerning::amount);
}

void BitmapFont::Describe(TypeBuilder<BitmapFont>& type) {
  using Self = BitmapFont;
  Registry::Add<Atlas>();
  type.Name("Engine.UI.BitmapFont").Base<Object>().Field("name", &Self::name).Field("atlas", &Self::atlas);
  type.Field("sprite", &Self::sprite).Field("size", &Self::size).Field("glyphs", &Self::glyphs);
  type.Field("symbols", &Self::symbols).Field("kernings", &Self::kernings);
  type.Property("name", &Self::name);
}

const BitmapFont::Glyph* BitmapFont::FindGlyph(std::string_view letter) const {
  const auto found = std::ranges::find(glyphs, letter, &Glyph::letter);
  return found == glyphs.end() ? nullptr : &*found;
}

const BitmapFont::Symbol* BitmapFont::FindSymbol(std::string_view text) const {
  const Symbol* longest = nullptr;
  for (const Symbol& symbol : symbols) {
    if (symbol.sequence.empty() || !text.starts_with(symbol.sequence)) continue;
    if (!longest || symbol.sequence.size() > longest->sequence.size()) longest = &symbol;
  }
  return longest;
}

float BitmapFont::GetKerning(std::string_view first, std::string_view second) const {
  for (const Kerning& pair : kernings) {
    if (pair.first == first && pair.second == second) return pair.amount;
  }
  return 0;
}

}  // namespace engine::ui
