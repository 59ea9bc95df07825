// The bounds of what a server may send in one message.
#pragma once

#include "engine/base/Json.h"

namespace PomeloNet {

// An empty value takes a byte or two of a message and a hundred in memory. The largest real messages hold
// some ten thousand.
constexpr size_t kMaxMessageValues = 250'000;

// For every JSON text from the network; a fault or too many values throw engine::JsonError.
inline engine::Json ParseReceived(std::string_view text) {
  return engine::Json::Parse(text, kMaxMessageValues);
}

}  // namespace PomeloNet
