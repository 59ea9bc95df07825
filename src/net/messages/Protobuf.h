// The schema codec of one connection: client schemas for what it sends, server schemas for what it receives.
#pragma once

#include "net/messages/MsgDecoder.h"
#include "net/messages/MsgEncoder.h"

namespace Pomelo::Protobuf {

class Protobuf {
 public:
  Protobuf(const engine::Json& encodeProtos, const engine::Json& decodeProtos)
      : encoder_(encodeProtos), decoder_(decodeProtos) {}

  Common::BytesPtr encode(std::string_view route, const engine::Json& msg) const {
    return encoder_.encode(route, msg);
  }
  engine::Json decode(std::string_view route, std::span<const uint8_t> bytes) const {
    return decoder_.decode(route, bytes);
  }

 private:
  MsgEncoder encoder_;
  MsgDecoder decoder_;
};

}  // namespace Pomelo::Protobuf
