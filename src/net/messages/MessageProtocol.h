// Encodes and decodes the messages inside data packages: a flag byte, request id, route and body. Each
// connection has its own codec, which remembers the route of each open request.
#pragma once

#include <map>
#include <mutex>
#include <string>
#include <unordered_map>

#include "net/messages/Decoder.h"
#include "net/messages/Encrypt.h"
#include "net/messages/Protobuf.h"

namespace PomeloNet {

enum MessageType : uint8_t {
  MSG_REQUEST = 0,
  MSG_NOTIFY = 1,
  MSG_RESPONSE = 2,
  MSG_PUSH = 3,
};

struct Message {
  MessageType type = MSG_REQUEST;
  std::string route;
  uint32_t id = 0;
  engine::Json data;  // an object; null if the body was unreadable
};

// Thrown for a message that can't be sent, and for malformed bytes.
class MessageError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

class MessageProtocol {
 public:
  static constexpr size_t MSG_Route_Limit = 255;
  static constexpr uint8_t MSG_Route_Mask = 1;
  static constexpr uint8_t MSG_Type_Mask = 7;

  // `dict` maps routes to numbers that are sent in their place. The other two contain the message schema of
  // each route.
  MessageProtocol(std::span<const uint8_t> encryptKeys, std::string_view encryptType,
                  const engine::Json& dict, const engine::Json& serverProtos,
                  const engine::Json& clientProtos);

  // With id 0 encodes a notify, a message without an answer; the servers expect it as type MSG_PUSH. Call
  // encode and decode inside a MemoryPool::Frame. One thread may encode while another decodes.
  Pomelo::Common::BytesPtr encode(std::string_view route, uint32_t id, MessageType type,
                                  const engine::Json& msg);
  // Decodes the body of a data package. Throws if type or route can't be determined; an unreadable body is
  // logged and leaves `data` null.
  Message decode(const Pomelo::Common::BytesPtr& buffer);

 private:
  void ReadDictionary(const engine::Json& dict);
  Pomelo::Common::BytesPtr EncodeBody(std::string_view route, const engine::Json& msg) const;
  engine::Json DecodeBody(std::string_view route, const Pomelo::Common::BytesPtr& body) const;
  std::string ReadRoute(Pomelo::Protobuf::Decoder& in, bool compressed) const;
  std::string TakeRequest(uint32_t id);

  std::map<std::string, uint16_t, std::less<>> dict_;
  std::unordered_map<uint16_t, std::string> abbrs_;
  engine::Json encodeProtos_;
  engine::Json decodeProtos_;
  Pomelo::Protobuf::Protobuf protobuf_;
  Encrypt encrypt_;

  std::mutex mutex_;
  std::unordered_map<uint32_t, std::string> reqMap_;
};

}  // namespace PomeloNet
