// Finds names in templates and scenes that lead nowhere: those of states, status effects and sounds.
#pragma once

#include "packer/check/Content.h"

namespace authoring {

// The names of all components of the type T in the content, such as states.
template <class T>
std::vector<std::string> NamesOfAll(const packer::Content& content) {
  std::vector<std::string> names;
  content.ForEachObject([&](const engine::SceneObject& root) {
    for (const T* const part : root.GetComponentsInChildren<T>(true)) names.push_back(part->name);
  });
  return names;
}

void CheckNames(packer::Content& content);

}  // namespace authoring
