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

// A message that asks for more than any real one; nothing of it is kept.
class Refusal : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

class MessageReader {
 public:
  explicit MessageReader(std::string_view route) : route_(route) {}

  // Ends at the first fault, since where the next field begins is then unknown, and keeps what came before.
  Json Read(const MessageSchema& schema, Decoder in, int depth) {
    if (depth > kMaxMessageDepth) throw Refusal("Messages are nested too deeply");
    Json msg = Json::Object();
    std::string_view name;  // of the field that is being read
    try {
      while (in.left() > 0) {
        name = {};
        const uint32_t key = in.decodeUInt32();
        const auto found = schema.tags.find(key >> 3);
        if (found == schema.tags.end()) {
          in.skip(key & 7);
          continue;
        }
        name = found->second->first;
        ReadField(msg, schema, *found->second, key & 7, in, depth);
      }
    } catch (const Refusal&) {
      throw;
    } catch (const std::runtime_error& error) {
      Report(msg, name, schema, error);
    }
    return msg;
  }

 private:
  void ReadField(Json& msg, const MessageSchema& schema, const MessageSchema::Fields::value_type& named,
                 uint32_t wireType, Decoder& in, int depth) {
    const auto& [name, field] = named;
    if (field.option == FieldSchema::Option::Repeated) {
      msg.Members().Set(name, ReadArray(field, in, depth));
    } else if (field.type == Type::Unknown) {
      in.skip(wireType);
    } else {
      try {
        msg.Members().Set(name, ReadValue(field, in, depth));
      } catch (const engine::ConversionError& error) {
        Report(msg, name, schema, error);  // a whole value of no use; the next field follows
      }
    }
  }

  Json ReadArray(const FieldSchema& field, Decoder& in, int depth) {
    if (field.type == Type::Unknown) throw FormatFault("The elements are of an unknown type");
    const uint32_t count = in.decodeUInt32();
    // Every element takes a byte or more.
    if (count > in.left()) throw FormatFault("More elements than the message has bytes");
    Json array = Json::Array();
    array.Elements().Reserve(std::min<uint32_t>(count, 16));
    for (uint32_t i = 0; i < count; ++i) array.Elements().Add(ReadValue(field, in, depth));
    return array;
  }

  Json ReadValue(const FieldSchema& field, Decoder& in, int depth) {
    if (++values_ > PomeloNet::kMaxMessageValues) throw Refusal("The message holds too many values");
    switch (field.type) {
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
      case Type::Message:
        return Read(*field.message, Decoder(in.decodeCounted()), depth + 1);
      case Type::Unknown:
        break;
    }
    return {};
  }

  // Once a message: a bad one must not fill the log with copies of itself.
  void Report(const Json& msg, std::string_view name, const MessageSchema& schema,
              const std::exception& error) {
    if (reported_) return;
    reported_ = true;
    PomeloNet::LogTraffic(engine::LogLevel::Error,
                          "[POMELO] faild parsing msg {0}, key {1}, proto:{2}, error:{3}",
                          PomeloNet::BodyForLog(route_, msg), name, schema.source.Write(), error.what());
  }

  std::string_view route_;
  size_t values_ = 0;
  bool reported_ = false;
};

}  // namespace

Json MsgDecoder::decode(std::string_view route, std::span<const uint8_t> bytes) const {
  const MessageSchema* schema = schemas_.Find(route);
  if (!schema) return {};
  try {
    return MessageReader(route).Read(*schema, Decoder(bytes), 0);
  } catch (const Refusal& error) {
    PomeloNet::LogTraffic(engine::LogLevel::Error, "[POMELO] the message of route {0} is refused: {1}", route,
                          error.what());
    return {};
  }
}

}  // namespace Pomelo::Protobuf
