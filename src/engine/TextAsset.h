// A text or binary file of the content, to which fields of components can refer.
#pragma once

#include "engine/TypeBuilder.h"

namespace engine {

class TextAsset final : public Object {
 public:
  static void Describe(TypeBuilder<TextAsset>& type);
  TextAsset(std::string name, std::string text)
      : Object(TypeOf<TextAsset>()), name_(std::move(name)), text_(std::move(text)) {}

  const std::string& GetName() const { return name_; }
  const std::string& GetText() const { return text_; }

 private:
  std::string name_;
  std::string text_;
};

}  // namespace engine
