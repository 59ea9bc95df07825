// The bounds of what a server may send in one message.
#pragma once

#include "engine/base/JsonBuilder.h"

namespace PomeloNet {

// An empty value takes a byte or two of a message and a hundred in memory. The largest real messages hold
// some ten thousand.
constexpr size_t kMaxMessageValues = 250'000;

// The frames of a battle, where servers pass on what each player sent. Whatever that is, a frame alone stays
// below the bounds of a message, and is read alike whether it was pushed or fetched together with others.
constexpr engine::JsonSharedList kPlayersLists[] = {{"playerInputs", 200'000}, {"inputs", 16'000}};

constexpr engine::JsonLimits kMessageLimits{
    .values = kMaxMessageValues, .dropsHugeNumbers = true, .lists = kPlayersLists};

// For every JSON text from the network; a fault or too many values throw engine::JsonError.
inline engine::Json ParseReceived(std::string_view text) {
  return engine::ParseJson(text, kMessageLimits);
}

}  // namespace PomeloNet
