/*
 * Registers the layer and tag lists as fields and passes the layer names on to Layers.
 */
#include "engine/ProjectSettings.h"

#include "engine/Layers.h"

namespace engine {

void ProjectSettings::Describe(TypeBuilder<ProjectSettings>& type) {
  type.In("Engine").Base<Object>();
  type.Fields<&ProjectSettings::layers, &ProjectSettings::tags>();
}

void ProjectSettings::Apply() const {
  // Checked first, so too long a list changes no names.
  if (layers.size() > Layers::kCount)
    throw std::runtime_error(Format("There are {0} layers, more than {1}", layers.size(), Layers::kCount));
  Layers::SetNames(layers);
}

}  // namespace engine
