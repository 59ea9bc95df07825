/*
 * Checks that JSON survives reading and writing, that faults are reported with their place, and
 * that limits on untrusted sizes drop elements or refuse the text. Most tests parse a text, write
 * it again and compare the strings, which covers the order of members and the form of numbers at
 * once. The last two turn to the number conversions that the JSON values share.
 */
#include "engine/base/Json.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/JsonBuilder.h"
#include "engine/base/JsonText.h"

namespace engine {
namespace {

TEST(Json, KeepsOrderExactIntegersAndShortestFloats) {
  // 9007199254740993 is 2^53 + 1, which a double can't hold, so integers mustn't pass through one.
  const std::string text = R"({"z":9007199254740993,"a":[1.5,true,null,"é\n"],"m":{"k":-0.1}})";
  EXPECT_EQ(Json::Parse(text).Write(), text);
  EXPECT_EQ(Json(0.1f).Write(), "0.1");
  EXPECT_EQ(Json(1e20).Write(), "1E+20");
  EXPECT_EQ(Json::Parse("1E+20").ToDouble(), 1e20);
  // 18446744073709551616 is 2^64, one more than 64 bits hold, so it's read as a double. 5e-324 is
  // the smallest double above zero and mustn't become 0.
  EXPECT_EQ(Json::Parse("[0e-77,-0,1.0,18446744073709551616,5e-324]").Write(),
            "[0,0,1,1.8446744073709552E+19,5E-324]");
  EXPECT_THROW(Json::Parse("1e999"), JsonError);
}

TEST(Json, SaysWhereTheFaultIs) {
  try {
    Json::Parse("{\n  \"a\": x }");
    FAIL();
  } catch (const JsonError& error) {
    EXPECT_THAT(error.what(), testing::HasSubstr("line 2, column 8"));
  }
  // Deep nesting must end in a JsonError and not use up the stack.
  EXPECT_THROW(Json::Parse(std::string(100'000, '[')), JsonError);
  EXPECT_THROW(Json::Parse("1 2"), JsonError);
}

// As of a name that was cut inside an emoji.
TEST(Json, HalfSurrogatePairsReadAsReplacementCharacters) {
  const std::pair<std::string, std::string> cases[] = {
      {R"("a\ud83d")", "\"a\uFFFD\""},
      {R"(["\uDE00b","\ud83d\uD83D\ude00",1])", "[\"\uFFFDb\",\"\uFFFD\U0001F600\",1]"},
      {R"({"\ud83d\n":"\\ud83d"})", "{\"\uFFFD\\n\":\"\\\\ud83d\"}"},
  };
  for (const auto& [text, written] : cases) EXPECT_EQ(Json::Parse(text).Write(), written) << text;
}

TEST(Json, TextsThatAreNotUtf8StayAsTheyAre) {
  // The bytes are a lone 0xE4, a four-byte character cut after two, and 0xFF. They pass through
  // names and values both ways without being replaced.
  const Json json = Json::Object({{"\xE4", "\xF0\x9F"}, {"b", "\xFF"}});
  EXPECT_EQ(json.Write(), "{\"\xE4\":\"\xF0\x9F\",\"b\":\"\xFF\"}");
  EXPECT_EQ(Json::Parse(json.Write()).Write(), json.Write());
}

TEST(Json, SharedListsLoseOnlyTheElementsThatCannotBeRead) {
  // The results fit a count in which each value is one and a container adds itself. In an inputs
  // list of 8, [0,0,0,0,0,0,0] alone takes 8, so after the 1 it becomes null, which takes one, and
  // the 2 still fits. [0,0,0,0,0,0] and 1 fill the list exactly, so what follows is dropped
  // without even a null.
  constexpr JsonSharedList kLists[] = {{"players", 20}, {"inputs", 8}};
  const JsonLimits kLimits{.values = 50, .dropsHugeNumbers = true, .lists = kLists};
  const std::string deep = std::string(200, '[') + std::string(200, ']');
  const std::pair<std::string, std::string> cases[] = {
      {R"([1,{"a":)" + deep + R"(},2])", "[1,null,2]"},
      {R"([-1e999,{"1e999\"":[1E+999,1e-999,0.5]},)" + std::string(400, '9') + "]",
       R"([null,{"1e999\"":[null,null,0.5]},null])"},
      {"[0e999,-0.0e400,1" + std::string(310, '0') + "e-300,1e999,7,1.5]", "[0,0,10000000000,null,7,1.5]"},
      {"[1,[0,0,0,0,0,0,0],2]", "[1,null,2]"},
      {"[[0,0,0,0,0,0],1,[2],3]", "[[0,0,0,0,0,0],1]"},
      {R"([{"inputs":[1,2,3,4,5,6]}])", R"([{"inputs":[1,2,3,4,5,6]}])"},
  };
  for (const auto& [inputs, read] : cases) {
    const auto wrap = [](const std::string& list) {
      return R"({"players":[{"inputs":)" + list + R"(},{"id":7}]})";
    };
    EXPECT_EQ(ParseJson(wrap(inputs), kLimits).Write(), wrap(read));
    // With two such documents in one text, each list gets its full allowance again.
    EXPECT_EQ(ParseJson("[" + wrap(inputs) + "," + wrap(inputs) + "]", kLimits).Write(),
              "[" + wrap(read) + "," + wrap(read) + "]");
  }
  // A huge number elsewhere doesn't make wrong numbers readable.
  EXPECT_THROW(ParseJson("[1e999,1.e5]", kLimits), JsonError);
  // Players that are too many together, and a list outside of its place.
  EXPECT_EQ(ParseJson(R"({"players":[[0,0,0,0,0,0,0,0,0],[0,0,0,0,0,0,0,0],[0,0],3]})", kLimits).Write(),
            R"({"players":[[0,0,0,0,0,0,0,0,0],[0,0,0,0,0,0,0,0],null]})");
  // These nine inputs aren't inside a player, so the limit of 8 doesn't apply.
  const std::string elsewhere = R"({"inputs":[1,2,3,4,5,6,7,8,9]})";
  EXPECT_EQ(ParseJson(elsewhere, kLimits).Write(), elsewhere);
  // 51 zeros exceed the 50 values allowed, and outside the shared lists that refuses the whole
  // text.
  std::string many = R"({"players":[],"rest":[0)";
  for (int i = 0; i < 50; ++i) many += ",0";
  EXPECT_THROW(ParseJson(many + "]}", kLimits), JsonError);
}

TEST(Json, FilesOfPeopleMayHaveComments) {
  // Two slashes inside a string aren't a comment, even after an escaped quote, and a comment may
  // end with the text instead of a line break.
  EXPECT_EQ(ParseReadable("// a \"list\n[1, // one\n \"http://a\\\"//b\"]//").Write(),
            R"([1,"http://a\"//b"])");
  try {
    ParseReadable("// first\n[1, x]");
    FAIL();
  } catch (const JsonError& error) {
    EXPECT_THAT(error.what(), testing::HasSubstr("line 2, column 5"));
  }
}

TEST(Json, LargeObjectsFindTheirMembersAfterRemovals) {
  Json object = Json::Object();
  for (int i = 0; i < 40; ++i) object.Members().Set("k" + std::to_string(i), i);
  // Removing every second member moves the others, so a lookup that remembers positions must
  // follow. Set adds a new name, while Add below refuses one that exists.
  for (int i = 0; i < 40; i += 2) EXPECT_TRUE(object.Members().Remove("k" + std::to_string(i)));
  for (int i = 0; i < 40; ++i) {
    const Json* member = object.Members().Find("k" + std::to_string(i));
    ASSERT_EQ(member != nullptr, i % 2 == 1);
    EXPECT_TRUE(!member || member->ToInt32() == i);
  }
  EXPECT_THROW(object.Members().Add("k1", 0), JsonError);
}

TEST(Json, ChangingAWalkedContainerIsAnError) {
  Json array = Json::Array({1, 2});
  EXPECT_THROW(
      {
        for (const Json& element : array.Elements()) array.Elements().Add(element);
      },
      JsonError);
}

TEST(Convert, RoundsHalvesToEvenAndRefusesWhatDoesNotFit) {
  // 2.5 and 3.5 lie halfway and go to the even neighbours 2 and 4. 2147483648 is one above the
  // largest int32_t and throws.
  EXPECT_EQ(Json(2.5).ToInt32(), 2);
  EXPECT_EQ(Json(3.5).ToInt32(), 4);
  EXPECT_EQ(Json(-2.5).ToInt64(), -2);
  EXPECT_THROW(Json(2147483648.0).ToInt32(), ConversionError);
  EXPECT_THROW(RoundToInt64(std::nan("")), ConversionError);
  EXPECT_EQ(ParseFloat(" +1.5 "), 1.5f);
  EXPECT_THROW(ParseInt32("1,5"), ConversionError);
  EXPECT_TRUE(ParseBool("tRUE"));
}

TEST(Convert, TruncatesTheSameOnEveryProcessor) {
  EXPECT_EQ(TruncateTo<int32_t>(-1.9f), -1);
  // A plain cast of a value out of range is undefined in C++, so TruncateTo goes to the nearest
  // limit, and to 0 for NaN.
  EXPECT_EQ(TruncateTo<int32_t>(3e9f), std::numeric_limits<int32_t>::max());
  EXPECT_EQ(TruncateTo<int64_t>(-1e30), std::numeric_limits<int64_t>::min());
  EXPECT_EQ(TruncateTo<int64_t>(std::nanf("")), 0);
}

}  // namespace
}  // namespace engine
