// Limits for JSON from servers.
#pragma once

#include "engine/base/JsonBuilder.h"
#include "engine/base/Utf8.h"

namespace PomeloNet {

// Largest number of values in a message. An empty value takes only one or two bytes in a message, but a
// hundred in memory. The largest real messages contain about ten thousand values.
constexpr size_t kMaxMessageValues = 250'000;

// Largest numbers of values in a battle frame's inputs, of all players and of each one; later inputs are left
// out. Both are below `kMaxMessageValues`, so a single frame is never refused for its inputs, and reads the
// same whether it arrives alone or together with others.
constexpr engine::JsonSharedList kPlayersLists[] = {{"playerInputs", 200'000}, {"inputs", 16'000}};

constexpr engine::JsonLimits kMessageLimits{
    .values = kMaxMessageValues, .dropsHugeNumbers = true, .lists = kPlayersLists};

// Use this for every JSON text from the network. Throws engine::JsonError for malformed text and for too many
// values.
inline engine::Json ParseReceived(std::string_view text) {
  std::string mended;
  return engine::ParseJson(engine::MendUtf8(text, mended), kMessageLimits);
}

}  // namespace PomeloNet
