/*
 * Turns a click into a direction and starts the target's tweens in it, while a direct call of Play
 * leaves the direction remembered for toggling as it was.
 */
#include "engine/ui/tween/TweenPlayer.h"

namespace engine::ui {

void TweenPlayer::Describe(TypeBuilder<TweenPlayer>& type) {
  using Self = TweenPlayer;
  type.In("Engine.UI").Base<Component>();
  type.Fields<&Self::target, &Self::includeChildren, &Self::playDirection, &Self::resetOnPlay>();
  type.Methods<&Self::OnClick, &Self::Play>();
}

void TweenPlayer::OnClick() {
  if (!IsActiveAndEnabled()) return;
  // `forward_` starts as false, so the first toggling click plays forward.
  forward_ =
      playDirection == Tweener::Direction::Toggle ? !forward_ : playDirection == Tweener::Direction::Forward;
  Play(forward_);
}

void TweenPlayer::Play(bool forward) {
  SceneObject& played = target ? *target : GetSceneObject();
  // Activate the object first, as one that slides in is often inactive until then.
  if (forward) played.SetActive(true);
  for (Tweener* tween :
       includeChildren ? played.GetComponentsInChildren<Tweener>(true) : played.GetComponents<Tweener>()) {
    // Must come before Play, which then starts from the end value when it goes in reverse.
    if (resetOnPlay) tween->ResetToBeginning();
    tween->Play(forward);
  }
}

}  // namespace engine::ui
