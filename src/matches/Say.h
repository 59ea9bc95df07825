// Prints a line at once, so that whoever watches sees how a match goes.
#pragma once

#include <cstdio>

#include "engine/base/Format.h"

namespace matches {

template <class... A>
void Say(std::string_view format, const A&... args) {
  std::puts(engine::Format(format, args...).c_str());
  std::fflush(stdout);
}

}  // namespace matches
