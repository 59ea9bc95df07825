// A one-sentence description of each type, taken from the comment above its class. The build collects them;
// see notes/.
#pragma once

#include <span>
#include <string_view>

namespace authoring {

struct TypeNote {
  std::string_view type;  // as in the code, such as "battle::CloakGrass"
  std::string_view text;
};
std::span<const TypeNote> GetTypeNotes();

}  // namespace authoring
