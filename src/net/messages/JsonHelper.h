// Estimates the binary size of a JSON value, for allocating the first buffer.
#pragma once

#include "engine/base/Json.h"

namespace Pomelo::Common::JsonHelper {

// Bytes that GuessSize adds for each value in the container, besides its content.
inline constexpr size_t adjust = 8;

size_t GuessItemSize(const engine::Json& value);
// `container` is an object or an array.
size_t GuessSize(const engine::Json& container);

}  // namespace Pomelo::Common::JsonHelper
