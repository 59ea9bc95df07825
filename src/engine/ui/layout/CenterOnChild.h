// Whenever a finger lets go of the scroll view above, scrolls it until one of this object's children is in
// the middle.
#pragma once

#include "engine/ui/layout/ScrollView.h"

namespace engine::ui {

class CenterOnChild final : public Component {
 public:
  static void Describe(TypeBuilder<CenterOnChild>& type);

  // Called when the child has reached the middle.
  Delegate<void()> onFinished;
  Delegate<void(SceneObject*)> onCenter;  // called as soon as a child is chosen
  SceneObject* GetCenteredObject() const { return centered_.Get(); }

  // Centers the child that is nearest to the middle, counting how far the momentum will still carry it.
  void Recenter();
  void CenterOn(Transform* child);

  void OnEnabled() override;
  void OnStarted() override { Recenter(); }
  void OnDisabled() override;

 private:
  ScrollView* FindView() const { return GetSceneObject().GetComponentInParent<ScrollView>(); }
  Ref<ScrollView> view_;
  Ref<SceneObject> centered_;
};

}  // namespace engine::ui
