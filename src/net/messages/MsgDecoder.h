// Reads JSON messages from the binary form of their route's schema. The bytes come from the network: memory
// and time stay in proportion to them, whatever they claim.
#pragma once

#include <span>

#include "net/messages/MessageSchema.h"

namespace Pomelo::Protobuf {

class MsgDecoder {
 public:
  explicit MsgDecoder(const engine::Json& protos) : schemas_(protos) {}

  // An object, or null for a route without a schema and for bytes that are no such message. That is logged.
  // A number too large for its field is logged too and left out; the rest of the message is read.
  engine::Json decode(std::string_view route, std::span<const uint8_t> bytes) const;

 private:
  SchemaSet schemas_;
};

}  // namespace Pomelo::Protobuf
