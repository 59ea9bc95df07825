// The alphabetical order of names, the same on every device whatever its language: symbols, then digits, then
// letters; letter case decides only between names that are equal otherwise, small letters first.
#pragma once

#include <string_view>

namespace core {

// Negative, zero (equal texts only) or positive.
int CompareNames(std::string_view a, std::string_view b);

}  // namespace core
