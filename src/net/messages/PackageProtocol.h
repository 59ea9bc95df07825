// The outer format of the stream: a type byte, three bytes of length (highest first) and the body.
#pragma once

#include "net/buffers/Bytes.h"

namespace PomeloNet {

enum PackageType : int32_t {
  PKG_HANDSHAKE = 1,
  PKG_HANDSHAKE_ACK = 2,
  PKG_HEARTBEAT = 3,
  PKG_DATA = 4,
  PKG_KICK = 5,
};

struct Package {
  int32_t type = 0;
  int32_t length = 0;
  Pomelo::Common::BytesPtr body;
};

namespace PackageProtocol {

inline constexpr size_t HEADER_LENGTH = 4;
inline constexpr size_t MAX_BODY_LENGTH = 0xFFFFFF;

Pomelo::Common::BytesPtr encode(PackageType type);
// A body above MAX_BODY_LENGTH throws std::length_error.
Pomelo::Common::BytesPtr encode(PackageType type, const Pomelo::Common::BytesPtr& body);
// Decodes one complete package and copies its body. Throws std::length_error for less than a header.
Package decode(const Pomelo::Common::BytesPtr& buffer);

}  // namespace PackageProtocol

}  // namespace PomeloNet
