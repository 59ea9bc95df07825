/*
 * Turns a text into textured rectangles and answers questions about where its letters stand.
 * Setters end in TextChanged, which drops the cached arrangement; the next call that needs it runs
 * Arrange, which reads the markup, breaks lines and picks the letter size. Measuring, drawing,
 * link lookup and caret placement work from that shared result and from GetStart and GetAdvance,
 * so they agree on positions. Fill draws either outline letters from the GlyphSheet or pictures
 * from an atlas, then adds the shadow or outline behind them.
 */
#include "engine/ui/Label.h"

#include "engine/Device.h"
#include "engine/Service.h"
#include "engine/ui/GlyphSheet.h"
#include "engine/ui/Root.h"

namespace engine::ui {
namespace {

// Larger letters are painted at this size and stretched: size 320 at density 1 is painted with 256
// pixels, each 1.25 units wide.
constexpr int32_t kLargestLetter = 256;  // pixels

// Adds a rectangle whose colour changes from `top` at its upper edge to `bottom` at its lower edge.
void AddQuad(std::vector<QuadBatch::Corner>& corners, Vector2 low, Vector2 high, Rect uv, uint32_t top,
             uint32_t bottom) {
  const float right = uv.x + uv.width, up = uv.y + uv.height;
  // The corners go clockwise from the lower left. Both lower ones take `bottom` and both upper
  // ones `top`, so the colour blends vertically.
  corners.push_back({{low.x, low.y, 0}, {uv.x, uv.y}, bottom});
  corners.push_back({{low.x, high.y, 0}, {uv.x, up}, top});
  corners.push_back({{high.x, high.y, 0}, {right, up}, top});
  corners.push_back({{high.x, low.y, 0}, {right, uv.y}, bottom});
}

// Returns how many pixels letters are painted with for one pixel of the interface: as many as the screen has
// there, or 1 where `crispness` doesn't want that.
float GetDensity(Label::Crispness crispness) {
  // The platform is asked for once, at the first call, and then kept.
  static const std::string platform = Service<Device>().GetPlatform();
  static const bool phone = platform == "Android" || platform == "IPhonePlayer";
  if (Root::Get().empty() || crispness == Label::Crispness::Never ||
      (phone && crispness == Label::Crispness::OnDesktop))
    return 1;
  // Only the first root counts, whichever root the label is under. An adjustment of 0.5 units per
  // screen pixel gives a density of 2.
  return 1 / Root::Get()[0]->GetPixelSizeAdjustment();
}

}  // namespace

void DescribeType(TypeBuilder<Label::FontStyle>& type) {
  type.Name("Engine.UI.FontStyle");
}
void DescribeType(TypeBuilder<Label::Alignment>& type) {
  type.Name("Engine.UI.Alignment");
}
void DescribeType(TypeBuilder<Label::Overflow>& type) {
  type.Name("Engine.UI.Overflow");
}
void DescribeType(TypeBuilder<Label::Effect>& type) {
  type.Name("Engine.UI.TextEffect");
}
void DescribeType(TypeBuilder<Label::Symbols>& type) {
  type.Name("Engine.UI.Symbols");
}
void DescribeType(TypeBuilder<Label::Crispness>& type) {
  type.Name("Engine.UI.Crispness");
}

void Label::Describe(TypeBuilder<Label>& type) {
  using Self = Label;
  AddTypes<Font, BitmapFont>();
  type.In("Engine.UI").Base<Widget>();
  type.Fields<&Self::text_, &Self::font_, &Self::bitmapFont_, &Self::fontSize_, &Self::fontStyle_,
              &Self::underlined_, &Self::alignment_, &Self::overflow_, &Self::maxLines_, &Self::spacing_>();
  // The name is given by hand because the field is called markupEnabled_; markup_ is the parsed
  // result and isn't registered.
  type.Field("markup", &Self::markupEnabled_)
      .Fields<&Self::symbols_, &Self::crispness_, &Self::gradient_, &Self::gradientTop_,
              &Self::gradientBottom_, &Self::effect_, &Self::effectColor_, &Self::effectDistance_>();

  // Properties write through the setters, which limit the values and arrange the text again.
  type.Property("text", &Self::GetText, &Self::SetText).Property("font", &Self::GetFont, &Self::SetFont);
  type.Property("bitmapFont", &Self::GetBitmapFont, &Self::SetBitmapFont);
  type.Property("fontSize", &Self::GetFontSize, &Self::SetFontSize);
  type.Property("fontStyle", &Self::GetFontStyle, &Self::SetFontStyle);
  type.Property("underlined", &Self::IsUnderlined, &Self::SetUnderlined);
  type.Property("alignment", &Self::GetAlignment, &Self::SetAlignment);
  type.Property("overflow", &Self::GetOverflow, &Self::SetOverflow);
  type.Property("maxLines", &Self::GetMaxLines, &Self::SetMaxLines);
  type.Property("spacing", &Self::GetSpacing, &Self::SetSpacing);
  type.Property("markup", &Self::HasMarkup, &Self::SetMarkup);
  type.Property("symbols", &Self::GetSymbols, &Self::SetSymbols);
  type.Property("gradient", &Self::HasGradient, &Self::SetGradient);
  type.Property("gradientTop", &Self::GetGradientTop, &Self::SetGradientTop);
  type.Property("gradientBottom", &Self::GetGradientBottom, &Self::SetGradientBottom);
  type.Property("effect", &Self::GetEffect, &Self::SetEffect);
  type.Property("effectColor", &Self::GetEffectColor, &Self::SetEffectColor);
  type.Property("effectDistance", &Self::GetEffectDistance, &Self::SetEffectDistance);
  type.Property("printedSize", &Self::GetPrintedSize).Property("shownText", &Self::GetShownText);
  type.Methods<&Self::GetUrlAt>();
}

// ---- Lines and sizes

void Label::TextChanged() {
  // This must come before FitRectangle, which measures the text and would otherwise get the old
  // arrangement.
  arranged_ = false;
  MarkChanged();
  FitRectangle();
}

void Label::SetSize(int32_t width, int32_t height) {
  const int32_t oldWidth = GetWidth(), oldHeight = GetHeight();
  Widget::SetSize(width, height);
  // Compares the size that the widget reports before and after, so a call without effect keeps the
  // arrangement.
  if (oldWidth == GetWidth() && oldHeight == GetHeight()) return;
  arranged_ = false;
  // With ResizeHeight a new width breaks the lines elsewhere, so the height has to follow. With
  // ResizeFreely this puts back the size of the text.
  FitRectangle();
}

void Label::FitRectangle() {
  if (overflow_ != Overflow::ResizeFreely && overflow_ != Overflow::ResizeHeight) return;
  const Vector2 printed = GetPrintedSize();
  // Rounds up so that nothing is cut, but forgives float errors: 40.0004 becomes 40, while 40.2
  // becomes 41.
  const auto up = [](float length) { return static_cast<int32_t>(std::ceil(length - 0.001f)); };
  // Calls the base class directly, since Label::SetSize would call FitRectangle again. The
  // arrangement stays valid: ResizeFreely ignores the rectangle's width, ResizeHeight keeps it,
  // and neither uses the height while arranging.
  Widget::SetSize(overflow_ == Overflow::ResizeFreely ? up(printed.x) : GetWidth(), up(printed.y));
}

void Label::OnEnabled() {
  Widget::OnEnabled();
  FitRectangle();
}

void Label::Arrange() const {
  if (arranged_) return;
  // Set before the work is done, because `fits` below calls GetPrintedSize, which calls Arrange
  // again. Without this the calls would never end.
  arranged_ = true;
  markup_.Read(text_, markupEnabled_);
  const bool bold = fontStyle_ == FontStyle::Bold || fontStyle_ == FontStyle::BoldAndItalic;
  layout_.Read(markup_, {FontFace::Find(font_.Get()), bitmapFont_.Get(), bold, symbols_ != Symbols::None});

  const auto height = static_cast<float>(GetHeight());
  const float width = overflow_ == Overflow::ResizeFreely ? 0 : static_cast<float>(GetWidth());
  // Having no limit is expressed as one more than the number of letters: 5 letters allow 6 lines.
  const auto limit = maxLines_ > 0 ? static_cast<size_t>(maxLines_) : layout_.letters.size() + 1;
  // Sets size_, the lines and lineCount_ together, as they must match. Lines beyond lineCount_
  // stay in the layout, where `fits` and Shows need them.
  const auto wrap = [&](int32_t size) {
    size_ = static_cast<float>(size);
    layout_.Wrap(size_, spacing_.x, width);
    lineCount_ = std::min(layout_.lines.size(), limit);
  };
  wrap(fontSize_);
  if (overflow_ == Overflow::ClampContent) {
    // The last line needs no spacing below it, so one spacing is added to the height. Height 50,
    // size 16 and spacing 2 give 52 / 18 = 2.9, thus 2 lines. At least one line remains, however
    // low the rectangle is, and the inner limit prevents a division by zero with negative spacing.
    const float room = std::max((height + spacing_.y) / std::max(GetLineHeight(), 1.0f), 1.0f);
    lineCount_ = std::min(lineCount_, static_cast<size_t>(room));
  }
  // A rectangle without area gives nothing to shrink to, so the text keeps its font size.
  if (overflow_ != Overflow::ShrinkContent || width <= 0 || height <= 0) return;
  const auto fits = [&] {
    // A size that has to split a word counts as too large. The test takes the layout's full number
    // of lines, because lineCount_ is already cut to the limit.
    return !layout_.splitsWords && layout_.lines.size() <= limit && GetPrintedSize().y <= height;
  };
  if (fits()) return;
  // Find the largest font size with which the text fits. If none does, the size is 1.
  int32_t low = 1, high = fontSize_;
  // `high` is known not to fit, and `low` fits or is 1. With font size 16 and a text that fits up
  // to 11, the sizes tried are 8, 12, 10 and 11.
  while (low + 1 < high) {
    const int32_t middle = (low + high) / 2;
    wrap(middle);
    (fits() ? low : high) = middle;
  }
  // The last size tried may have been too large, so wrap once more with the one found.
  wrap(low);
}

Vector2 Label::GetPrintedSize() const {
  Arrange();
  if (layout_.letters.empty()) return {};
  float widest = 0;
  for (size_t i = 0; i < lineCount_; ++i) widest = std::max(widest, layout_.lines[i].width);
  // Spacing lies only between lines: 3 lines of size 16 with spacing 4 are 3 * 20 - 4 = 56 high.
  return {widest, static_cast<float>(lineCount_) * GetLineHeight() - spacing_.y};
}

const std::string& Label::GetShownText() const {
  Arrange();
  // The reference leads into the cached result, so its content changes when the text is next
  // arranged.
  return markup_.text;
}

// Needs a finished arrangement and an index within its lines.
Label::Start Label::GetStart(size_t index) const {
  const auto corners = GetLocalCorners();
  const Vector2 pivot = GetPivotOffset();
  const TextLayout::Line& line = layout_.lines[index];
  const auto width = static_cast<float>(GetWidth()), height = static_cast<float>(GetHeight());
  // Negative if the line is wider than the rectangle; the line then sticks out on the side away
  // from its alignment, or on both when centred.
  const float room = width - line.width;
  // The share of the free room that goes to the left of the line: with 80 units free, Center moves
  // it by 40. Justified starts at the left.
  const float side = alignment_ == Alignment::Automatic ? pivot.x
                     : alignment_ == Alignment::Center  ? 0.5f
                     : alignment_ == Alignment::Right   ? 1.0f
                                                        : 0.0f;
  const float printed = static_cast<float>(lineCount_) * GetLineHeight() - spacing_.y;
  // The pivot alone decides the vertical place, whatever the alignment. With height 100 and 40
  // printed, pivot 0.5 puts the top 70 above the lower edge, which leaves 30 on both sides.
  const float top = corners[0].y + pivot.y * (height - printed) + printed;
  Start start{{corners[0].x + side * room, top - static_cast<float>(index) * GetLineHeight()}, 0};

  // The last line of a paragraph isn't justified: its spaces keep their width.
  const bool ends = line.end >= layout_.letters.size() ||
                    layout_.letters[line.end].kind == TextLayout::Letter::Kind::Newline;
  if (alignment_ != Alignment::Justified || ends || room <= 0) return start;
  // Spaces at the line's end don't count, or the words would get too little of the room to reach
  // the right edge.
  size_t last = line.end;
  while (last > line.first && layout_.letters[last - 1].space) --last;
  const auto spaces = std::count_if(layout_.letters.begin() + static_cast<ptrdiff_t>(line.first),
                                    layout_.letters.begin() + static_cast<ptrdiff_t>(last),
                                    [](const auto& letter) { return letter.space; });
  // Room of 30 with 3 spaces widens them by 10 each. A line without spaces keeps a stretch of 0.
  if (spaces > 0) start.stretch = room / static_cast<float>(spaces);
  return start;
}

float Label::GetAdvance(const TextLayout::Letter& letter, const Start& start) const {
  // Advances are stored as multiples of the letter size: 0.5 at size 16 with spacing 1 gives 9.
  return letter.advance * size_ + spacing_.x + (letter.space ? start.stretch : 0);
}

// ---- Positions of letters

template <class F>
void Label::ForEachLetter(F&& use) const {
  Arrange();
  for (size_t i = 0; i < lineCount_ && !layout_.letters.empty(); ++i) {
    const Start start = GetStart(i);
    Vector2 pen = start.at;
    // `end` is exclusive, and a newline stands at `end`, so it isn't passed to `use`.
    for (size_t at = layout_.lines[i].first; at < layout_.lines[i].end; ++at) {
      const TextLayout::Letter& letter = layout_.letters[at];
      const float advance = GetAdvance(letter, start);
      use(letter, pen, advance);
      pen.x += advance;
    }
  }
}

std::string Label::GetUrlAt(Vector3 world) const {
  const Vector3 local = GetTransform().GetWorldToLocal().Point(world);
  std::string url;
  ForEachLetter([&](const TextLayout::Letter& letter, Vector2 pen, float advance) {
    const int32_t link = markup_.spans[letter.span].style.link;
    // A negative link means none. The left edge belongs to the letter and the right edge to the
    // next one, so neighbours don't both match. Letter and line spacing count as part of the link.
    if (link >= 0 && local.x >= pen.x && local.x < pen.x + advance && local.y <= pen.y &&
        local.y > pen.y - GetLineHeight())
      url = markup_.links[static_cast<size_t>(link)];
  });
  return url;
}

size_t Label::FindCharacter(Vector2 local) const {
  Arrange();
  if (layout_.letters.empty()) return 0;
  const float down = (GetStart(0).at.y - local.y) / std::max(GetLineHeight(), 1.0f);
  const auto lastLine = static_cast<float>(lineCount_ - 1);
  // Points above the text take the first line and points below it the last visible one. With a
  // line height of 20, a point 45 below the top gives 2.25, thus index 2.
  const auto index = static_cast<size_t>(down > 0 ? std::min(down, lastLine) : 0);
  const TextLayout::Line& line = layout_.lines[index];
  const Start start = GetStart(index);
  float pen = start.at.x;
  for (size_t i = line.first; i < line.end; ++i) {
    const float advance = GetAdvance(layout_.letters[i], start);
    // The left half of a letter yields the letter itself, the right half the one after it, so a
    // caret lands at the nearer edge.
    if (local.x < pen + advance * 0.5f) return layout_.letters[i].byteOffset;
    pen += advance;
  }
  // The point is behind the line's last letter. The byte behind a wrapped line belongs to the next line, so
  // return the last letter instead, which mostly is a space.
  if (line.end == layout_.letters.size()) return markup_.text.size();
  // At a real newline the newline's own offset is returned, which GetCaret places at the end of
  // this line.
  const bool wrapped = layout_.letters[line.end].kind != TextLayout::Letter::Kind::Newline;
  return layout_.letters[wrapped && line.end > line.first ? line.end - 1 : line.end].byteOffset;
}

Vector2 Label::GetCaret(size_t at) const {
  Arrange();
  const Vector2 down{0, -size_};
  Vector2 caret = GetStart(0).at;
  for (size_t i = 0; i < lineCount_; ++i) {
    const TextLayout::Line& line = layout_.lines[i];
    // A line that begins exactly at `at` is still entered, so at a wrap the caret stands at the
    // start of the lower line.
    if (i > 0 && line.first < layout_.letters.size() && layout_.letters[line.first].byteOffset > at) break;
    const Start start = GetStart(i);
    caret = start.at;
    for (size_t letter = line.first; letter < line.end && layout_.letters[letter].byteOffset < at; ++letter)
      caret.x += GetAdvance(layout_.letters[letter], start);
  }
  return caret + down;
}

bool Label::Shows(size_t at) const {
  Arrange();
  // If lines are left out, the bytes before the first hidden line are the visible ones.
  return lineCount_ == layout_.lines.size() ||
         layout_.letters[layout_.lines[lineCount_].first].byteOffset > at;
}

// ---- Drawing

Texture* Label::GetMainTexture() const {
  // The letters of outline fonts come from the one texture of the GlyphSheet; a bitmap font brings
  // its atlas, and without one there is no texture.
  if (!bitmapFont_) return &Service<GlyphSheet>().GetTexture();
  return bitmapFont_->atlas ? bitmapFont_->atlas->GetTexture() : nullptr;
}

void Label::Fill(std::vector<QuadBatch::Corner>& corners) {
  // Make all corners again if a new letter has moved all others in the GlyphSheet.
  const size_t begin = corners.size();
  uint32_t edition = 0;
  for (int i = 0; i < 4 && edition != Service<GlyphSheet>().GetEdition(); ++i) {
    // Noted before letters are added, so that a change during this pass is seen by the loop's
    // condition. After four passes the corners stay as they are.
    edition = Service<GlyphSheet>().GetEdition();
    // Drops the corners of the previous pass but keeps those that were in the list before this
    // call.
    corners.resize(begin);
    if (bitmapFont_) {
      AddPictures(corners);
    } else {
      AddLetters(corners);
    }
  }
  // Has to follow the loop, because it copies the finished corners.
  if (effect_ != Effect::None) AddEffect(corners, begin);
}

Label::Ink Label::GetInk(const TextLayout::Letter& letter) const {
  const Markup::Style& style = markup_.spans[letter.span].style;
  Color color = GetColor();
  // Markup replaces the colour but only scales the opacity: 0.5 in the markup and 0.5 in the
  // widget give 0.25, so fading the widget also fades coloured words.
  if (style.colored) color = {style.color.r, style.color.g, style.color.b, style.color.a * color.a};
  if (!gradient_) return {QuadBatch::Pack(color), QuadBatch::Pack(color)};
  return {QuadBatch::Pack(color * gradientTop_), QuadBatch::Pack(color * gradientBottom_)};
}

void Label::AddLetters(std::vector<QuadBatch::Corner>& corners) const {
  Arrange();
  const FontFace* const face = FontFace::Find(font_.Get());
  if (!face) return;
  GlyphSheet& sheet = Service<GlyphSheet>();
  const float density = GetDensity(crispness_);
  // Size 20 at density 1.5 is painted with 30 pixels, and `pixel` is then 20 / 30 = 0.67 units.
  const auto pixels =
      std::clamp(static_cast<int32_t>(std::lround(size_ * density)), int32_t{1}, kLargestLetter);
  const float pixel = size_ / static_cast<float>(pixels);
  // Letters must begin at whole screen pixels, or their edges would blur.
  const auto snap = [&](float value) { return std::round(value * density) / density; };
  const bool bold = fontStyle_ == FontStyle::Bold || fontStyle_ == FontStyle::BoldAndItalic;
  const bool italic = fontStyle_ == FontStyle::Italic || fontStyle_ == FontStyle::BoldAndItalic;
  ForEachLetter([&](const TextLayout::Letter& letter, Vector2 pen, float advance) {
    const Markup::Style& style = markup_.spans[letter.span].style;
    const Ink ink = GetInk(letter);
    // The pen stands at the top of the line, so go down to the base line: at size 20 with a base
    // line of 0.2, that is 16 units.
    const float base = pen.y - size_ * (1 - face->GetBaseLine());
    // This may change the sheet's edition and so outdate corners added earlier, which is why Fill
    // repeats the pass. Markup can add bold or italic to the label's style but not take it away.
    const auto& glyph = sheet.Find(*face, letter.glyph, pixels, bold || style.bold, italic || style.italic);
    // Glyphs without area, such as spaces, get no rectangle but can still be underlined below.
    if (glyph.high.x > glyph.low.x) {
      // At density 2, 10.3 becomes round(20.6) / 2 = 10.5.
      const Vector2 origin{snap(pen.x + letter.offset.x * size_), snap(base + letter.offset.y * size_)};
      AddQuad(corners, origin + glyph.low * pixel, origin + glyph.high * pixel, glyph.uv, ink.top,
              ink.bottom);
    }
    if (!style.underlined && !underlined_) return;
    const Vector2 white = sheet.GetWhite();
    const float line = snap(base - size_ * 0.1f), thickness = std::max(size_ / 16, 1.0f);
    // Covers the whole advance, including justified space, so the pieces join into one line. The
    // texture area is a single white point, which leaves the plain colour.
    AddQuad(corners, {pen.x, line - thickness}, {pen.x + advance, line}, {white.x, white.y, 0, 0}, ink.bottom,
            ink.bottom);
  });
}

void Label::AddPictures(std::vector<QuadBatch::Corner>& corners) const {
  const BitmapFont& font = *bitmapFont_;
  const Atlas* const atlas = font.atlas.Get();
  const Atlas::Sprite* const sheet = atlas ? atlas->Find(font.sprite) : nullptr;
  if (!atlas) return;
  // Converts the bitmap font's pixels to units: size 24 with a font of size 32 gives 0.75.
  const float unit = size_ / static_cast<float>(std::max(font.size, 1));
  ForEachLetter([&](const TextLayout::Letter& letter, Vector2 pen, float) {
    Ink ink = GetInk(letter);
    Rect rect;
    Vector2 offset;
    if (letter.kind == TextLayout::Letter::Kind::Symbol) {
      // `glyph` is an index into the symbols or into the glyphs, depending on the letter's kind.
      const BitmapFont::Symbol& symbol = font.symbols[letter.glyph];
      const Atlas::Sprite* const sprite = atlas->Find(symbol.sprite);
      if (!sprite) return;
      rect = sprite->rect;
      offset = symbol.offset;
      // White leaves the picture's own colours, while the alpha lets it fade with the label.
      if (symbols_ == Symbols::Normal) ink.top = ink.bottom = QuadBatch::Pack({1, 1, 1, GetAlpha()});
    } else {
      // A missing sheet sprite hides only ordinary letters; symbols have sprites of their own.
      if (!sheet) return;
      const BitmapFont::Glyph& glyph = font.glyphs[letter.glyph];
      // Glyph rectangles are relative to the font's sprite, so its place in the atlas is added.
      rect = {sheet->rect.x + glyph.rect.x, sheet->rect.y + glyph.rect.y, glyph.rect.width,
              glyph.rect.height};
      offset = glyph.offset;
    }
    if (rect.width <= 0 || rect.height <= 0) return;
    // The letter's offset is a multiple of the size, while the font's offset is in its pixels,
    // with y counted downwards from the top of the line.
    const Vector2 high{pen.x + letter.offset.x * size_ + (offset.x + rect.width) * unit,
                       pen.y - offset.y * unit};
    AddQuad(corners, high - Vector2{rect.width, rect.height} * unit, high, atlas->GetUv(rect), ink.top,
            ink.bottom);
  });
}

// Adds the shadow or outline: copies of the text, drawn before it.
void Label::AddEffect(std::vector<QuadBatch::Corner>& corners, size_t begin) const {
  const Vector2 by = effectDistance_;
  // A shadow uses only the first entry, which lies to the right and below for positive distances.
  const Vector2 outline[] = {{by.x, -by.y}, {-by.x, -by.y}, {-by.x, by.y}, {by.x, by.y}};
  const size_t copies = effect_ == Effect::Outline ? 4 : 1;
  const size_t count = corners.size() - begin;
  corners.resize(begin + count * (copies + 1));
  // Taken after the resize, which may move the vector's memory.
  const auto text = corners.begin() + static_cast<ptrdiff_t>(begin);
  // The text moves to the end so that it is drawn over its copies. With 8 corners and an outline,
  // the copies fill places 0 to 31 and the text 32 to 39, counted from `begin`.
  std::copy_n(text, count, text + static_cast<ptrdiff_t>(count * copies));
  const uint32_t tint = QuadBatch::Pack(effectColor_);
  for (size_t copy = 0; copy < copies; ++copy) {
    for (size_t i = 0; i < count; ++i) {
      QuadBatch::Corner corner = corners[begin + count * copies + i];
      corner.position += {outline[copy].x, outline[copy].y, 0};
      // Takes the effect's colour and multiplies both opacities, held in the top byte: 128 and 128
      // give 128 * 128 / 255 = 64. The effect thus fades with its letter.
      corner.color = (tint & 0xffffff) | ((corner.color >> 24) * (tint >> 24) / 255) << 24;
      corners[begin + count * copy + i] = corner;
    }
  }
}

}  // namespace engine::ui
