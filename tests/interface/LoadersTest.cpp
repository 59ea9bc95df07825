/*
 * Checks two components that fill in content at run time: one copies a prefab with its panels, the
 * other asks for a text and receives it through a callback. The fixture captures the log and
 * resets the shared source of texts, which a test replaces with its own.
 */
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "interface/Types.h"
#include "interface/loaders/NPCTextLoader.h"
#include "interface/loaders/UIDynamicLoader.h"
#include "tests/engine/ui/Page.h"

namespace interface {
namespace {

using engine::SceneObject;
using engine::ui::Panel;

class LoadersTest : public testing::Test, protected engine::ui::Page {
 protected:
  LoadersTest() { RegisterTypes(); }
  // The replacement refers to locals of the test, so it must not stay behind.
  ~LoadersTest() override { battle::UIDataManager::getNPCText = nullptr; }
  SceneObject& AddPanel(const char* name, int32_t depth, SceneObject* parent = nullptr) {
    SceneObject& object = world.CreateObject(name, parent ? &parent->GetTransform() : nullptr);
    object.AddComponent<Panel>().SetDepth(depth);
    return object;
  }
  engine::LogCapture log;
};

TEST_F(LoadersTest, PanelsOfACopyKeepTheirOrderAboveTheLoadersDepth) {
  SceneObject& page = AddPanel("Page", 5);
  SceneObject& inner = AddPanel("Inner", 7, &page);
  // Its depth is part of the copy and has to move up with the panels.
  inner.AddComponent<UIDynamicLoader>().depth = 3;
  auto& loader = world.CreateObject("Loader").AddComponent<UIDynamicLoader>();
  EXPECT_EQ(loader.LoadUI(), nullptr);
  EXPECT_TRUE(log.Contains("No prefab to load for dynamic UI."));
  loader.prefab = &page;
  engine::Transform* const copy = loader.LoadUI();
  ASSERT_TRUE(copy);
  EXPECT_EQ(loader.LoadUI(), copy);
  EXPECT_EQ(copy->GetSceneObject().GetName(), "Page");
  // The lowest panel, 5, lands on 1000 and the others keep their distance: 7 becomes 1002. The
  // depth of a nested loader is raised by 1000 as well, from 3 to 1003.
  EXPECT_EQ(copy->GetComponent<Panel>()->GetDepth(), 1000);
  EXPECT_EQ(copy->Find("Inner")->GetComponent<Panel>()->GetDepth(), 1002);
  EXPECT_EQ(copy->Find("Inner")->GetComponent<UIDynamicLoader>()->depth, 1003);
}

TEST_F(LoadersTest, ATextMayComeWhenItsLabelIsGone) {
  battle::UIDataManager::TextCallback answer;
  battle::UIDataManager::getNPCText = [&](std::string, battle::UIDataManager::TextCallback callback) {
    answer = callback;
  };
  SceneObject& object = world.CreateObject("Sign", &panel.GetTransform());
  auto& label = object.AddComponent<engine::ui::Label>();
  label.SetText("old");
  object.AddComponent<NPCTextLoader>();
  EXPECT_EQ(label.GetText(), "");
  answer("Hello");
  EXPECT_EQ(label.GetText(), "Hello");
  world.Destroy(object);
  // The callback is still held after its label was destroyed, so a late answer has to be ignored.
  answer("Late");
}

}  // namespace
}  // namespace interface
