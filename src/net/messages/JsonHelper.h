// Estimates how long a JSON value's binary form will be, to size the first buffer.
#pragma once

#include "engine/base/Json.h"

namespace Pomelo::Common::JsonHelper {

// The overhead counted for every value.
inline constexpr size_t adjust = 8;

size_t GuessItemSize(const engine::Json& value);
// Of an object or an array.
size_t GuessSize(const engine::Json& container);

}  // namespace Pomelo::Common::JsonHelper
