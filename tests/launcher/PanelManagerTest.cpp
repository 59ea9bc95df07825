#include "launcher/PanelManager.h"

#include "engine/lua/LuaState.h"
#include "tests/VTPackSystem/BundleFixture.h"

namespace VTPackSystem {
namespace {

TEST_F(BundleTest, PanelsTellTheTableOfTheirName) {
  engine::Registry::Add<Vantorel::PanelManager>();
  engine::LuaState scripts;
  scripts.DoString(R"(
    told = ""
    Bag = {}
    function Bag:OnStarted() told = told .. self.component.gameObject.name end
    function Bag:OnDestroyed() told = told .. " closed" end
    setmetatable(_G, {__index = function(_, name) error("there is no " .. name) end}))",
                   "=test");
  WriteTemplate("ui", "Bag");
  WriteTemplate("ui", "Plain");
  auto& panels = world.CreateObject("Panels").AddComponent<Vantorel::PanelManager>();
  const engine::LogCapture log;
  std::vector<engine::Ref<engine::SceneObject>> opened;
  for (const char* const name : {"Bag", "Plain"})
    panels.CreatePanel(name, [&](engine::SceneObject* panel) { opened.emplace_back(panel); });
  Frames(3);
  ASSERT_EQ(opened.size(), 2u);
  world.Destroy(*opened[0]);
  Frames(1);
  EXPECT_EQ(scripts.Get("told").ToText(), "Bag(Clone) closed");
  for (const auto& line : log.Lines()) EXPECT_NE(line.level, engine::LogLevel::Error) << line.text;
}

}  // namespace
}  // namespace VTPackSystem
