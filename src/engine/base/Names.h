// Suggests existing names in messages about a name that doesn't exist.
#pragma once

#include <iterator>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Returns the end of an error message about the unknown name `wanted`, such as `; there are "Idle", "Run" and
// others`, with the most similar names first. Empty when `names` is empty.
std::string SuggestNames(std::string_view wanted, std::vector<std::string> names);
// Like the function above, for a list of objects with a member `name`.
template <class NamedList>
requires requires(const NamedList& things) {
  std::begin(things)->name;
}
std::string SuggestNames(std::string_view wanted, const NamedList& things) {
  std::vector<std::string> names;
  for (const auto& thing : things) names.push_back(thing.name);
  return SuggestNames(wanted, std::move(names));
}

}  // namespace engine
