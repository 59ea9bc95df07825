// The part of a body that an animation layer moves.
#pragma once

#include "engine/TypeBuilder.h"

namespace engine {

class AvatarMask final : public Object {
 public:
  static void Describe(TypeBuilder<AvatarMask>& type);
  // Whether `paths` contains the bone at `path` or a bone above it.
  bool Covers(std::string_view path) const {
    for (const std::string& part : paths) {
      if (part.empty() || path == part || (path.starts_with(part) && path[part.size()] == '/')) return true;
    }
    return false;
  }

  std::vector<std::string> paths;  // from the animated object, as "Hips/Spine"
};

}  // namespace engine
