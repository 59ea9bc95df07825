// Scripts that ask in a tick where something is, or put it somewhere. Each device draws objects elsewhere.
#include "battle/actors/CharacterCustomization.h"
#include "battle/room/RoomStatic.h"
#include "collision/SimulatedPose.h"
#include "core/OnlyShown.h"
#include "core/ScriptTypes.h"
#include "engine/GeometryTypes.h"
#include "engine/base/Scoped.h"
#include "engine/scene/SceneTypes.h"
#include "engine/scene/animation/Animator.h"
#include "engine/scene/animation/ClipCurves.h"
#include "engine/scene/animation/LegacyAnimation.h"
#include "engine/scene/rendering/Camera.h"
#include "script_bridge/UtilExForScripts.h"
#include "tests/battle/RoomArena.h"

namespace script_bridge {
namespace {

using battle::V;
using engine::SceneObject;
using engine::Transform;
using engine::Vector3;

// The hero runs: it is simulated at (5, 0, 2) and turned to the right, and still drawn at (1, 0, 0).
class PlacesInTicks : public battle::RoomArena {
 protected:
  // With `begins` false the match is loaded but not begun, so that a test can begin it from a
  // script.
  explicit PlacesInTicks(bool begins = true)
      : hero(AddPlayer("Ann", V(1, 0, 0), 1)), flag(world.CreateBlank("Flag", &stage->GetTransform())) {
    engine::RegisterSceneTypes();
    engine::RegisterGeometry();
    core::RegisterScriptTypes();
    engine::Registry::Add<UtilExForScripts>();
    flag.GetTransform().SetPosition({1, 0, 0});
    loop = &AddLoop();
    Load();
    if (begins) room->Begin();
    hero.transform3D()->position(V(5, 0, 2));
    hero.transform3D()->LookRotation(V(1, 0, 0));
    // Written last, so that the picture is at (1, 0, 0) whatever the two calls above did to it.
    hero.GetTransform().SetPosition({1, 0, 0});
  }
  ~PlacesInTicks() override { world.DestroyNow(loop->GetSceneObject()); }

  // Runs a script that gets the transforms of the hero, the flag and `other`, in a tick or outside.
  std::string Run(const std::string& script, bool inTick, Transform* other = nullptr) {
    const engine::Value arguments[] = {engine::Value::Of(&hero.GetTransform()),
                                       engine::Value::Of(&flag.GetTransform()), engine::Value::Of(other)};
    // The script becomes the body of a function: its `return` gives the answer, and one without
    // `return` is run for its effects alone. Text keeps one decimal, which hides the small errors
    // of fixed-point numbers.
    const auto function = lua.DoString(
                                 "local function Text(v) return ('%.1f %.1f %.1f'):format(v.x, v.y, v.z) end "
                                 "return function(hero, flag, other) " +
                                     script + " end",
                                 "test")
                              .at(0)
                              .To<engine::ScriptFunction>();
    std::string answer;
    const engine::Delegate<void(int32_t)> run = [&](int32_t) {
      answer = function.CallOne(arguments).ToText();
    };
    if (!inTick) {
      run(0);
      return answer;
    }
    // The script listens for one frame only. The delegate holds references to locals of this call,
    // so it must be off the event before the call returns. Without a tick in that frame the answer
    // would stay empty.
    battle::LockstepManager::onTick.Add(run);
    loop->ExecuteOneDefaultFrame();
    battle::LockstepManager::onTick.Remove(run);
    return answer;
  }
  // Asks the simulation itself, in C++, so the answer is the simulated place although no tick is
  // running.
  static Vector3 PlaceOf(const SceneObject& object) {
    return Lockstep::Collision::SimulatedPose(object.GetTransform()).GetFloatPosition();
  }

  battle::Player& hero;
  SceneObject& flag;
  engine::Ref<battle::LockstepManager> loop;
};

}  // namespace

TEST_F(PlacesInTicks, AreTheSimulatedOnesAndOtherwiseTheDrawnOnes) {
  struct Case {
    const char* script;
    const char* inTick;
    const char* outside;
  };
  // In a tick the hero stands at x = 5 and looks along +x, so the flag at x = 1 is behind it.
  // Outside, both are drawn at (1, 0, 0), and an object in the same place is neither in front nor
  // behind.
  const Case cases[] = {
      {"return Text(hero.position)", "5.0 0.0 2.0", "1.0 0.0 0.0"},
      {"return Text(hero.localPosition)", "5.0 0.0 2.0", "1.0 0.0 0.0"},
      {"return Text(hero.forward)", "1.0 0.0 0.0", "0.0 0.0 1.0"},
      {"return ('%.0f'):format(hero.eulerAngles.y)", "90", "0"},
      {"return ('%.0f'):format(hero.rotation.eulerAngles.y)", "90", "0"},
      {"return UtilEx.IsInFrontOf(flag, hero, 0.5)", "False", "False"},
      {"return UtilEx.IsInBackOf(flag, hero, 0.5)", "True", "False"},
  };
  for (const Case& one : cases) {
    EXPECT_EQ(Run(one.script, true), one.inTick) << one.script;
    EXPECT_EQ(Run(one.script, false), one.outside) << one.script;
  }
}

// A place set in a tick reaches the picture at once. The hero looks from (7, 0, 3) to (7, 0, 9), a
// difference of (0, 0, 6), hence the forward (0, 0, 1).
TEST_F(PlacesInTicks, AreSetInTheSimulationAndDrawnThere) {
  Run("hero.position = Engine.Vector3(7, 0, 3) hero:LookAt(Engine.Vector3(7, 0, 9))", true);
  EXPECT_EQ(hero.transform3D()->position(), V(7, 0, 3));
  EXPECT_EQ(hero.transform3D()->forward(), V(0, 0, 1));
  EXPECT_EQ(hero.GetTransform().GetPosition(), Vector3(7, 0, 3));
}

// Fixed-point numbers round each turn.
TEST_F(PlacesInTicks, OfAPartThatTurnsInEachTickStayOnWhatCarriesIt) {
  SceneObject& turret = world.CreateObject("Turret", &hero.GetTransform());
  turret.GetTransform().SetLocalPosition({0, 2, -5});
  turret.AddComponent<Lockstep::Collision::VTTransform>();
  // All 1200 turns happen in one tick and end at 8400 degrees, more than 23 full turns. If each
  // turn moved the turret by its rounding error, the errors would add up; it must end less than
  // 0.1 from this place.
  const Vector3 place = PlaceOf(turret);
  Run("for i = 1, 1200 do other.eulerAngles = Engine.Vector3(0, 7 * i, 0) end", true, &turret.GetTransform());
  EXPECT_LT(engine::Distance(PlaceOf(turret), place), 0.1f);
}

TEST_F(PlacesInTicks, ADroppedFlagLiesWhereItsCarrierStood) {
  for (const char* const drop :
       {"flag:SetParent(other)", "flag.parent = nil", "RoomStatic.AttachToScene(flag.gameObject, '')"}) {
    hero.transform3D()->position(V(5, 0, 2));
    hero.GetTransform().SetPosition({1, 0, 0});
    Run("flag:SetParent(hero) flag.localPosition = Engine.Vector3(0, 0, 0)", true);
    // An animation that this device alone shows.
    flag.GetTransform().SetLocalPosition({0, 4, 0});
    hero.transform3D()->position(V(9, 0, 2));
    // The flag follows its carrier in the simulation and lacks the height of 4 that is only drawn.
    EXPECT_EQ(PlaceOf(flag), Vector3(9, 0, 2)) << drop;
    Run(drop, true, &stage->GetTransform());
    // Moving the old carrier shows that the flag has let go. The picture is at (9, 0, 2) too, so
    // the drop has also undone the drawn height of 4.
    hero.transform3D()->position(V(20, 0, 2));
    EXPECT_EQ(PlaceOf(flag), Vector3(9, 0, 2)) << drop;
    EXPECT_EQ(flag.GetTransform().GetPosition(), Vector3(9, 0, 2)) << drop;
  }
}

TEST_F(PlacesInTicks, OfAHandAreWhereItWasBeforeAnimationsMovedIt) {
  SceneObject& hand = world.CreateObject("Hand", &hero.GetTransform());
  hand.GetTransform().SetLocalPosition({0, 1, 0});
  engine::ClipCurves curves;
  auto& track = curves.tracks.emplace_back();
  track.path = "Hand";
  track.position = {{0}, {{0, 3, 0}}};
  engine::AnimationClip swing;
  swing.name = "Swing";
  swing.length = 1;
  swing.SetCurves(curves);
  auto& animation = hero.GetSceneObject().AddComponent<engine::LegacyAnimation>();
  animation.AddClip(swing, swing.name);
  animation.Play(swing.name);
  const engine::Scoped<int32_t> views(engine::Animator::viewerCount, 1);
  world.Frame(0.1f);
  // Without this the last check could pass just because the animation had not moved the hand.
  ASSERT_EQ(hand.GetTransform().GetLocalPosition(), Vector3(0, 3, 0));
  // The hero's simulated (5, 0, 2) plus the offset (0, 1, 0) from before the animation. The hero's
  // turn about the vertical axis leaves that offset as it is.
  EXPECT_EQ(Run("return Text(other.position)", true, &hand.GetTransform()), "5.0 1.0 2.0");
}

TEST_F(PlacesInTicks, AnEffectSitsOnARunningHeroWhicheverIsSetFirst) {
  // Neither order may mix a simulated place with a drawn one: an effect at (5, 0, 2) under a hero
  // drawn at (1, 0, 0) would sit at the offset (4, 0, 2) instead of zero.
  for (const char* const script : {"other.position = hero.position other:SetParent(hero)",
                                   "other:SetParent(hero) other.position = hero.position"}) {
    SceneObject& effect = world.CreateObject("Effect");
    Run(script, true, &effect.GetTransform());
    EXPECT_EQ(effect.GetTransform().GetParent(), &hero.GetTransform());
    EXPECT_EQ(effect.GetTransform().GetLocalPosition(), Vector3()) << script;
  }
}

TEST_F(PlacesInTicks, OfCamerasAndAvatarsAreTheDrawnOnes) {
  SceneObject& camera = world.CreateObject("Camera", &stage->GetTransform());
  camera.AddComponent<engine::Camera>();
  SceneObject& avatar = world.CreateBlank("Avatar");
  // Marks the avatar as drawn only, which outweighs the simulated transform added next.
  avatar.AddComponent<core::OnlyShown>();
  avatar.AddComponent<Lockstep::Collision::VTTransform>();
  world.Place(avatar, &flag.GetTransform());
  for (SceneObject* const shown : {&camera, &avatar}) {
    shown->GetTransform().SetPosition({3, 4, 5});
    EXPECT_EQ(Run("return Text(other.position)", true, &shown->GetTransform()), "3.0 4.0 5.0");
    Run("other.position = Engine.Vector3(6, 4, 5)", true, &shown->GetTransform());
    EXPECT_EQ(shown->GetTransform().GetPosition(), Vector3(6, 4, 5));
  }
}

TEST_F(PlacesInTicks, OfARiderIsThatOfItsMountWhereverItsSeatMoves) {
  battle::Player& rider = AddPlayer("Ben", V(30, 0, 0), 2);
  auto& model = hero.GetSceneObject().AddComponent<battle::CharacterCustomization>();
  model.playerOfMountRoot = &world.CreateObject("Saddle", &hero.GetTransform()).GetTransform();
  hero.isMount = true;
  ASSERT_TRUE(model.SetPlayerPosInMount(rider.GetSceneObject()));
  model.playerOfMountRoot->SetLocalPosition({0, 2, 1});
  // The hero's own place, without the seat's offset (0, 2, 1).
  EXPECT_EQ(Run("return Text(other.position)", true, &rider.GetTransform()), "5.0 0.0 2.0");
  Run("RoomStatic.AttachToScene(other.gameObject, '')", true, &rider.GetTransform());
  // After getting off, the rider's own transform holds the mount's place and not the (30, 0, 0) it
  // started from.
  EXPECT_EQ(rider.transform3D()->position(), V(5, 0, 2));
}

// All devices run the script call that begins the match. What scripts do between this call and the first tick
// may fall into the same frame on some devices, and into later ones on others.
class PlacesAtTheBeginning : public PlacesInTicks {
 protected:
  PlacesAtTheBeginning() : PlacesInTicks(false) {}
};

TEST_F(PlacesAtTheBeginning, FollowTheScriptThatBeginsTheMatch) {
  // The place is set in the same call that begins the match, so it counts for the simulation.
  Run("RoomStatic.Begin() flag.position = Engine.Vector3(3, 0, 4)", false);
  ASSERT_TRUE(battle::Room::IsOnline());
  // A later call outside of ticks changes only the picture, so the tick still finds (3, 0, 4).
  Run("flag.position = Engine.Vector3(8, 0, 4)", false);
  EXPECT_EQ(Run("return Text(flag.position)", true), "3.0 0.0 4.0");
}

TEST_F(PlacesAtTheBeginning, OfAFlagThatAHeroGetsDoNotFollowItsPicture) {
  // The height 2 belongs to the call that begins the match, the height 3 to a later one. The tick
  // therefore finds (5, 0, 2) + (0, 2, 0).
  Run("RoomStatic.Begin() flag:SetParent(hero, false) flag.localPosition = Engine.Vector3(0, 2, 0)", false);
  Run("flag.localPosition = Engine.Vector3(0, 3, 0)", false);
  EXPECT_EQ(Run("return Text(flag.position)", true), "5.0 2.0 2.0");
}

// While a match loads, and with a player who is alone, scripts change the stage outside of ticks, too.
TEST_F(PlacesInTicks, FollowChangesOfTheParentOutsideOfTicks) {
  loop->isLocalPlaying = true;
  for (Transform* const parent : {&stage->GetTransform(), &world.CreateObject("Hill").GetTransform()}) {
    Run("flag:SetParent(hero, false) flag.localPosition = Engine.Vector3(0, 0, 0)", false);
    hero.GetTransform().SetPosition({9, 0, 2});
    // Here a new parent set outside of ticks counts for the simulation: the flag is let go where
    // it is drawn, at (9, 0, 2), not at the hero's simulated (5, 0, 2).
    Run("flag:SetParent(other)", false, parent);
    // An animation that this device alone shows.
    flag.GetTransform().SetLocalPosition({0, 4, 0});
    EXPECT_EQ(Run("return Text(flag.position)", true), "9.0 0.0 2.0");
  }
}

}  // namespace script_bridge
