/*
 * Reads binary fields one after another and builds the JSON object from them, by the schema of the
 * route. Each nested message is read by a recursive call on its own range of bytes, while all
 * levels add to one JsonBuilder, which enforces the limits. Faults have three ranks: a value that
 * can't be converted costs one field, malformed bytes end the message they are in but keep its
 * earlier fields, and a Refusal drops everything.
 */
#include "net/messages/MsgDecoder.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "net/log/TrafficLog.h"
#include "net/messages/Decoder.h"
#include "net/messages/ReceivedJson.h"

namespace Pomelo::Protobuf {

namespace {

using engine::Json;
using Type = FieldSchema::Type;

// Thrown when a message exceeds the limits; the whole message is dropped.
class Refusal : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// Serves for a single message, since the builder and the flag for logging keep their state. The
// route is only viewed and must outlive the reader.
class MessageReader {
 public:
  explicit MessageReader(std::string_view route) : route_(route) {}

  Json Read(const MessageSchema& schema, Decoder in) {
    ReadMessage(schema, in, 0);
    return builder_.TakeResult();
  }

 private:
  // Turns a refusal by the builder into an exception, which ends all levels of the recursion at
  // once.
  void Check(bool goesOn) const {
    if (!goesOn) throw Refusal(builder_.GetRefusal());
  }

  // Stops at the first malformed field, as the position of the next one is unknown, and keeps the fields
  // before it.
  void ReadMessage(const MessageSchema& schema, Decoder in, int depth) {
    // The route's own message has depth 0, so 64 levels below it are accepted and the next is
    // refused.
    if (depth > kMaxMessageDepth) return Check(builder_.Refuse("Messages are nested too deeply"));
    Check(builder_.Open(Json::Object()));
    const size_t opened = builder_.GetDepth();
    std::string_view name;  // name of the field that is being read
    try {
      while (in.left() > 0) {
        // Cleared so that a fault in the next key isn't reported under the name of the previous
        // field.
        name = {};
        const uint32_t key = in.decodeUInt32();
        // The upper bits are the tag, the lower three the wire type: 42 is tag 5 with wire type 2.
        // For a tag that the schema lacks, the wire type is enough to step over the value.
        const auto found = schema.tags.find(key >> 3);
        if (found == schema.tags.end()) {
          in.skip(key & 7);
          continue;
        }
        name = found->second->first;
        ReadField(schema, *found->second, key & 7, in, depth);
      }
    } catch (const Refusal&) {
      // Refusal is a std::runtime_error too, so without this clause the next one would treat it as
      // a malformed field and go on.
      throw;
    } catch (const std::runtime_error& error) {
      // The fault may have struck inside an array that is still open. This returns to the
      // message's own object, so that the Close below ends the right container.
      builder_.DropTo(opened);
      Report(name, schema, error);
    }
    Check(builder_.Close());
  }

  void ReadField(const MessageSchema& schema, const MessageSchema::Fields::value_type& named,
                 uint32_t wireType, Decoder& in, int depth) {
    const auto& [name, field] = named;
    builder_.SetKey(name);
    if (field.option == FieldSchema::Option::Repeated) {
      ReadArray(field, in, depth);
    } else if (field.type == Type::Unknown) {
      in.skip(wireType);
    } else {
      try {
        ReadValue(field, in, depth);
      } catch (const engine::ConversionError& error) {
        Report(name, schema, error);  // the value was read completely, so continue with the next field
      }
    }
  }

  void ReadArray(const FieldSchema& field, Decoder& in, int depth) {
    // Elements have no keys or wire types of their own, so without a type there is no way to find
    // where the array ends.
    if (field.type == Type::Unknown) throw FormatFault("The elements are of an unknown type");
    const uint32_t count = in.decodeUInt32();
    // Each element needs at least one byte.
    if (count > in.left()) throw FormatFault("More elements than the message has bytes");
    Json array = Json::Array();
    // The count comes from the sender, so only a little is reserved ahead: 1000 elements start
    // with room for 16, and the array grows as they are really read.
    array.Elements().Reserve(std::min<uint32_t>(count, 16));
    Check(builder_.Open(std::move(array)));
    for (uint32_t i = 0; i < count; ++i) ReadValue(field, in, depth);
    Check(builder_.Close());
  }

  void ReadValue(const FieldSchema& field, Decoder& in, int depth) {
    if (field.type == Type::Message)
      return ReadMessage(*field.message, Decoder(in.decodeCounted()), depth + 1);
    Check(builder_.Add(ReadScalar(field.type, in)));
  }

  static Json ReadScalar(Type type, Decoder& in) {
    switch (type) {
      case Type::UInt32:
        return in.decodeUInt32();
      case Type::SInt32:
        return in.decodeSInt32();
      case Type::Float:
        return in.decodeFloat();
      case Type::Double:
        return in.decodeDouble();
      case Type::Byte:
        return in.decodeByte();
      case Type::String:
        return in.decodeString();
      // Neither gets here: ReadValue handles messages itself, and its callers sort out unknown
      // types.
      case Type::Message:
      case Type::Unknown:
        break;
    }
    return {};
  }

  // Logs only one error for each message, so that a bad one can't fill the log.
  void Report(std::string_view name, const MessageSchema& schema, const std::exception& error) {
    if (reported_) return;
    reported_ = true;
    PomeloNet::LogTraffic(
        engine::LogLevel::Error, "[POMELO] faild parsing msg {0}, key {1}, proto:{2}, error:{3}",
        PomeloNet::BodyForLog(route_, builder_.GetOpen()), name, schema.source.Write(), error.what());
  }

  std::string_view route_;
  engine::JsonBuilder builder_{PomeloNet::kMessageLimits};
  bool reported_ = false;
};

}  // namespace

Json MsgDecoder::decode(std::string_view route, std::span<const uint8_t> bytes) const {
  const MessageSchema* schema = schemas_.Find(route);
  if (!schema) return {};
  try {
    return MessageReader(route).Read(*schema, Decoder(bytes));
  } catch (const Refusal& error) {
    PomeloNet::LogTraffic(engine::LogLevel::Error, "[POMELO] the message of route {0} is refused: {1}", route,
                          error.what());
    return {};
  }
}

}  // namespace Pomelo::Protobuf
