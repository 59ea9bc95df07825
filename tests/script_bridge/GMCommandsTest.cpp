/*
 * Runs the commands of GMOrderManager and CheatHelper as a script would and looks at what they
 * change in the battle, the scene and the global settings. In a match with others, commands that
 * would change it must leave a message and nothing else. In a match of one's own they take effect,
 * and where both classes offer a switch, the tests check whether they work on the same objects.
 * Much of what is touched is static, so some tests put values back at their end.
 */
#include "battle/actors/Monster.h"
#include "battle/data/MonsterDataManager.h"
#include "engine/Service.h"
#include "engine/scene/SceneTypes.h"
#include "engine/scene/rendering/ParticleSystem.h"
#include "launcher/identity/Const.h"
#include "launcher/identity/GameSettings.h"
#include "lockstep/loop/LockstepManager.h"
#include "script_bridge/gm/CheatHelper.h"
#include "script_bridge/gm/GMOrderManager.h"
#include "tests/VTPackSystem/BundleFixture.h"
#include "tests/battle/RoomArena.h"

namespace script_bridge {
namespace {

using battle::Table;

class GMCommands : public battle::RoomArena {
 protected:
  // Ann gets her own ID stored as that of the self player, which is how commands without a name or
  // ID find her. The types are registered here, before a script speaks of them.
  GMCommands() : ann_(AddPlayer("Ann", battle::V(1, 0, 0), 1)) {
    engine::RegisterSceneTypes();
    engine::Registry::Add<GMOrderManager>();
    engine::Registry::Add<CheatHelper>();
    engine::Registry::Add<battle::LockstepManager>();
    battle::battleValues.selfPlayerID = ann_.playerID();
  }
  void Run(const std::string& script) { lua.DoString(script, "test"); }
  battle::Player& ann_;
};

TEST_F(GMCommands, MatchWithOthersRefusesWhatWouldChangeIt) {
  auto& loop = world.CreateObject("Loop").AddComponent<battle::LockstepManager>();
  // Set before Open. The assertion below ends the test if the match doesn't count as online,
  // because the refusals would then prove nothing.
  battle::battleValues.connectReplicationRoomForDebug = true;
  Open();
  ASSERT_TRUE(loop.IsOnline());
  // Joins the dump of the battle and Ann's three switches into one text, such as a dump followed
  // by "shownsteps". One comparison then covers everything.
  const auto getState = [&] {
    std::string text;
    battle::DesyncDump::WriteBattle(text);
    return text + (ann_.GetSceneObject().IsActiveSelf() ? "shown" : "") + (ann_.IsEnabled() ? "steps" : "") +
           (ann_.aiEnabled() ? "thinks" : "");
  };
  const std::string before = getState();
  for (const std::string command :
       {"GMOrderManager.SpawnMonster(7, 1, 31)", "GMOrderManager.ToggleSelfPlayerAI()",
        "GMOrderManager.ShowSelfPlayer(false)", "GMOrderManager.EnableGameLogic(false)",
        "CheatHelper.EnableGameLogic(false)", "CheatHelper.EnablePlayers(false)"}) {
    // A new capture for each command, so that the refusal of an earlier one can't satisfy the
    // check.
    const engine::LogCapture log;
    Run(command);
    // The text up to the bracket names the command, as in "CheatHelper.EnablePlayers is refused".
    EXPECT_TRUE(log.Contains(command.substr(0, command.find('(')) + " is refused")) << command;
    EXPECT_EQ(getState(), before) << command;
  }
}

TEST_F(GMCommands, OwnMatchObeys) {
  Open();
  // The command toggles, so the result is compared with what was set before rather than with a
  // fixed value.
  const bool thought = ann_.aiEnabled();
  Run("GMOrderManager.ToggleSelfPlayerAI() GMOrderManager.EnableGameLogic(false)");
  EXPECT_NE(ann_.aiEnabled(), thought);
  EXPECT_FALSE(ann_.IsEnabled());
  Run("CheatHelper.EnablePlayers(false)");
  EXPECT_FALSE(ann_.GetSceneObject().IsActiveSelf());
  // One class hid Ann and the other shows her again: both set the same active flag of her object.
  Run("GMOrderManager.ShowSelfPlayer(true)");
  EXPECT_TRUE(ann_.GetSceneObject().IsActiveSelf());
}

TEST_F(GMCommands, SpawnedMonsterStandsNearThePlayerAndCanBeHit) {
  VTPackSystem::BattleBundles bundles(world);
  // The prefab that the monster is built from. Sizes are raw: a radius of 4000 is 0.4 and a height
  // of 10000 is 1.
  bundles.Add(VTPackSystem::ResourceType::Character, "Boar", R"({"name": "Boar", "components": [
    {"type": "Lockstep.Collision.VTTransform"},
    {"type": "Lockstep.Collision.VTColliderProxy",
     "fields": {"allColliderInfos": [{"colType": "Capsule", "radius": 4000, "height": 10000}]}},
    {"type": "SCharacterController"}, {"type": "VTMoveAgentAI"}, {"type": "AIBehaviors"}, {"type": "Monster"}]})");
  using Monsters = battle::MonsterDataManager;
  // The three tables hang together. Monster 7 names the prefab "Boar" and the tag 'A', and the tag
  // leads to its health and its attack.
  Monsters::InitMonsterData(Table("{{monsterID = 7, tag = 'A', prefab = 'Boar'}}"));
  Monsters::InitMonsterDataHP(Table("{{tag = 'A', level1 = 1000}}"));
  Monsters::InitMonsterDataAttack(Table("{{tag = 'A', level1 = 101}}"));

  // There is nothing to fight in yet.
  Run("GMOrderManager.SpawnMonster(7, 1, 31)");
  EXPECT_TRUE(world.FindComponents<battle::Monster>().empty());
  Open();
  Run("GMOrderManager.SpawnMonster(7, 1, 31)");
  const auto monsters = world.FindComponents<battle::Monster>();
  ASSERT_EQ(monsters.size(), 1);
  // Only x and z count for the distance, which should lie between 3 and 5; the bounds leave 0.1 on
  // either side for rounding.
  const auto way = monsters[0]->transform3D()->position() - ann_.transform3D()->position();
  const float distance = std::hypot(way.x.ToFloat(), way.z.ToFloat());
  EXPECT_TRUE(distance > 2.9f && distance < 5.1f) << distance;
  const auto* const body = monsters[0]->GetComponent<battle::VTColliderProxy>();
  // Looking the collider up by its ID must give this very body. A monster that is only in the
  // scene, but not in the collision system, couldn't be hit.
  EXPECT_EQ(collision::VTPhysicsManager::instance->collisionSystem.GetCollider(body->ID()), body);

  // The monster tables are static and would stay filled for later tests.
  Monsters::Clear();
}

TEST_F(GMCommands, RenderersComeBackAsTheyWere) {
  auto& shown = world.CreateObject("Shown").AddComponent<engine::MeshRenderer>();
  auto& hidden = world.CreateObject("Hidden").AddComponent<engine::MeshRenderer>();
  // Hidden before the switch is used, so switching back on must leave this one alone.
  hidden.SetEnabled(false);
  // Switched off twice but on only once. The second call finds everything hidden already and must
  // not forget which renderers the first one hid.
  Run("GMOrderManager.EnableMeshRenderer(false) CheatHelper.EnableMeshRenderer(false)");
  EXPECT_FALSE(shown.IsEnabled());
  // Both classes speak of the same ones.
  Run("CheatHelper.EnableMeshRenderer(true)");
  EXPECT_TRUE(shown.IsEnabled());
  EXPECT_FALSE(hidden.IsEnabled());
  // What the game hides later stays so.
  shown.SetEnabled(false);
  // Nothing is left to bring back by now, so a second switching on changes nothing.
  Run("GMOrderManager.EnableMeshRenderer(true)");
  EXPECT_FALSE(shown.IsEnabled());
}

TEST_F(GMCommands, SwitchesOfTesters) {
  auto& particles = world.CreateObject("Sparks").AddComponent<engine::ParticleSystem>();
  // CheatHelper only clears the setting, and running particles go on. GMOrderManager reaches the
  // particle systems as well, and its switching on restores both.
  Run("CheatHelper.EnableFX(false)");
  EXPECT_FALSE(launcher::GameSettings::playFX);
  EXPECT_TRUE(particles.emission);
  Run("GMOrderManager.EnableFX(false)");
  EXPECT_FALSE(particles.emission);
  Run("GMOrderManager.EnableFX(true)");
  EXPECT_TRUE(launcher::GameSettings::playFX && particles.emission);

  // The command clears this global flag, so its value is kept here and put back below.
  const bool build = launcher::Const::DebugBuild;
  Run("CheatHelper.EnablePerformanceDebug(true)");
  EXPECT_TRUE(launcher::Const::DebugPerformance && !launcher::Const::DebugBuild);
  EXPECT_EQ(engine::Log::Filter(), engine::LogLevel::Error);
  Run("CheatHelper.EnablePerformanceDebug(false)");
  EXPECT_EQ(engine::Log::Filter(), engine::LogLevel::Info);
  launcher::Const::DebugBuild = build;

  const TestFolder folder;
  engine::Folders folders;
  folders.persistentData = folder.path;
  const engine::ServiceStandIn<engine::Folders> foldersIn{folders};
  // The dump must also list objects that are inactive or have been created blank.
  particles.GetSceneObject().SetActive(false);
  world.CreateBlank("Hero template");
  Run("CheatHelper.DumpGameObjects()");
  const std::string dump = engine::ReadFile(folder.path / "logs.txt");
  EXPECT_THAT(dump, testing::StartsWith("total objs length = "));
  EXPECT_THAT(dump, testing::HasSubstr("name = Sparks, type = "));
  EXPECT_THAT(dump, testing::HasSubstr("name = Hero template, type = "));
}

}  // namespace
}  // namespace script_bridge
