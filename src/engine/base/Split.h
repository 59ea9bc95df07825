// Texts that hold several others with a separator between them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Empty pieces count, so there is always one more than there are separators.
std::vector<std::string> Split(std::string_view text, char separator);

}  // namespace engine
