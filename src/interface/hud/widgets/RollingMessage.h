// A bar with one line: a text that is too wide rolls past once, then the bar fades and says that it is done.
#pragma once

#include "engine/ui/Label.h"

namespace interface {

class RollingMessage final : public engine::Component {
 public:
  enum class State : int32_t { BeforeRolling, Rolling, AfterRolling, Closing, Finished };
  // Where a text begins, and how long it rolls.
  struct Way {
    float start = 0;
    float seconds = 0;
    static Way Of(float textWidth, float barWidth, float barCenter, float padding, float speed);
  };

  static void Describe(engine::TypeBuilder<RollingMessage>& type);

  engine::Ref<engine::ui::Widget> alphaSprite;  // fades the whole bar
  engine::Ref<engine::ui::Label> text;
  engine::Ref<engine::ui::Widget> bg;
  float minPadding = 50;  // pixels at either side
  float rollingDelay = 1;
  float closeDelay = 2;
  float closeTime = 1;
  float rollingSpeed = 100;  // pixels a second

  State state() const { return state_; }
  void Play(const std::string& msg, engine::Delegate<void()> onFinished);
  // Tells whoever waits, at once; nothing when nobody does any more.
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
  float start_ = 0;  // where the text begins to roll
  engine::Delegate<void()> onFinished_;
};

}  // namespace interface
