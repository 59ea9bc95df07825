// Battles with bots on the sample's stages, in the real program. They need no network, and run as fast as
// possible.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "app/GameStart.h"
#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "battle/room/Room.h"
#include "core/MessengerEvents.h"
#include "engine/Application.h"
#include "engine/As.h"
#include "engine/Clock.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "launcher/publish/Publish.h"
#include "lockstep/loop/DesyncDump.h"
#include "lockstep/loop/LockstepManager.h"
#include "navigation/NavMeshManager.h"
#include "packer/Packer.h"
#include "tests/app/TestSettings.h"
#include "tests/support/TestFolder.h"

#ifndef __has_feature
// Compilers without this Clang feature test get 0, so NobodyStandsAbout plays all four seeds
// there.
#define __has_feature(name) 0
#endif

namespace app {
namespace {

using battle::LockstepManager;
using testing::IsSupersetOf;

// Play runs the whole program for one battle. Meanwhile the static onTick calls Watch, which
// gathers what it sees in course_, and Play hands that back for the tests to judge.
class BotBattle : public testing::Test {
 protected:
  struct Course {
    std::vector<size_t> ticks;  // a hash of each
    std::set<std::string> states;
    std::set<int32_t> sidesLeft;
    bool anyArmed = false;
    int32_t longestStand = 0;  // ticks
    std::string whoStood;
    int32_t longestStart = 0;  // ticks on the spot at the beginning of a walk
    std::string whoStarted;
    std::vector<std::string> wrongRetreats;  // those that led towards the opponent
    std::set<int32_t> unarmed;               // bots that lived without a weapon after the first second
    int32_t ticksOnHill = 0;                 // sum for all bots
    std::map<int32_t, float> waysToHill;     // from where players and bots begin; sum for each side
    int32_t longestHeal = 0;                 // ticks for which a shadow healed without a pause
  };

  // Packing happens once for the suite; each Play then starts from the same shipped folder.
  static void SetUpTestSuite() {
    folder = std::make_unique<TestFolder>();
    ASSERT_THAT(packer::PackFolder("sample", folder->path / "packed").errors, testing::IsEmpty());
    launcher::ShipWhole(folder->path / "packed", folder->path / "shipped");
  }
  static void TearDownTestSuite() { folder.reset(); }

  // The seed and the battle choose what is played, and a test may add settings of its own. The
  // per-fighter notes are cleared first, because a later battle may use the same network IDs
  // again.
  Course Play(int32_t seed, const std::string& battle = "bots", std::vector<std::string> settings = {}) {
    course_ = {};
    still_.clear();
    walks_.clear();
    settings.insert(settings.end(), {"battle=" + battle, "fps=20", "seed=" + std::to_string(seed),
                                     "data=" + (folder->path / "data").string()});
    const TestSettings launch(settings);
    engine::SteppedClock clock;
    const engine::ServiceStandIn<engine::Clock> fast(clock);
    engine::Application program;
    const engine::ServiceStandIn<engine::Application> own(program);
    LockstepManager::onTick.Add({this, &BotBattle::Watch});
    const core::Callback<> over(this, &BotBattle::NoteWinner);
    core::Messenger::AddListener(MessengerEvents::ON_STAGE_COMPLETE, over);
    program.Run([](engine::World&) { StartGame(folder->path / "shipped"); });
    // onTick is static and outlives this fixture, so a callback left in it would reach a destroyed
    // object in the next test.
    LockstepManager::onTick.Remove({this, &BotBattle::Watch});
    core::Messenger::RemoveListener(MessengerEvents::ON_STAGE_COMPLETE, over);
    return std::exchange(course_, {});
  }

 private:
  void Watch(int32_t frame) {
    std::string text;
    battle::DesyncDump::WriteBattle(text);
    // A hash for each tick is enough to compare two battles tick by tick without keeping their
    // text.
    course_.ticks.push_back(std::hash<std::string>()(text));
    for (const auto& fighter : battle::Battlefield::current->GetFightableCharacters()) {
      if (!fighter || fighter->isDead) continue;
      const std::string state = fighter->GetCurrentStateName();
      course_.states.insert(state);
      // Monsters fight too.
      const auto* const player = engine::As<battle::Player>(fighter.Get());
      course_.anyArmed |= player && player->hasWeapon();
      // Taken in tick 0, before the fighters spread out, and summed by faction so that the sides'
      // starting places can be compared.
      if (player && frame == 0) course_.waysToHill[player->faction()] += GetWayToHill(*player);
      NoteStanding(*fighter, state, frame);
      NoteWalk(*fighter, state, frame);
      if (!player || !player->IsRobot()) continue;
      // At 20 ticks a second this is the time after the first second. One later tick without a
      // weapon is enough to be listed.
      if (frame > 20 && !player->hasWeapon()) course_.unarmed.insert(player->playerID());
      // Adds 1 for each bot in each tick: two bots on the hill for 10 ticks make 20.
      course_.ticksOnHill += IsOnHill(*player);
    }
  }

  // Null without a hill.
  static const battle::VTTransform* FindHill() {
    const engine::SceneObject* const hill =
        battle::Room::current ? battle::Room::current->FindSceneObject("Hill") : nullptr;
    return hill ? hill->GetComponent<battle::VTTransform>() : nullptr;
  }
  static bool IsOnHill(const battle::FightableCharacter& fighter) {
    const auto* const hill = FindHill();
    return hill && (fighter.transform3D()->position() - hill->position()).magnitude() < battle::LFloat::two;
  }
  // Measures the way along the navigation path, not the straight line. Corners at (0, 0), (3, 0)
  // and (3, 4) give 3 + 4 = 7, where the direct distance is 5. Without a hill, or with fewer than
  // two points, it is 0.
  static float GetWayToHill(const battle::FightableCharacter& fighter) {
    const auto* const hill = FindHill();
    if (!hill) return 0;
    const auto path =
        navigation::NavMeshManager::FindPath(fighter.transform3D()->position(), hill->position());
    const std::vector<battle::LVector3>& points = path->getVectors();
    float way = 0;
    for (size_t i = 1; i < points.size(); ++i) way += (points[i] - points[i - 1]).magnitude().ToFloat();
    return way;
  }

  // Whether a fighter beside it may stand in its way, or a hit is still pushing it.
  static bool IsHeldUp(const battle::FightableCharacter& fighter) {
    // The push is recognized by a name in the move agent's dump, so a change to that text would
    // make this check miss it.
    std::string moves;
    fighter.moveAgent()->DumpBuffer(moves);
    if (moves.find("movingTime:") != std::string::npos) return true;
    const auto isBeside = [&](const auto& other) {
      return other && other != &fighter && !other->isDead &&
             (other->transform3D()->position() - fighter.transform3D()->position()).magnitude() <
                 battle::LFloat::FromRaw(12000);
    };
    return std::ranges::any_of(battle::Battlefield::current->GetFightableCharacters(), isBeside);
  }

  // Follows one fighter from tick to tick. A new state ends the old record and begins another with
  // the current place and tick; while the state lasts, the record shows how long it has gone on
  // and whether the fighter has left its first spot.
  void NoteWalk(const battle::FightableCharacter& fighter, const std::string& state, int32_t frame) {
    const auto position = fighter.transform3D()->position();
    Walk& walk = walks_[fighter.networkID()];
    if (state != walk.state) {
      // Must come before the record is overwritten, since it needs the old start and the last
      // place. A retreat that ends in death isn't judged, because Watch skips the dead.
      if (walk.state == "RunAway") NoteRetreat(walk, frame);
      const auto* const opponent = fighter.lockedOpponent();
      // Without an opponent the danger is the fighter's own place. The distance at the start is
      // then 0, and NoteRetreat can't find the retreat wrong.
      walk = {state, position, frame, opponent ? opponent->transform3D()->position() : position};
    }
    walk.last = position;
    if (state == "Heal") course_.longestHeal = std::max(course_.longestHeal, frame - walk.since);
    // A retreat may aim at a place that the bot can't reach, so it doesn't count.
    static const std::set<std::string> kWalks = {"RobotChase", "RobotGetWeapon", "RobotGetFood",
                                                 "RobotGoToHill", "RobotWander"};
    if (!kWalks.contains(state) || walk.hasMoved) return;
    // Once set, this holds until the state changes, so a fighter that was held up for one tick is
    // excused for the rest of that walk.
    walk.hasMoved = position != walk.from || IsHeldUp(fighter);
    // Only a new record is written down. A walk that begins in tick 50 and is still on the spot in
    // tick 53 counts 3.
    if (walk.hasMoved || frame - walk.since <= course_.longestStart) return;
    course_.longestStart = frame - walk.since;
    course_.whoStarted = engine::Format("{0} in {1} at {2}, {3} until tick {4}", fighter.networkID(), state,
                                        position.x.ToFloat(), position.z.ToFloat(), frame);
  }

  struct Walk {
    std::string state;
    battle::LVector3 from;
    int32_t since = 0;
    battle::LVector3 danger{};  // place of the opponent when the state began
    battle::LVector3 last{};    // place in the last tick
    bool hasMoved = false;
  };
  // In a corner a retreat may lead a little nearer.
  void NoteRetreat(const Walk& walk, int32_t frame) {
    const battle::LVector3 to = walk.last;
    // Compares distances to where the opponent stood at the start, with half a unit of tolerance.
    // From a distance of 5, ending at 4.6 is accepted, since 5.1 is at least 5; ending at 4.4
    // gives 4.9 and is noted.
    if ((to - walk.danger).magnitude() + battle::LFloat::half >= (walk.from - walk.danger).magnitude())
      return;
    course_.wrongRetreats.push_back(
        engine::Format("from {0}, {1} to {2}, {3} with an opponent at {4}, {5} until tick {6}",
                       walk.from.x.ToFloat(), walk.from.z.ToFloat(), to.x.ToFloat(), to.z.ToFloat(),
                       walk.danger.x.ToFloat(), walk.danger.z.ToFloat(), frame));
  }

  // Whether any step is free; others may have hemmed it in.
  static bool HasSomewhereToGo(const battle::FightableCharacter& fighter) {
    using battle::LFloat;
    // A place is free if the navigation mesh is close enough and no other living fighter is within
    // one unit. A negative result means that no node was found.
    const auto isFree = [&](const battle::LVector3& place) {
      battle::LVector3 onMesh;
      LFloat distance;
      if (navigation::NavMeshManager::GetClosetNode(place, onMesh, distance) < 0) return false;
      return distance < LFloat::FromRaw(100) &&
             std::ranges::none_of(
                 battle::Battlefield::current->GetFightableCharacters(), [&](const auto& other) {
                   return other && other != &fighter && !other->isDead &&
                          (other->transform3D()->position() - place).magnitude() < LFloat::one;
                 });
    };
    // Tries the eight places around the fighter, half a unit away along x, z or both, and leaves
    // out its own. With a neighbour 0.9 away on the +x side, the step to +x is blocked at 0.4,
    // while the one to -x is 1.4 away from it.
    for (int32_t x = -1; x <= 1; ++x) {
      for (int32_t z = -1; z <= 1; ++z) {
        const battle::LVector3 step(LFloat::half * x, LFloat::zero, LFloat::half * z);
        if (step != battle::LVector3() && isFree(fighter.transform3D()->position() + step)) return true;
      }
    }
    return false;
  }

  // To and fro on one spot is standing too. Whoever fights or suffers has a reason.
  void NoteStanding(const battle::FightableCharacter& fighter, const std::string& state, int32_t frame) {
    const auto* const player = engine::As<battle::Player>(&fighter);
    if (!player || !player->IsRobot()) return;
    Standing& standing = still_[fighter.networkID()];
    const auto position = fighter.transform3D()->position();
    const auto kind = battle::KindOf(fighter.GetCurrentState());
    const bool isBusy = kind == battle::StateKind::Attack || kind == battle::StateKind::GotHit ||
                        kind == battle::StateKind::Dead || state == "RobotBorn" || !HasSomewhereToGo(fighter);
    // The distance is measured from where the stand began, not from the last tick. Pacing inside
    // the radius therefore keeps the count running, while leaving it or being busy starts a new
    // one.
    if (isBusy || (position - standing.position).magnitude() > battle::LFloat::FromRaw(3000)) {
      standing = {position, frame};
    }
    if (frame - standing.since <= course_.longestStand) return;
    course_.longestStand = frame - standing.since;
    course_.whoStood = engine::Format("{0} in {1} at {2}, {3} until tick {4}", fighter.networkID(), state,
                                      position.x.ToFloat(), position.z.ToFloat(), frame);
  }

  // Collects the factions that still have someone alive when the stage completes. A clear win
  // leaves one entry; if everybody is dead, the set stays empty.
  void NoteWinner() {
    for (const auto& fighter : battle::Battlefield::current->GetFightableCharacters()) {
      if (fighter && !fighter->isDead) course_.sidesLeft.insert(fighter->faction());
    }
  }

  struct Standing {
    battle::LVector3 position;
    int32_t since = 0;
  };
  std::map<int32_t, Standing> still_;
  std::map<int32_t, Walk> walks_;
  Course course_;
  // Static because SetUpTestSuite fills it before any fixture exists.
  static inline std::unique_ptr<TestFolder> folder;
};

}  // namespace

TEST_F(BotBattle, OneSideWinsAndLeavesNoTrace) {
  const engine::LogCapture log;
  std::vector<Course> courses;
  std::set<std::string> states;
  for (int32_t seed = 1; seed <= 3; ++seed) {
    const Course& course = courses.emplace_back(Play(seed));
    EXPECT_EQ(course.sidesLeft.size(), 1u) << "seed " << seed;
    // 6000 ticks are five minutes of battle at 20 ticks a second.
    EXPECT_LT(course.ticks.size(), 6000u);
    EXPECT_TRUE(course.anyArmed);
    // One battle needn't show every state, so the states of all seeds are put together before they
    // are checked.
    states.insert(course.states.begin(), course.states.end());
  }
  EXPECT_THAT(states, IsSupersetOf({"Punch", "Attack1", "RunAway", "RobotChase", "RobotGetFood"}));
  // Shows that the seed has an effect. Otherwise the equality below would hold for any two battles
  // and prove little about repeating one.
  EXPECT_NE(courses[0].ticks, courses[1].ticks);
  // What the program played before leaves no trace.
  EXPECT_EQ(Play(1).ticks, courses[0].ticks);
  for (const auto& line : log.Lines()) {
    // The tables of the next program fall on those of the last.
    const bool expected = line.level != engine::LogLevel::Error || line.text.starts_with("Duplicated");
    EXPECT_TRUE(expected) << line.text;
  }
}

// Through doors for one at a time, past a pond, with weapons on its island that nobody can reach.
TEST_F(BotBattle, NobodyStandsAbout) {
  // With sanitizers each battle takes half a minute.
  constexpr int32_t kSeeds = __has_feature(address_sanitizer) ? 1 : 4;
  for (const char* const battle : {"bots", "ruinsbots"}) {
    for (int32_t seed = 1; seed <= kSeeds; ++seed) {
      const Course course = Play(seed, battle);
      // 60 ticks are three seconds. The message names the bot, its state and its place, so that
      // the spot can be found again with the same seed.
      EXPECT_LE(course.longestStand, 60) << battle << ", seed " << seed << ": " << course.whoStood;
      EXPECT_TRUE(course.anyArmed);
    }
  }
}

TEST_F(BotBattle, BotsAreGoodCompanyForAPlayer) {
  for (const char* const battle : {"duel", "ruins"}) {
    std::set<std::string> states;
    int32_t ticksOnHill = 0;
    for (int32_t seed = 1; seed <= 3; ++seed) {
      // Each battle is played with the same three seeds. Limits on behaviour apply to each single
      // battle, while the states and the ticks on the hill are gathered over the three.
      const Course course = Play(seed, battle, {"bots=4", "length=1200"});
      const std::string which = engine::Format("{0}, seed {1}: ", battle, seed);
      EXPECT_GT(course.waysToHill.at(1), 0) << which;
      // The sides' summed ways may differ by at most 3 units, so that neither begins with a clear
      // lead. The check above rules out two zeros, which would also be equal.
      EXPECT_NEAR(course.waysToHill.at(1), course.waysToHill.at(2), 3) << which;
      EXPECT_LE(course.longestStart, 2) << which << course.whoStarted;
      EXPECT_LE(course.longestStand, 60) << which << course.whoStood;
      // A wall behind the bot may turn a retreat.
      EXPECT_THAT(course.wrongRetreats, testing::SizeIs(testing::Le(1))) << which;
      EXPECT_THAT(course.unarmed, testing::IsEmpty()) << which;
      EXPECT_LE(course.longestHeal, 20) << which;
      states.insert(course.states.begin(), course.states.end());
      ticksOnHill += course.ticksOnHill;
    }
    EXPECT_THAT(states, IsSupersetOf({"Whirlwind", "Attack1", "BowShot", "RunAway", "Heal"})) << battle;
    // The sum over three battles and all their bots, so one battle with little time on the hill
    // can be made up for by another.
    EXPECT_GT(ticksOnHill, 900) << battle;
  }
}

}  // namespace app
