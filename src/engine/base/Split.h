// Splits texts and replaces parts of them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The pieces of `text` between separators. Empty pieces count, so there is always one more than there are
// separators.
std::vector<std::string> Split(std::string_view text, char separator);
void ReplaceAll(std::string& text, std::string_view from, std::string_view to);

}  // namespace engine
