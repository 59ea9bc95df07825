// Limits how deep tags are nested: the time for the layout grows with the square of the depth.
#pragma once

#include <string>
#include <string_view>

namespace interface {

// Removes tags nested deeper than 100, but keeps their content.
std::string LimitTagDepth(std::string_view html);

}  // namespace interface
