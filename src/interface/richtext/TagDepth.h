// Keeps a text in HTML from nesting its tags without end: laying them out takes time by the square of the
// depth.
#pragma once

#include <string>
#include <string_view>

namespace interface {

// The text without the tags that stand inside a hundred others. What they hold stays.
std::string LimitTagDepth(std::string_view html);

}  // namespace interface
