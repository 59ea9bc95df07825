// The process's message schemas and route dictionary, read from the configuration. Client and server use the
// same files, so the server's handshake doesn't send any.
#pragma once

#include <functional>

#include "engine/base/Json.h"

namespace PomeloNet {

class ProtoManager {
 public:
  // Returns the JSON of a configuration file by name; null without such a file.
  using ConfigReader = std::function<engine::Json(std::string_view name)>;

  // Throws engine::JsonError for a missing or invalid file, before anything is changed.
  static void LoadProtos(const ConfigReader& config);
  static void InitOrignalProtos(const engine::Json& clientProto, const engine::Json& serverProto,
                                const engine::Json& dict);
  // Rebuilds `dict`, `clientProtos` and `serverProtos`. Existing connections keep theirs.
  static void parseProtos();
  // Turns a schema's declarations ("required uInt32 id": 1) into the codec's form.
  static engine::Json parseProtoObject(const engine::Json& jsonObject);

  // The schemas as read from the configuration, except that most server schemas get the additional field
  // "msgID".
  static inline engine::Json orginalClientProtos;
  static inline engine::Json orginalServerProtos;
  static inline engine::Json orginalDict;

  // `dict` maps each route to the number that is sent in its place; numbers start at 1.
  static inline engine::Json dict = engine::Json::Object();
  static inline engine::Json clientProtos = engine::Json::Object();
  static inline engine::Json serverProtos = engine::Json::Object();
};

}  // namespace PomeloNet
