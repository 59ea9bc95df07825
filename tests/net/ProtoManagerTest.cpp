/*
 * Feeds small JSON schemas to ProtoManager and checks the route dictionary, the parsed form of
 * declarations and the msgID tags of server messages. The dictionary and the server schemas are
 * static members, so what one load leaves stays until the next; the tests that read them call Load
 * first.
 */
#include "net/messages/ProtoManager.h"

#include <gtest/gtest.h>

namespace PomeloNet {
namespace {

using engine::Json;

void Load(const char* client, const char* server, const char* dict) {
  ProtoManager::LoadProtos([&](std::string_view name) {
    if (name == "proto.clientProtos") return Json::Parse(client);
    if (name == "proto.serverProtos") return Json::Parse(server);
    if (name == "proto.dictionary") return Json::Parse(dict);
    return Json();
  });
}

TEST(ProtoManager, NumbersSortedClientRoutesThenTheDictionary) {
  // Routes sort by byte value, so the capital B comes before a and b.
  Load(R"({"b.x":{},"a.y":{},"B.z":{}})", "{}", R"(["onA","onB"])");
  EXPECT_EQ(ProtoManager::dict.Write(), R"({"B.z":1,"a.y":2,"b.x":3,"onA":4,"onB":5})");
  // The list adds b as 2, then throws at the repeated a; what was entered before the error stays.
  EXPECT_THROW(Load(R"({"a":{}})", "{}", R"(["b","a"])"), engine::JsonError);
  EXPECT_EQ(ProtoManager::dict.Write(), R"({"a":1,"b":2})");
  EXPECT_THROW(Load("{}", "[]", "[]"), engine::JsonError);
  EXPECT_THROW(Load("{}", "null", "[]"), engine::JsonError);
}

TEST(ProtoManager, ParsesDeclarations) {
  const Json schema = Json::Parse(
      R"({"required uInt32 a":1,"message M":{"repeated int32 x":1},"optional M m":2,"optional string same":2,
          "message two words":3,"optional a":4})");
  // Left out are same, whose tag 2 already belongs to m, and the two keys with a wrong number of
  // words.
  EXPECT_EQ(
      ProtoManager::parseProtoObject(schema).Write(),
      R"({"a":{"option":"required","type":"uInt32","tag":1},"m":{"option":"optional","type":"M","tag":2},)"
      R"("__messages":{"M":{"x":{"option":"repeated","type":"int32","tag":1},"__messages":{},)"
      R"("__tags":{"1":"x"}}},"__tags":{"1":"a","2":"m"}})");
}

TEST(ProtoManager, GivesMostServerMessagesAnId) {
  // The id is the number of entries plus one: onX has three with its message M, so it gets 4. In
  // onFull, b already has tag 3.
  Load("{}",
       R"({"onMove":{"required uInt32 a":1,"optional string b":2},
           "chat.send":{"required uInt32 a":1},
           "onX":{"required uInt32 a":1,"message M":{},"optional uInt32 b":2},
           "onFull":{"required uInt32 a":1,"optional uInt32 b":3}})",
       "[]");
  const auto tag = [](const char* route) {
    return ProtoManager::serverProtos[route]["msgID"]["tag"].ToInt32();
  };
  // The second round reads the tags after another parse, which must not move them.
  for (int run = 0; run < 2; ++run) {
    EXPECT_EQ(tag("onMove"), 3);
    EXPECT_EQ(tag("onX"), 4);
    EXPECT_FALSE(ProtoManager::serverProtos["chat.send"].Members().Contains("msgID"));
    EXPECT_FALSE(ProtoManager::serverProtos["onFull"].Members().Contains("msgID"));
    ProtoManager::parseProtos();
  }
}

}  // namespace
}  // namespace PomeloNet
