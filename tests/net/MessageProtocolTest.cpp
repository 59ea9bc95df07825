/*
 * Checks how messages turn into bytes and back. A package has a type, a length and a body; a
 * message has flags, an optional id, a route as text or code, and a body in JSON or, where a
 * schema is given, in a binary form that may be ciphered. A protocol object keeps state between
 * calls: encoding a request stores its route under its id, and decoding the response takes it out
 * again. Several tests therefore depend on the order of their calls.
 */
#include "net/messages/MessageProtocol.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "net/messages/PackageProtocol.h"
#include "net/messages/ProtoManager.h"
#include "tests/net/Wire.h"

namespace PomeloNet {
namespace {

using engine::Json;
using net_test::FromHex;
using net_test::Hex;
using net_test::Pooled;

// 258 is 0x0102, which shows the order of the two bytes. 70000 doesn't fit into two bytes, so that
// route is written as text.
const Json kDict = Json::Parse(R"({"known":258,"b":2,"bad":70000})");

MessageProtocol Plain() {
  return MessageProtocol({}, "", kDict, {}, {});
}

// Returns the message of the exception, or an empty text if the call throws nothing.
std::string ErrorOf(const std::function<void()>& call) {
  try {
    call();
  } catch (const std::exception& error) {
    return error.what();
  }
  return {};
}

TEST(PackageProtocol, FramesBodies) {
  EXPECT_EQ(Hex(PackageProtocol::encode(PKG_HEARTBEAT)), "03 00 00 00");
  // The length takes three bytes after the type, highest first: 00 00 02.
  EXPECT_EQ(Hex(PackageProtocol::encode(PKG_DATA, Pooled("ab"))), "04 00 00 02 61 62");
  const Package package = PackageProtocol::decode(Pooled(FromHex("04 00 00 02 61 62")));
  EXPECT_EQ(package.type, PKG_DATA);
  EXPECT_EQ(Hex(package.body), "61 62");
  EXPECT_THROW(PackageProtocol::decode(Pooled(FromHex("04 00 00"))), std::length_error);
  EXPECT_NO_THROW(PackageProtocol::encode(PKG_DATA, std::make_shared<Pomelo::Common::Bytes>(0)));
  // 0x1000000 is one more than three bytes of length can express.
  std::vector<uint8_t> large(0x1000000);
  EXPECT_THROW(PackageProtocol::encode(PKG_DATA, Pomelo::Common::Bytes::Attach(large)), std::length_error);
}

TEST(MessageProtocol, WritesIdsAndRoutes) {
  struct Case {
    std::string route;
    uint32_t id;
    std::string start;
  } const cases[] = {
      {"known", 1, "01 01 01 02 7B 7D"},      {"new", 1, "00 01 03 6E 65 77 7B 7D"},
      {"new", 0, "06 03 6E 65 77 7B 7D"},     {"known", 0, "07 01 02 7B 7D"},
      {"known", 300, "01 AC 02 01 02 7B 7D"}, {"bad", 0, "06 03 62 61 64 7B 7D"},
  };
  MessageProtocol protocol = Plain();
  for (const Case& c : cases) {
    // The first case leaves id 1 open. This response closes it, as an id in use can't be given to
    // another request.
    if (c.id == 1 && c.route == "new") protocol.decode(Pooled(FromHex("04 01 7B 7D")));
    // An id of 0 is left out and changes the type in the flags, though MSG_REQUEST is passed.
    // Larger ids are split into groups of 7 bits, lowest first: 300 = 2 * 128 + 44 gives AC 02,
    // where the top bit of AC says that more follows.
    EXPECT_EQ(Hex(protocol.encode(c.route, c.id, MSG_REQUEST, Json::Object())), c.start);
  }
  // The length of the route has one byte, so 255 is the most. It stands at index 1 because there
  // is no id.
  EXPECT_EQ(protocol.encode(std::string(255, 'r'), 0, MSG_REQUEST, Json::Object())->Used()[1], 0xFF);
  EXPECT_EQ(ErrorOf([&] { protocol.encode(std::string(256, 'r'), 0, MSG_REQUEST, Json::Object()); }),
            "Route is too long!");
}

TEST(MessageProtocol, AResponseFindsItsRouteOnce) {
  MessageProtocol protocol = Plain();
  protocol.encode("known", 7, MSG_REQUEST, Json::Object());
  EXPECT_THROW(protocol.encode("b", 7, MSG_REQUEST, Json::Object()), MessageError);
  const auto response = Pooled(FromHex("04 07 7B 22 61 22 3A 31 7D"));
  const Message message = protocol.decode(response);
  EXPECT_EQ(message.type, MSG_RESPONSE);
  EXPECT_EQ(message.route, "known");
  EXPECT_EQ(message.id, 7u);
  EXPECT_EQ(message.data.Write(), R"({"a":1})");
  // The first decode has removed the stored route, so a repeated response is refused.
  EXPECT_EQ(ErrorOf([&] { protocol.decode(response); }), "response does not have request id");
}

TEST(MessageProtocol, RefusesMessagesItCannotTellApart) {
  const std::string invalidRoute = "Invalid routeId. \nDo you forget to update the dictionary.json?";
  // The second entry carries five groups of 7 bits, worth 2^33 - 1, which is beyond 32 bits. In
  // the fifth, the route claims 9 bytes where only one follows.
  const std::pair<const char*, std::string> cases[] = {
      {"04 00 7B 7D", "response does not have request id"},
      {"04 FF FF FF FF 1F 7B 7D", "Failed to cast 8589934591 to UInt32"},
      {"07 00 03 7B 7D", invalidRoute},
      {"07 00 01 7B 7D", "No route has the code 1"},
      {"06 09 61", "The message ends inside a value"},
      {"07 00", "The message ends inside a value"},
      {"", "The message ends inside a value"},
  };
  MessageProtocol protocol = Plain();
  for (const auto& [hex, error] : cases)
    EXPECT_EQ(ErrorOf([&, bytes = hex] { protocol.decode(Pooled(FromHex(bytes))); }), error) << hex;
  // The failures above must leave the same protocol object usable.
  EXPECT_EQ(protocol.decode(Pooled(FromHex("07 00 02 7B 7D"))).route, "b");
}

TEST(MessageProtocol, AnUnreadableJsonBodyGivesNoData) {
  MessageProtocol protocol = Plain();
  // "[1]" is valid JSON but not an object, so it is refused like the broken texts.
  for (const char* body : {"", "[1]", "{\"a\":", "\xFF\xFE"}) {
    engine::LogCapture log;
    EXPECT_TRUE(protocol.decode(Pooled(std::string("\x06\x01x") + body)).data.IsNull());
    EXPECT_TRUE(log.Contains("[Pomelo] not registered in protocol file:x"));
    EXPECT_TRUE(
        log.Contains("Can't decode the json body for route:x. \nDid you forget to update the protocol? "));
  }
}

TEST(MessageProtocol, ReceivedTextsThatAreNotUtf8GetReplacementCharacters) {
  MessageProtocol protocol = Plain();
  EXPECT_EQ(protocol.decode(Pooled("\x06\x01x{\"a\":\"\xE4\"}")).data["a"].String(), "\uFFFD");
}

TEST(MessageProtocol, RefusesJsonThatTakesFarMoreMemoryThanItsText) {
  std::string body = R"({"list":[0)";
  // Each step adds three bytes of text but a whole value in memory, so the number of values is
  // limited and not just the length of the text.
  for (int i = 0; i < 300'000; ++i) body += ",[]";
  const engine::LogCapture log;
  MessageProtocol protocol({}, "", Json(), Json(), Json());
  EXPECT_TRUE(protocol.decode(Pooled("\x06\x01x" + body + "]}")).data.IsNull());
  EXPECT_TRUE(log.Contains("too many values"));
}

// Servers pass on what a player sent. The frame must be read by all others, and alike in each form.
TEST(MessageProtocol, OneInputDoesNotCostTheFrame) {
  // The three texts break different limits: 300 levels of nesting, 260001 numbers, and 90001
  // objects with empty fields.
  std::string deep = std::string(300, '[') + std::string(300, ']'), numbers = "[0", empty = R"([{"name":""})";
  for (int i = 0; i < 260'000; ++i) numbers += ",0";
  for (int i = 0; i < 90'000; ++i) empty += R"(,{"name":"","value":"","valueType":""})";
  // Without params the first input becomes null. That is also the result expected for an input
  // that is refused, with the second input and the other player kept.
  const auto frame = [](const std::string& params) {
    return R"({"frameID":7,"playerInputs":[{"playerID":1,"inputs":[)" +
           (params.empty() ? "null" : R"({"eventID":5,"eventParams":)" + params + "}") +
           R"(,{"key":1}]},{"playerID":2,"inputs":[{"key":2}]}]})";
  };
  MessageProtocol plain({}, "", Json(), Json(), Json());
  const auto read = [&](const std::string& text) {
    return plain.decode(Pooled("\x06\x01x" + text)).data.Write();
  };
  const engine::LogCapture log;
  // Half of a surrogate pair is only replaced; it doesn't cost the input.
  EXPECT_EQ(read(frame(R"({"a":"\ud83d"})")), frame("{\"a\":\"\uFFFD\"}"));
  for (const std::string& params : {deep, numbers + "]", empty + "]"}) {
    EXPECT_EQ(read(frame(params)), frame("")) << params.substr(0, 40);
    // The same must hold when the frame is one of several in a list.
    EXPECT_EQ(read(R"({"frames":[)" + frame(params) + "]}"), R"({"frames":[)" + frame("") + "]}");
  }

  const auto schema = [](const char* text) { return ProtoManager::parseProtoObject(Json::Parse(text)); };
  const Json schemas =
      Json::Object({{"x", schema(R"({"optional int32 frameID":1,"repeated Player playerInputs":2})")},
                    {"message Player", schema(R"({"optional int32 playerID":1,"repeated Input inputs":2})")},
                    {"message Input", schema(R"({"optional int32 key":1,"optional int32 eventID":2,
                                    "repeated Parameter eventParams":3})")},
                    {"message Parameter", schema(R"({"optional string name":1,"optional string value":2,
                                        "optional string valueType":3})")}});
  // The schemas for encoding are the last argument and those for decoding the one before it, so
  // each side gets only what it needs.
  MessageProtocol sender({}, "", Json(), Json(), schemas), receiver({}, "", Json(), schemas, Json());
  const auto sent = sender.encode("x", 0, MSG_PUSH, Json::Parse(frame(empty + "]")));
  // The binary form must end in the same null as the JSON form, or players would compute different
  // results from one frame.
  EXPECT_EQ(receiver.decode(sent).data.Write(), frame(""));
}

TEST(MessageProtocol, CiphersTheBodyAlone) {
  const Json protos =
      Json::Parse(R"({"r":{"a":{"option":"required","type":"uInt32","tag":1},"__tags":{"1":"a"}}})");
  const std::vector<uint8_t> key{1, 2, 3};
  MessageProtocol ciphered(key, "rc4", {}, protos, protos);
  MessageProtocol clear({}, "RC4", {}, protos, protos);
  const Json msg = Json::Parse(R"({"a":150})");
  const auto secret = ciphered.encode("r", 0, MSG_REQUEST, msg);
  // In the body, 08 stands for field 1 as a varint, and 96 01 is 22 + 1 * 128 = 150.
  EXPECT_EQ(Hex(clear.encode("r", 0, MSG_REQUEST, msg)), "06 01 72 08 96 01");
  // Eight characters of hex text are three bytes: flags, route length and route, which stay
  // readable so that the receiver can find the schema.
  EXPECT_EQ(Hex(secret).substr(0, 8), "06 01 72");
  EXPECT_EQ(secret->Length(), 6u);
  EXPECT_NE(Hex(secret), "06 01 72 08 96 01");
  EXPECT_EQ(ciphered.decode(secret).data.Write(), msg.Write());
}

TEST(Encrypt, ClearsACellExchangedWithItself) {
  const std::string key = "battle";
  const Rc4Encrypt cipher({reinterpret_cast<const uint8_t*>(key.data()), key.size()});
  const auto zeros = Pooled(std::vector<uint8_t>(16));
  // Ciphering zeros gives the key stream itself, as XOR with zero changes nothing.
  const auto stream = cipher.encodeMessage(zeros);
  // From the sixth byte on this differs from RC4 with an ordinary exchange.
  EXPECT_EQ(Hex(stream), "D6 B2 13 7F A0 8E F2 53 9B 87 42 44 29 2F 59 7E");
  // The same object deciphers its own output, so the key stream has to start afresh for each
  // message.
  EXPECT_EQ(Hex(cipher.decodeMessage(stream)), Hex(zeros));
  EXPECT_EQ(cipher.encodeMessage(Pooled(""))->Length(), 0u);
  EXPECT_THROW(Rc4Encrypt({}), std::invalid_argument);
}

}  // namespace
}  // namespace PomeloNet
