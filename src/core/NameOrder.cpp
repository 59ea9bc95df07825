/*
 * Compares names byte by byte, using a table of places built at compile time. The first difference
 * beyond letter case decides; without one the shorter name comes first, and case counts last.
 */
#include "core/NameOrder.h"

#include <algorithm>
#include <array>
#include <cstdint>

namespace core {

namespace {

constexpr std::string_view kOrder =
    " _-,;:!?.'\"()[]{}@*/\\&#%`^+<=>|~$0123456789aAbBcCdDeEfFgGhHiIjJkKlLmMnNoOpPqQrRsStTuUvVwWxXyYzZ";

// Position of each character in the order. Control characters come first, non-ASCII characters last, both
// sorted by code.
constexpr auto kPlaces = [] {
  std::array<uint16_t, 256> places{};
  for (size_t code = 0; code < places.size(); ++code) {
    places[code] = static_cast<uint16_t>(code < 128 ? code : code + 256);
  }
  // Listed characters get places from 128 on, above unlisted ASCII and below non-ASCII, where code
  // 128 becomes 384.
  for (size_t i = 0; i < kOrder.size(); ++i) {
    places[static_cast<unsigned char>(kOrder[i])] = static_cast<uint16_t>(128 + i);
  }
  return places;
}();

uint16_t Place(char c) {
  return kPlaces[static_cast<unsigned char>(c)];
}

char Small(char c) {
  return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
}

}  // namespace

int CompareNames(std::string_view a, std::string_view b) {
  const size_t common = std::min(a.size(), b.size());
  int byCase = 0;
  for (size_t i = 0; i < common; ++i) {
    if (a[i] == b[i]) continue;
    if (Small(a[i]) != Small(b[i])) return Place(Small(a[i])) - Place(Small(b[i]));
    // Only the first case difference is kept: "aB" against "Ab" is negative.
    if (byCase == 0) byCase = Place(a[i]) - Place(b[i]);
  }
  if (a.size() != b.size()) return a.size() < b.size() ? -1 : 1;
  return byCase;
}

}  // namespace core
