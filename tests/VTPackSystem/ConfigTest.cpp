/*
 * Covers the way of configuration files and scripts from their holders to the code that asks for
 * them. ConfigLoader::Load takes the scrambled texts of a ConfigHolder into static storage, from
 * which the loader serves them by name and type. Scripts go from a LuaHolder into the loader of
 * LuaManager and can run between InitStart and Close. One test reads plain source files from disk
 * instead.
 */
#include <gtest/gtest.h>

#include "VTPackSystem/ConfigLoader.h"
#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/Types.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "tests/VTPackSystem/BundleFixture.h"

namespace VTPackSystem {
namespace {

using engine::JsonKind;
using engine::Value;

// The managers for scripts and configuration, set up as at the start of the game. They read files from the
// test, not from bundles.
class ConfigTest : public testing::Test {
 protected:
  ConfigTest() {
    RegisterTypes();
    engine::SceneObject& managers = world.CreateObject("GameManager");
    lua = &managers.AddComponent<LuaManager>();
    config = &managers.AddComponent<ConfigLoader>();
  }
  // The loaded files are static and outlive the world, so they are dropped here.
  ~ConfigTest() override { ConfigLoader::Clear(); }
  engine::TextAsset* Text(std::string text) {
    // The holders keep bare pointers. The assets are owned through unique_ptr, so their addresses
    // stay valid when the vector grows.
    return texts.emplace_back(std::make_unique<engine::TextAsset>("text", std::move(text))).get();
  }
  void AddFile(std::string name, ConfigFileType type, std::string_view text) {
    holder.fileInfos.push_back({std::move(name), type, Text(ConfigHolder::Scramble(text))});
  }

  engine::World world;
  std::vector<std::unique_ptr<engine::TextAsset>> texts;
  ConfigHolder holder;
  LuaManager* lua;
  ConfigLoader* config;
};

TEST_F(ConfigTest, ServesEachFileByNameAndGoesOnAfterABadOne) {
  const engine::LogCapture log;
  AddFile("good", ConfigFileType::Csv, "id\n7\n");
  // The declaration "id" lacks a kind, so this second "good" is reported with its line, and the
  // first one with the value 7 stays in use.
  AddFile("good", ConfigFileType::Csv, "id,__types:id\n8,\n");
  // The text begins with a UTF-8 byte order mark, which must not disturb the parser. The lone byte
  // E4 is not valid UTF-8 and is read as the replacement character.
  AddFile("proto.client", ConfigFileType::Json, "\xEF\xBB\xBF{\"a\":1,\"b\":\"\xE4\"}");
  AddFile("rows", ConfigFileType::Txt, "id\n9\n");
  ConfigLoader::Load(holder);
  EXPECT_TRUE(log.Contains("config: good is incorrect! line 1"));
  EXPECT_EQ(config->LoadCSVFileInLua("good")->Get(1).As<engine::ScriptTable>()->Get("id").ToInt32(), 7);
  EXPECT_EQ(config->LoadJsonFile("proto.client", JsonKind::Object)["a"].ToInt32(), 1);
  EXPECT_EQ(config->LoadJsonFile("proto.client", JsonKind::Object)["b"].String(), "\uFFFD");
  // "rows" was stored as Txt. The script variant does not find it as CSV, but the JSON variant
  // does.
  EXPECT_FALSE(config->LoadCSVFileInLua("rows"));
  EXPECT_EQ(config->LoadCSVFileInJson("rows").Write(), R"([{"id":9}])");

  EXPECT_EQ(config->LoadTxtFile("missing"), "");
  EXPECT_EQ(config->LoadCSVFileInJson("missing").Write(), "[]");
  EXPECT_TRUE(config->LoadJsonFile("missing", JsonKind::Object).IsNull());
  // The file holds an object. Asking for an array gives null and an error, not a value of the
  // wrong kind.
  EXPECT_TRUE(config->LoadJsonFile("proto.client", JsonKind::Array).IsNull());
  EXPECT_TRUE(log.Contains("config:proto.client.json is incorrect!"));
}

TEST_F(ConfigTest, ReadsSourcesBesideTheProgram) {
  const TestFolder folder;
  auto& data = engine::Service<engine::Folders>().applicationData;
  // The sources lie beside the data folder, and the dot in the name stands for a subfolder. The
  // folder service is shared, so the old value is put back at the end.
  const auto before = std::exchange(data, folder.path / "data");
  std::filesystem::create_directories(data);
  engine::WriteFile(folder.path / "GameResource/Config/proto/client.json", "{}");
  EXPECT_EQ(ConfigLoader::LoadEditorMode("proto.client", "json"), "{}");
  EXPECT_EQ(ConfigLoader::LoadEditorMode("proto.client", "csv"), "");
  data = before;
}

TEST_F(ConfigTest, ScriptsRunFromStartToClose) {
  LuaHolder scripts;
  // Of two entries with the same name the later one is run.
  scripts.fileInfos.push_back({"GameMain", Text("old")});
  scripts.fileInfos.push_back(
      {"GameMain", Text("local panel = require 'ui.login.Panel'\n"
                        "GameMain = {OnInitOK = function(test) return panel.name, test end}")});
  scripts.fileInfos.push_back({"ui.login.Panel", Text("return {name = 'login'}")});
  lua->GetLoader().Load(scripts);
  const Value test = Value::Of(true);

  lua->DoFile("GameMain.lua");
  // Before InitStart a call gives no results and does not throw, and the DoFile above has no
  // lasting effect: the file must be run again afterwards.
  EXPECT_TRUE(lua->CallFunction("GameMain.OnInitOK", {&test, 1}).empty());
  lua->InitStart();
  lua->DoFile("GameMain.lua");
  const auto results = lua->CallFunction("GameMain.OnInitOK", {&test, 1});
  ASSERT_EQ(results.size(), 2u);
  EXPECT_EQ(results[0].ToText(), "login");
  EXPECT_TRUE(lua->CallFunction("GameMain.Missing", {}).empty());
  EXPECT_THROW(lua->DoFile("Missing.lua"), engine::ScriptError);
  EXPECT_EQ(lua->NewTable(10, 10)->Length(), 0);

  lua->Close();
  // After Close calls are quiet again, and there is no table to be had.
  EXPECT_TRUE(lua->CallFunction("GameMain.OnInitOK", {&test, 1}).empty());
  EXPECT_FALSE(lua->NewTable(0, 0));
}

}  // namespace
}  // namespace VTPackSystem
