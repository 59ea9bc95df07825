// Hears the events of clips that its object plays and hands their texts on.
#pragma once

#include "engine/Component.h"

class AnimationEventListener final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AnimationEventListener>& type) {
    type.Name("AnimationEventListener")
        .Base<Component>()
        .Property("onEvent", &AnimationEventListener::onEvent);
    // Clips call them by name.
    type.Method("OnEvent", &AnimationEventListener::OnEvent);
    type.Method("OnAnimationEvent", &AnimationEventListener::OnEvent);
  }
  void OnEvent(std::string event) {
    if (onEvent) onEvent(std::move(event));
  }
  engine::Delegate<void(std::string)> onEvent;
};
