/*
 * Turns a route and a JSON value into the bytes of one message, and back. To send, the body is
 * encoded and encrypted first, then flag byte, id, route and body are written in that order, which
 * decoding follows too. A response carries no route, so encode stores the route of a request under
 * its id in reqMap_, and decode takes it out again. The dictionary and the schemas are filled in
 * the constructor and only read afterwards, so mutex_ guards just reqMap_.
 */
#include "net/messages/MessageProtocol.h"

#include "engine/base/Log.h"
#include "net/buffers/EncodingUTF8.h"
#include "net/buffers/MemoryPool.h"
#include "net/log/TrafficLog.h"
#include "net/messages/ReceivedJson.h"

namespace PomeloNet {

using engine::Json;
using engine::Log;
using Pomelo::Common::BytesPtr;
using Pomelo::Protobuf::Decoder;
using Pomelo::Protobuf::Encoder;

namespace {

// Decides the body format in both directions: binary if the schemas list the route, otherwise JSON
// text. Null schemas list nothing.
bool Holds(const Json& protos, std::string_view route) {
  return protos.IsObject() && protos.Members().Contains(route);
}

constexpr std::string_view kNoRequestId = "response does not have request id";

}  // namespace

MessageProtocol::MessageProtocol(std::span<const uint8_t> encryptKeys, std::string_view encryptType,
                                 const Json& dict, const Json& serverProtos, const Json& clientProtos)
    : encodeProtos_(clientProtos),
      decodeProtos_(serverProtos),
      protobuf_(clientProtos, serverProtos),
      encrypt_(encryptKeys, encryptType) {
  if (!dict.IsNull()) ReadDictionary(dict);
}

void MessageProtocol::ReadDictionary(const Json& dict) {
  for (const auto& [route, value] : dict.Members()) {
    // The try is inside the loop so that a bad entry is logged and skipped while the others still
    // load. 65535 is accepted; 65536 and -1 are not.
    try {
      const int32_t code = value.ToInt32();
      if (code < 0 || code > UINT16_MAX) throw engine::ConversionError("outside the range of 16 bits");
      dict_[route] = static_cast<uint16_t>(code);
      abbrs_[static_cast<uint16_t>(code)] = route;
    } catch (const engine::ConversionError& error) {
      Log::Error("exception when convert {0} to uint16: {1}", value.Write(), error.what());
    }
  }
}

BytesPtr MessageProtocol::encode(std::string_view route, uint32_t id, MessageType type, const Json& msg) {
  // A route that is written out has its length in one byte, hence the limit. It applies to routes
  // in the dictionary as well.
  if (route.size() > MSG_Route_Limit) throw MessageError("Route is too long!");
  const BytesPtr body = encrypt_.encodeMessage(EncodeBody(route, msg));

  if (id == 0 && type == MSG_REQUEST) type = MSG_PUSH;
  const auto code = dict_.find(route);
  const bool compressed = code != dict_.end();
  constexpr size_t flagAndId = 6;
  Encoder out(flagAndId + 1 + route.size() + body->Length());
  // The lowest bit tells whether the route is sent as a number, and the type is above it: a
  // request with a numbered route gives 1, a push with a written-out route 6.
  out.encodeByte(static_cast<uint8_t>(type << 1 | (compressed ? MSG_Route_Mask : 0)));
  if (id != 0) out.encodeUInt32(id);
  if (compressed) {
    out.encodeByte(static_cast<uint8_t>(code->second >> 8));
    out.encodeByte(static_cast<uint8_t>(code->second));
  } else {
    out.encodeByte(static_cast<uint8_t>(route.size()));
    out.encodeBytes({reinterpret_cast<const uint8_t*>(route.data()), route.size()});
  }
  out.encodeBytes(body->Used());

  // The body is encoded before this, so a message that fails there leaves no entry. The entry
  // exists before the bytes are returned, so an answer can't arrive ahead of it.
  if (id != 0 && (type == MSG_REQUEST || type == MSG_NOTIFY)) {
    const std::lock_guard guard(mutex_);
    if (!reqMap_.emplace(id, route).second)
      throw MessageError("The request id " + std::to_string(id) + " is in use");
  }
  return out.finish();
}

BytesPtr MessageProtocol::EncodeBody(std::string_view route, const Json& msg) const {
  if (Holds(encodeProtos_, route)) return protobuf_.encode(route, msg);
  return Pomelo::Common::EncodingUTF8::GetBytes(msg.Write());
}

Message MessageProtocol::decode(const BytesPtr& buffer) {
  Decoder in(buffer->Used());
  const uint8_t flag = in.decodeByte();
  Message message;
  message.type = static_cast<MessageType>((flag >> 1) & MSG_Type_Mask);
  if (message.type == MSG_REQUEST || message.type == MSG_RESPONSE) {
    message.id = in.decodeUInt32();
    if (message.id == 0) throw MessageError(std::string(kNoRequestId));
  }
  if (message.type == MSG_RESPONSE) {
    message.route = TakeRequest(message.id);
  } else if (message.type <= MSG_PUSH) {
    message.route = ReadRoute(in, flag & MSG_Route_Mask);
  }
  // The body needs a buffer of its own because the cipher takes a whole buffer, not a part of one.
  const BytesPtr body = Pomelo::Common::MemoryPool::Instance->Alloc(in.left());
  std::copy(in.rest().begin(), in.rest().end(), body->Used().begin());
  message.data = DecodeBody(message.route, encrypt_.decodeMessage(body));
  return message;
}

std::string MessageProtocol::TakeRequest(uint32_t id) {
  const std::lock_guard guard(mutex_);
  // Extracting removes the entry, so the id can be used again, and a second response with the same
  // id throws.
  const auto entry = reqMap_.extract(id);
  if (!entry) throw MessageError(std::string(kNoRequestId));
  return std::move(entry.mapped());
}

std::string MessageProtocol::ReadRoute(Decoder& in, bool compressed) const {
  if (!compressed) return Pomelo::Common::EncodingUTF8::GetString(in.decodeBytes(in.decodeByte()));
  // The high byte comes first, as in encode: the bytes 1 and 2 give 258.
  const std::span<const uint8_t> bytes = in.decodeBytes(2);
  const auto code = static_cast<uint16_t>(bytes[0] << 8 | bytes[1]);
  if (code > dict_.size())
    throw MessageError("Invalid routeId. \nDo you forget to update the dictionary.json?");
  const auto route = abbrs_.find(code);
  if (route == abbrs_.end()) throw MessageError("No route has the code " + std::to_string(code));
  return route->second;
}

Json MessageProtocol::DecodeBody(std::string_view route, const BytesPtr& body) const {
  if (Holds(decodeProtos_, route)) return protobuf_.decode(route, body->Used());
  LogTraffic(engine::LogLevel::Warning, "[Pomelo] not registered in protocol file:{0}", route);
  const std::span<const uint8_t> bytes = body->Used();
  try {
    Json data = ParseReceived({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    // Called only for its check: the body must be an object, and other JSON is handled like
    // unreadable text.
    data.Members();
    return data;
  } catch (const engine::JsonError& error) {
    LogTraffic(engine::LogLevel::Error,
               "Can't decode the json body for route:{0}. \nDid you forget to update the protocol? {1}, {2}",
               route, error.what(),
               BodyForLog(route, std::string_view(Pomelo::Common::EncodingUTF8::GetString(bytes))));
    return {};
  }
}

}  // namespace PomeloNet
