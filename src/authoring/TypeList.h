// Tells people which components and records content may hold, out of the program's own descriptions.
#pragma once

#include <string>
#include <string_view>

namespace authoring {

// Those whose name contains `wanted`, in any letter case, with what each field takes and its default; all of
// them with just the names of their fields when it is empty. The types of the game must be registered.
std::string ListTypes(std::string_view wanted);

}  // namespace authoring
