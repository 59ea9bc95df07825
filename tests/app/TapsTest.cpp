#include "app/Taps.h"

#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/Types.h"
#include "battle/fighters/ports/Battlefield.h"
#include "tests/lockstep/TestBattle.h"

namespace app {
namespace {

using battle::BattleKeyState;
using battle::BattleKeyType;
using battle::Player;

class TapsTest : public battle::LockstepTest {
 protected:
  struct OnePlayer final : battle::Battlefield {
    explicit OnePlayer(Player& player) : player(player) { battle::Battlefield::current = this; }
    ~OnePlayer() override { battle::Battlefield::current = nullptr; }
    Player* GetPlayer(int32_t) const override { return &player; }
    Player& player;
  };
  struct Standing final : battle::CharacterBaseState {
    static void Describe(engine::TypeBuilder<Standing>& type) {
      type.Name("Test.Standing").Base<CharacterBaseState>();
    }
    battle::StateKind GetKind() const override { return battle::StateKind::Idle; }
  };

  // Returns whether a tap can be counted after half a second with the attack key in this state.
  bool CanCount(BattleKeyState attack) {
    player.GetInputManager().SetBattleKey(BattleKeyType::Attack, attack);
    Taps::Begin("strike");
    Pass(500);
    return Taps::Begin("strike");
  }

  struct WithTypes {
    WithTypes() {
      battle::RegisterFighterTypes();
      engine::Registry::Add<Standing>();
    }
  } types;
  Player& player = world.CreateBlank("player").AddComponent<Player>();
  OnePlayer one{player};
};

// Its strike would count for the next tap. Mounts strike on as long as the key is held.
TEST_F(TapsTest, CountsNoTapWhileTheLastOneWaitsToStrikeOrThePlayerRides) {
  engine::SceneObject& object = player.GetSceneObject();
  auto& machine = object.AddComponent<battle::AIBehaviors>();
  machine.initialState = &object.AddComponent<Standing>();
  machine.states = {machine.initialState};
  world.Place(object);
  machine.ChangeActiveState(machine.initialState.Get(), nullptr);
  EXPECT_FALSE(CanCount(BattleKeyState::KeyUp));
  EXPECT_TRUE(CanCount(BattleKeyState::KeyNone));
  player.isMount = true;
  EXPECT_FALSE(CanCount(BattleKeyState::KeyNone));
}

}  // namespace
}  // namespace app
