// The mark on the ground that shows where a player's aimed attack would strike. For display only.
#pragma once

#include <optional>

#include "battle/fighters/Player.h"

namespace interface {

class AttackRange {
 public:
  explicit AttackRange(battle::Player& player) : player_(player) {}

  // Turns the mark, and shows it if it was hidden. Hides it while an opponent is in reach of a melee weapon.
  // `axis` is the stick's position. `charge`, from 0 to 1, stretches the mark.
  void LookTo(const battle::LVector3& direction, engine::Vector2 axis, std::optional<float> charge = {});
  void Hide();

 private:
  void Show(engine::Vector2 axis);
  void ShowShape(std::string_view shape);
  void Scale(float width, float length);

  battle::Player& player_;
};

}  // namespace interface
