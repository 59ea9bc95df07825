// What each class is for, in one sentence, as the comment above it says. The build collects them; see notes/.
#pragma once

#include <span>
#include <string_view>

namespace authoring {

struct TypeNote {
  std::string_view type;  // as the code spells it: "battle::CloakGrass"
  std::string_view text;
};
std::span<const TypeNote> GetTypeNotes();

}  // namespace authoring
