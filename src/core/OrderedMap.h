// Values by text key, iterated in the order in which the keys were first set. Implemented as a list, which is
// faster than a tree for a few entries.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace core {

template <class T>
class OrderedMap {
 public:
  using Entry = std::pair<std::string, T>;

  // An existing key keeps its position.
  T& Set(std::string_view key, T value) {
    if (T* const found = Find(key)) return *found = std::move(value);
    return entries_.emplace_back(std::string(key), std::move(value)).second;
  }
  // Null without such a key.
  T* Find(std::string_view key) {
    const auto found = Place(key);
    return found == entries_.end() ? nullptr : &found->second;
  }
  const T* Find(std::string_view key) const { return const_cast<OrderedMap*>(this)->Find(key); }
  bool Erase(std::string_view key) {
    const auto found = Place(key);
    if (found == entries_.end()) return false;
    entries_.erase(found);
    return true;
  }
  void Clear() { entries_.clear(); }
  bool Empty() const { return entries_.empty(); }
  size_t Size() const { return entries_.size(); }
  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }

 private:
  auto Place(std::string_view key) {
    return std::find_if(entries_.begin(), entries_.end(), [&](const Entry& e) { return e.first == key; });
  }
  std::vector<Entry> entries_;
};

}  // namespace core
