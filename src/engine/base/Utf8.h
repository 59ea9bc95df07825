// Repairs texts that aren't valid UTF-8, as may happen to texts that come from outside or that a script has
// cut.
#pragma once

#include <string>
#include <string_view>

namespace engine {

// `text` itself when it is valid. Otherwise `mended`, filled with the text in which U+FFFD replaces each
// broken character.
std::string_view MendUtf8(std::string_view text, std::string& mended);
std::string MendUtf8(std::string text);

}  // namespace engine
