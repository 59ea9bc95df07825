// JSON in files that people edit: reads it with comments, writes it indented, and finds the line of a value.
#pragma once

#include "engine/base/Json.h"

namespace engine {

// Allows comments from "//" to the end of the line, and a byte order mark at the start.
Json ParseReadable(std::string_view text);

// The line, from 1, on which the value at `path` stands: keys and indices, each after a slash, as in
// "/children/0/name". 0 when there is no such value.
size_t FindJsonLine(std::string_view text, std::string_view path);

}  // namespace engine
