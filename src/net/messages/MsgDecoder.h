// Decodes JSON messages from binary data by the schema of their route. Memory and time are limited in
// proportion to the received bytes, whatever sizes they announce.
#pragma once

#include <span>

#include "net/messages/MessageSchema.h"

namespace Pomelo::Protobuf {

class MsgDecoder {
 public:
  explicit MsgDecoder(const engine::Json& protos) : schemas_(protos) {}

  // Returns an object. For a route without a schema and for malformed bytes logs an error and returns null. A
  // number too large for its field is logged and skipped.
  engine::Json decode(std::string_view route, std::span<const uint8_t> bytes) const;

 private:
  SchemaSet schemas_;
};

}  // namespace Pomelo::Protobuf
