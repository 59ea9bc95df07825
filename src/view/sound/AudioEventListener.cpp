/*
 * Keeps one listener active and passes the music along when that changes. Enabling a listener
 * makes it the `instance`, moves the music over from the previous one, and puts that one on the
 * waiting list. Disabling the active one enables the latest waiting listener that can take over.
 * In both cases the music must move before the old source is stopped, or it would stop too.
 */
#include "view/sound/AudioEventListener.h"

#include "engine/World.h"
#include "engine/scene/rendering/Camera.h"
#include "engine/sound/SoundListener.h"
#include "view/sound/SoundManager.h"

namespace battle {

void AudioEventListener::Describe(engine::TypeBuilder<AudioEventListener>& type) {
  type.Base<Component>();
}

void AudioEventListener::OnEnabled() {
  audio_ = &GetSceneObject().GetOrAddComponent<AudioEventSource>();
  // It may have been waiting itself; left in the list, it could later be enabled a second time.
  std::erase(waiting_, engine::Ref(this));
  // Replace `instance` before disabling the old listener: its `OnDisabled` then sees that it isn't
  // active and hands nothing over.
  const engine::Ref<AudioEventListener> before = std::exchange(instance, engine::Ref(this));
  if (before && before != this) {
    if (before->audio()) before->audio()->CopyBgmTo(*audio_);
    waiting_.push_back(before);
    before->SetEnabled(false);
  }
  if (SoundManager::enableAudioMiddleware)
    listener_ = &GetSceneObject().GetOrAddComponent<engine::SoundListener>();
}

void AudioEventListener::OnLateFrame() {
  const engine::Transform* place = followTarget.Get();
  const engine::Camera* const camera = place ? nullptr : engine::Camera::GetMain();
  if (camera && camera->GetTransform().GetChildCount() > 0) place = &camera->GetTransform().GetChild(0);
  // With neither a target nor a child of the main camera, this object stays where it is.
  if (place && place != &GetTransform()) GetTransform().SetPosition(place->GetPosition());
}

void AudioEventListener::OnDisabled() {
  if (listener_) engine::Service<engine::World>().Destroy(*listener_);
  if (instance == this) {
    instance = nullptr;
    // When the game quits, no other listener is woken up.
    if (isPlaying_) HandOver();
  }
  if (audio_) audio_->StopAllInstance(false);
}

void AudioEventListener::HandOver() {
  // An enabled listener sets `instance`, which ends the loop. One that is destroyed or inactive
  // doesn't, so the one before it gets its turn.
  while (!instance && !waiting_.empty()) {
    const engine::Ref<AudioEventListener> next = waiting_.back();
    waiting_.pop_back();
    // Enable the listener that was active before this one. If its object is inactive, it takes over when the
    // object is activated.
    if (next) next->SetEnabled(true);
  }
  if (instance && audio_ && instance->audio()) audio_->CopyBgmTo(*instance->audio());
}

}  // namespace battle
