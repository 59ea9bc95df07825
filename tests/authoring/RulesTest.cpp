#include "authoring/Rules.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstring>

#include "engine/base/Files.h"

namespace authoring {
namespace {

namespace fs = std::filesystem;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

// The content that people begin with, put together as docs/content.md says.
class RulesTest : public testing::Test {
 protected:
  RulesTest() {
    fs::remove_all(source);
    fs::copy("docs/start", source, fs::copy_options::recursive);
    for (const char* name : {"shaders", "Loc", "Channels.json", "UILauncher.json", "InterfaceAtlas.json",
                             "InterfacePictures.png", "Letters.ttf"})
      fs::copy(fs::path("sample/Resources") / name, source / "Resources" / name, fs::copy_options::recursive);
  }
  ~RulesTest() override { fs::remove_all(source); }

  std::vector<std::string> Errors() const {
    return packer::Pack(
        source, [](auto&, auto&) {}, &rules);
  }

  const packer::GameRules rules = MakeRules();
  const fs::path source = fs::temp_directory_path() / ("start" + std::to_string(getpid()));
};

TEST_F(RulesTest, PeopleHearOfFaultsBeforeAPlayerDoes) {
  EXPECT_THAT(Errors(), ElementsAre());
  struct Case {
    const char* file;
    const char* from;  // null: the file is missing
    const char* to;
    const char* error;
  };
  const Case cases[] = {
      {"interface/Hello.json", "\"depth\": 20", "\"dept\": 20",
       "Hello.json, line 3: Hello, Engine.UI.Panel.dept: unknown field"},
      {"interface/Hello.json", "\"Sliced\"", "\"Slised\"",
       "Hello.json, line 12: Hello/Quit, Engine.UI.Sprite"},
      {"interface/Hello.json", "Engine.BoxCollider", "Engine.Box", "Hello.json, line 15: "},
      {"interface/Hello.json", "\"size\": [360, 90, 0]", "\"size\": {}", "Hello.json, line 15: "},
      {"interface/Hello.json", "{\"asset\": \"InterfaceAtlas\"}", "{\"asset\": \"Effects\"}",
       "line 12: Hello/Quit, Engine.UI.Sprite.atlas: there is no"},
      {"Resources/GUI.json", "orthographicSize", "orthograficSize",
       "GUI.json, line 13: unknown field \"orthograficSize\""},
      {"Resources/GUI.json", nullptr, "", "no Engine.SceneObject \"GUI\""},
      {"Resources/ProjectSettings.json", nullptr, "", "no Engine.ProjectSettings \"ProjectSettings\""},
      {"common/Managers.json", nullptr, "", "no StatusEffects \"Managers\""},
      {"lua/GameMain.lua", nullptr, "", "no script \"GameMain\""},
      {"config/proto/dictionary.json", nullptr, "", "no table \"proto.dictionary\""},
      {"config/proto/dictionary.json", "[]", "{}", "\"proto.dictionary\" is no list"},
      {"config/proto/clientProtos.json", "{}", "{\"a.b.c\": 1}", "messages, \"proto\": "},
  };
  for (const Case& one : cases) {
    const std::string before = engine::ReadFile(source / one.file);
    if (one.from) {
      std::string text = before;
      ASSERT_NE(text.find(one.from), std::string::npos) << one.from;
      engine::WriteFile(source / one.file, text.replace(text.find(one.from), std::strlen(one.from), one.to));
    } else {
      fs::remove(source / one.file);
    }
    EXPECT_THAT(Errors(), Contains(HasSubstr(one.error))) << one.file;
    engine::WriteFile(source / one.file, before);
  }
  // What people say of another tool's file.
  engine::WriteFile(source / "Resources/InterfacePictures.png.import.json",
                    R"({"": {"filtrMode": "Point"}})");
  EXPECT_THAT(Errors(), ElementsAre(HasSubstr("InterfacePictures.png, line 1: Engine.Texture.filtrMode")));
}

// Only scenes in which something appears need ways.
TEST_F(RulesTest, MonstersNeedWaysToHunt) {
  const auto add = [&](const std::string& components) {
    engine::WriteFile(
        source / "scenes/cave.json",
        "{\"objects\": [{\"name\": \"Room\", \"components\": [{\"type\": \"Room\"}" + components + "]}]}");
  };
  std::string config = engine::ReadFile(source / "Resources/ResourceConfig.json");
  const std::string first = "\"configs\": [";
  config.insert(config.find(first) + first.size(),
                R"({"resType": "Scene", "path": "scenes", "bundleFolder": "scene", "bundleType": "Scene"},)");
  engine::WriteFile(source / "Resources/ResourceConfig.json", config);
  add("");
  EXPECT_THAT(Errors(), ElementsAre());
  add(R"(, {"type": "RoomCommandHandler"})");
  EXPECT_THAT(Errors(), ElementsAre(HasSubstr("cave.json, line 1: Room: monsters appear here")));
}

}  // namespace
}  // namespace authoring
