// The example of docs/riding.md, made as its steps say.
#include <gtest/gtest.h>

#include <cstdlib>
#include <sstream>

#include "battle/fighters/FightableCharacter.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/Weapon.h"
#include "battle/fighters/ports/Battlefield.h"
#include "tests/app/SampleProgram.h"

namespace app {
namespace {

// The commands of the page, for the folder `target` in place of "riders". Leaves out the last one, which
// plays.
std::string ReadSteps(const std::string& target) {
  std::istringstream page(engine::ReadFile("docs/riding.md"));
  std::string steps, line;
  while (std::getline(page, line)) {
    // Eight leading spaces mark a command on the page; all other lines are prose.
    if (!line.starts_with("        ") || line.find("./play") != line.npos) continue;
    // Goes on behind the inserted text. A target that itself contains "riders" would otherwise be
    // replaced again and again without end.
    for (size_t at = line.find("riders"); at != line.npos; at = line.find("riders", at + target.size()))
      line.replace(at, 6, target);
    steps += line + '\n';
  }
  return steps;
}

TEST(RidingTest, RidersKeepTheirHealthPowerAndWeapons) {
  const SampleProgram program;
  std::filesystem::remove_all(program.GetSource());
  // Wolves of the players' side don't bite.
  const std::string folder = program.GetSource().string();
  engine::WriteFile(
      program.folder.path / "steps.sh",
      ReadSteps(folder) + "sed -i 's/\"faction\": 9/\"faction\": 1/' " + folder + "/config/commands.json\n");
  // With -e and -u the script stops at the first failing command or unset variable, so a broken
  // step ends the test here.
  ASSERT_EQ(std::system(("bash -eu " + (program.folder.path / "steps.sh").string()).c_str()), 0);

  const auto describe = [](const battle::Player& player) {
    return engine::Format("{0} HP, {1} SP, weapon {2}, {3} rounds", player.curHP(), player.curSP(),
                          player.weapon ? player.weapon->weaponID : 0,
                          player.weapon ? player.weapon->ammo : 0);
  };
  std::string before, after;
  bool rides = false, strikes = false;
  // Until the ride starts, each call sets health and power again, so before holds the last state
  // ahead of it. After the ride, the first call fills after, before a fight can change much.
  program.Run({"length=600"}, 900, [&] {
    battle::Player* const self = battle::Battlefield::current->GetSelfPlayer();
    if (!self) return;
    if (self->isMount) {
      rides = true;
    } else if (!rides) {
      self->curHP(123);
      // ChangeSP takes a difference: from 30 it adds 15 to reach 45.
      self->ChangeSP(45 - self->curSP(), battle::ChangeStatus::None);
      before = describe(*self);
    } else {
      if (after.empty()) after = describe(*self);
      strikes = strikes || self->GetCurrentStateName() == "Attack1";
    }
  });
  EXPECT_TRUE(rides);
  // Also fails if the ride never ends, since after then stays empty.
  EXPECT_EQ(after, before);
  EXPECT_TRUE(strikes) << "with the weapon, once the ride is over";
}

}  // namespace
}  // namespace app
