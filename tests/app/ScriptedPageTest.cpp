// A page of the interface that is made of a template and a script, as authors would write it, and touched
// by fingers.
#include "app/GameStart.h"
#include "engine/Input.h"
#include "engine/lua/LuaState.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Root.h"
#include "engine/ui/input/Pointers.h"
#include "tests/app/SampleAssets.h"
#include "tests/engine/draw/Studio.h"

namespace engine {
namespace {

// Builds a screen of 960 x 540 with one page in its middle, and plays touches, text and keys frame
// by frame. Positions in the tests are counted from that middle.
class ScriptedPageTest : public draw::Studio {
 protected:
  ScriptedPageTest() {
    app::RegisterTypes();
    draw::UseSampleShaders();
    Context().Resize({960, 540});
    screen_.width = 960;
    screen_.height = 540;
    Camera& camera = AddCamera({0, 0, 0, 1});
    camera.settings.orthographic = true;
    camera.settings.orthographicSize = 1;
    camera.GetSceneObject().AddComponent<ui::PointerCamera>();
    auto& root = world.CreateObject("GUI").AddComponent<ui::Root>();
    // The same height as the screen, so one unit of the page is one pixel. Touch() relies on this
    // when it only adds half the screen size.
    root.manualHeight = 540;
    root.UpdateScale();
    const std::string path = "tests/app/pages/Bag";
    page_ = &ReadTemplate(ReadFile(path + ".json"), path, assets_);
    world.Place(*page_);
    page_->GetTransform().SetParent(&root.GetTransform(), false);
    // The script comes last, when the page already stands in the world under its root.
    script_.emplace().DoString(ReadFile(path + ".lua"), "@" + path);
    Step();
  }
  // What was reported since the last step is taken up by BeginFrame, so reports have to come
  // before a step.
  void Step() {
    input_.BeginFrame();
    world.Frame(0.02);
  }
  // From the middle of the page.
  void Touch(TouchPhase phase, Vector2 place) {
    input_.ReportTouch(0, phase, place + Vector2{480, 270});
    Step();
  }
  void Tap(Vector2 place) {
    Touch(TouchPhase::Began, place);
    Touch(TouchPhase::Ended, place);
  }
  void Drag(Vector2 from, Vector2 to) {
    Touch(TouchPhase::Began, from);
    // A drag from y = -100 to 50 passes -32.5 and -10 before it arrives.
    for (const float part : {0.45f, 0.6f, 1.0f}) Touch(TouchPhase::Moved, from + (to - from) * part);
    // The finger rests for 0.4 seconds before it lifts. Afterwards the list gets 2 seconds to
    // settle.
    for (int i = 0; i < 20; ++i) Step();  // without momentum
    Touch(TouchPhase::Ended, to);
    for (int i = 0; i < 100; ++i) Step();
  }
  std::string TextAt(const std::string& path) {
    return page_->GetTransform().Find(path)->GetSceneObject().GetComponent<ui::Label>()->GetText();
  }
  // From the top.
  std::vector<std::string> Rows() {
    // The key is the negative height, so the map sorts the topmost row first. Inactive rows and
    // those outside the panel are left out.
    std::map<float, std::string> rows;
    const ui::Panel& list = *page_->GetTransform().Find("List")->GetSceneObject().GetComponent<ui::Panel>();
    for (Transform* row : page_->GetTransform().Find("List/Rows")->GetChildren()) {
      if (row->GetSceneObject().IsActiveSelf() && list.IsVisible(row->GetPosition()))
        rows[-row->GetPosition().y] =
            row->Find("Name")->GetSceneObject().GetComponent<ui::Label>()->GetText();
    }
    std::vector<std::string> texts;
    for (const auto& [place, text] : rows) texts.push_back(text);
    return texts;
  }

  Input input_;
  ui::Pointers pointers_;
  ServiceStandIn<Input> replaceInput_{input_};
  ServiceStandIn<ui::Pointers> replacePointers_{pointers_};
  SampleAssets assets_;
  // Optional, as it may only start in the constructor's body, after the types are registered.
  std::optional<LuaState> script_;
  SceneObject* page_ = nullptr;
};

TEST_F(ScriptedPageTest, FiveHundredRowsSlotsAFieldAndAPopUp) {
  Tap({-220, 210});
  input_.ReportText("250");
  Step();
  input_.ReportKey(Key::Enter, true);
  Step();
  ASSERT_EQ(Rows().size(), 8u);
  EXPECT_EQ(Rows()[0], "Item 250");
  // Two rows further.
  Drag({-220, -100}, {-220, 50});
  EXPECT_NE(Rows()[0], "Item 250");
  const std::string dragged = Rows()[2];
  // Across, a row comes along instead.
  const std::vector<std::string> before = Rows();
  // The finger goes 350 across and only 15 down, so the list must not scroll.
  Drag({-220, 45}, {130, 30});
  EXPECT_EQ(Rows(), before);
  EXPECT_EQ(TextAt("Slot2/Name"), dragged);
  Drag({130, 30}, {330, 130});
  EXPECT_EQ(TextAt("Slot1/Name"), dragged);

  Tap({330, 130});
  EXPECT_EQ(TextAt("Popup/Box/Question"), "Throw away " + dragged + "?");
  ui::Panel::RefreshAll();
  ASSERT_TRUE(painter.DrawFrame());
  ExpectPicture("ScriptedPage");
  // It covers rows, which hear nothing.
  Tap({-200, 0});
  // The tap only closed the pop-up. The same tap again reaches the row.
  EXPECT_FALSE(page_->GetTransform().Find("Popup")->GetSceneObject().IsActiveSelf());
  EXPECT_TRUE(script_->DoString("return clicked", "=test")[0].IsNone());
  Tap({-200, 0});
  EXPECT_FALSE(script_->DoString("return clicked", "=test")[0].IsNone());
}

}  // namespace
}  // namespace engine
