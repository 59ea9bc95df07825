/*
 * Feeds short CSV texts to CSVParser and compares what comes out. Without declarations a value
 * gets its kind from its look, which the first test reads back as JSON. With a "__types:" column
 * in the header the declared kind decides, which the second test reads from script tables.
 */
#include "VTPackSystem/CSVParser.h"

#include <gtest/gtest.h>

#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/Types.h"
#include "core/ScriptTableAccess.h"
#include "engine/World.h"

namespace VTPackSystem {
namespace {

// Surplus cells are dropped and missing ones leave their key out. Of two columns with one name the
// last wins. A number too large to hold stays text, as 5e1234 does, while one too small becomes 0.
TEST(CSVParser, RowsByTheirLook) {
  const struct {
    std::string_view text, json;
  } kCases[] = {
      {"", "[]"},
      {"a,b", "[]"},
      {"a,b\n1,x\n", R"([{"a":1,"b":"x"}])"},
      {"a\r\n1\r\n\r\n2\n\r3\r4", R"([{"a":1},{"a":2},{"a":3},{"a":4}])"},
      {"a,b\n,5\n\"\",6", R"([{"a":"","b":6}])"},
      {"a,b,c\n\"x,y\",007,1.5", R"([{"a":"x,y","b":7,"c":1.5}])"},
      // With one quote the commas before it do not split, those after it do.
      {"a,b\nx,y\"z,w", R"([{"a":"x,y\"z","b":"w"}])"},
      {"a,b\n1,2,3\n4", R"([{"a":1,"b":2},{"a":4}])"},
      {"a,a\n1,2", R"([{"a":2}])"},
      {"a,b,c,d\n 5 ,1.2.3,0x10,\"1,234.5\"", R"([{"a":5,"b":"1.2.3","c":"0x10","d":1234.5}])"},
      {"a,b,c,d\n3000000000,inf,-1e-60,1e60", R"([{"a":3000000000,"b":"inf","c":0,"d":"1e60"}])"},
      {"a,b\n5e1234,5e-1234", R"([{"a":"5e1234","b":0}])"},
  };
  for (const auto& [text, json] : kCases) {
    EXPECT_EQ(CSVParser::ParseInJson(text).Write(), json) << text;
  }
}

TEST(CSVParser, DeclaredColumnsKeepTheirKind) {
  RegisterTypes();
  engine::World world;
  world.CreateObject("GameManager").AddComponent<LuaManager>();
  // Column id has no declaration, so its 007 becomes 7; s is declared as text and keeps its zeros.
  const auto table =
      CSVParser::ParseInLua("id,n,f,s,x,__types:n-int;f-float;s-str;x-INT\n007,1.5,2,007,1,\n8,9,y,,2,");
  ASSERT_EQ(table->Length(), 2);
  const auto first = table->Get(1).As<engine::ScriptTable>(),
             second = table->Get(2).As<engine::ScriptTable>();
  EXPECT_EQ(first->Get("id").ToInt32(), 7);
  // 1.5 is no whole number, so the cell is left out instead of being cut to 1.
  EXPECT_TRUE(first->Get("n").IsNone());
  EXPECT_EQ(first->Get("f").ToDouble(), 2);
  EXPECT_EQ(first->Get("s").ToText(), "007");
  // Kinds are case-sensitive: INT is not int, and the cell is dropped.
  EXPECT_TRUE(first->Get("x").IsNone());
  EXPECT_EQ(first->Get("__types:n-int;f-float;s-str;x-INT").As<std::string>(), "");
  EXPECT_EQ(second->Get("n").ToInt32(), 9);
  EXPECT_TRUE(second->Get("f").IsNone());
  // The semicolon at the end leaves an empty declaration, which both the parser and the check
  // refuse.
  EXPECT_THROW(CSVParser::ParseInLua("a,__types:a-int;\n1,"), engine::ConversionError);
  EXPECT_THROW(CSVParser::Check("a,__types:a-int;\n1,"), engine::ConversionError);
}

}  // namespace
}  // namespace VTPackSystem
