/*
 * Feeds HTML to a UIHTMLLabel and checks the child labels, sprites and buttons that it makes. Show
 * sets the text and runs a frame, then Labels and Texts read the pieces from the children in
 * order. The hooks and flags of HTMLLayout are global, so the fixture sets the hooks for each
 * test, and its font and atlas stand in for loaded assets.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstring>

#include "engine/World.h"
#include "engine/base/Files.h"
#include "engine/scene/SceneTypes.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Types.h"
#include "engine/ui/input/Button.h"
#include "engine/ui/layout/ScrollDrag.h"
#include "interface/Types.h"
#include "interface/richtext/AutoPositionByHTML.h"
#include "interface/richtext/AutoSizeByHTML.h"
#include "interface/richtext/HTMLLayout.h"
#include "interface/richtext/HTMLManager.h"
#include "interface/richtext/TagDepth.h"

namespace interface {
namespace {

using engine::Color;
using engine::SceneObject;
using engine::ui::Label;
using testing::ElementsAre;

class LinkTarget final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<LinkTarget>& type) {
    type.Name("Test.LinkTarget").Base<Component>().Methods<&LinkTarget::onLinkClicked>();
  }
  void onLinkClicked(SceneObject* piece) { clicked.push_back(piece->GetComponent<Label>()->GetText()); }
  std::vector<std::string> clicked;
};

// A base class rather than a member: bases are built before the fixture's members, whose
// initializers already create components of these types.
struct WithTypes {
  WithTypes() {
    engine::RegisterSceneTypes();
    engine::ui::RegisterTypes();
    RegisterTypes();
    engine::Registry::Add<LinkTarget>();
  }
};

class HTMLTest : public testing::Test, WithTypes {
 protected:
  HTMLTest() {
    font.file = &file;
    label.defaultFont = &font;
    label.maxLineWidth = 400;
    HTMLLayout::findFont = nullptr;
    HTMLLayout::findAtlas = [this](const std::string& name) {
      return name == "icons" && atlasThere ? &atlas : nullptr;
    };
  }
  // The hook captures this, so it must not outlive the fixture.
  ~HTMLTest() override { HTMLLayout::findAtlas = nullptr; }

  void Show(std::string html) {
    label.SetHtml(std::move(html));
    world.Frame(0.1);
  }
  std::vector<Label*> Labels() { return label.GetSceneObject().GetComponentsInChildren<Label>(); }
  std::vector<std::string> Texts() {
    std::vector<std::string> texts;
    for (const Label* const piece : Labels()) texts.push_back(piece->GetText());
    return texts;
  }

  engine::World world;
  engine::TextAsset file{"Letters", engine::ReadFile("sample/Resources/Letters.ttf")};
  engine::Font font;
  engine::Atlas atlas;
  bool atlasThere = true;
  SceneObject& managers = world.CreateObject("managers");
  HTMLManager& manager = managers.AddComponent<HTMLManager>();
  UIHTMLLabel& label = world.CreateObject("html").AddComponent<UIHTMLLabel>();
};

TEST_F(HTMLTest, MakesAPieceOfEachStretchThatLooksTheSame) {
  // A piece ends wherever the look changes, so even the single space between the bold word and the
  // coloured one becomes a piece. The entity is decoded before the text is shown.
  Show("one two <b>three</b> <font color='#00ff00' size=40>four</font><br>五六&amp;");
  ASSERT_THAT(Texts(), ElementsAre("one two ", "three", " ", "four", "五六&"));
  const auto pieces = Labels();
  EXPECT_EQ(pieces[0]->GetFontSize(), 20);
  EXPECT_EQ(pieces[1]->GetFontStyle(), Label::FontStyle::Bold);
  EXPECT_EQ(pieces[3]->GetFontSize(), 40);
  EXPECT_EQ(pieces[3]->GetColor(), (Color{0, 1, 0, 1}));
  // The tallest piece sets the height of its line: size 40 pushes the fifth piece down by at least
  // 40, and its own line of 20 brings the total to about 60.
  EXPECT_LE(pieces[4]->GetTransform().GetLocalPosition().y, -40);
  EXPECT_EQ(pieces[4]->GetTransform().GetLocalPosition().x, 0);
  EXPECT_GT(label.GetTextSize().y, 59);
  EXPECT_LT(label.GetTextSize().x, 250);
}

TEST_F(HTMLTest, WrapsAtItsWidth) {
  label.maxLineWidth = 65;
  // At size 20 each character takes about 20 units, so three fit into 65. The comma may not begin
  // a line, so 四 moves down with it and the first line holds just two. Three lines of 20 make the
  // height of 60.
  Show("三十四，五六");
  EXPECT_THAT(Texts(), ElementsAre("三十", "四，五", "六"));
  EXPECT_EQ(label.GetTextSize().y, 60);
}

TEST_F(HTMLTest, CutsWordsThatAreLongerThanALine) {
  // Each case lists the expected pieces from top to bottom. A word is cut if it doesn't fit a line
  // of its own, as nine é become five and four, while wwww fits and stays whole. The div's width
  // replaces the label's for its content: 30 units hold two é, and the text after it has the full
  // width again.
  const struct {
    const char* html;
    std::vector<std::string> lines;
  } cases[] = {
      {"one ééééééééé two", {"one", "ééééé", "éééé", "two"}},
      {"one wwww two", {"one", "wwww", "two"}},
      {"<a href='x'>ééééééééé</a>", {"ééééé", "éééé"}},
      {"<div style='width: 30px'>éééé</div>éééé", {"éé", "éé", "éééé"}},
      {"ééééé<font size=40>éé</font>", {"ééééé", "éé"}},
  };
  label.maxLineWidth = 62;
  for (const auto& one : cases) {
    Show(one.html);
    EXPECT_THAT(Texts(), testing::ElementsAreArray(one.lines)) << one.html;
  }
}

TEST_F(HTMLTest, AFingerThatBeginsOnALinkScrollsTheText) {
  Show("see <a href='shop/3'>the shop</a>");
  // Piece 1 is the link, after "see ". It needs its own ScrollDrag because the finger lands on the
  // link's piece and not on the text around it.
  EXPECT_NE(Labels()[1]->GetComponent<engine::ui::ScrollDrag>(), nullptr);
}

TEST_F(HTMLTest, TagsWithoutEndLoseNoText) {
  const auto repeat = [](const char* text, int count) {
    std::string all;
    while (count-- > 0) all += text;
    return all;
  };
  const std::string deep = repeat("<b>", 12'000) + "deep" + repeat("</B>", 12'000) + "<i>end</i>";
  // The first 100 opening tags stay, with as many ends; the upper-case ends show that case doesn't
  // matter. Ends must be dropped along with their openings, so that the text behind them is italic
  // and no longer bold.
  EXPECT_EQ(LimitTagDepth(deep), repeat("<b>", 100) + "deep" + repeat("</B>", 100) + "<i>end</i>");
  Show(deep);
  ASSERT_THAT(Texts(), ElementsAre("deep", "end"));
  EXPECT_EQ(Labels()[0]->GetFontStyle(), Label::FontStyle::Bold);
  EXPECT_EQ(Labels()[1]->GetFontStyle(), Label::FontStyle::Italic);
  // These are no deeper than they look.
  for (const char* text : {"<p>one<br>", "<b>one</b>", "a<b>one</i></b>", "1 < 2 <a href='a>b'>one</a>",
                           "<ul><li>one<li><p>two</ul>", "<table><tr><td>one<td>two<tr><th>three</table>"})
    EXPECT_EQ(LimitTagDepth(repeat(text, 1'000)), repeat(text, 1'000));
  // These are deeper than they look: what seems to end them doesn't.
  for (const char* text :
       {"<b '>x", "<b =\">x", "<b><!-- </b> -->x", "<b><!x </b>", "<b><marquee></b></marquee>"})
    EXPECT_LT(LimitTagDepth(repeat(text, 1'000)).size(), 900 * std::strlen(text)) << text;
}

TEST_F(HTMLTest, RedrawsOnceForEachTextThatIsSet) {
  int32_t redrawn = 0;
  label.onUpdated.Add([&] { ++redrawn; });
  Show("same");
  // A frame without new text must not redraw, so the count stays at one.
  world.Frame(0.1);
  EXPECT_EQ(redrawn, 1);
  // Setting an equal text still counts as a new one. It replaces the old piece instead of adding a
  // second.
  Show("same");
  EXPECT_EQ(redrawn, 2);
  EXPECT_EQ(Labels().size(), 1u);
  // A changed field shows after the next SetHtml, which is why an equal text must not be skipped.
  label.fontSize = 30;
  Show("same");
  EXPECT_EQ(Labels()[0]->GetFontSize(), 30);
}

TEST_F(HTMLTest, LinksCallTheirReceiver) {
  auto& target = managers.AddComponent<LinkTarget>();
  label.linkReceiver = &target;
  Show("see <a href='shop/3'>the shop</a>");
  ASSERT_THAT(Texts(), ElementsAre("see ", "the shop"));
  Label& link = *Labels()[1];
  EXPECT_NEAR(link.GetColor().g, 0.5f, 0.01f);
  // The click passes the piece's own object to the receiver, which reads the link's text from it.
  link.GetComponent<engine::ui::Button>()->OnClick();
  EXPECT_THAT(target.clicked, ElementsAre("the shop"));

  label.linkMode = UIHTMLLabel::LinkMode::Ignore;
  Show("see <a href='shop/3'>the shop</a>");
  // An ignored link looks like the text around it, so both stretches join into one piece and no
  // button is made.
  EXPECT_THAT(Texts(), ElementsAre("see the shop"));
  EXPECT_EQ(label.GetSceneObject().GetComponentInChildren<engine::ui::Button>(), nullptr);
}

TEST_F(HTMLTest, PicturesMayComeLater) {
  atlas.sprites = {{"coin", {0, 0, 30, 24}, {}, {}}};
  atlasThere = false;
  Show("5 <img src='icons/coin'>");
  EXPECT_EQ(label.GetSceneObject().GetComponentInChildren<engine::ui::Sprite>(), nullptr);
  atlasThere = true;
  // The raised counter tells the label that an atlas has arrived; the picture appears without
  // another SetHtml.
  ++HTMLLayout::atlasesLoaded;
  world.Frame(0.1);
  const auto* const coin = label.GetSceneObject().GetComponentInChildren<engine::ui::Sprite>();
  ASSERT_NE(coin, nullptr);
  EXPECT_EQ(coin->GetWidth(), 30);
  EXPECT_GT(coin->GetTransform().GetLocalPosition().x, 10);
}

TEST_F(HTMLTest, OthersFollowItsSize) {
  SceneObject& frame = world.CreateBlank("frame");
  auto& box = frame.AddComponent<engine::ui::Sprite>();
  // The label is assigned before Place puts the frame into the world, so the component has it from
  // its start.
  frame.AddComponent<AutoSizeByHTML>().html = &label;
  world.Place(frame);
  SceneObject& corner = world.CreateBlank("corner");
  SceneObject& target = world.CreateObject("target");
  target.GetTransform().SetPosition({500, 300, 0});
  auto& position = corner.AddComponent<AutoPositionByHTML>();
  position.html = &label;
  position.anchorTarget = &target.GetTransform();
  position.anchorX = AutoPositionByHTML::AnchorX::Right;
  position.anchorY = AutoPositionByHTML::AnchorY::Bottom;
  world.Place(corner);
  Show("五六");
  const engine::Vector2 size = label.GetTextSize();
  EXPECT_NEAR(size.x, 40, 2);
  // The frame adds 20 to the text in each direction: about 40 becomes 60 in width, and one line of
  // 20 becomes 40 in height.
  EXPECT_EQ(box.GetWidth(), static_cast<int32_t>(size.x) + 20);
  EXPECT_EQ(box.GetHeight(), 40);
  // Right moves the corner left by the text's width, Bottom moves it up by the height: a target at
  // (500, 300) and a text of 40 by 20 give (460, 320).
  EXPECT_EQ(corner.GetTransform().GetPosition(), (engine::Vector3{500 - size.x, 320, 0}));
}

TEST_F(HTMLTest, WithoutItsManagerNothingShows) {
  // Cleared after the fixture has made the manager, so that the label finds the layout not ready.
  HTMLLayout::ready = false;
  Show("text");
  EXPECT_TRUE(Labels().empty());
  EXPECT_EQ(label.GetTextSize().x, 0);
}

}  // namespace
}  // namespace interface
