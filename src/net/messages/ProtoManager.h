// The process's message schemas and route dictionary, read once from the configuration.
// Client and server are built from the same files; nothing comes from the server's handshake.
#pragma once

#include <functional>

#include "engine/base/Json.h"

namespace PomeloNet {

class ProtoManager {
 public:
  // Gives the JSON of a configuration file by name, null when it has none.
  using ConfigReader = std::function<engine::Json(std::string_view name)>;

  // A missing file, or one of the wrong kind, throws engine::JsonError before anything is built.
  static void LoadProtos(const ConfigReader& config);
  static void InitOrignalProtos(const engine::Json& clientProto, const engine::Json& serverProto,
                                const engine::Json& dict);
  // Builds `dict`, `clientProtos` and `serverProtos` afresh; connections keep the ones they were given.
  static void parseProtos();
  // Turns a schema's declarations ("required uInt32 id": 1) into the codec's form.
  static engine::Json parseProtoObject(const engine::Json& jsonObject);

  // As read. Most server schemas gain the field "msgID".
  static inline engine::Json orginalClientProtos;
  static inline engine::Json orginalServerProtos;
  static inline engine::Json orginalDict;

  // Route to code, from 1.
  static inline engine::Json dict = engine::Json::Object();
  static inline engine::Json clientProtos = engine::Json::Object();
  static inline engine::Json serverProtos = engine::Json::Object();
};

}  // namespace PomeloNet
