// Limits for JSON from servers.
#pragma once

#include "engine/base/JsonBuilder.h"

namespace PomeloNet {

// An empty value takes a byte or two in a message and a hundred in memory. The largest real messages contain
// about ten thousand values.
constexpr size_t kMaxMessageValues = 250'000;

// Separate limits for battle frames, in which servers pass on the players' inputs. A single frame thus always
// stays below the limit of a message, and gives the same result whether it was pushed or fetched together
// with others.
constexpr engine::JsonSharedList kPlayersLists[] = {{"playerInputs", 200'000}, {"inputs", 16'000}};

constexpr engine::JsonLimits kMessageLimits{
    .values = kMaxMessageValues, .dropsHugeNumbers = true, .lists = kPlayersLists};

// Use this for every JSON text from the network. Throws engine::JsonError for malformed text and for too many
// values.
inline engine::Json ParseReceived(std::string_view text) {
  return engine::ParseJson(text, kMessageLimits);
}

}  // namespace PomeloNet
