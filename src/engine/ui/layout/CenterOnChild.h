// When a finger lets go of the scroll view above this object, scrolls the view until one of the object's
// children is in its middle.
#pragma once

#include "engine/ui/layout/ScrollView.h"

namespace engine::ui {

class CenterOnChild final : public Component {
 public:
  static void Describe(TypeBuilder<CenterOnChild>& type);

  // Called when the chosen child has reached the middle of the scroll view.
  Delegate<void()> onFinished;
  Delegate<void(SceneObject*)> onCenter;  // called as soon as a child is chosen
  SceneObject* GetCenteredObject() const { return centered_.Get(); }

  // Scrolls to the child that is nearest to the middle of the view, counting how far the momentum will still
  // carry the content.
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
