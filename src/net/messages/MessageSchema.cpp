/*
 * Builds linked field tables from JSON schemas, so that the codec needs no JSON lookups while it
 * handles messages. The constructor first creates an entry for each top-level message, then Build
 * fills them, going into nested messages before it reads the fields that may name them. Fields and
 * tags hold plain pointers into the maps; they stay valid because std::map doesn't move its
 * elements and a SchemaSet can't be copied.
 */
#include "net/messages/MessageSchema.h"

#include <optional>

#include "engine/base/Log.h"

namespace Pomelo::Protobuf {

namespace {

using engine::Json;
using Type = FieldSchema::Type;

struct ScalarType {
  std::string_view name;
  Type type;
  uint32_t wireType;
};
constexpr uint32_t kCountedWireType = 2;
// The 64-bit types are reserved: they can't be sent.
constexpr ScalarType kScalarTypes[] = {
    {"uInt32", Type::UInt32, 0},
    {"int32", Type::SInt32, 0},
    {"sInt32", Type::SInt32, 0},
    {"float", Type::Float, 5},
    {"double", Type::Double, 1},
    {"byte", Type::Byte, kCountedWireType},
    {"string", Type::String, kCountedWireType},
    {"uInt64", Type::Unknown, kCountedWireType},
    {"sInt64", Type::Unknown, kCountedWireType},
};

const ScalarType* FindScalar(std::string_view name) {
  for (const ScalarType& scalar : kScalarTypes) {
    if (scalar.name == name) return &scalar;
  }
  return nullptr;
}

// Without a valid option ReadField leaves the field out of the schema altogether, so the object is
// treated as no field at all.
std::optional<FieldSchema::Option> ReadOption(const Json& option) {
  if (option.IsString()) {
    if (option.String() == "required") return FieldSchema::Option::Required;
    if (option.String() == "optional") return FieldSchema::Option::Optional;
    if (option.String() == "repeated") return FieldSchema::Option::Repeated;
  }
  return std::nullopt;
}

// The key of a field is the tag shifted left by 3 in 32 bits, which leaves 29 bits for the tag.
// 536870911 is the largest; one more would be shifted out entirely and give 0.
std::optional<uint32_t> ReadTag(const Json& tag) {
  constexpr int64_t largest = (int64_t{1} << 29) - 1;
  try {
    const int64_t number = tag.ToInt64();
    if (number >= 0 && number <= largest) return static_cast<uint32_t>(number);
  } catch (const engine::ConversionError&) {
    // The tag isn't a number. The caller reports the field when this function returns nullopt.
  }
  return std::nullopt;
}

constexpr std::string_view kMessages = "__messages";
constexpr std::string_view kTags = "__tags";

}  // namespace

SchemaSet::SchemaSet(const Json& protos) {
  if (protos.IsNull()) return;
  constexpr std::string_view prefix = "message ";
  // Create all messages first, as fields may refer to later ones.
  for (const auto& [key, source] : protos.Members()) {
    const bool shared = key.starts_with(prefix);
    // "message Item" is stored as "Item", the name by which the type of a field refers to it.
    const std::string name = shared ? key.substr(prefix.size()) : key;
    if (!shared && messages_.contains(name))
      throw engine::JsonError("Two message schemas are called " + name);
    messages_[name].source = source;
  }
  // Build assigns to schema.source, so it gets a separate Json instead of a reference to that same
  // member.
  for (auto& [name, schema] : messages_) Build(name, Json(schema.source), schema);
}

const MessageSchema* SchemaSet::Find(std::string_view route) const {
  const auto found = messages_.find(route);
  return found == messages_.end() ? nullptr : &found->second;
}

// The order matters: ReadField looks up types in schema.messages, and the tags point to entries of
// schema.fields, so each step needs the one before it.
void SchemaSet::Build(std::string_view name, const Json& source, MessageSchema& schema) {
  schema.source = source;
  if (const Json& nested = source[kMessages]; !nested.IsNull()) {
    for (const auto& [key, value] : nested.Members()) Build(key, value, schema.messages[key]);
  }
  for (const auto& [key, value] : source.Members()) {
    if (key != kMessages && key != kTags && value.IsObject()) ReadField(name, key, value, schema);
  }
  if (const Json& tags = source[kTags]; !tags.IsNull()) {
    for (const auto& [tag, field] : tags.Members()) {
      const std::optional<uint32_t> number = ReadTag(tag);
      const auto found = schema.fields.find(field.ToText());
      // Decoding finds fields through this table, while encoding uses the "tag" inside the field
      // itself. An entry that is no valid tag or names no known field is left out.
      if (number && found != schema.fields.end()) schema.tags[*number] = &*found;
    }
  }
}

void SchemaSet::ReadField(std::string_view message, const std::string& name, const Json& source,
                          MessageSchema& schema) const {
  const std::optional<FieldSchema::Option> option = ReadOption(source["option"]);
  if (!option) return;
  FieldSchema field{*option};
  const std::string type = source["type"].ToText();
  const std::optional<uint32_t> tag = ReadTag(source["tag"]);
  uint32_t wireType = kCountedWireType;
  if (const ScalarType* scalar = FindScalar(type)) {
    field.type = scalar->type;
    wireType = scalar->wireType;
  } else {
    const auto nested = schema.messages.find(type);
    // A nested message hides a top-level one of the same name. Only the message's own nested ones
    // are searched, not those of an enclosing message. The one found may still be unfilled, as
    // just its address is needed here.
    field.message = nested != schema.messages.end() ? &nested->second : Find(type);
    if (field.message) field.type = Type::Message;
  }
  if (!tag) field.type = Type::Unknown;
  if (field.type == Type::Unknown) {
    engine::Log::Warning("[Pomelo] message {0}: the field {1} has no usable type or tag: {2}, {3}", message,
                         name, type, source["tag"].Write());
  }
  // A string with tag 5 gets the key 5 << 3 | 2 = 42. A field of unknown type is stored too, so
  // that the encoder can tell it from a name the schema lacks.
  field.key = tag.value_or(0) << 3 | wireType;
  schema.fields.emplace(name, field);
}

}  // namespace Pomelo::Protobuf
