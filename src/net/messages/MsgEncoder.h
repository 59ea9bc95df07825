// Turns JSON messages into the binary form of their route's schema.
#pragma once

#include "net/messages/Encoder.h"
#include "net/messages/MessageSchema.h"

namespace Pomelo::Protobuf {

class MsgEncoder {
 public:
  explicit MsgEncoder(const engine::Json& protos) : schemas_(protos) {}

  // Empty for a route without a schema and for a message that misses a required field.
  // A value that does not fit its field's type throws engine::ConversionError.
  Common::BytesPtr encode(std::string_view route, const engine::Json& msg) const;

 private:
  SchemaSet schemas_;
};

}  // namespace Pomelo::Protobuf
