// A reference to a component by one of its other base classes, such as an interface. Null once the component
// is destroyed.
#pragma once

#include "engine/Component.h"

namespace battle {

template <class Part>
class PartRef {
 public:
  PartRef() = default;
  template <class T>
  requires(std::is_base_of_v<engine::Component, T>&& std::is_base_of_v<Part, T>) explicit PartRef(T& both)
      : component_(&both), part_(&both) {}

  Part* Get() const { return component_ ? part_ : nullptr; }
  explicit operator bool() const { return Get() != nullptr; }
  bool operator==(const PartRef& other) const { return Get() == other.Get(); }

 private:
  engine::Ref<engine::Component> component_;
  Part* part_ = nullptr;  // the same object as `component_`; valid while it exists
};

}  // namespace battle
