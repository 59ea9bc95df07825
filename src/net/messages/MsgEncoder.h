// Encodes JSON messages in binary form by the schema of their route.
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

  // Returns an empty buffer for a route without a schema and for a message that lacks a required field.
  // Throws engine::ConversionError for a value that doesn't fit its field's type. Skips fields missing in the
  // schema, with a warning the first time.
  Common::BytesPtr encode(std::string_view route, const engine::Json& msg) const;

 private:
  void WarnOnce(std::string_view route, const std::vector<std::string>& missingFields) const;

  SchemaSet schemas_;
  mutable std::mutex mutex_;
  mutable std::set<std::string> warned_;  // missing fields that were logged already, as "route.field"
};

}  // namespace Pomelo::Protobuf
