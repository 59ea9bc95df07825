// Keeps passwords, tokens and the ids of devices out of the log.
#pragma once

#include <string>
#include <string_view>

namespace net {

// The text with "***" for the values that are named like a secret: members of JSON, also inside a text that
// holds JSON itself, and parameters of an address.
std::string MaskSecrets(std::string_view text);

}  // namespace net
