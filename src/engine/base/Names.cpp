#include "engine/base/Names.h"

#include <algorithm>
#include <cctype>
#include <numeric>
#include <utility>

#include "engine/base/Format.h"

namespace engine {
namespace {

// How many letters must be changed, added or left out to turn one name into the other; case doesn't count.
size_t CountChanges(std::string_view from, std::string_view to) {
  const auto lower = [](char letter) { return std::tolower(static_cast<unsigned char>(letter)); };
  std::vector<size_t> row(to.size() + 1);
  std::iota(row.begin(), row.end(), size_t{0});
  for (const char letter : from) {
    size_t above = row[0]++;
    for (size_t i = 0; i < to.size(); ++i) {
      const size_t same = above + (lower(letter) == lower(to[i]) ? 0 : 1);
      above = row[i + 1];
      row[i + 1] = std::min({same, above + 1, row[i] + 1});
    }
  }
  return row.back();
}

}  // namespace

std::string SuggestNames(std::string_view wanted, std::vector<std::string> names) {
  constexpr size_t kMost = 4;
  std::ranges::sort(names);
  names.erase(std::unique(names.begin(), names.end()), names.end());
  std::erase(names, "");
  if (names.empty()) return {};
  std::vector<std::pair<size_t, const std::string*>> similar;
  for (const std::string& name : names) similar.emplace_back(CountChanges(wanted, name), &name);
  std::ranges::stable_sort(similar, {}, &std::pair<size_t, const std::string*>::first);
  const size_t shown = std::min(names.size(), kMost);
  std::string text = shown == 1 ? "; there is" : "; there are";
  for (size_t i = 0; i < shown; ++i) {
    const bool isLast = i + 1 == shown && shown == names.size();
    text += Format("{0} \"{1}\"", i == 0 ? "" : isLast ? " and" : ",", *similar[i].second);
  }
  return names.size() > shown ? text + " and others" : text;
}

}  // namespace engine
