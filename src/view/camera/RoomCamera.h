// Shows how a monster enters the battle. The screen turns dark, this camera replaces the main camera, plays
// an animation that designers have made, and switches back.
#pragma once

#include <deque>
#include <optional>

#include "battle/room/ports/Shows.h"
#include "engine/scene/animation/LegacyAnimation.h"

namespace battle {

class RoomCamera final : public EntranceCamera {
 public:
  static void Describe(engine::TypeBuilder<RoomCamera>& type) {
    type.Base<EntranceCamera>();
    type.Method("Play",
                [](RoomCamera& self, const std::string& animation, engine::Delegate<void()> completed) {
                  self.Play(animation, [completed = std::move(completed)] {
                    if (completed) completed();
                  });
                });
  }

  // Plays the animation of a monster's entrance, after the animations requested before. `completed` is called
  // once, even if the animation can't be played, but not after `End`.
  int32_t Play(const std::string& animation, std::function<void()> completed) override;
  // Behind the dark screen, as if the animation were over.
  void End(int32_t entrance) override;
  void EndAll() override;

  void OnFrame() override;
  void OnDisabled() override;
  // If the room ends during a monster's entrance, this brightens the screen, too.
  void OnDestroyed() override { EndAll(); }

 protected:
  bool IsPlaying() const override { return !entrances_.empty(); }

 private:
  struct Entrance {
    int32_t number;  // 0 once it ends
    std::string animation;
    std::function<void()> completed;
  };
  void Next();
  void Show();
  void Finish();
  void Hide();
  void TakeOver();
  // The animation below this camera that plays the clip of the first entrance. Null if the clip is missing or
  // the animation's object is switched off.
  engine::LegacyAnimation* FindPlayer() const;
  bool CanPlay() const;
  // Darkens the screen until `darkness_` is released, and calls `step` once it is dark. Doesn't call `step`
  // if the first element of `entrances_` has ended meanwhile.
  void Cover(void (RoomCamera::*step)());

  std::deque<Entrance> entrances_;  // monsters' entrances to show; the first one is playing
  // While a monster's entrance is shown, these keep the player's controls, the battle's interface and the
  // main camera off. Empty otherwise.
  std::vector<std::shared_ptr<void>> heldOff_;
  // Time of the playing clip at which the shown entrance ends, in seconds. Empty without a running clip.
  std::optional<double> clipEnd_;
  std::shared_ptr<void> darkness_;  // keeps the screen black until released
  int32_t requested_ = 0;           // number of the last requested entrance
  uint32_t ended_ = 0;              // number of monsters' entrances that have ended
};

}  // namespace battle
