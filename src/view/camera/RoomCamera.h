// Shows a monster's entrance: replaces the main camera behind a black screen, plays a designed clip, and
// switches back.
#pragma once

#include <deque>

#include "battle/room/ports/Shows.h"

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

  // Monsters' entrances are played one after the other. `completed` is called once, even if the entrance
  // can't be shown.
  void Play(const std::string& animation, std::function<void()> completed) override;

  void OnCreated() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  struct Entrance {
    std::string animation;
    std::function<void()> completed;
  };
  void Next();
  void Show();
  void Finish();
  void Hide();
  void TakeOver();
  bool CanPlay() const;
  // Darkens the screen and then runs `step`, if the same entrance is still the first.
  void Cover(void (RoomCamera::*step)());

  std::deque<Entrance> entrances_;  // monsters' entrances to show; the first one is playing
  // These keep the controls, the battle's interface and the main camera off. Empty unless a monster's
  // entrance is on the screen.
  std::vector<std::shared_ptr<void>> heldOff_;
  uint32_t ended_ = 0;  // number of monsters' entrances that have ended
};

}  // namespace battle
