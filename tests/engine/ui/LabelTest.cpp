/*
 * Checks how labels turn marked text into styled runs, lines, sizes and drawn corners, and how
 * points are traced back to characters and links. Markup and line breaks are tested on their own;
 * the rest shares a fixture with one label of font size 20 under a panel. Sizes are read straight
 * after the setters, with no frame in between. Expected widths are mostly taken from other
 * measured text or given a tolerance, since they depend on the font file. Drawn output is counted
 * in corners, four to a quad.
 */
#include "engine/ui/Label.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/World.h"
#include "engine/base/Files.h"
#include "engine/ui/GlyphSheet.h"
#include "engine/ui/Panel.h"
#include "engine/ui/TextLayout.h"
#include "engine/ui/Types.h"

namespace engine::ui {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using Corners = std::vector<QuadBatch::Corner>;

// One Markup reads all cases in turn, so each Read has to replace what the former one left, not
// add to it.
TEST(Markup, TakesItsMarksOutOfTheText) {
  struct {
    const char* marked;
    const char* text;
    // A span is a run of text in one style, and a mark with no text makes none. In the second case
    // "cri", the line break and "-40" make three, though the break between them has no mark of its
    // own.
    size_t spans;
  } const cases[] = {
      {"plain", "plain", 1},
      {"[FF0000]cri[-]\n[FFFFFF]-40[-]", "cri\n-40", 3},
      {"[b]bold [i]both[/i][/b] [u]line[/u]", "bold both line", 4},
      {"array[3] [12345] [b", "array[3] [12345] [b", 1},
      {"[-][/b][/url]", "", 0},
      {"[]x[GGGGGG]", "[]x[GGGGGG]", 1},
      {"[80ff0040]half[-][-]", "half", 1},
  };
  Markup markup;
  for (const auto& c : cases) {
    markup.Read(c.marked, true);
    EXPECT_EQ(markup.text, c.text);
    EXPECT_EQ(markup.spans.size(), c.spans) << c.marked;
    // With marks switched off, the same text comes back untouched, brackets included.
    markup.Read(c.marked, false);
    EXPECT_EQ(markup.text, c.marked);
  }
  // Colours nest: each [-] ends only the innermost. So d is green again like b, and e has no
  // colour, like a.
  markup.Read("a[00FF00]b[0000FF]c[-]d[-]e", true);
  ASSERT_EQ(markup.spans.size(), 5u);
  EXPECT_EQ(markup.spans[3].style, markup.spans[1].style) << "the outer colour is back";
  EXPECT_FALSE(markup.spans[4].style.colored);
}

class LabelTest : public testing::Test {
 protected:
  // The label is a reference and must be bound here, so MakeLabel runs before the constructor's
  // body and may use only members declared above the label.
  LabelTest() : label(MakeLabel()) {}
  Label& MakeLabel() {
    RegisterTypes();
    font.name = "Letters";
    font.file = &file;
    panel = &world.CreateObject("panel").AddComponent<Panel>();
    Label& made = world.CreateObject("label", &panel->GetTransform()).AddComponent<Label>();
    made.SetFont(&font);
    made.SetFontSize(20);
    return made;
  }
  // Leaves the label with this text and in ResizeFreely mode, so a test has to choose its own
  // overflow after the call.
  float WidthOf(const char* text) {
    label.SetOverflow(Label::Overflow::ResizeFreely);
    label.SetText(text);
    return label.GetPrintedSize().x;
  }
  Corners Draw() {
    Corners corners;
    label.Fill(corners);
    return corners;
  }
  // The number of lines of a text in a rectangle that is as wide as another text.
  int32_t LinesOf(const char* text, const char* asWideAs) {
    // Rounded up, because a width cut to whole pixels could be too narrow for the very text that
    // it was measured from.
    const auto width = static_cast<int32_t>(std::ceil(WidthOf(asWideAs)));
    label.SetOverflow(Label::Overflow::ResizeHeight);
    // The height of 1 is only a start; in ResizeHeight mode the text sets it, at 20 pixels a line,
    // hence the division below.
    label.SetSize(width, 1);
    label.SetText(text);
    return label.GetHeight() / 20;
  }

  World world;
  TextAsset file{"Letters", ReadFile("sample/Resources/Letters.ttf")};
  Font font;
  Panel* panel = nullptr;
  // Must stay the last member: MakeLabel sets the panel, and if the panel were declared later, its
  // initializer would set it back to null.
  Label& label;
};

TEST_F(LabelTest, IsMeasuredAsSoonAsItsTextIsSet) {
  label.SetOverflow(Label::Overflow::ResizeFreely);
  label.SetText("中文");
  // Chinese characters are as wide as the font size, so two of them take about 2 * 20 pixels.
  EXPECT_NEAR(label.GetPrintedSize().x, 40, 2);
  EXPECT_EQ(label.GetHeight(), 20);
  const int32_t width = label.GetWidth();
  label.SetText("[FF0000]中[-]文\n文");
  // The marks take no room and the second line is shorter than the first, so only the height
  // grows.
  EXPECT_EQ(label.GetWidth(), width);
  EXPECT_EQ(label.GetHeight(), 40);
  label.SetFontSize(40);
  EXPECT_NEAR(label.GetPrintedSize().x, 80, 4);
  label.SetText("");
  EXPECT_EQ(label.GetWidth(), 0);
}

TEST_F(LabelTest, WrapsBetweenWordsAndBetweenChineseCharacters) {
  EXPECT_EQ(LinesOf("one two three", "one two three"), 1);
  EXPECT_EQ(LinesOf("one two three", "two three"), 2);
  EXPECT_EQ(LinesOf("one two three", "three"), 3);
  EXPECT_EQ(LinesOf("三十四五六", "三十四"), 2);
  // Three characters fit a line, but the comma may not begin the second, so 四 goes down with it:
  // 三十, then 四，五, then 六.
  EXPECT_EQ(LinesOf("三十四，五六", "三十四"), 3) << "no line begins with a comma";
  EXPECT_EQ(LinesOf("wwwwww", "www"), 2) << "a word that fits no line is cut";
  // The empty line between the two breaks counts as a line too.
  EXPECT_EQ(LinesOf("a\n\nb", "aaa"), 3);
  EXPECT_EQ(LinesOf("one    ", "one"), 1) << "spaces may hang over";
}

TEST(LineBreaks, AThaiLineMayEndBeforeALeadingVowel) {
  struct {
    const char* before;
    const char* after;
    bool breaks;
  } const cases[] = {
      {"สวัสดี", "เพื่อน", true}, {"กิน", "ไหม", true},    {"เ", "เม่น", false},
      {"(", "เพื่อน", false},   {"abc", "เพื่อน", false}, {"สวัส", "ดี", false},
  };
  std::vector<char> breaks;
  for (const auto& one : cases) {
    FindLineBreaks(std::string(one.before) + one.after, breaks);
    // There is a flag for each byte, and a break after a character is marked at its last byte;
    // Thai letters take three bytes each in UTF-8.
    EXPECT_EQ(breaks[std::string_view(one.before).size() - 1] != 0, one.breaks) << one.before << one.after;
  }
}

TEST_F(LabelTest, ShrinksOrCutsWhatDoesNotFit) {
  // Measured first, because WidthOf changes the overflow mode that the next line sets.
  const float width = WidthOf("one two three");
  label.SetOverflow(Label::Overflow::ShrinkContent);
  // At full size the text needs more than one line of this width, but there is height for just
  // one. Shrunk to half, two lines of 10 pixels fill the 20.
  label.SetSize(static_cast<int32_t>(width / 2), 20);
  EXPECT_LE(label.GetPrintedSize().x, width / 2 + 0.1f);
  EXPECT_LE(label.GetPrintedSize().y, 20);
  EXPECT_GE(label.GetPrintedSize().y, 18) << "two lines of ten pixels";

  label.SetOverflow(Label::Overflow::ClampContent);
  EXPECT_EQ(label.GetPrintedSize().y, 20);
  EXPECT_EQ(Draw().size(), 4 * 3u) << "one";
  label.SetSize(1000, 100);
  label.SetText("a\nb\nc\nd");
  label.SetMaxLines(2);
  // The rectangle has room for five lines of 20, so it is the limit of two that gives 40.
  EXPECT_EQ(label.GetPrintedSize().y, 40);
}

TEST_F(LabelTest, StandsWhereItsPivotAndAlignmentSay) {
  label.SetSize(200, 100);
  label.SetOverflow(Label::Overflow::ClampContent);
  label.SetText("H");
  // Corners 0 and 2 of a quad lie opposite each other, so halfway between them is the middle of
  // the letter.
  const auto middle = [&] {
    const Corners corners = Draw();
    return Vector2{(corners[0].position.x + corners[2].position.x) / 2,
                   (corners[0].position.y + corners[2].position.y) / 2};
  };
  EXPECT_NEAR(middle().x, 0, 2);
  EXPECT_NEAR(middle().y, 0, 4);
  label.SetAlignment(Label::Alignment::Right);
  // The right edge is at 200 / 2 = 100, and the middle of the letter is about 8 pixels left of it.
  EXPECT_NEAR(middle().x, 92, 4);
  label.SetAlignment(Label::Alignment::Automatic);
  label.SetPivot(Widget::Pivot::TopLeft);
  // Automatic alignment follows the pivot: the text now begins at x = 0, and its line of 20 pixels
  // hangs below y = 0, with its middle at -10.
  EXPECT_NEAR(middle().x, 8, 4);
  EXPECT_NEAR(middle().y, -10, 4);
}

TEST_F(LabelTest, DrawsColoursLinesAndCopies) {
  label.SetSize(200, 20);
  label.SetColor({1, 1, 1, 0.5f});
  label.SetText("a[FF0000]b[-] [u]c[/u]");
  Corners corners = Draw();
  ASSERT_EQ(corners.size(), 16u) << "three letters and a line; nothing for the space";
  // Colours are packed with alpha in the highest byte and red in the lowest. An alpha of 0.5
  // becomes 0x80, and pure red 0x800000ff.
  EXPECT_EQ(corners[0].color, 0x80ffffffu);
  EXPECT_EQ(corners[4].color, 0x800000ffu);

  label.SetText("a");
  label.SetGradient(true);
  label.SetGradientBottom({0, 0, 0, 1});
  corners = Draw();
  // Corner 0 is at the bottom of the quad and corner 1 at the top, so they show the two ends of
  // the gradient. The label's alpha still applies to both.
  EXPECT_EQ(corners[0].color, 0x80000000u);
  EXPECT_EQ(corners[1].color, 0x80ffffffu);

  label.SetEffect(Label::Effect::Outline);
  label.SetEffectColor({0, 1, 0, 0.5f});
  corners = Draw();
  // The outline is four copies of the letter, drawn before the letter itself: 5 quads of 4
  // corners.
  ASSERT_EQ(corners.size(), 20u);
  // The effect's alpha is multiplied by the label's: 0.5 * 0.5 = 0.25, which is 0x40.
  EXPECT_EQ(corners[0].color, 0x4000ff00u) << "behind the text";
  // The letter's own quad begins at corner 16, so 17 is its top corner and keeps the white end of
  // the gradient.
  EXPECT_EQ(corners[17].color, 0x80ffffffu);
}

TEST_F(LabelTest, KnowsTheLinkAndTheCharacterUnderAPoint) {
  label.SetOverflow(Label::Overflow::ResizeFreely);
  label.SetPivot(Widget::Pivot::TopLeft);
  label.SetText("see [url=shop/3]here[/url] or\n[url=b]中[/url]");
  label.GetTransform().SetLocalPosition({100, 0, 0});
  // Characters are counted in bytes of the text without its marks, "see here or", a line break, 中.
  // So "here" is 4 to 7 and 中 begins at 12. The caret is relative to the label, hence the 100
  // added for the label's place.
  const auto url = [&](size_t at) {
    const Vector2 caret = label.GetCaret(at);
    return label.GetUrlAt({100 + caret.x + 2, caret.y + 5, 0});
  };
  EXPECT_EQ(url(1), "");
  EXPECT_EQ(url(4), "shop/3");
  EXPECT_EQ(url(7), "shop/3");
  EXPECT_EQ(url(9), "");
  EXPECT_EQ(url(12), "b");
  EXPECT_EQ(label.GetUrlAt({0, 0, 0}), "");

  // 15 is the end of the text, as 中 fills bytes 12 to 14.
  for (const size_t at : {0u, 5u, 12u, 15u}) {
    const Vector2 caret = label.GetCaret(at);
    EXPECT_EQ(label.FindCharacter({caret.x + 1, caret.y + 10}), at);
  }
}

TEST_F(LabelTest, SharesOneSheetThatStartsAfreshWhenItIsFull) {
  label.SetOverflow(Label::Overflow::ResizeFreely);
  label.SetText("stay");
  Label& other = world.CreateObject("other", &panel->GetTransform()).AddComponent<Label>();
  other.SetFont(&font);
  other.SetOverflow(Label::Overflow::ResizeFreely);
  Panel::RefreshAll();
  const uint32_t edition = Service<GlyphSheet>().GetEdition();
  // 230 sizes of ten characters each are to fill the sheet; the assertion after the loop makes
  // sure that they did, as the rest would prove nothing otherwise.
  for (int32_t size = 20; size < 250; ++size) {
    other.SetFontSize(size);
    other.SetText("的一是在不了有和人这");
    Panel::RefreshAll();
  }
  ASSERT_GT(Service<GlyphSheet>().GetEdition(), edition);
  // Filling by hand tells where the letters are now, to compare with what the panel has drawn.
  // Both begin with the corners of "stay".
  Corners now;
  label.Fill(now);
  EXPECT_EQ(label.GetBatch(), other.GetBatch());
  const Corners& drawn = label.GetBatch()->corners;
  EXPECT_EQ(drawn[0].uv, now[0].uv) << "it was drawn again from its new place";
}

TEST_F(LabelTest, ShowsPicturesOfABitmapFontForLettersAndSequences) {
  Texture texture;
  texture.width = texture.height = 100;
  Atlas atlas;
  atlas.texture = &texture;
  atlas.sprites = {{"letters", {10, 20, 50, 50}, {}, {}}, {"critical", {60, 0, 30, 10}, {}, {}}};
  BitmapFont bitmap;
  bitmap.atlas = &atlas;
  bitmap.sprite = "letters";
  bitmap.size = 10;
  bitmap.glyphs = {{"c", {0, 0, 5, 8}, {0, 2}, 6}, {"4", {5, 0, 5, 8}, {0, 2}, 6}};
  bitmap.symbols = {{"cri", "critical", {}, 0}};
  bitmap.kernings = {{"4", "4", -1}};
  label.SetBitmapFont(&bitmap);
  label.SetOverflow(Label::Overflow::ResizeFreely);
  label.SetText("[FF0000]cric44[-]");
  // The bitmap font has size 10 and the label 20, so all is doubled: the picture for "cri" is 30
  // wide, c and the first 4 advance by 6, and the second 4 by 6 - 1 for the kerning.
  EXPECT_EQ(label.GetPrintedSize().x, 2 * (30 + 6 + 6 + 5));
  label.SetColor({1, 1, 1, 1});
  Corners corners = Draw();
  ASSERT_EQ(corners.size(), 16u);
  EXPECT_EQ(corners[0].color, 0xffffffffu);
  // Sprites are measured from the top of the texture but uv from its bottom. The lower left corner
  // of "critical" is at 60 / 100 and 1 - 10 / 100.
  EXPECT_EQ(corners[0].uv, (Vector2{0.6f, 0.9f}));
  EXPECT_EQ(corners[4].color, 0xff0000ffu);
  // The c lies at the start of the sprite "letters", at 10, 20, and is 8 high: 1 - 28 / 100 =
  // 0.72.
  EXPECT_EQ(corners[4].uv, (Vector2{0.1f, 0.72f}));
  EXPECT_EQ(label.GetMainTexture(), &texture);

  label.SetSymbols(Label::Symbols::Colored);
  EXPECT_EQ(Draw()[0].color, 0xff0000ffu);
  label.SetSymbols(Label::Symbols::None);
  // Without symbols "cri" is read as letters; r and i have no glyph, which leaves c, c, 4 and 4.
  EXPECT_EQ(Draw().size(), 16u) << "c, and what the font doesn't know is left out";
}

TEST_F(LabelTest, WhatTheFontLacksIsNoGap) {
  label.SetText("a\U0001F43B\tb");
  // Four characters give three quads: the one that the font lacks still gets one, and the tab
  // draws nothing.
  EXPECT_EQ(Draw().size(), 3 * 4u);
}

// Each bundle that needs the font brings it along, and so does each time that it is loaded.
TEST_F(LabelTest, CopiesOfAFontAreOne) {
  TextAsset again("Letters", file.GetText());
  Font copy;
  copy.file = &again;
  // Asset and font are both new objects, so the face has to be found by what the asset holds, not
  // by its address.
  EXPECT_EQ(FontFace::Find(&copy), FontFace::Find(&font));
}

TEST_F(LabelTest, ABadFontShowsNothing) {
  const TextAsset noFont("bad", "no font at all");
  Font bad;
  bad.file = const_cast<TextAsset*>(&noFont);
  label.SetFont(&bad);
  label.SetText("text");
  EXPECT_THAT(Draw(), IsEmpty());
  EXPECT_EQ(label.GetPrintedSize().x, 0);
  // With no glyphs to measure, asking for a caret must still give an answer, on the same line for
  // each character.
  EXPECT_EQ(label.GetCaret(2).y, label.GetCaret(0).y);
}

}  // namespace
}  // namespace engine::ui
