// Keeps passwords, tokens, personal data and the ids of devices out of the log, which masks every line.
#pragma once

#include <string>
#include <string_view>

namespace engine {

// Returns the text with "***" for the values that are named like a secret: members of JSON, also inside a
// text that holds JSON itself, and parameters of an address. Also masks the name and password in an address.
std::string MaskSecrets(std::string_view text);

}  // namespace engine
