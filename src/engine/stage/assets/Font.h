// A typeface of the content.
#pragma once

#include "engine/TextAsset.h"

namespace engine {

class Font final : public Object {
 public:
  static void Describe(TypeBuilder<Font>& type) {
    Registry::Add<TextAsset>();
    type.Name("Engine.Font")
        .Base<Object>()
        .Fields<&Font::name, &Font::family, &Font::file>()
        .Properties<&Font::name>();
  }
  std::string name;
  std::string family;
  Ref<TextAsset> file;  // TrueType or OpenType
};

}  // namespace engine
