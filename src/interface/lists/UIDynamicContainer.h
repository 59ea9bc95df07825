// Shows as many copies of a template control as the caller needs. Hides surplus copies and uses them again
// later.
#pragma once

#include "engine/SceneObject.h"

namespace interface {

class UIDynamicContainer {
 public:
  using CtrlGetter = std::function<engine::Transform*()>;

  // Hides the template. With a null template the container stays empty.
  explicit UIDynamicContainer(engine::Transform* control);

  int32_t count() const { return size_; }
  // Calls `action`, which gets a function that returns the next control: `action` calls it once for each
  // control it needs. The controls are arranged again if their number has changed, or if `alwaysReposition`
  // is set.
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
