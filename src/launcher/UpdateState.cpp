/*
 * Keeps the spelled names of the launcher's states in a table, for the type registry and for
 * NameOf.
 */
#include "launcher/UpdateState.h"

#include <array>

namespace {

// The position is the enum's value, as in "Timeout" at index 9, so both must change together.
constexpr std::array<std::string_view, 13> kNames = {
    "Check",        "CheckVersionOK", "CheckVersionFailed", "Prepare", "Downloading",       "Completed",
    "CheckFileSum", "CheckSumFailed", "UnzipUpdateZip",     "Timeout", "HasNewMainVersion", "CheckVersion",
    "ForceUpdate"};

}  // namespace

void DescribeType(engine::TypeBuilder<UpdateState>& type) {
  type.Name("UpdateState");
  for (size_t i = 0; i < kNames.size(); ++i)
    type.Enumerator(std::string(kNames[i]), static_cast<UpdateState>(i));
}

// A value outside the table makes at() throw std::out_of_range.
std::string NameOf(UpdateState state) {
  return std::string(kNames.at(static_cast<size_t>(state)));
}
