// Lets the content checker observe which values are read from tables. Not used in a game.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "engine/Value.h"

namespace battle {

struct TableWatch {
  // Called for each value that is read from a row. Rows count from 1. While this is set, a fraction in a
  // column of whole numbers is an error.
  static inline std::function<void(std::string_view table, int64_t row, std::string_view key,
                                   const engine::Value& found)>
      onRead;
  // How many values could not be read so far.
  static inline int64_t unreadable = 0;
};

}  // namespace battle
