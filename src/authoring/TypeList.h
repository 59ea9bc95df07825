// Lists the components and records that content may use, from the program's type descriptions.
#pragma once

#include <string>
#include <string_view>

namespace authoring {

// Types whose name contains `wanted`, ignoring letter case, with the type and default of each field. For an
// empty text all types, with only the names of their fields. The game's types must be registered.
std::string ListTypes(std::string_view wanted);

}  // namespace authoring
