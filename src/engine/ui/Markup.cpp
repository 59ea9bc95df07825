/*
 * Splits a marked text into plain text, spans of equal style and a list of links. Read copies what
 * lies between brackets and offers the content of each pair to State, which keeps the open marks
 * and derives the present style from them. A span is written when that style changes, and once
 * more at the end.
 */
#include "engine/ui/Markup.h"

#include <array>
#include <charconv>
#include <optional>
#include <string_view>

namespace engine::ui {
namespace {

std::optional<Color> ReadColor(std::string_view digits) {
  if (digits.size() != 6 && digits.size() != 8) return std::nullopt;
  std::array<float, 4> parts{1, 1, 1, 1};
  for (size_t i = 0; i < digits.size() / 2; ++i) {
    uint32_t value = 0;
    const char* const from = digits.data() + i * 2;
    // from_chars stops at the first character that is no hexadecimal digit, so both must be read
    // for the pair to count.
    if (std::from_chars(from, from + 2, value, 16).ptr != from + 2) return std::nullopt;
    parts[i] = static_cast<float>(value) / 255;
  }
  return Color{parts[0], parts[1], parts[2], parts[3]};
}

// The marks that were opened and not closed yet.
struct State {
  std::vector<Color> colors;
  int32_t bold = 0, italic = 0, underlined = 0;
  std::vector<int32_t> links;

  Markup::Style GetStyle() const {
    return {!colors.empty(), colors.empty() ? Color() : colors.back(), bold > 0, italic > 0,
            underlined > 0,  links.empty() ? -1 : links.back()};
  }

  // Applies `mark`, which comes without its brackets; false when it is no mark.
  bool Take(std::string_view mark, std::vector<std::string>& knownLinks) {
    // The marks are counted, so they nest: after [b][b] one [/b] leaves the text bold. A closing
    // mark without an opening one changes nothing, but is still removed from the text.
    const std::pair<char, int32_t&> switches[] = {{'b', bold}, {'i', italic}, {'u', underlined}};
    for (const auto& [letter, count] : switches) {
      const bool opens = mark.size() == 1 && mark[0] == letter;
      const bool closes = mark.size() == 2 && mark[0] == '/' && mark[1] == letter;
      if (opens) ++count;
      if (closes && count > 0) --count;
      if (opens || closes) return true;
    }
    if (mark == "-") {
      if (!colors.empty()) colors.pop_back();
      return true;
    }
    if (mark.starts_with("url=")) {
      // The index is taken before the link is added, so it is the place the link gets.
      links.push_back(static_cast<int32_t>(knownLinks.size()));
      knownLinks.emplace_back(mark.substr(4));
      return true;
    }
    if (mark == "/url") {
      if (!links.empty()) links.pop_back();
      return true;
    }
    const std::optional<Color> color = ReadColor(mark);
    if (color) colors.push_back(*color);
    return color.has_value();
  }
};

}  // namespace

void Markup::Read(std::string_view marked, bool enabled) {
  text.clear();
  spans.clear();
  links.clear();
  State state;
  Style style;
  const auto endSpan = [&] {
    // Skips empty spans, such as between two marks in a row. "a[b]c" gives a plain span that ends
    // at 1 and a bold one that ends at 2.
    if (spans.empty() ? !text.empty() : spans.back().end < text.size()) spans.push_back({text.size(), style});
  };
  while (!marked.empty()) {
    const size_t open = enabled ? marked.find('[') : marked.npos;
    text += marked.substr(0, open);
    if (open == marked.npos) break;
    marked.remove_prefix(open);
    const size_t close = marked.find(']');
    if (close != marked.npos && state.Take(marked.substr(1, close - 1), links)) {
      if (const Style next = state.GetStyle(); !(next == style)) {
        endSpan();
        style = next;
      }
      marked.remove_prefix(close + 1);
    } else {
      // Only the bracket becomes text, and reading goes on right behind it: in "[[b]" the second
      // bracket still opens a mark.
      text += '[';
      marked.remove_prefix(1);
    }
  }
  endSpan();
}

}  // namespace engine::ui
