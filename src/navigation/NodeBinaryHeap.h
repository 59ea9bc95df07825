// The open list of a search: a binary heap of node numbers from which any node can be removed. The order of
// equal values decides between equally good routes, so it must not change.
#pragma once

#include <vector>

#include "math/LFloat.h"

namespace navigation {

class NodeBinaryHeap {
 public:
  using LFloat = Lockstep::Math::LFloat;

  // Node numbers must be below `count`.
  explicit NodeBinaryHeap(size_t count) : heapIndices_(count) {}

  size_t size() const { return entries_.size(); }
  void Clear() { entries_.clear(); }

  void Add(int32_t node, LFloat value) {
    size_t hole = entries_.size();
    entries_.push_back({value, node});
    for (size_t parent; hole > 0 && value < entries_[parent = (hole - 1) / 2].value; hole = parent) {
      Place(entries_[parent], hole);
    }
    Place({value, node}, hole);
  }
  // Removes and returns the node with the lowest value.
  int32_t Pop() {
    const int32_t root = entries_.front().node;
    Remove(root);
    return root;
  }
  // The last entry replaces the removed one. It may move down from there, but never up.
  void Remove(int32_t node) {
    const Entry last = entries_.back();
    entries_.pop_back();
    const auto hole = static_cast<size_t>(heapIndices_[static_cast<size_t>(node)]);
    if (hole < entries_.size()) Sink(last, hole);
  }

 private:
  struct Entry {
    LFloat value;
    int32_t node;
  };

  void Place(const Entry& entry, size_t index) {
    entries_[index] = entry;
    heapIndices_[static_cast<size_t>(entry.node)] = static_cast<int32_t>(index);
  }
  // Moves an entry down. If both children are equal, the right one moves up.
  void Sink(const Entry& entry, size_t hole) {
    for (size_t child; (child = 2 * hole + 1) < entries_.size(); hole = child) {
      // An addition instead of a branch, which the processor could not predict.
      if (child + 1 < entries_.size()) child += entries_[child + 1].value <= entries_[child].value ? 1 : 0;
      if (entries_[child].value >= entry.value) break;
      Place(entries_[child], hole);
    }
    Place(entry, hole);
  }

  std::vector<Entry> entries_;
  std::vector<int32_t> heapIndices_;
};

}  // namespace navigation
