// A typeface of the content.
#pragma once

#include "engine/TextAsset.h"

namespace engine {

class Font final : public Object {
 public:
  static void Describe(TypeBuilder<Font>& type) {
    Registry::Add<TextAsset>();
    type.Name("Engine.Font").Base<Object>().Field("name", &Font::name);
    type.Field("family", &Font::family).Field("file", &Font::file).Property("name", &Font::name);
  }
  std::string name;
  std::string family;
  Ref<TextAsset> file;  // TrueType or OpenType
};

}  // namespace engine
