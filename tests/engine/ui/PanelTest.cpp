/*
 * Tests how panels gather their widgets into batches of quads, and how widgets get their size and
 * place from anchors, pivots and the screen. A test hangs widgets under a panel, changes them and
 * calls Panel::RefreshAll, then reads what was drawn from the global list of QuadBatch. Widgets
 * start 100 by 100 with the pivot in the middle, and the expected numbers rest on that. An anchor
 * takes effect as soon as it is set; later changes of its target are followed at the next refresh.
 */
#include "engine/ui/Panel.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Screen.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/scene/physics/EngineCollider.h"
#include "engine/ui/Area.h"
#include "engine/ui/Root.h"
#include "engine/ui/Types.h"
#include "engine/ui/input/FlatBoxCollider.h"

namespace engine::ui {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A rectangular widget whose texture the test can set.
class Block final : public Widget {
 public:
  static void Describe(TypeBuilder<Block>& type) { type.Name("Test.Block").Base<Widget>(); }
  Texture* GetMainTexture() const override { return texture.Get(); }
  // Adds one rectangle of four corners per call, which Drawn relies on when it steps by four.
  // Reading fails also clears it, so a Block throws on one fill and can draw again on the next.
  // fills counts the failed attempt too.
  void Fill(std::vector<QuadBatch::Corner>& corners) override {
    ++fills;
    if (std::exchange(fails, false)) throw std::runtime_error("no picture");
    for (const Vector3 corner : GetLocalCorners())
      corners.push_back({corner, {}, QuadBatch::Pack(GetColor())});
  }
  Ref<Texture> texture;
  int32_t fills = 0;
  bool fails = false;
};

struct WithTypes {
  WithTypes() {
    RegisterTypes();
    Registry::Add<Block>();
    Registry::Add<BoxCollider>();
  }
};

// WithTypes is a base and not a member because bases are built first: the types are registered
// before the world and the panel below are created.
class PanelTest : public testing::Test, WithTypes {
 protected:
  // Without a parent the widget hangs directly under the fixture's panel. The reference stays
  // usable only as long as the object lives in the world.
  Block& Make(std::string name, int32_t depth = 0, Transform* parent = nullptr) {
    auto& block =
        world.CreateObject(std::move(name), parent ? parent : &panel.GetTransform()).AddComponent<Block>();
    block.SetDepth(depth);
    return block;
  }
  static std::vector<QuadBatch*> Batches() {
    std::vector<QuadBatch*> batches(QuadBatch::Get().begin(), QuadBatch::Get().end());
    // Sorted by render queue the batches stand in drawing order, whatever order the global list
    // has.
    std::ranges::sort(batches, {}, &QuadBatch::renderQueue);
    return batches;
  }
  // Of each rectangle drawn, the left side, batch by batch.
  static std::vector<std::vector<float>> Drawn() {
    std::vector<std::vector<float>> drawn;
    for (const QuadBatch* const batch : Batches()) {
      drawn.emplace_back();
      // The first of each four corners lies on the left side, so its x tells which widget this
      // rectangle belongs to.
      for (size_t i = 0; i < batch->corners.size(); i += 4)
        drawn.back().push_back(batch->corners[i].position.x);
    }
    return drawn;
  }
  // A widget 100 wide reaches 50 to the left of its middle, so the added 50 puts its left side at
  // x. Place(a, 1) makes Drawn show 1.
  static void Place(Widget& widget, float x) { widget.GetTransform().SetLocalPosition({x + 50, 0, 0}); }

  World world;
  // Members are initialised in the order of declaration: top needs the world, and the panel needs
  // both.
  SceneObject& top = world.CreateObject("top");
  Panel& panel = world.CreateObject("panel", &top.GetTransform()).AddComponent<Panel>();
  Texture red, blue;
};

// The exception leaves RefreshAll, but the panel must remain usable. The next refresh draws a,
// whose flag has cleared itself, together with b in one batch, as both have the same depth and no
// texture.
TEST_F(PanelTest, AWidgetThatCannotBeDrawnStopsOnlyThatFrame) {
  Make("a").fails = true;
  EXPECT_THROW(Panel::RefreshAll(), std::runtime_error);
  Make("b");
  Panel::RefreshAll();
  EXPECT_EQ(Drawn().size(), 1u);
}

TEST_F(PanelTest, DrawsFromTheLowestDepthInAsFewBatchesAsTheLooksAllow) {
  Block &a = Make("a", 3), &b = Make("b", 1), &c = Make("c", 2), &d = Make("d", 2), &e = Make("e", 2);
  float x = 0;
  for (Block* const block : {&a, &b, &c, &d, &e}) Place(*block, x++);
  c.texture = e.texture = &red;
  b.texture = d.texture = a.texture = &blue;
  Panel::RefreshAll();
  // The depths are b 1, then c, d and e 2, then a 3. Within depth 2 the order is free, so the two
  // red ones, c and e, may share a batch. If red goes first, d joins a behind it; if blue goes
  // first, d joins b. Both ways give three batches, and the test accepts either.
  EXPECT_THAT(Drawn(), testing::AnyOf(ElementsAre(ElementsAre(1), ElementsAre(2, 4), ElementsAre(3, 0)),
                                      ElementsAre(ElementsAre(1, 3), ElementsAre(2, 4), ElementsAre(0))));
  EXPECT_EQ(a.GetBatch()->texture, &blue);

  // With the red widgets switched off, a, b and d are left at depths 0, 1 and 2. All are blue, so
  // one batch holds them in order of depth.
  a.SetDepth(0);
  e.GetSceneObject().SetActive(false);
  c.GetSceneObject().SetActive(false);
  Panel::RefreshAll();
  EXPECT_THAT(Drawn(), ElementsAre(ElementsAre(0, 1, 3)));
  EXPECT_EQ(e.GetBatch(), nullptr);
}

// The panel at depth -1 draws first and takes queue 3000; the batch of the next panel gets 3002,
// which leaves 3001 free between them. A panel with a starting queue of its own doesn't use up the
// shared count, so a falls back to 3000.
TEST_F(PanelTest, StacksPanelsByDepthAndLeavesRoomBetweenBatches) {
  Panel& other = world.CreateObject("other", &top.GetTransform()).AddComponent<Panel>();
  other.SetDepth(-1);
  Block &a = Make("a"), &b = Make("b", 0, &other.GetTransform());
  Panel::RefreshAll();
  EXPECT_EQ(b.GetBatch()->renderQueue, 3000);
  EXPECT_EQ(a.GetBatch()->renderQueue, 3002);
  other.startingRenderQueue = 3500;
  Panel::RefreshAll();
  EXPECT_EQ(b.GetBatch()->renderQueue, 3500);
  EXPECT_EQ(a.GetBatch()->renderQueue, 3000);
}

// Corners are kept in the space of the panel, so moving the panel refills nothing. Moving b within
// the panel refills b alone, although a shares its batch. The last check still reads 1 and 4,
// without the 5 by which the panel moved.
TEST_F(PanelTest, RedrawsOnlyWhatChangedInItsOwnSpace) {
  Block &a = Make("a"), &b = Make("b");
  Place(a, 1);
  Place(b, 2);
  Panel::RefreshAll();
  panel.GetTransform().SetLocalPosition({5, 6, 7});
  Panel::RefreshAll();
  EXPECT_EQ(a.fills, 1) << "the space of the batch moves with the panel";
  EXPECT_EQ(b.fills, 1);

  Place(b, 4);
  Panel::RefreshAll();
  EXPECT_EQ(a.fills, 1);
  EXPECT_EQ(b.fills, 2);
  EXPECT_THAT(Drawn(), ElementsAre(ElementsAre(1, 4)));
}

// Alpha multiplies down the hierarchy, the panel included: 0.5 * 0.5 * 0.8 = 0.2.
TEST_F(PanelTest, FadesWithAllThatStandsAbove) {
  Block& outer = Make("outer");
  Block& inner = Make("inner", 1, &outer.GetTransform());
  outer.SetAlpha(0.5f);
  panel.SetAlpha(0.5f);
  inner.SetAlpha(0.8f);
  Panel::RefreshAll();
  EXPECT_FLOAT_EQ(inner.GetFinalAlpha(), 0.2f);
  // The outer widget has the lower depth and fills corners 0 to 3, so corner 4 is the first of the
  // inner one. Alpha sits in the top byte of the packed colour: 0.2 * 255 = 51.
  EXPECT_EQ(inner.GetBatch()->corners[4].color >> 24, 51u);

  outer.SetAlpha(0);
  Panel::RefreshAll();
  EXPECT_THAT(Batches(), IsEmpty());
  EXPECT_FALSE(inner.IsVisible());

  // Away from the invisible parent just the panel counts, 0.5 * 0.8 = 0.4, and this holds without
  // a refresh.
  inner.GetTransform().SetParent(&panel.GetTransform());
  EXPECT_FLOAT_EQ(inner.GetFinalAlpha(), 0.4f);
}

// A region is given as middle x, middle y, width, height. A batch carries one clip per clipping
// panel, its own first and then the one around it, each with half the size. The transform in a
// clip leads from the space of the batch into that of the clipping panel, so the origin of inner
// arrives at x 80.
TEST_F(PanelTest, CutsAtItsOwnEdgesAndAtThoseAround) {
  Panel& inner = world.CreateObject("inner", &panel.GetTransform()).AddComponent<Panel>();
  panel.SetClipping(true);
  panel.SetBaseClipRegion({0, 0, 200, 100});
  inner.SetClipping(true);
  inner.SetBaseClipRegion({0, 0, 400, 50});
  inner.GetTransform().SetLocalPosition({80, 0, 0});
  Block& block = Make("block", 0, &inner.GetTransform());
  Panel::RefreshAll();
  const auto& clips = block.GetBatch()->clips;
  ASSERT_EQ(clips.size(), 2u);
  EXPECT_EQ(clips[0].halfSize, (Vector2{200, 25}));
  EXPECT_EQ(clips[1].halfSize, (Vector2{100, 50}));
  EXPECT_EQ(clips[1].into.Point({}), (Vector3{80, 0, 0}));

  EXPECT_TRUE(block.IsVisible());
  // The block now spans 30 to 130 in inner, which ends at 200, but 110 to 210 in the outer panel,
  // which ends at 100.
  Place(block, 30);  // beside the outer edge, well within the inner one
  EXPECT_FALSE(block.IsVisible());
  // These points are in world space: 130 lies beyond the outer edge at 100, while 90 is inside it
  // and only 10 from the middle of inner.
  EXPECT_FALSE(inner.IsVisible(Vector3{130, 0, 0}));
  EXPECT_TRUE(inner.IsVisible(Vector3{90, 0, 0}));
}

TEST_F(PanelTest, MovesItsRegionAndTellsOneListener) {
  panel.SetClipping(true);
  panel.SetBaseClipRegion({10, 0, 100, 50});
  int32_t calls = 0;
  panel.onClipMove = [&](Panel&) { ++calls; };
  panel.SetClipOffset({5, -5});
  // Setting the same offset again is no move, so the listener isn't called a second time.
  panel.SetClipOffset({5, -5});
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(panel.GetFinalClipRegion(), (Vector4{15, -5, 100, 50}));
  // The region now runs from -35 to 65 in x and from -30 to 20 in y. Content from -100 to -60 must
  // move by 65 to bring its left side to -35; in y it already fits. Content 200 wide can't fit, so
  // its left side is laid on -35 and the region stays filled.
  EXPECT_EQ(panel.CalculateConstrainOffset({-100, 0}, {-60, 10}), (Vector3{65, 0, 0}));
  EXPECT_EQ(panel.CalculateConstrainOffset({0, 0}, {200, 10}), (Vector3{-35, 0, 0})) << "larger: no gap";
}

// The listener of a switches its own object off and on, destroys another widget, refreshes the
// panel from within and restarts it. The refresh from within must not call the listener again,
// hence one call for each RefreshAll. An exception in the listener of c doesn't leave RefreshAll.
TEST_F(PanelTest, ListenersMayChangeAnythingWhileItDraws) {
  Block &a = Make("a"), &b = Make("b"), &c = Make("c");
  int32_t calls = 0;
  a.onRender.Add([&](Material& material) {
    ++calls;
    material.SetFloat("_Own", 1);
    a.GetSceneObject().SetActive(false);
    a.GetSceneObject().SetActive(true);
    world.DestroyNow(b.GetSceneObject());
    panel.Refresh();
    panel.SetEnabled(false);
    panel.SetEnabled(true);
  });
  b.onRender.Add([&](Material&) { FAIL() << "it is gone"; });
  c.onRender.Add([&](Material&) { throw std::runtime_error("ends only this call"); });
  Panel::RefreshAll();
  Panel::RefreshAll();
  EXPECT_EQ(calls, 2);
  EXPECT_EQ(Block::Get().size(), 2u);
  // After the restart a may have no batch at this moment, so null is compared in that case.
  EXPECT_NE(&c.GetDrawnMaterial(), a.GetBatch() ? a.GetBatch()->material.Get() : nullptr);
  EXPECT_EQ(c.GetDrawnMaterial().GetFloat("_Own"), 0) << "others share it";
}

TEST_F(PanelTest, WidgetsFollowTheirParentsToOtherPanels) {
  Panel& other = world.CreateObject("other", &top.GetTransform()).AddComponent<Panel>();
  Block& a = Make("a");
  Panel::RefreshAll();
  EXPECT_THAT(panel.GetWidgets(), ElementsAre(&a));
  a.GetTransform().SetParent(&other.GetTransform());
  // The widget knows its new panel at once, while the lists of widgets are compared after a
  // refresh.
  EXPECT_EQ(a.GetPanel(), &other);
  Panel::RefreshAll();
  EXPECT_THAT(panel.GetWidgets(), IsEmpty());
  EXPECT_THAT(other.GetWidgets(), ElementsAre(&a));
  a.GetTransform().SetParent(nullptr);
  Panel::RefreshAll();
  EXPECT_EQ(a.GetBatch(), nullptr);
  EXPECT_EQ(a.GetPanel(), nullptr);
}

class WidgetTest : public PanelTest {};

TEST_F(WidgetTest, HoldsItsSidesAtAnotherRectangle) {
  Block &outer = Make("outer"), &inner = Make("inner", 0, &outer.GetTransform());
  outer.SetSize(200, 100);
  // The offsets are for left, bottom, right and top. The outer sides at -100, -50, 100 and 50
  // become -90, -30, 70 and 50, which gives 160 by 80 around (-10, 10).
  inner.SetAnchor(&outer.GetTransform(), 10, 20, -30, 0);
  EXPECT_EQ(inner.GetWidth(), 160);
  EXPECT_EQ(inner.GetHeight(), 80);
  EXPECT_EQ(inner.GetTransform().GetLocalPosition(), (Vector3{-10, 10, 0}));

  outer.SetWidth(300);
  Panel::RefreshAll();
  EXPECT_EQ(inner.GetWidth(), 260);

  // Only the right side, at the middle of the other.
  inner.SetAnchors({}, {}, {&outer.GetTransform(), 0.5f, 0}, {});
  EXPECT_EQ(inner.GetWidth(), 140);
  EXPECT_EQ(inner.GetHeight(), 80);
}

// At scale zero the top of outer can't be expressed in the space of the page, so the anchors must
// come right once the page has grown. The left side then lies at -50 + 10 = -40 and the top at
// 200, while right and bottom keep 50 and -50.
TEST_F(WidgetTest, AnchorsHoldWhileTheirPageGrowsFromNothing) {
  Block &page = Make("page"), &inner = Make("inner", 0, &page.GetTransform());
  Block& outer = Make("outer");
  outer.SetSize(400, 400);
  page.GetTransform().SetLocalScale({});
  inner.SetAnchors({&page.GetTransform(), 0, 10}, {}, {}, {&outer.GetTransform(), 1, 0});
  Panel::RefreshAll();
  page.GetTransform().SetLocalScale(Vector3::One());
  Panel::RefreshAll();
  EXPECT_EQ(inner.GetWidth(), 90);
  EXPECT_EQ(inner.GetHeight(), 250);
  EXPECT_EQ(inner.GetTransform().GetLocalPosition(), (Vector3{5, 75, 0}));
}

// Each widget's own scale is changed, through zero and a mirrored -1. Width, height and place are
// measured without that scale, so they must not drift over repeated refreshes.
TEST_F(WidgetTest, AnchorsLetAWidgetGrowShrinkAndTurnOver) {
  Block& outer = Make("outer");
  outer.SetSize(200, 100);
  Transform* const target = &outer.GetTransform();
  Block &button = Make("button", 0, target), &bar = Make("bar", 0, target), &knob = Make("knob", 0, target);
  button.SetAnchor(target, 10, 10, -30, -50);
  bar.SetAnchors({target, 0, 0}, {}, {target, 1, 0}, {});
  knob.SetAnchors({target, 0, 10}, {}, {}, {target, 1, 0});
  for (Block* const widget : {&button, &bar, &knob}) {
    const int32_t width = widget->GetWidth(), height = widget->GetHeight();
    Transform& own = widget->GetTransform();
    const Vector3 place = own.GetLocalPosition();
    for (const float scale : {1.1f, 0.0f, 0.1f, -1.0f, 1.0f}) {
      own.SetLocalScale({scale, scale, 1});
      Panel::RefreshAll();
      EXPECT_EQ(widget->GetWidth(), width) << scale;
      EXPECT_EQ(widget->GetHeight(), height) << scale;
      EXPECT_EQ(own.GetLocalPosition(), place) << scale;
    }
  }
}

// With a height of 720 the screen of 2340 by 1080 is 720 * 2340 / 1080 = 1560 wide. The leaf
// depends on middle, which depends on the screen, and one refresh must settle both: 1560 - 1000 =
// 560.
TEST_F(WidgetTest, AnchorsReachTheEdgesOfTheScreenInOnePass) {
  Screen screen;
  const ServiceStandIn<Screen> replaced(screen);
  Root& root = top.AddComponent<Root>();
  Block &middle = Make("middle"), &leaf = Make("leaf", 0, &middle.GetTransform());
  middle.SetAnchor(&panel.GetTransform(), 0, 0, 0, 0);
  leaf.SetAnchor(&middle.GetTransform(), 0, 0, -1000, 0);
  EXPECT_EQ(middle.GetWidth(), 1280);
  screen.width = 2340;
  screen.height = 1080;
  root.UpdateScale();
  Panel::RefreshAll();
  EXPECT_EQ(middle.GetWidth(), 1560);
  EXPECT_EQ(middle.GetHeight(), 720);
  EXPECT_EQ(leaf.GetWidth(), 560);
}

TEST_F(WidgetTest, AColliderHasItsWidgetsSizeFromTheStart) {
  SceneObject& object = world.CreateBlank("block");
  object.AddComponent<Block>().autoResizeBoxCollider = true;
  const auto& box = object.AddComponent<BoxCollider>();
  // The collider joins before the object is placed in the world, yet it must have the widget's
  // size right after.
  world.Place(object);
  EXPECT_EQ(box.size.x, 100);
}

TEST_F(WidgetTest, ThePivotMovesTheObjectNotTheRectangle) {
  Block& block = Make("block");
  block.autoResizeBoxCollider = true;
  auto& box = block.GetSceneObject().AddComponent<BoxCollider>();
  auto& flat = block.GetSceneObject().AddComponent<FlatBoxCollider>();
  block.SetSize(100, 40);
  // The rectangle keeps its lower left corner at (-50, -20). The object moves to the upper left
  // corner, so the middle that the colliders cover lies at (50, -20) as seen from it.
  block.SetPivot(Widget::Pivot::TopLeft);
  EXPECT_EQ(block.GetTransform().GetLocalPosition(), (Vector3{-50, 20, 0}));
  EXPECT_EQ(block.GetWorldCorners()[0], (Vector3{-50, -20, 0}));
  EXPECT_EQ(box.center, (Vector3{50, -20, 0}));
  EXPECT_EQ(box.size.x, 100);
  EXPECT_EQ(flat.offset, (Vector2{50, -20}));
  EXPECT_EQ(flat.size, (Vector2{100, 40}));

  EXPECT_EQ(NextDepth(panel.GetSceneObject()), 1);
  Make("far").GetTransform().SetLocalPosition({100, 0, 0});
  // The far widget reaches from 50 to 150, which sets the right edge of the common bounds.
  EXPECT_EQ(BoundsOf(panel.GetTransform(), panel.GetTransform()).GetMax(), (Vector3{150, 50, 0}));
}

TEST(Root, FitsHeightWidthOrBoth) {
  // The expected heights follow from a page of 1280 by 720. Fitting the width on 2340 by 1080
  // gives 1280 * 1080 / 2340, rounded to 591. Fitting both takes the larger height: 720 against
  // 591, or 960 against 720 on 1024 by 768. Fitting neither gives the height of the screen, and an
  // empty screen must not lead to a division by zero.
  struct {
    bool width, height;
    int32_t screenWidth, screenHeight, active;
  } const cases[] = {{false, true, 2340, 1080, 720}, {true, false, 2340, 1080, 591},
                     {true, true, 2340, 1080, 720},  {true, true, 1024, 768, 960},
                     {false, false, 1024, 768, 768}, {true, true, 0, 0, 720}};
  RegisterTypes();
  World world;
  Screen screen;
  const ServiceStandIn<Screen> replaced(screen);
  Root& root = world.CreateObject("root").AddComponent<Root>();
  for (const auto& c : cases) {
    root.fitWidth = c.width;
    root.fitHeight = c.height;
    screen.width = c.screenWidth;
    screen.height = c.screenHeight;
    EXPECT_EQ(root.GetActiveHeight(), c.active) << c.screenWidth << c.width << c.height;
  }
}

}  // namespace
}  // namespace engine::ui
