// Turns JSON messages into the binary form of their route's schema.
#pragma once

#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "net/messages/Encoder.h"
#include "net/messages/MessageSchema.h"

namespace Pomelo::Protobuf {

class MsgEncoder {
 public:
  explicit MsgEncoder(const engine::Json& protos) : schemas_(protos) {}

  // Empty for a route without a schema and for a message that misses a required field.
  // A value that does not fit its field's type throws engine::ConversionError. A field that the schema lacks
  // is left out, with a warning the first time.
  Common::BytesPtr encode(std::string_view route, const engine::Json& msg) const;

 private:
  void WarnOnce(std::string_view route, const std::vector<std::string>& missingFields) const;

  SchemaSet schemas_;
  mutable std::mutex mutex_;
  mutable std::set<std::string> warned_;  // "route.field"
};

}  // namespace Pomelo::Protobuf
