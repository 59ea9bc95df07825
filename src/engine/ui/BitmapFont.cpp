/*
 * Registers the bitmap font with its parts and answers the lookups needed to lay out text. The
 * searches are linear and change nothing; the pointers they return lead into the font's vectors
 * and end when those change.
 */
#include "engine/ui/BitmapFont.h"

namespace engine::ui {

void BitmapFont::Glyph::Describe(TypeBuilder<Glyph>& type) {
  using Self = Glyph;
  type.In("Engine.UI.BitmapFont").Fields<&Self::letter, &Self::rect, &Self::offset, &Self::advance>();
}

void BitmapFont::Symbol::Describe(TypeBuilder<Symbol>& type) {
  using Self = Symbol;
  type.In("Engine.UI.BitmapFont").Fields<&Self::sequence, &Self::sprite, &Self::offset, &Self::advance>();
}

void BitmapFont::Kerning::Describe(TypeBuilder<Kerning>& type) {
  using Self = Kerning;
  type.In("Engine.UI.BitmapFont").Fields<&Self::first, &Self::second, &Self::amount>();
}

void BitmapFont::Describe(TypeBuilder<BitmapFont>& type) {
  using Self = BitmapFont;
  Registry::Add<Atlas>();
  type.In("Engine.UI")
      .Base<Object>()
      .Fields<&Self::name, &Self::atlas, &Self::sprite, &Self::size, &Self::glyphs, &Self::symbols,
              &Self::kernings>();
  type.Properties<&Self::name>();
}

// Compares the whole string, so `letter` must be exactly one character. Of duplicates the first
// counts.
const BitmapFont::Glyph* BitmapFont::FindGlyph(std::string_view letter) const {
  const auto found = std::ranges::find(glyphs, letter, &Glyph::letter);
  return found == glyphs.end() ? nullptr : &*found;
}

const BitmapFont::Symbol* BitmapFont::FindSymbol(std::string_view text) const {
  const Symbol* longest = nullptr;
  for (const Symbol& symbol : symbols) {
    // Every text starts with an empty sequence, so such a symbol would match everywhere.
    if (symbol.sequence.empty() || !text.starts_with(symbol.sequence)) continue;
    // With the sequences \":)\" and \":))\", the text \":))x\" gives the second, whatever their
    // order in the list.
    if (!longest || symbol.sequence.size() > longest->sequence.size()) longest = &symbol;
  }
  return longest;
}

// The order of the pair matters: an amount for \"AV\" says nothing about \"VA\". Unlisted pairs
// get 0.
float BitmapFont::GetKerning(std::string_view first, std::string_view second) const {
  for (const Kerning& pair : kernings) {
    if (pair.first == first && pair.second == second) return pair.amount;
  }
  return 0;
}

}  // namespace engine::ui
