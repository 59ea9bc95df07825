// Lets the check of content follow how tables are read. Nobody listens in a game.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "engine/Value.h"

namespace battle {

struct TableWatch {
  // Each value that a row is asked for. Rows count from 1. While somebody listens, a fraction is no whole
  // number.
  static inline std::function<void(std::string_view table, int64_t row, std::string_view key,
                                   const engine::Value& found)>
      onRead;
  // How many values could not be read so far.
  static inline int64_t unreadable = 0;
};

}  // namespace battle
