// A font file of the content.
#pragma once

#include "engine/TextAsset.h"

namespace engine {

class Font final : public Object {
 public:
  static void Describe(TypeBuilder<Font>& type);
  std::string name;
  std::string family;
  Ref<TextAsset> file;  // TrueType or OpenType
};

}  // namespace engine
