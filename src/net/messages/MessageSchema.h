// Message schemas as the codec uses them, built once from their JSON form: field name to
// {"option", "type", "tag"}, with the nested messages under "__messages" and tag to field name under
// "__tags".
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/base/Json.h"

namespace Pomelo::Protobuf {

// Greatest depth of nested messages that is written and read.
inline constexpr int kMaxMessageDepth = 64;

struct MessageSchema;

struct FieldSchema {
  enum class Option { Required, Optional, Repeated };
  // Unknown: the type or tag is invalid; such a field is neither written nor read.
  enum class Type { Unknown, UInt32, SInt32, Float, Double, Byte, String, Message };

  Option option = Option::Optional;
  Type type = Type::Unknown;
  uint32_t key = 0;  // tag << 3 | wire type
  const MessageSchema* message = nullptr;
};

struct MessageSchema {
  using Fields = std::map<std::string, FieldSchema, std::less<>>;
  Fields fields;
  std::map<uint32_t, const Fields::value_type*> tags;
  std::map<std::string, MessageSchema, std::less<>> messages;
  engine::Json source;
};

class SchemaSet {
 public:
  // `protos` contains the routes, and messages shared by all routes under keys like "message <name>".
  explicit SchemaSet(const engine::Json& protos);
  SchemaSet(const SchemaSet&) = delete;
  SchemaSet& operator=(const SchemaSet&) = delete;

  // Null for an unknown route.
  const MessageSchema* Find(std::string_view route) const;

 private:
  void Build(std::string_view name, const engine::Json& source, MessageSchema& schema);
  void ReadField(std::string_view message, const std::string& name, const engine::Json& source,
                 MessageSchema& schema) const;

  std::map<std::string, MessageSchema, std::less<>> messages_;
};

}  // namespace Pomelo::Protobuf
