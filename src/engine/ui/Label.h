// A widget with a text, in an outline font or a bitmap font. The text may hold markup (see Markup.h). The
// size of the text can be read as soon as the text is set.
#pragma once

#include "engine/ui/TextLayout.h"
#include "engine/ui/Widget.h"

namespace engine::ui {

class Label final : public Widget {
 public:
  enum class FontStyle : int32_t { Normal, Bold, Italic, BoldAndItalic };
  // Automatic aligns the text to the side where the pivot is.
  enum class Alignment : int32_t { Automatic, Left, Center, Right, Justified };
  // What happens when the text doesn't fit the rectangle. ShrinkContent makes the letters smaller,
  // ClampContent leaves out the last lines. ResizeFreely always gives the rectangle the size of the text,
  // ResizeHeight only its height.
  enum class Overflow : int32_t { ShrinkContent, ClampContent, ResizeFreely, ResizeHeight };
  enum class Effect : int32_t { None, Shadow, Outline };
  // How the symbols of a bitmap font show: as the characters that they replace, as pictures in their own
  // colours, or as pictures in the colour of the text.
  enum class Symbols : int32_t { None, Normal, Colored };
  // When letters are painted at the resolution of the screen, which makes them crisp. Otherwise they are
  // painted at the resolution of the interface, and scaled with it.
  enum class Crispness : int32_t { Never, OnDesktop, Always };
  static void Describe(TypeBuilder<Label>& type);

  const std::string& GetText() const { return text_; }
  void SetText(std::string text) { Change(text_, std::move(text)); }
  Font* GetFont() const { return font_.Get(); }
  void SetFont(Font* font) { Change(font_, Ref<Font>(font)); }
  // The bitmap font; if set, it is used instead of the outline font.
  BitmapFont* GetBitmapFont() const { return bitmapFont_.Get(); }
  void SetBitmapFont(BitmapFont* font) { Change(bitmapFont_, Ref<BitmapFont>(font)); }
  int32_t GetFontSize() const { return fontSize_; }
  void SetFontSize(int32_t size) { Change(fontSize_, std::max(size, 1)); }
  FontStyle GetFontStyle() const { return fontStyle_; }
  void SetFontStyle(FontStyle style) { Change(fontStyle_, style); }
  // Underlines the whole text, whatever its markup says.
  bool IsUnderlined() const { return underlined_; }
  void SetUnderlined(bool underlined) { Change(underlined_, underlined); }
  Alignment GetAlignment() const { return alignment_; }
  void SetAlignment(Alignment alignment) { Change(alignment_, alignment); }
  Overflow GetOverflow() const { return overflow_; }
  void SetOverflow(Overflow overflow) { Change(overflow_, overflow); }
  // Most lines to show; 0 for any number.
  int32_t GetMaxLines() const { return maxLines_; }
  void SetMaxLines(int32_t lines) { Change(maxLines_, std::max(lines, 0)); }
  // Additional space between letters (x) and between lines (y).
  Vector2 GetSpacing() const { return spacing_; }
  void SetSpacing(Vector2 spacing) { Change(spacing_, spacing); }
  bool HasMarkup() const { return markupEnabled_; }
  void SetMarkup(bool enabled) { Change(markupEnabled_, enabled); }
  Symbols GetSymbols() const { return symbols_; }
  void SetSymbols(Symbols symbols) { Change(symbols_, symbols); }
  void SetCrispness(Crispness crispness) { Change(crispness_, crispness); }

  // Whether the text's colours are multiplied with a gradient, which runs from the top to the bottom of each
  // line.
  bool HasGradient() const { return gradient_; }
  void SetGradient(bool gradient) { Change(gradient_, gradient); }
  Color GetGradientTop() const { return gradientTop_; }
  void SetGradientTop(Color color) { Change(gradientTop_, color); }
  Color GetGradientBottom() const { return gradientBottom_; }
  void SetGradientBottom(Color color) { Change(gradientBottom_, color); }
  Effect GetEffect() const { return effect_; }
  void SetEffect(Effect effect) { Change(effect_, effect); }
  Color GetEffectColor() const { return effectColor_; }
  void SetEffectColor(Color color) { Change(effectColor_, color); }
  Vector2 GetEffectDistance() const { return effectDistance_; }
  void SetEffectDistance(Vector2 distance) { Change(effectDistance_, distance); }

  // Size of the text alone, which may differ from that of the widget.
  Vector2 GetPrintedSize() const;
  // The text without its markup.
  const std::string& GetShownText() const;
  // The link at a point of the world; empty where there is none.
  std::string GetUrlAt(Vector3 world) const;
  // For input fields. `FindCharacter` returns the character of the shown text nearest to a point in the
  // label's space, as a byte offset. `GetCaret` returns the lower end of a caret that stands before the byte
  // `at`; a caret is as high as a line.
  size_t FindCharacter(Vector2 local) const;
  Vector2 GetCaret(size_t at) const;
  // Whether the byte `at` of the shown text is on a visible line.
  bool Shows(size_t at) const;

  void SetSize(int32_t width, int32_t height) override;
  Texture* GetMainTexture() const override;
  void Fill(std::vector<QuadBatch::Corner>& corners) override;
  void OnEnabled() override;

 private:
  template <class T>
  void Change(T& field, T value) {
    if (field == value) return;
    field = std::move(value);
    TextChanged();
  }
  void TextChanged();
  // Breaks the text into lines again if it has changed.
  void Arrange() const;
  // Gives the rectangle the size of the text if `overflow_` says so.
  void FitRectangle();
  float GetLineHeight() const { return size_ + spacing_.y; }
  // The upper left corner of a line, and the width that justified text adds to each of its spaces.
  struct Start {
    Vector2 at;
    float stretch;
  };
  Start GetStart(size_t line) const;
  float GetAdvance(const TextLayout::Letter& letter, const Start& start) const;
  // Calls use(letter, pen, advance) for each visible letter; the pen stands at the top of the line.
  template <class F>
  void ForEachLetter(F&& use) const;
  struct Ink {
    uint32_t top, bottom;
  };
  Ink GetInk(const TextLayout::Letter& letter) const;
  void AddLetters(std::vector<QuadBatch::Corner>& corners) const;
  void AddPictures(std::vector<QuadBatch::Corner>& corners) const;
  void AddEffect(std::vector<QuadBatch::Corner>& corners, size_t begin) const;

  std::string text_;
  Ref<Font> font_;
  Ref<BitmapFont> bitmapFont_;
  int32_t fontSize_ = 16;
  FontStyle fontStyle_ = FontStyle::Normal;
  bool underlined_ = false;
  Alignment alignment_ = Alignment::Automatic;
  Overflow overflow_ = Overflow::ShrinkContent;
  int32_t maxLines_ = 0;
  Vector2 spacing_;
  bool markupEnabled_ = true;
  Symbols symbols_ = Symbols::Normal;
  Crispness crispness_ = Crispness::OnDesktop;
  bool gradient_ = false;
  Color gradientTop_, gradientBottom_{0.7f, 0.7f, 0.7f, 1};
  Effect effect_ = Effect::None;
  Color effectColor_{0, 0, 0, 1};
  Vector2 effectDistance_{1, 1};

  // Results of `Arrange`, computed from the fields above.
  mutable Markup markup_;
  mutable TextLayout layout_;
  mutable float size_ = 16;
  mutable size_t lineCount_ = 0;
  mutable bool arranged_ = false;
};
void DescribeType(TypeBuilder<Label::FontStyle>& type);
void DescribeType(TypeBuilder<Label::Alignment>& type);
void DescribeType(TypeBuilder<Label::Overflow>& type);
void DescribeType(TypeBuilder<Label::Effect>& type);
void DescribeType(TypeBuilder<Label::Symbols>& type);
void DescribeType(TypeBuilder<Label::Crispness>& type);

}  // namespace engine::ui
