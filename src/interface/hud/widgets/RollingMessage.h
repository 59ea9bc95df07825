// A bar that shows one message. A text that is too wide for the bar rolls past once. Then the bar fades and
// calls a callback.
#pragma once

#include "engine/ui/Label.h"

namespace interface {

class RollingMessage final : public engine::Component {
 public:
  enum class State : int32_t { BeforeRolling, Rolling, AfterRolling, Closing, Finished };
  // Where a text begins to roll, and for how long.
  struct Way {
    float start = 0;
    float seconds = 0;
    static Way Of(float textWidth, float barWidth, float barCenter, float padding, float speed);
  };

  static void Describe(engine::TypeBuilder<RollingMessage>& type);

  engine::Ref<engine::ui::Widget> alphaSprite;  // the bar's widget: its opacity applies to the whole bar
  engine::Ref<engine::ui::Label> text;
  engine::Ref<engine::ui::Widget> bg;
  float minPadding = 50;  // free pixels at either side of the text
  float rollingDelay = 1;
  float closeDelay = 2;
  float closeTime = 1;
  float rollingSpeed = 100;  // pixels per second

  State state() const { return state_; }
  void Play(const std::string& msg, engine::Delegate<void()> onFinished);
  // Calls the callback passed to `Play`. Does nothing if it is null or was called already.
  void OnFinished();
  void SetAlpha(float alpha);

  void OnCreated() override;
  void OnFrame() override;

 private:
  void NextState();
  void Roll() const;

  State state_ = State::BeforeRolling;
  float remainTime_ = 0;
  float rollingTime_ = 0;
  float start_ = 0;  // position at which the text begins to roll
  engine::Delegate<void()> onFinished_;
};

}  // namespace interface
