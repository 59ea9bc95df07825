#include "interface/richtext/TagDepth.h"

#include <algorithm>
#include <map>

namespace {

constexpr int32_t kDeepest = 100;
// These hold nothing, or end where the next of their kind begins.
constexpr std::string_view kFlatTags[] = {"br", "img", "hr", "wbr", "p", "li", "dd", "dt", "tr", "td", "th"};

struct HtmlTag {
  std::string name;  // empty where '<' begins none
  bool closes = false;
  size_t end = 0;
};

bool IsLetter(char c) {
  return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

HtmlTag ReadTag(std::string_view html, size_t start) {
  HtmlTag tag;
  size_t at = start + 1;
  if (at < html.size() && html[at] == '/') {
    tag.closes = true;
    ++at;
  }
  if (at < html.size() && IsLetter(html[at])) {
    for (; at < html.size() && (IsLetter(html[at]) || (html[at] >= '0' && html[at] <= '9')); ++at)
      tag.name += static_cast<char>(IsLetter(html[at]) ? html[at] | 0x20 : html[at]);
    // A value in quotes may hold the '>'.
    for (char quote = 0; at < html.size() && (quote != 0 || html[at] != '>'); ++at) {
      if (html[at] == quote) {
        quote = 0;
      } else if (quote == 0 && (html[at] == '"' || html[at] == '\'')) {
        quote = html[at];
      }
    }
  }
  tag.end = std::min(at + (tag.name.empty() ? 0 : 1), html.size());
  return tag;
}

}  // namespace

std::string LimitTagDepth(std::string_view html) {
  struct Count {
    int32_t kept = 0, dropped = 0;
  };
  std::map<std::string, Count> open;
  int32_t depth = 0;
  std::string result;
  size_t copied = 0;
  for (size_t at = html.find('<'); at != html.npos;) {
    const HtmlTag tag = ReadTag(html, at);
    bool keeps = true;
    if (!tag.name.empty() && std::ranges::find(kFlatTags, tag.name) == std::end(kFlatTags)) {
      Count& count = open[tag.name];
      if (tag.closes) {
        keeps = count.dropped == 0;
        int32_t& closed = keeps ? count.kept : count.dropped;
        if (closed > 0) {
          --closed;
          depth -= keeps ? 1 : 0;
        }
      } else {
        keeps = depth < kDeepest;
        ++(keeps ? count.kept : count.dropped);
        depth += keeps ? 1 : 0;
      }
    }
    if (!keeps) {
      result.append(html.substr(copied, at - copied));
      copied = tag.end;
    }
    at = html.find('<', tag.end);
  }
  return result.append(html.substr(copied));
}
