// Unused: the program passes constant references to maps.
// A read-only view of a map. It shows later changes of the map.
#pragma once

#include <stdexcept>

namespace core {

template <class Map>
class ReadOnlyDictionary {
 public:
  using Key = typename Map::key_type;
  using Element = typename Map::mapped_type;

  explicit ReadOnlyDictionary(const Map& dictionary) : _dictionary(dictionary) {}
  bool ContainsKey(const Key& key) const { return _dictionary.contains(key); }
  bool TryGetValue(const Key& key, Element& value) const {
    const auto found = _dictionary.find(key);
    value = found == _dictionary.end() ? Element() : found->second;
    return found != _dictionary.end();
  }
  const Element& operator[](const Key& key) const { return _dictionary.at(key); }
  size_t Count() const { return _dictionary.size(); }
  auto begin() const { return _dictionary.begin(); }
  auto end() const { return _dictionary.end(); }
  static constexpr bool IsReadOnly() { return true; }

  // These throw; they exist for code that works with any map.
  void Add(const Key&, const Element&) const { throw ReadOnlyException(); }
  void Set(const Key&, const Element&) const { throw ReadOnlyException(); }
  void Remove(const Key&) const { throw ReadOnlyException(); }
  void Clear() const { throw ReadOnlyException(); }
  static std::logic_error ReadOnlyException() { return std::logic_error("This dictionary is read-only"); }

 private:
  const Map& _dictionary;
};

}  // namespace core
