// All texts are UTF-8. Those that come from outside, or that a script has cut, may hold other bytes.
#pragma once

#include <string>
#include <string_view>

namespace engine {

// `text` itself when it is valid. Otherwise `mended`, filled with the text in which U+FFFD replaces each
// broken character.
std::string_view MendUtf8(std::string_view text, std::string& mended);

}  // namespace engine
