// Shows a monster's entrance: behind a black screen this camera takes the main one's place, moves by a clip
// that designers made, and gives the place back.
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

  // One after another. `completed` is called once in any case.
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
  bool CanPlay() const;
  // For when the screen is black, if this entrance is still the first one then.
  void Cover(void (RoomCamera::*step)());
  // The controls, the interface and the main camera.
  static void GiveBack(bool back);

  std::deque<Entrance> entrances_;  // the first one plays
  bool shows_ = false;
  uint32_t ended_ = 0;  // entrances so far
};

}  // namespace battle
