/*
 * Runs JSON messages through the codec in both directions and compares the bytes as hex text. One
 * schema serves for encoding and decoding, and one codec is shared by the suite, except where a
 * test counts warnings. Encoding throws on a value of the wrong kind, while decoding logs a fault
 * and returns what it could read, or null when a limit is passed. Log checks rely on a LogCapture
 * that is created before the call under test.
 */
#include "net/messages/Protobuf.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "net/messages/Decoder.h"
#include "net/messages/JsonHelper.h"
#include "tests/net/Wire.h"

namespace Pomelo::Protobuf {
namespace {

using engine::Json;
using net_test::FromHex;
using net_test::Hex;

// The types of lost and losts are ones the codec does not know. Inner is declared within the
// route, but Tree stands at the top level and refers to itself, which allows nesting of any depth.
const Json kProtos = Json::Parse(R"({
  "route": {
    "n": {"option": "optional", "type": "uInt32", "tag": 1},
    "list": {"option": "repeated", "type": "uInt32", "tag": 2},
    "s": {"option": "optional", "type": "string", "tag": 3},
    "texts": {"option": "repeated", "type": "string", "tag": 4},
    "i": {"option": "optional", "type": "sInt32", "tag": 5},
    "f": {"option": "optional", "type": "float", "tag": 6},
    "d": {"option": "optional", "type": "double", "tag": 7},
    "b": {"option": "optional", "type": "byte", "tag": 8},
    "inner": {"option": "optional", "type": "Inner", "tag": 9},
    "inners": {"option": "repeated", "type": "Inner", "tag": 10},
    "tree": {"option": "optional", "type": "Tree", "tag": 11},
    "lost": {"option": "optional", "type": "uInt64", "tag": 12},
    "losts": {"option": "repeated", "type": "Nowhere", "tag": 13},
    "__messages": {"Inner": {"x": {"option": "required", "type": "int32", "tag": 1}, "__tags": {"1": "x"}}},
    "__tags": {"1": "n", "2": "list", "3": "s", "4": "texts", "5": "i", "6": "f", "7": "d", "8": "b",
               "9": "inner", "10": "inners", "11": "tree", "12": "lost", "13": "losts"}
  },
  "strict": {"a": {"option": "required", "type": "uInt32", "tag": 1}, "__tags": {"1": "a"}},
  "message Tree": {"next": {"option": "optional", "type": "Tree", "tag": 1}, "__tags": {"1": "next"}}
})");

class ProtobufTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { codec = std::make_unique<Protobuf>(kProtos, kProtos); }
  static void TearDownTestSuite() { codec.reset(); }

  static std::string Encoded(std::string_view json) { return Hex(codec->encode("route", Json::Parse(json))); }
  static Json Decoded(std::string_view hex) { return codec->decode("route", FromHex(hex)); }

  static inline std::unique_ptr<Protobuf> codec;
};

TEST_F(ProtobufTest, WritesAndReadsEachType) {
  // A key is tag << 3 | wire type: texts has tag 4 and type 2, so 0x22. A repeated field has one
  // key, then the count, then the elements. Signed numbers are zigzag coded, so -1 becomes 1 and 1
  // becomes 2. The value 150 takes two bytes, low seven bits first: 96 01.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"n":150})", "08 96 01"},
      {R"({"n":4294967295})", "08 FF FF FF FF 0F"},
      {R"({"list":[1,2,3]})", "10 03 01 02 03"},
      {R"({"s":"hi"})", "1A 02 68 69"},
      {R"({"texts":["a","b"]})", "22 02 01 61 01 62"},
      {R"({"i":-1})", "28 01"},
      {R"({"i":1})", "28 02"},
      {R"({"i":-2147483648})", "28 FF FF FF FF 0F"},
      {R"({"f":1.5})", "35 00 00 C0 3F"},
      {R"({"d":-2.5})", "39 00 00 00 00 00 00 04 C0"},
      {R"({"b":200})", "42 C8"},
      {R"({"inner":{"x":3}})", "4A 02 08 06"},
      {R"({"inner":{}})", "4A 00"},
      {R"({"inners":[{"x":1},{"x":2}]})", "52 02 02 08 02 02 08 04"},
      {R"({"s":"x","n":0})", "1A 01 78 08 00"},
  };
  for (const auto& [json, hex] : cases) {
    EXPECT_EQ(Encoded(json), hex);
    // The text must come back exactly, key order included: in the last case s is written before n
    // although its tag is higher.
    EXPECT_EQ(Decoded(hex).Write(), json);
  }
}

TEST_F(ProtobufTest, LeavesOutWhatItCannotWrite) {
  // An unknown name, an empty list and the two unknown types leave no bytes, and n after them is
  // still written.
  EXPECT_EQ(Encoded(R"({"other":1,"list":[],"lost":5,"losts":[1],"n":1})"), "08 01");
  // One element without its required x empties the whole message, whereas a single inner without
  // it is written with length 0, as in the cases above.
  EXPECT_EQ(Encoded(R"({"inners":[{"x":1},{}]})"), "");
  EXPECT_EQ(codec->encode("strict", Json::Parse(R"({"b":1})"))->Length(), 0u);
  EXPECT_EQ(codec->encode("unknown", Json::Object())->Length(), 0u);
}

TEST_F(ProtobufTest, WarnsOnceOfEachFieldThatTheSchemaLacks) {
  // A codec of its own, so that no earlier warning can change the count.
  const Protobuf fresh(kProtos, kProtos);
  const Json message = Json::Parse(R"({"n":150,"speling":1,"inner":{"x":1,"y":2}})");
  const engine::LogCapture log;
  // Two encodings of the same message, yet only two lines: one for speling and one for y within
  // inner.
  EXPECT_EQ(Hex(fresh.encode("route", message)), Hex(fresh.encode("route", message)));
  const auto lines = log.Lines();
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_NE(lines[0].text.find("[route] has no field \"speling\""), std::string::npos) << lines[0].text;
  EXPECT_NE(lines[1].text.find("\"y\""), std::string::npos) << lines[1].text;
}

TEST_F(ProtobufTest, TextsLongerThanTheirEstimateAreWrittenWhole) {
  Json object = Json::Object();
  // Each number takes 18 characters, which brings the text to about 7,400 bytes.
  for (int i = 0; i < 300; ++i) object.Members().Set(std::to_string(i), 1.2345678901234567);
  // A string field that is given an object carries the JSON text of the object.
  const Json msg = Json::Object({{"s", object}});
  const Json read = codec->decode("route", codec->encode("route", msg)->Used());
  EXPECT_EQ(read["s"].String(), object.Write());
}

TEST_F(ProtobufTest, RefusesValuesOfTheWrongKind) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"n":-1})", "Failed to cast -1 to UInt32"},
      {R"({"n":"x"})", "Failed to cast x to UInt32"},
      {R"({"n":[1]})", "Failed to cast [1] to UInt32"},
      {R"({"i":2147483648})", "Failed to cast 2147483648 to Int32"},
  };
  for (const auto& [json, message] : cases) {
    try {
      Encoded(json);
      // Reached only if encoding did not throw; the message has to be compared too, so
      // EXPECT_THROW would not do.
      ADD_FAILURE() << json;
    } catch (const engine::ConversionError& error) {
      EXPECT_STREQ(error.what(), message);
    }
  }
  // A byte field takes one byte without a length, so 255 is its largest value.
  EXPECT_THROW(Encoded(R"({"b":256})"), engine::ConversionError);
  Json loop = Json::Object();
  // The object is now its own next, and writing it has to end in an error instead of descending
  // forever.
  loop.Members().Set("next", loop);
  EXPECT_THROW(codec->encode("Tree", loop), engine::JsonError);
  // Undoes the cycle, so that the object no longer holds itself.
  loop.Members().Clear();
}

// The wire type alone tells how much to skip: a varint, eight bytes, a length with its bytes, or
// four bytes. A0 01 is 160, which is 20 << 3 with type 0, and 60 is the key of lost.
TEST_F(ProtobufTest, SkipsFieldsItDoesNotKnow) {
  // Numbers 20 to 23 in the four wire types, then a field of an unknown type, then n.
  EXPECT_EQ(
      Decoded("A0 01 FF FF FF FF FF FF 01 A9 01 01 02 03 04 05 06 07 08 B2 01 02 08 07 BD 01 01 02 03 04 "
              "60 FF FF FF FF FF 7F 08 05")
          .Write(),
      R"({"n":5})");
}

TEST_F(ProtobufTest, ANumberTooLargeCostsItsFieldOnly) {
  engine::LogCapture log;
  // The five bytes are a complete varint of 33 one bits, 8589934591. Its end is known, so reading
  // can go on with s.
  EXPECT_EQ(Decoded("08 FF FF FF FF 1F 1A 01 61").Write(), R"({"s":"a"})");
  EXPECT_TRUE(log.Contains("[POMELO] faild parsing msg {}, key n, proto:"));
  EXPECT_TRUE(log.Contains("error:Failed to cast 8589934591 to UInt32"));
}

TEST_F(ProtobufTest, AMessageEndsAtItsFirstFaultAndKeepsWhatCameBefore) {
  const std::string cases[] = {
      "10 FF FF FF FF 0F",                    // four billion numbers
      "52 FF FF FF 7F 00",                    // elements that take a byte each
      "6A 01 00",                             // elements of an unknown type
      "1A 05 61",                             // a text past the end
      "1A FF FF FF FF FF FF FF FF FF 01 61",  // a length near 2^64
      "4A 7F 08",                             // a message past the end
      "35 00 00",                             // half a number
      "08 FF FF FF FF FF FF FF FF FF FF FF",  // a number without an end
      "A3 01",                                // a wire type that does not exist
      "08",                                   // a key without a value
  };
  // The leading 08 01 sets n to 1, which shows that fields before the fault survive. One line per
  // message means that nothing is read after it.
  for (const std::string& hex : cases) {
    engine::LogCapture log;
    EXPECT_EQ(Decoded("08 01 " + hex).Write(), R"({"n":1})") << hex;
    EXPECT_TRUE(log.Contains("[POMELO] faild parsing msg {\"n\":1}, key ")) << hex;
    EXPECT_EQ(log.Lines().size(), 1u) << hex;
  }
  engine::LogCapture log;
  // The inner message has three bytes, and its last 08 is a key without a value. That ends only
  // the inner message; the outer one goes on behind those three bytes.
  EXPECT_EQ(Decoded("4A 03 08 06 08 1A 01 61").Write(), R"({"inner":{"x":3},"s":"a"})");
}

TEST_F(ProtobufTest, RefusesWhatNoRealMessageHolds) {
  std::string deep;  // trees in trees, each two bytes shorter than the one around it
  // Lengths from 126 down to 0 make 64 levels in 128 bytes, and 80 01 is 128 as a varint. The
  // nesting is well formed, so only its depth can be refused.
  for (int left = 126; left >= 0; left -= 2) deep += Hex(std::vector<uint8_t>{0x0A, uint8_t(left)}) + " ";
  engine::LogCapture log;
  EXPECT_TRUE(Decoded("5A 80 01 " + deep).IsNull());
  EXPECT_TRUE(log.Contains("Messages are nested too deeply"));

  constexpr uint32_t many = 300'000;
  Encoder out(32);
  out.encodeUInt32(10 << 3 | 2);
  out.encodeUInt32(many);
  // Each zero byte is the length of an empty element of inners, so a small input asks for 300,000
  // objects.
  out.encodeBytes(std::vector<uint8_t>(many));
  EXPECT_TRUE(codec->decode("route", out.finish()->Used()).IsNull());
  EXPECT_TRUE(log.Contains("The document holds too many values"));
}

TEST_F(ProtobufTest, BrokenTextsAreWrittenAsReplacementCharacters) {
  // The text ends within a four-byte character. Its two bytes become one replacement character of
  // three, hence the length 4.
  const Json msg = Json::Object({{"s", "a\xF0\x9F"}});
  EXPECT_EQ(Hex(codec->encode("route", msg)), "1A 04 61 EF BF BD");
}

TEST_F(ProtobufTest, MessageBodiesStayOutOfTheLogBelowTheFullLevel) {
  engine::LogCapture log;
  engine::Log::SetFilter(engine::LogLevel::Warning);
  Decoded("1A 06 73 65 63 72 65 74 08 FF FF FF FF 1F");
  // The filter is static, so it is put back at once; other tests here look for message bodies in
  // the log.
  engine::Log::SetFilter(engine::LogLevel::Info);
  EXPECT_TRUE(log.Contains("key n"));
  EXPECT_FALSE(log.Contains("secret"));
}

TEST(JsonHelper, EstimatesSizes) {
  // The text itself has 18 characters. A guess may also be too low, which the test of long texts
  // above covers.
  EXPECT_EQ(Common::JsonHelper::GuessSize(Json::Parse(R"({"a":1,"bc":"xyz"})")), 36u);
  EXPECT_EQ(Common::JsonHelper::GuessSize(Json::Parse(R"({"a":[1,{"b":1}]})")), 1u + 16 + 17 + 8);
}

}  // namespace
}  // namespace Pomelo::Protobuf
