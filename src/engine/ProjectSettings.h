// The project's layers and tags, set before any content that names them is read.
#pragma once

#include "engine/TypeBuilder.h"

namespace engine {

class ProjectSettings final : public Object {
 public:
  static void Describe(TypeBuilder<ProjectSettings>& type);
  // Gives the layers their names.
  void Apply() const;

  std::vector<std::string> layers;  // names by layer number; an empty text for a layer without a name
  std::vector<std::string> tags;
};

}  // namespace engine
