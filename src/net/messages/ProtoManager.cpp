/*
 * Turns the configured schemas and route list into the tables that connections encode and decode
 * with. LoadProtos reads and checks the files, InitOrignalProtos stores them in static members,
 * and parseProtos derives the route numbers and the parsed schemas from those. parseProtos can run
 * again on the stored originals and gives the same numbers.
 */
#include "net/messages/ProtoManager.h"

#include <algorithm>

#include "engine/base/Split.h"

namespace PomeloNet {

using engine::Json;
using engine::Split;

namespace {

bool IsOption(std::string_view word) {
  return word == "required" || word == "optional" || word == "repeated";
}

// Adds the field "msgID" to a schema. Fields are numbered from 1, and nested messages take a number too, so
// its number is one more than the number of entries before it.
void AddMessageId(engine::JsonObject& schema) {
  // If the field is there already, the loop stops at it and it gets the same number again, so
  // repeated runs change nothing. Three entries without it give it number 4.
  constexpr std::string_view declaration = "optional uInt32 msgID";
  size_t before = 0;
  for (const auto& entry : schema) {
    if (entry.key == declaration) break;
    ++before;
  }
  schema.Set(declaration, before + 1);
}

}  // namespace

void ProtoManager::LoadProtos(const ConfigReader& config) {
  const Json client = config("proto.clientProtos");
  const Json server = config("proto.serverProtos");
  const Json routes = config("proto.dictionary");
  // Each of these calls throws if its file is missing or invalid.
  client.Members();
  server.Members();
  routes.Elements();
  InitOrignalProtos(client, server, routes);
}

void ProtoManager::InitOrignalProtos(const Json& clientProto, const Json& serverProto, const Json& routes) {
  orginalClientProtos = clientProto;
  orginalServerProtos = serverProto;
  orginalDict = routes;
  parseProtos();
}

void ProtoManager::parseProtos() {
  std::vector<std::string> routes;
  for (const auto& [route, schema] : orginalClientProtos.Members()) routes.push_back(route);
  // Sorting makes the numbers independent of the order in the file. Dictionary routes follow in
  // their own order: client routes "b" and "a" with the dictionary ["c"] give a=1, b=2, c=3.
  std::sort(routes.begin(), routes.end());
  for (const Json& route : orginalDict.Elements()) routes.push_back(route.ToText());

  dict = Json::Object();
  clientProtos = Json::Object();
  serverProtos = Json::Object();
  for (size_t i = 0; i < routes.size(); ++i) dict.Members().Add(routes[i], i + 1);

  for (const auto& [route, schema] : orginalClientProtos.Members())
    clientProtos.Members().Set(route, parseProtoObject(schema));
  for (const auto& [route, schema] : orginalServerProtos.Members()) {
    // "onChat" and "a.b.c" get the field; "a.b", with exactly one dot, does not, nor does a name
    // of three words.
    if (Split(route, ' ').size() != 3 && Split(route, '.').size() != 2) AddMessageId(schema.Members());
    serverProtos.Members().Set(route, parseProtoObject(schema));
  }
}

Json ProtoManager::parseProtoObject(const Json& jsonObject) {
  Json result = Json::Object();
  const Json messages = Json::Object();
  const Json tags = Json::Object();
  // "required uInt32 id": 1 becomes the entry "id" with its option, type and tag, and "__tags"
  // maps "1" back to "id". The first field with a tag wins; later ones with the same tag are left
  // out, as are declarations of any other form.
  for (const auto& [declaration, value] : jsonObject.Members()) {
    const std::vector<std::string> words = Split(declaration, ' ');
    if (words[0] == "message" && words.size() == 2) {
      messages.Members().Set(words[1], parseProtoObject(value));
    } else if (IsOption(words[0]) && words.size() == 3 && !tags.Members().Contains(value.ToText())) {
      result.Members().Set(words[2],
                           Json::Object({{"option", words[0]}, {"type", words[1]}, {"tag", value}}));
      tags.Members().Set(value.ToText(), words[2]);
    }
  }
  result.Members().Set("__messages", messages);
  result.Members().Set("__tags", tags);
  return result;
}

}  // namespace PomeloNet
