/*
 * Starts and stops a named effect as the component's lifecycle calls or a broadcast event match
 * the chosen conditions. Loading may finish after `Stop`, so each `Play` takes a number and the
 * callback compares it with the number at the last `Stop`.
 */
#include "interface/hud/widgets/UIPlayFX.h"

#include "core/Messenger.h"
#include "interface/toolkit/Plane.h"
#include "interface/toolkit/UIUtils.h"

namespace interface {

void UIPlayFX::Describe(engine::TypeBuilder<UIPlayFX>& type) {
  using Self = UIPlayFX;
  type.Base<Component>()
      .Fields<&Self::fxName, &Self::fxDepth, &Self::uiObject, &Self::follow, &Self::eventName,
              &Self::startCondition, &Self::stopCondition>();
  type.Methods<&Self::Play, &Self::Stop, &Self::Check>();
}

void UIPlayFX::OnCreated() {
  if (!uiObject) uiObject = &GetSceneObject();
  if (startCondition == Conditon::OnEvent) Listen(core::Message<>{eventName}, &UIPlayFX::Play);
}

void UIPlayFX::Check(Conditon occasion) {
  if (occasion == startCondition) Play();
  if (occasion == stopCondition) Stop();
}

void UIPlayFX::Play() {
  if (fxName.empty()) return;
  const int32_t number = ++playing_->asked;
  const auto plane = Plane::Through({0, 0, fxDepth}, {0, 0, -1});
  UIUtils::PlayUIFX(fxName, plane, uiObject.Get(), follow,
                    [playing = playing_, number](const battle::PlayedFX& played) {
                      // `Stop` was called while the effect was loading: end the effect at once.
                      if (number <= playing->stopped) return UIUtils::StopUIFX(played);
                      playing->latest = played;
                    });
}

void UIPlayFX::Stop() {
  // Cancels requests that are still loading. After two calls of `Play`, `stopped` becomes 2, so
  // effects 1 and 2 end on arrival, while the next one gets number 3 and plays.
  playing_->stopped = playing_->asked;
  UIUtils::StopUIFX(std::exchange(playing_->latest, {}));
}

}  // namespace interface
