// Numbers the fingers on the screen: each new finger gets the lowest free number, whatever id the platform
// gives it.
#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <vector>

namespace engine {

class Fingers {
 public:
  int32_t Down(int64_t id) {
    const auto free = std::ranges::find(ids_, std::optional<int64_t>());
    const auto place = free == ids_.end() ? ids_.insert(free, id) : free;
    *place = id;
    return static_cast<int32_t>(place - ids_.begin());
  }
  // The finger's number; -1 for a finger that isn't down.
  int32_t Find(int64_t id) const {
    const auto found = std::ranges::find(ids_, std::optional(id));
    return found == ids_.end() ? -1 : static_cast<int32_t>(found - ids_.begin());
  }
  std::vector<int32_t> GetDown() const {
    std::vector<int32_t> down;
    for (size_t i = 0; i < ids_.size(); ++i) {
      if (ids_[i]) down.push_back(static_cast<int32_t>(i));
    }
    return down;
  }
  void Up(int32_t finger) { ids_.at(static_cast<size_t>(finger)).reset(); }

 private:
  std::vector<std::optional<int64_t>> ids_;
};

}  // namespace engine
