/*
 * Switches all targets together and skips empty references.
 */
#include "core/VisibilitySynchronizer.h"

namespace core {

void VisibilitySynchronizer::Describe(engine::TypeBuilder<VisibilitySynchronizer>& type) {
  type.Base<engine::Component>();
  type.Fields<&VisibilitySynchronizer::targets>();
}

void VisibilitySynchronizer::Switch(bool active) {
  // Loops over a copy, as activating a target may run code that changes the list.
  const auto all = targets;
  for (const auto& target : all) {
    if (target) target->SetActive(active);
  }
}

}  // namespace core
