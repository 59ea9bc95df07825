/*
 * Runs one message through a chain of timed states: wait, roll, wait, fade, finished. `Play`
 * measures the text and restarts the chain, `OnFrame` counts `remainTime_` down, and `NextState`
 * loads it with the duration of the next state. A text that fits passes the rolling state with a
 * duration of 0.
 */
#include "interface/hud/widgets/RollingMessage.h"

#include <algorithm>

#include "engine/World.h"
#include "engine/base/Log.h"

namespace interface {

void RollingMessage::Describe(engine::TypeBuilder<RollingMessage>& type) {
  using Self = RollingMessage;
  type.Base<Component>()
      .Fields<&Self::alphaSprite, &Self::text, &Self::bg, &Self::minPadding, &Self::rollingDelay,
              &Self::closeDelay, &Self::closeTime, &Self::rollingSpeed>();
  type.Methods<&Self::Play, &Self::OnFinished, &Self::SetAlpha>();
}

void RollingMessage::OnCreated() {
  const std::string& name = GetSceneObject().GetName();
  if (!text) engine::Log::Error("Text is not set for RollingMessage of {0}", name);
  if (!bg) engine::Log::Error("Bg is not set for RollingMessage of {0}", name);
}

void RollingMessage::SetAlpha(float alpha) {
  if (alphaSprite) alphaSprite->SetAlpha(alpha);
}

RollingMessage::Way RollingMessage::Way::Of(float textWidth, float barWidth, float barCenter, float padding,
                                            float speed) {
  // A text that fits with its padding gets the default way, position 0 and no rolling. Otherwise
  // it starts with its left edge at the padding and rolls until its right edge reaches the padding
  // on the other side. With text 500, bar 400 around 0, padding 50 and speed 100, it starts at
  // 100, has 200 pixels to go and takes 2 seconds.
  if (2 * padding + textWidth <= barWidth) return {};
  const float start = barCenter - barWidth / 2 + padding + textWidth / 2;
  const float beyond = start + textWidth / 2 - (barCenter + barWidth / 2 - padding);
  return {start, speed > 0 ? beyond / speed : 0};
}

void RollingMessage::Play(const std::string& msg, engine::Delegate<void()> onFinished) {
  // A callback still waiting from an earlier message is replaced without being called.
  onFinished_ = std::move(onFinished);
  state_ = State::BeforeRolling;
  remainTime_ = rollingDelay;
  rollingTime_ = 0;
  SetAlpha(1);
  // Without a text the states still run, so the callback is still called.
  if (!text) return;
  text->SetText(msg);
  if (!bg) return text->GetTransform().SetLocalPosition({});
  text->UpdateAnchors();
  const auto way = Way::Of(static_cast<float>(text->GetWidth()), static_cast<float>(bg->GetWidth()),
                           bg->GetTransform().GetLocalPosition().x, minPadding, rollingSpeed);
  text->GetTransform().SetLocalPosition({way.start, 0, 0});
  start_ = way.start;
  rollingTime_ = way.seconds;
}

void RollingMessage::OnFrame() {
  if (state_ == State::Finished) return;
  remainTime_ -= engine::Service<engine::World>().GetTime().delta;
  // Roll before changing the state, while `remainTime_` still holds the rest of the rolling time.
  // `Roll` treats a negative rest as 0, so the last step lands exactly on the end position.
  if (state_ == State::Rolling) Roll();
  if (remainTime_ <= 0) NextState();
  // Checks the state again, since `NextState` may have just begun or ended the fade. A `closeTime`
  // of 0 skips the division.
  if (state_ == State::Closing && closeTime > 0) SetAlpha(remainTime_ / closeTime);
}

// Moves the text in proportion to the time that has passed. `rollingTime_` is 0 for a text that fits into the
// bar.
void RollingMessage::Roll() const {
  if (!text || rollingTime_ <= 0) return;
  const float passed = rollingTime_ - std::max(remainTime_, 0.0f);
  text->GetTransform().SetLocalPosition({start_ - rollingSpeed * passed, 0, 0});
}

void RollingMessage::NextState() {
  switch (state_) {
    case State::BeforeRolling:
      state_ = State::Rolling;
      remainTime_ = rollingTime_;
      break;
    case State::Rolling:
      state_ = State::AfterRolling;
      remainTime_ = closeDelay;
      break;
    case State::AfterRolling:
      state_ = State::Closing;
      remainTime_ = closeTime;
      break;
    default:
      state_ = State::Finished;
      SetAlpha(0);
      // Call `OnFinished` last, as the callback may play the next message.
      OnFinished();
  }
}

void RollingMessage::OnFinished() {
  // Empty the member before the call, so that a callback passed to `Play` from within this one
  // isn't lost.
  const auto finished = std::exchange(onFinished_, {});
  if (finished) finished();
}

}  // namespace interface
