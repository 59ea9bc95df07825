// Has the interface hear clicks on what a battle shows, and make the looks of its bars ready.
#pragma once

namespace interface {

void Install();

}  // namespace interface
