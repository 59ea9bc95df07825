#include "launcher/framework/Util.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Folders.h"
#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/lua/LuaState.h"
#include "launcher/framework/LuaReloader.h"
#include "tests/support/TestFolder.h"

namespace {

using ScriptFramework::AppConst;
using ScriptFramework::Util;

TEST(UtilTest, NumbersAndTexts) {
  // The id is what follows the last underscore, or the whole text when there is none.
  EXPECT_EQ(Util::Uid("s12_zone3_884"), "884");
  EXPECT_EQ(Util::Uid("884"), "884");
  // The two checks differ on empty text: IsNumber accepts it, IsNumeric does not.
  EXPECT_TRUE(Util::IsNumber("") && Util::IsNumber("12") && !Util::IsNumber("12a"));
  EXPECT_TRUE(!Util::IsNumeric("") && Util::IsNumeric("12") && Util::IsNumeric("１2") &&
              !Util::IsNumeric("一"));
  // IsNumeric goes by Unicode's number characters, so other scripts' digits, fractions and Roman
  // numerals pass. A decimal point does not, nor does a byte that is not valid UTF-8.
  EXPECT_TRUE(Util::IsNumeric("٣½Ⅷ") && !Util::IsNumeric("1.5") && !Util::IsNumeric("\xFF"));
  // 0.125 is exact in binary and lies midway between 0.12 and 0.13; the tie goes to the even
  // digit.
  EXPECT_EQ(Util::Float(0.125), 0.12f);
  EXPECT_EQ(Util::md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
  // Lengths of zero to three bytes, and six bytes of UTF-8, must survive the round trip.
  for (const char* text : {"", "a", "ab", "abc", "日本"}) EXPECT_EQ(Util::Decode(Util::Encode(text)), text);
  EXPECT_THROW(Util::Decode("?"), std::invalid_argument);
  EXPECT_THROW(Util::md5file("/none"), std::runtime_error);
  // The id is static, so it is cleared below to keep it out of later tests.
  AppConst::UserId = "77";
  EXPECT_EQ(Util::GetKey("vol"), "app_77_vol");
  AppConst::UserId.clear();
}

TEST(UtilTest, ObjectsBelowAndBeside) {
  engine::World world;
  engine::SceneObject& root = world.CreateObject("root");
  engine::SceneObject& a = world.CreateObject("a", &root.GetTransform());
  engine::SceneObject& b = world.CreateObject("b", &root.GetTransform());
  EXPECT_EQ(Util::Child(&root, "a"), &a);
  EXPECT_EQ(Util::Peer(&a, "b"), &b);
  // The root has no parent to search, and its own child b must not be taken for a peer.
  EXPECT_EQ(Util::Peer(&root, "b"), nullptr);
  Util::ClearChild(&root);
  // No frame has run since ClearChild, so the children must leave the count at once.
  EXPECT_EQ(root.GetTransform().GetChildCount(), 0u);
}

TEST(UtilTest, ScriptsPassWhatTheyHave) {
  engine::World world;
  engine::Registry::Add<Util>();
  engine::Registry::Add<engine::Transform>();
  const auto random = engine::Random::Make();
  const engine::ServiceStandIn<engine::Random> replaceRandom(*random);
  engine::SceneObject& root = world.CreateObject("root");
  world.CreateObject("a", &root.GetTransform());
  world.CreateObject("b", &root.GetTransform());
  engine::LuaState lua;
  // The script gets a bare pointer to root; lua is declared after world and is therefore destroyed
  // first.
  lua.Get("_G").As<engine::ScriptTable>()->Set("root", engine::Value::Of(&root));
  // Child, Peer and ClearChild take an object or its transform alike. In the first draw 1e20 is
  // cut to 2147483647, and as the upper end is excluded, 2147483646 is the one possible result.
  // The second draw has bounds far beyond a float and must still be finite; number == number fails
  // for NaN.
  lua.DoString(R"(
    local Util, transform = ScriptFramework.Util, root.transform
    local a = Util.Child(transform, "a")
    assert(a == Util.Child(root, "a") and a.name == "a")
    assert(Util.Peer(a.transform, "b") == Util.Peer(a, "b") and Util.Peer(a, "b").name == "b")
    Util.ClearChild(transform)
    assert(transform.childCount == 0)
    -- The program's whole numbers end at 2147483647.
    local number = Util.Random(2147483646, 1e20)
    assert(number == 2147483646, number)
    number = Util.Random(-1e300, 1e300 + 0.5)
    assert(number == number and math.abs(number) < math.huge, number)
  )",
               "=test");
}

TEST(LuaReloaderTest, HandsOverWhatWasSaved) {
  const TestFolder folder;
  engine::Folders folders;
  folders.applicationData = folder.path;
  const engine::ServiceStandIn standIn(folders);
  const auto save = [&](const char* name) {
    engine::WriteFile(folder.path / "Lua" / name, "");
    // An hour ahead, so that the save differs from the first writing however coarse the file
    // system's clock is.
    std::filesystem::last_write_time(folder.path / "Lua" / name,
                                     std::filesystem::file_time_type::clock::now() + std::chrono::hours(1));
  };
  engine::WriteFile(folder.path / "Lua/ui/luaTools/X.lua", "");
  engine::WriteFile(folder.path / "Lua/Main.lua", "");
  launcher::LuaReloader reloader;
  std::vector<std::string> changed;
  const auto note = [&](const std::string& module) { changed.push_back(module); };
  save("ui/luaTools/X.lua");
  save("New.lua");
  // Captures from here on, so the expected message must come from the two calls below.
  const engine::LogCapture log;
  reloader.DoHotfixModules(note);
  reloader.DoHotfixModules(note);
  // The path below Lua becomes the module name, with dots for slashes and no extension. The second
  // call adds nothing, Main.lua was not saved again, and New.lua, which did not exist when the
  // reloader was made, is not handed over.
  EXPECT_THAT(changed, testing::ElementsAre("ui.luaTools.X"));
  EXPECT_TRUE(log.Contains("File path incorrected:"));
}

}  // namespace
