// Shows as many copies of a template control as are asked for in one pass, and keeps the others hidden for
// later.
#pragma once

#include "engine/SceneObject.h"

namespace interface {

class UIDynamicContainer {
 public:
  using CtrlGetter = std::function<engine::Transform*()>;

  // The template is hidden. Without one the container shows nothing.
  explicit UIDynamicContainer(engine::Transform* control);

  int32_t count() const { return size_; }
  // `action` calls the getter once for each control that it fills, in their order. They are laid out again
  // when their number changed, or always.
  void Update(const std::function<void(const CtrlGetter&)>& action, bool alwaysReposition);
  void Reposition();
  engine::Transform* NextControl();
  void Clear();

 private:
  void Hide(int32_t from, int32_t to);

  engine::Ref<engine::Transform> root_;
  engine::Ref<engine::Transform> template_;
  std::vector<engine::Ref<engine::Transform>> controls_;
  int32_t size_ = 0;
};

}  // namespace interface
