// What authors copy from the sample.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "app/GameStart.h"
#include "engine/ProjectSettings.h"
#include "engine/Screen.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/stage/rendering/Camera.h"
#include "engine/ui/Panel.h"
#include "tests/interface/PlainAssets.h"

namespace engine {
namespace {

class SampleTest : public testing::Test {
 protected:
  SampleTest() {
    app::RegisterTypes();
    const std::string path = "sample/Resources/ProjectSettings.json";
    static_cast<ProjectSettings&>(*ReadRecord(ReadFile(path), path, assets_)).Apply();
  }
  PlainAssets assets_;
  Screen screen_;
  Replace<Screen> replaceScreen_{screen_};
  World world_;
};

TEST_F(SampleTest, SticksStayInTheCornersOfEveryScreen) {
  SceneObject& gui = assets_.Read("sample/Resources/GUI.json");
  world_.Place(gui);
  const auto cornerOf = [&](const char* stick, size_t corner) {
    const Transform* const found = gui.GetTransform().Find(std::string("Controls/") + stick);
    const Vector3 place = found->GetSceneObject().GetComponent<ui::Widget>()->GetWorldCorners()[corner];
    const Vector3 pixel = Camera::FindForLayer(gui.GetLayer())->WorldToScreenPoint(place);
    return Vector2{std::round(pixel.x), std::round(pixel.y)};
  };
  for (const Vector2Int size : {Vector2Int{1280, 720}, {1600, 720}, {960, 720}}) {
    screen_.width = size.x;
    screen_.height = size.y;
    world_.Frame(0.02);
    ui::Panel::RefreshAll();
    EXPECT_EQ(cornerOf("Move", 0), Vector2(20, 5)) << size.x;
    EXPECT_EQ(cornerOf("Attack", 3), Vector2(static_cast<float>(size.x) - 20, 5)) << size.x;
  }
}

// Pages would stand in the landscape too.
TEST_F(SampleTest, CamerasOfScenesSayWhatTheyShow) {
  for (const auto& file : std::filesystem::directory_iterator("sample/scenes")) {
    const std::string text = ReadFile(file.path());
    const auto count = [&](const std::string& word) {
      int32_t found = 0;
      for (size_t at = 0; (at = text.find(word, at)) != text.npos; ++at) ++found;
      return found;
    };
    EXPECT_EQ(count("\"type\": \"Engine.Camera\""), count("\"cullingMask\"")) << file.path();
  }
}

}  // namespace
}  // namespace engine
