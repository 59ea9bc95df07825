/*
 * Writes a JSON message as binary fields, following the order of its members rather than that of
 * the schema. The required fields are checked before anything is written; then WriteMessage writes
 * keys and WriteValue the values, calling each other for nested messages. Names that the schema
 * lacks are collected in Output on the way and logged at the end. The set of names already logged
 * is shared by all calls, so a mutex guards it.
 */
#include "net/messages/MsgEncoder.h"

#include "engine/base/Log.h"
#include "net/messages/JsonHelper.h"

namespace Pomelo::Protobuf {

namespace {

using engine::Json;
using Type = FieldSchema::Type;

// Throws for a message that is nested too deeply. That also ends the encoding of a message that contains
// itself.
void CheckDepth(int depth) {
  if (depth > kMaxMessageDepth) throw engine::JsonError("The message is nested too deeply, or holds itself");
}

// Whether the message has all required fields, including those in repeated messages. Single nested messages
// are not checked.
bool HasRequired(const MessageSchema& schema, const Json& msg, int depth = 0) {
  CheckDepth(depth);
  for (const auto& [name, field] : schema.fields) {
    // Only presence counts: a required field whose value is null passes.
    const Json* value = msg.Members().Find(name);
    if (field.option == FieldSchema::Option::Required && !value) return false;
    // Only arrays of messages are followed; arrays of plain values have no field.message.
    if (field.option != FieldSchema::Option::Repeated || !value || !field.message || !value->IsArray())
      continue;
    for (const Json& element : value->Elements().Items()) {
      if (!HasRequired(*field.message, element, depth + 1)) return false;
    }
  }
  return true;
}

uint8_t ToByte(const Json& value) {
  const int32_t number = value.ToInt32();
  // 0 and 255 are accepted. -1 and 256 throw, where the cast alone would turn them into 255 and 0.
  if (number < 0 || number > 255) throw engine::ConversionError(value.ToText() + " is not a byte");
  return static_cast<uint8_t>(number);
}

// State while a message is encoded.
struct Output {
  Encoder bytes;
  std::vector<std::string> missingFields;  // names of fields in the message that its schema lacks
};

void WriteMessage(Output& output, const MessageSchema& schema, const Json& msg, int depth);

void WriteValue(Output& output, const FieldSchema& field, const Json& value, int depth) {
  Encoder& out = output.bytes;
  switch (field.type) {
    case Type::UInt32:
      out.encodeUInt32(value);
      return;
    case Type::SInt32:
      out.encodeSInt32(value);
      return;
    case Type::Float:
      out.encodeFloat(value.ToFloat());
      return;
    case Type::Double:
      out.encodeDouble(value.ToDouble());
      return;
    case Type::Byte:
      out.encodeByte(ToByte(value));
      return;
    case Type::String:
      if (value.IsString()) {
        out.encodeString(value.String());
      } else {
        // A string field accepts other values as well: containers become their JSON text, the rest
        // plain text.
        out.encodeString(value.IsArray() || value.IsObject() ? value.Write() : value.ToText());
      }
      return;
    case Type::Message: {
      // The length precedes the nested message but is known only after it is written, so it is
      // inserted at the remembered start. A null value writes nothing and gets the length 0.
      const size_t start = out.offset();
      if (!value.IsNull()) WriteMessage(output, *field.message, value, depth + 1);
      out.insertLength(start);
      return;
    }
    case Type::Unknown:
      return;
  }
}

void WriteMessage(Output& output, const MessageSchema& schema, const Json& msg, int depth) {
  CheckDepth(depth);
  Encoder& out = output.bytes;
  for (const auto& [name, value] : msg.Members()) {
    const auto found = schema.fields.find(name);
    if (found == schema.fields.end()) {
      output.missingFields.push_back(name);
      continue;
    }
    // This must come before the key is written, as a key without a value would make the reader
    // take the next bytes for it.
    if (found->second.type == Type::Unknown) continue;
    const FieldSchema& field = found->second;
    if (field.option != FieldSchema::Option::Repeated) {
      out.encodeUInt32(field.key);
      // A single value follows its key directly: a string with tag 5 is the key 42, then the
      // counted text.
      WriteValue(output, field, value, depth);
    } else if (value.IsArray() && value.Elements().Size() > 0) {
      // One key for the whole array, then the number of elements.
      out.encodeUInt32(field.key);
      out.encodeUInt32(static_cast<uint32_t>(value.Elements().Size()));
      // The elements follow without keys. An empty array is left out entirely, key included, so
      // the receiver sees no field instead of an empty one.
      for (const Json& element : value.Elements().Items()) WriteValue(output, field, element, depth);
    }
  }
}

}  // namespace

Common::BytesPtr MsgEncoder::encode(std::string_view route, const Json& msg) const {
  const MessageSchema* schema = schemas_.Find(route);
  if (!schema || !HasRequired(*schema, msg)) return Common::Bytes::Empty();
  // The guess only sets the size of the first buffer. {"a": 5} gives 17: 1 for the name, 8 for the
  // number and 8 more for the entry.
  Output output{Encoder(Common::JsonHelper::GuessSize(msg)), {}};
  WriteMessage(output, *schema, msg, 0);
  WarnOnce(route, output.missingFields);
  return output.bytes.finish();
}

void MsgEncoder::WarnOnce(std::string_view route, const std::vector<std::string>& missingFields) const {
  constexpr size_t kMaxWarnings = 200;
  for (const std::string& field : missingFields) {
    const std::lock_guard guard(mutex_);
    // The size is tested before the insertion, so the set stops growing at 200 names and new ones
    // are then dropped silently. A name that occurs in many elements of an array is logged once.
    if (warned_.size() == kMaxWarnings || !warned_.insert(std::string(route) + "." + field).second) continue;
    engine::Log::Warning("[Pomelo]The schema of [{0}] has no field \"{1}\": it is not sent", route, field);
  }
}

}  // namespace Pomelo::Protobuf
