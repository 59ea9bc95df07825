// Alphabetical order of names, the same on every device and for every language: symbols, digits, letters.
// Letter case only decides between otherwise equal names; lower case comes first.
#pragma once

#include <string_view>

namespace core {

// Returns a negative number, 0 (only for equal texts) or a positive number.
int CompareNames(std::string_view a, std::string_view b);

}  // namespace core
