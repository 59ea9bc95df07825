#include "interface/richtext/TagDepth.h"

#include <algorithm>
#include <map>
#include <span>
#include <vector>

namespace interface {

namespace {

constexpr size_t kDeepest = 100;
constexpr std::string_view kSpaces = " \t\r\n\f";
constexpr std::string_view kEmptyTags[] = {"br", "img", "hr", "wbr"};
// These tags need no closing tag: they end at the next tag of the same kind, or with the element around them.
constexpr std::string_view kItemTags[] = {"p", "li", "dd", "dt", "tr", "td", "th"};
// These tags stay open when the element around them ends first.
constexpr std::string_view kStyleTags[] = {"a", "b",     "big",    "code",   "em",   "font", "i",
                                           "s", "small", "strike", "strong", "span", "tt",   "u"};

bool IsAmong(std::span<const std::string_view> tags, std::string_view name) {
  return std::ranges::find(tags, name) != tags.end();
}
bool IsLetter(char c) {
  return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}
bool IsSpace(char c) {
  return kSpaces.find(c) != kSpaces.npos;
}

struct HtmlTag {
  std::string name;  // empty if '<' doesn't begin a tag
  bool closes = false;
  size_t end = 0;
};

// `at` is the index after a tag's name. Returns the index after the tag's '>'. A '>' inside a quoted value
// doesn't count.
size_t FindEnd(std::string_view html, size_t at) {
  enum class Part { Before, Name, Value } part = Part::Before;
  for (; at < html.size() && html[at] != '>'; ++at) {
    const char c = html[at];
    if (part == Part::Name && c == '=') {
      at = std::min(html.find_first_not_of(kSpaces, at + 1), html.size());
      const bool isQuoted = at < html.size() && (html[at] == '"' || html[at] == '\'');
      part = isQuoted ? Part::Before : Part::Value;
      if (isQuoted) at = std::min(html.find(html[at], at + 1), html.size());
      if (!isQuoted) --at;
    } else if (part == Part::Value ? IsSpace(c) : c == '/') {
      part = Part::Before;
    } else if (part == Part::Before && !IsSpace(c)) {
      part = Part::Name;
    }
  }
  return std::min(at + 1, html.size());
}

HtmlTag ReadTag(std::string_view html, size_t start) {
  HtmlTag tag;
  tag.closes = html.substr(start + 1, 1) == "/";
  const size_t begin = start + (tag.closes ? 2 : 1);
  if (begin < html.size() && IsLetter(html[begin])) {
    const size_t end = std::min(html.find_first_of(" \t\r\n\f/>", begin), html.size());
    for (const char c : html.substr(begin, end - begin))
      tag.name += static_cast<char>(IsLetter(c) ? c | 0x20 : c);
    tag.end = FindEnd(html, end);
  } else if (tag.closes || html.substr(begin, 1) == "?" || html.substr(begin, 1) == "!") {
    const bool isComment = html.substr(begin).starts_with("!--");
    tag.end = isComment ? begin : std::min(html.find('>', begin), html.size());
  } else {
    tag.end = begin;
  }
  return tag;
}

// The stack of open tags. In malformed text some tags may count as open for too long, but none ends too
// early.
class OpenTags {
 public:
  // Returns false if the tag is nested too deep and must be removed.
  bool Open(const std::string& name) {
    // Inside svg and math, tags must be closed explicitly.
    if (std::ranges::find(open_, "svg") == open_.end() && std::ranges::find(open_, "math") == open_.end()) {
      if (IsAmong(kEmptyTags, name)) return true;
      if (IsAmong(kItemTags, name)) EndItemBefore(name);
    }
    if (open_.size() == kDeepest) return ++dropped_[name], false;
    open_.push_back(name);
    return true;
  }
  bool Close(const std::string& name) {
    if (int32_t& dropped = dropped_[name]; dropped > 0) return --dropped, false;
    for (size_t i = open_.size(); i-- > 0;) {
      if (open_[i] == name) return End(i), true;
      if (!IsAmong(kStyleTags, open_[i]) && !IsAmong(kItemTags, open_[i])) break;
    }
    return true;
  }

 private:
  void EndItemBefore(const std::string& name) {
    const auto kindOf = [](std::string_view item) {
      return item == "dt" ? "dd" : item == "th" ? "td" : item;
    };
    for (size_t i = open_.size(); i-- > 0;) {
      if (kindOf(open_[i]) == kindOf(name)) return End(i);
      const bool isCell = name == "tr" && kindOf(open_[i]) == "td";
      if (!isCell && open_[i] != "p" && !IsAmong(kStyleTags, open_[i])) return;
    }
  }
  void End(size_t i) {
    const auto ended = open_.begin() + static_cast<std::ptrdiff_t>(i);
    const auto isItem = [](const std::string& name) { return IsAmong(kItemTags, name); };
    if (!IsAmong(kStyleTags, *ended))
      open_.erase(std::remove_if(ended + 1, open_.end(), isItem), open_.end());
    open_.erase(open_.begin() + static_cast<std::ptrdiff_t>(i));
  }

  std::vector<std::string> open_;
  std::map<std::string, int32_t> dropped_;
};

}  // namespace

std::string LimitTagDepth(std::string_view html) {
  OpenTags open;
  std::string result;
  size_t copied = 0;
  size_t commentEnd = 0;
  for (size_t at = html.find('<'); at != html.npos;) {
    if (at >= commentEnd && html.substr(at).starts_with("<!--")) commentEnd = html.find("-->", at + 4);
    const HtmlTag tag = ReadTag(html, at);
    bool keeps = true;
    if (!tag.name.empty()) {
      if (!tag.closes) keeps = open.Open(tag.name);
      // Tags inside a comment close nothing.
      if (tag.closes && at >= commentEnd) keeps = open.Close(tag.name);
    }
    if (!keeps) {
      result.append(html.substr(copied, at - copied));
      copied = tag.end;
    }
    at = html.find('<', tag.end);
  }
  return result.append(html.substr(copied));
}

}  // namespace interface
