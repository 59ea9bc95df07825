#include "net/messages/MsgDecoder.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "net/log/TrafficLog.h"
#include "net/messages/Decoder.h"

namespace Pomelo::Protobuf {

namespace {

using engine::Json;
using Type = FieldSchema::Type;

// An empty element takes one byte here and a hundred in memory. The largest real messages hold some ten
// thousand.
constexpr int kMaxValues = 1'000'000;

class MessageReader {
 public:
  explicit MessageReader(std::string_view route) : route_(route) {}

  Json Read(const MessageSchema& schema, Decoder in, int depth) {
    if (depth > kMaxMessageDepth) throw FormatFault("Messages are nested too deeply");
    Json msg = Json::Object();
    while (in.left() > 0) {
      const uint32_t key = in.decodeUInt32();
      const auto found = schema.tags.find(key >> 3);
      if (found == schema.tags.end()) {
        in.skip(key & 7);
        continue;
      }
      const auto& [name, field] = *found->second;
      try {
        ReadField(msg, name, field, key & 7, in, depth);
      } catch (const engine::ConversionError& error) {
        Report(msg, name, schema, error);
      } catch (const FormatFault& error) {
        Report(msg, name, schema, error);
        throw;
      }
    }
    return msg;
  }

 private:
  void ReadField(Json& msg, const std::string& name, const FieldSchema& field, uint32_t wireType, Decoder& in,
                 int depth) {
    if (field.option == FieldSchema::Option::Repeated) {
      msg.Members().Set(name, ReadArray(field, in, depth));
    } else if (field.type == Type::Unknown) {
      in.skip(wireType);
    } else {
      msg.Members().Set(name, ReadValue(field, in, depth));
    }
  }

  Json ReadArray(const FieldSchema& field, Decoder& in, int depth) {
    if (field.type == Type::Unknown) throw FormatFault("The elements are of an unknown type");
    try {
      const uint32_t count = in.decodeUInt32();
      // Every element takes a byte or more.
      if (count > in.left()) throw FormatFault("More elements than the message has bytes");
      Json array = Json::Array();
      array.Elements().Reserve(std::min<uint32_t>(count, 16));
      for (uint32_t i = 0; i < count; ++i) array.Elements().Add(ReadValue(field, in, depth));
      return array;
    } catch (const engine::ConversionError& error) {
      throw FormatFault(error.what());  // the later elements would move up
    }
  }

  Json ReadValue(const FieldSchema& field, Decoder& in, int depth) {
    if (++values_ > kMaxValues) throw FormatFault("The message holds too many values");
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
  void Report(const Json& msg, const std::string& name, const MessageSchema& schema,
              const std::exception& error) {
    if (reported_) return;
    reported_ = true;
    engine::Log::Error("[POMELO] faild parsing msg {0}, key {1}, proto:{2}, error:{3}",
                       PomeloNet::BodyForLog(route_, msg), name, schema.source.Write(), error.what());
  }

  std::string_view route_;
  int values_ = 0;
  bool reported_ = false;
};

}  // namespace

Json MsgDecoder::decode(std::string_view route, std::span<const uint8_t> bytes) const {
  const MessageSchema* schema = schemas_.Find(route);
  if (!schema) return {};
  try {
    return MessageReader(route).Read(*schema, Decoder(bytes), 0);
  } catch (const std::runtime_error& error) {
    engine::Log::Error("[POMELO] the message of route {0} is broken: {1}", route, error.what());
    return {};
  }
}

}  // namespace Pomelo::Protobuf
