// Pages that are built with the functions of `UILuaHelper`, as scripts do.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "battle/fighters/Types.h"
#include "collision/TickPoses.h"
#include "collision/VTTransform.h"
#include "engine/Folders.h"
#include "engine/ScriptTypes.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Scoped.h"
#include "engine/lua/LuaState.h"
#include "engine/scene/animation/Animator.h"
#include "engine/scene/rendering/Graphics.h"
#include "engine/scene/rendering/ParticleSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/layout/ScrollView.h"
#include "engine/ui/layout/Table.h"
#include "engine/ui/tween/Tweens.h"
#include "interface/Types.h"
#include "interface/scripts/UILuaHelper.h"
#include "interface/settings/UIGlobalSettings.h"
#include "launcher/lobby/AnimationEventListener.h"
#include "tests/engine/ui/Page.h"
#include "tests/support/TestFolder.h"
#include "view/Types.h"
#include "view/camera/GameMainCamera.h"

namespace interface {
namespace {

using engine::SceneObject;
using engine::Transform;
using engine::Value;

// Gives each test a page and a Lua state of its own. C++ objects go in as globals through `Give`,
// chunks run through `Run`, and script callbacks leave their words with `tell`, to be read through
// `Told`.
class UILuaHelperTest : public testing::Test, protected engine::ui::Page {
 protected:
  UILuaHelperTest() {
    engine::RegisterScriptTypes();
    battle::RegisterFighterTypes();
    battle::RegisterViewTypes();
    RegisterTypes();
    engine::Registry::Add<launcher::AnimationEventListener>();
    // The Lua state is made only now, when all the types that the scripts name have been
    // registered.
    state.emplace();
    // `tell` joins its arguments with spaces into one entry of `told`. `table.concat` takes only
    // strings and numbers, which is why callers wrap booleans in `tostring`.
    Run("UI, told = UILuaHelper, {}  function tell(...) told[#told + 1] = table.concat({...}, ' ') end "
        "function give(name, value) _G[name] = value end");
  }
  // Only the first result counts, and "nil" stands both for a nil and for no result at all. A
  // boolean result reads "True" here, while Lua's own `tostring` writes "true".
  std::string Run(const std::string& chunk) {
    const std::vector<Value> results = state->DoString(chunk, "=test");
    return results.empty() || results[0].IsNone() ? "nil" : results[0].ToText();
  }
  // Empties the list as it reads it, so each call tells only what has happened since the last one.
  std::string Told() { return Run("local all = table.concat(told, ', ') told = {} return all"); }
  template <class T>
  void Give(const char* name, T& object) {
    // The script gets a pointer, so it works on the test's own object, which must live as long as
    // scripts use the global.
    const Value arguments[] = {Value::Of(name), Value::Of(&object)};
    state->FindFunction("give")(arguments);
  }
  SceneObject& Blank(const char* name, SceneObject* parent = nullptr) {
    return world.CreateBlank(name, parent ? &parent->GetTransform() : nullptr);
  }
  // Optional, so that the constructor's body can register types first; a plain member would be
  // built before that body runs.
  std::optional<engine::LuaState> state;
  // Catches log messages, for tests that expect a complaint and not an exception.
  engine::LogCapture log;
};

TEST_F(UILuaHelperTest, NothingToWorkOnIsNoFault) {
  // Every member, with nothing but what stands for nothing.
  const char* const members[] = {"GetParticleLifeTime",
                                 "PlayAnimation",
                                 "PlayDefaultAnimation",
                                 "EnableAnimators",
                                 "SetAnimationSpeed",
                                 "AddAnimationEvent",
                                 "ListenAnimationEventOnce",
                                 "OnSliderValueChanged",
                                 "OnTweenFinished",
                                 "ListenFinishOfTweener",
                                 "OnScrollViewDragFinished",
                                 "OnInputSubmit",
                                 "VoidDelegate",
                                 "BoolDelegate",
                                 "FloatDelegate",
                                 "VectorDelegate",
                                 "ObjectDelegate",
                                 "KeyCodeDelegate",
                                 "GetLabelUrl",
                                 "GetBounds",
                                 "Reposition",
                                 "RepositionImmediately",
                                 "FullAnchorToOwnerPanel",
                                 "SetAnchor",
                                 "SetPanelClipHeight",
                                 "GetParentScrollView",
                                 "GetMaxDepthInChildren",
                                 "EnsureVisibleInScrollView",
                                 "MoveObjectAsLastChild",
                                 "MoveFirstActiveChildToEnd",
                                 "GetChildrenByNamePrefix",
                                 "AttachExtraInfo",
                                 "GetExtraInfo",
                                 "AddButtonSoundSafe",
                                 "AddTabComponentSafe",
                                 "SetGray",
                                 "SetGraySingle",
                                 "SetSpriteGray",
                                 "ToggleMaterialSwitcher",
                                 "SetAsBlackEquip",
                                 "AddFunctionLock",
                                 "EnableReminder",
                                 "PlayUIFX",
                                 "StopUIFX",
                                 "AddHUDChild",
                                 "SetCharacterTexture",
                                 "SetShaderTexture",
                                 "GetUIObjectLocalPosition",
                                 "SyncTransform",
                                 "SyncLayer",
                                 "AttachToParent",
                                 "DisableFollower",
                                 "GetUICameraTransform",
                                 "CreateRenderTexture",
                                 "ReleaseRenderTexture",
                                 "BuildScreenShotImageBytes",
                                 "BuildScreenShotImagePath",
                                 "PickPlayer",
                                 "IsGUIVisible",
                                 "GetBatteryLevel",
                                 "GenerateGuid",
                                 "GetCreatureTipUIRoot",
                                 "RestartSimpleTimer",
                                 "PlayRollingMessage",
                                 "ResetAllProfilers",
                                 "DumpProfilersAndReset"};
  // Lua hands over missing arguments as nil, so each function here meets no object, no callback
  // and no number at once. The name in the message tells which one threw.
  for (const std::string member : members) EXPECT_NO_THROW(Run("UI." + member + "()")) << member;
  // Called apart from the rest because its third argument is a real vector, while the two objects
  // before it are nil.
  EXPECT_NO_THROW(Run("UI.AddFollower(nil, nil, Engine.Vector3(0, 0, 0))"));
  EXPECT_EQ(Run("return UI.FunctionLockName"), "FunctionLock");
  EXPECT_EQ(Run("return UI.SaveScreenShotFile"), "nil") << "the program's own";
  EXPECT_EQ(Run("return UI.GetBatteryLevel()"), "0");
  // Checks the length and that two calls differ, since the text itself cannot be foretold.
  EXPECT_EQ(Run("local a, b = UI.GenerateGuid(), UI.GenerateGuid() return a ~= b and #a == 32"), "True");
}

TEST_F(UILuaHelperTest, ScriptsHearOfWidgetsAndTheirTweens) {
  SceneObject& object = MakeTarget("object", {}, {100, 100}).GetSceneObject();
  Give("button", object);
  Give("place", object.GetTransform());
  // `place` has no tween yet, so `OnTweenFinished` calls back at once. That is why "no tween" is
  // told before anything of the tap.
  Run(R"(
    local listener = Engine.UI.EventListener.Get(button)
    listener.onClick = UI.VoidDelegate(function(o) tell("click", o.name) end)
    listener.onPress = UI.BoolDelegate(function(o, on) tell("press", tostring(on)) end)
    UI.OnTweenFinished(place, function() tell("no tween") end))");
  // The tap lands on the origin, where the target stands. Press and release both come through
  // `onPress`, with true and false, and the click follows them.
  Tap({});
  EXPECT_EQ(Told(), "no tween, press true, press false, click object");

  auto& tween = engine::ui::TweenAlpha::Begin(object, 0.1f, 0);
  // Cast to the base class, so that `Give` passes a `Tweener` pointer and not one to `TweenAlpha`.
  Give("tween", static_cast<engine::ui::Tweener&>(tween));
  // One listener is set through the object's transform and one on the tween itself. The second
  // also checks that it is handed the very tween it was set on.
  Run(R"(
    UI.SetTweenMethod(tween, "easeout")
    UI.ListenFinishOfTweener(place, function() tell("each end") end)
    UI.OnTweenFinished(tween, function(t) tell("once", t == tween and "it" or "?") end))");
  EXPECT_EQ(tween.method, engine::ui::Easing::EaseOut);
  // An unknown method name reaches the script as an error and is not quietly ignored.
  EXPECT_THROW(Run("UI.SetTweenMethod(tween, 'sideways')"), engine::ScriptError);
  // Plays the tween to its end twice, since the listeners differ in how often they may be called.
  for (int i = 0; i < 2; ++i) {
    tween.ResetToBeginning();
    tween.PlayForward();
    for (int frame = 0; frame < 10; ++frame) Step();
  }
  // Only the start is fixed: the listener on the tween itself is told before the other one.
  EXPECT_THAT(Told(), testing::StartsWith("once it"));
}

TEST_F(UILuaHelperTest, ClipsTellWhenTheyEnd) {
  engine::AnimationClip clips[2];
  // The lengths differ so that the time asked for below, 2.5, lies beyond the end of the first
  // clip but within the second.
  const float lengths[] = {1, 3};
  engine::AnimatorController controller;
  controller.layers.resize(1);
  for (size_t i = 0; i < 2; ++i) {
    clips[i].name = "clip" + std::to_string(i);
    clips[i].length = lengths[i];
    engine::AnimatorController::State& state = controller.layers[0].states.emplace_back();
    state.name = clips[i].name;
    // The state keeps a pointer to the clip, so events that scripts add to the clips of the
    // controller can be read from `clips`.
    state.motions = {{&clips[i], {}}};
  }
  SceneObject& object = world.CreateObject("animated");
  object.AddComponent<engine::Animator>().SetController(&controller);
  Give("place", object.GetTransform());
  // Adding the same event twice must leave one, or each replay of a page would pile up more. Asked
  // for at 2.5, it stands at 0.5 in both clips, also in the one of length 3.
  Run("for _ = 1, 2 do UI.AddAnimationEvent(place, 'step', 2.5) end");
  ASSERT_EQ(clips[0].events.size(), 1u);
  EXPECT_EQ(clips[0].events[0].time, 0.5f);
  EXPECT_EQ(clips[1].events[0].time, 0.5f);
  Run("UI.ListenAnimationEventOnce(place, 'done', function() tell('done') end)");
  // Thirty steps of 0.1 make 3 seconds, three times the length of the first clip, so a listener
  // that was not removed would have time to be told again.
  for (int i = 0; i < 30; ++i) Step(0.1);
  EXPECT_EQ(Told(), "done") << "once, though the clip may go round";

  // The answer is the delay and the lifetime of the innermost system, 1 + 2 = 3. The 9 of the
  // system above it does not count.
  auto& spark = world.CreateObject("spark", &object.GetTransform());
  auto& tail = world.CreateObject("tail", &spark.GetTransform()).AddComponent<engine::ParticleSystem>();
  spark.AddComponent<engine::ParticleSystem>().startLifetime = 9;
  tail.startDelay = 1;
  tail.startLifetime = 2;
  EXPECT_EQ(Run("return UI.GetParticleLifeTime(place)"), "3");
}

// All objects share a clip, fighters among them.
TEST_F(UILuaHelperTest, ScriptsReadButDoNotSetWhatAMatchAsksOfClips) {
  // Created through its type description and not as a local, so the script meets a clip as the
  // engine makes it.
  const std::unique_ptr<engine::Object> clip = engine::TypeOf<engine::AnimationClip>().Create();
  Give("clip", *clip);
  for (const char* const member : {"length", "frameRate", "isLooping"}) {
    // `tostring` turns false or 0 into text, so "nil" can only mean a member that scripts cannot
    // read.
    EXPECT_NE(Run(std::string("return tostring(clip.") + member + ")"), "nil") << member;
    EXPECT_THROW(Run(std::string("clip.") + member + " = 3"), engine::ScriptError) << member;
  }
}

TEST_F(UILuaHelperTest, ScriptsLayOutWhatTheyMade) {
  auto& table = MakeArea("list", {}, {100, 100}).GetSceneObject().AddComponent<engine::ui::Table>();
  Transform& list = table.GetTransform();
  // The rows lie at depth 4, the highest in the list, which `GetMaxDepthInChildren` has to find.
  for (const char* name : {"row1", "row2", "foot"}) MakeArea(name, {}, {50, 20}, 4, &table);
  // A grandchild whose name also begins with "row", and a first row that is hidden: neither may
  // turn up when the script asks for the rows.
  world.CreateObject("row1a", &list.GetChild(0));
  list.GetChild(0).GetSceneObject().SetActive(false);
  Give("list", list);
  Give("listObject", list.GetSceneObject());
  // With row1 hidden, row2 is the first active child. Moved to the end it leaves row1, foot, row2,
  // so index 2, counted from zero, is row2 again. The 100 at the end is the height of the list's
  // own area.
  Run(R"(
    UI.RepositionImmediately(listObject, function() tell("laid out") end)
    UI.GetChildrenByNamePrefix(list, "row", function(row) tell(row.gameObject.name) end)
    tell(UI.MoveFirstActiveChildToEnd(list).gameObject.name, list:GetChild(2).gameObject.name)
    UI.AttachExtraInfo(list, {chosen = 3})
    tell(UI.GetExtraInfo(list).chosen, UI.GetMaxDepthInChildren(list))
    UI.GetBounds(list, list, function(centre, size) tell(math.floor(size.y + 0.5)) end))");
  EXPECT_EQ(Told(), "laid out, row2, row2 row2, 3 4, 100");
}

// Remembers whether it was ever woken: `OnCreated` runs when its object first becomes active, not
// when the component is added to a hidden one.
struct Sleeper final : engine::Component {
  static void Describe(engine::TypeBuilder<Sleeper>& type) { type.Name("Test.Sleeper").Base<Component>(); }
  void OnCreated() override { isAwake = true; }
  bool isAwake = false;
};

TEST_F(UILuaHelperTest, AHiddenListIsSortedInItsSleep) {
  engine::Registry::Add<Sleeper>();
  SceneObject& list = world.CreateObject("list");
  // Hidden before the row gets its component, so nothing below it has woken yet.
  list.SetActive(false);
  SceneObject& row = world.CreateObject("row", &list.GetTransform());
  world.CreateObject("other", &list.GetTransform());
  const auto& sleeper = row.AddComponent<Sleeper>();
  Give("row", row.GetTransform());
  // The call returns the row that it moved, so scripts can go on with it.
  EXPECT_EQ(Run("return UI.MoveObjectAsLastChild(row) == row"), "True");
  EXPECT_EQ(&list.GetTransform().GetChild(1), &row.GetTransform());
  EXPECT_EQ(list.GetTransform().GetChildCount(), 2u);
  // A row that is taken out of its hidden parent to be put back at the end would stand active for
  // a moment, and its components would wake. The sort has to happen in place.
  EXPECT_FALSE(sleeper.isAwake);
}

TEST_F(UILuaHelperTest, TheMainCameraTellsItsConstantsAndShakes) {
  EXPECT_EQ(Run("return GameMainCamera.CAMERA_INITPOS"), "CameraInitPos");
  // Scaled and rounded, because a float of 0.8 need not print as exactly that.
  EXPECT_EQ(Run("return math.floor(GameMainCamera.RECOVER_TIME * 100 + 0.5)"), "80");
  // With no shake running, place and angles come back as they went in. The `..` joins them as
  // text, 1 and 6, so "16" is not a sum.
  EXPECT_EQ(Run("local place, angles = GameMainCamera.Instance:CalculateShakerInfo(Engine.Vector3(1, 2, 3), "
                "Engine.Vector3(4, 5, 6)) return place.x .. angles.z"),
            "16");
  // `Instance` is static, so the camera is let go here and not left to the next test.
  battle::GameMainCamera::Instance.Release();
}

// A `Graphics` that draws nothing, and counts the temporary textures that are in use.
class Notes final : public engine::Graphics {
 public:
  // Takes the place of the current graphics for just its own lifetime, so a test chooses from
  // which line on drawing is possible.
  Notes() { current = this; }
  ~Notes() override { current = nullptr; }
  // Hands out one and the same texture, resized for each request. That is enough for callers that
  // hold one at a time, and `taken` shows whether each was given back.
  engine::RenderTexture& TakeTemporary(const TargetFormat& format) override {
    target.width = format.width;
    target.height = format.height;
    ++taken;
    return target;
  }
  void ReleaseTemporary(engine::RenderTexture&) override { --taken; }
  void Copy(engine::Texture*, engine::RenderTexture*, engine::Material*, int32_t) override {}
  void Render(engine::Camera&) override {}
  bool RenderWith(engine::Camera&, const engine::Shader&, std::string_view) override { return true; }
  // Returns a description in place of picture bytes, so tests can compare sizes as text: "640x360
  // of 640" is the part's size and the width of the source.
  std::string MakeJpeg(engine::RenderTexture& source, engine::Rect part) override {
    return engine::Format("{0}x{1} of {2}", part.width, part.height, source.width);
  }
  bool SupportsImageEffects() const override { return true; }
  bool Supports(const engine::Shader&) override { return true; }
  engine::RenderTexture target;
  int taken = 0;
};

// The hero runs: it is simulated at (5, 0, 0) and still drawn elsewhere.
TEST_F(UILuaHelperTest, InTicksScriptsPutEffectsWhereAHeroIsSimulated) {
  SceneObject& hero = world.CreateObject("Hero");
  // Only the simulated place is set. The hero's own transform is left alone, so (5, 0, 0) can come
  // from nowhere but the simulation.
  hero.AddComponent<Lockstep::Collision::VTTransform>().position({5, 0, 0});
  SceneObject& effect = world.CreateObject("Effect");
  Give("hero", hero.GetTransform());
  Give("effect", effect.GetTransform());
  // Sets the source of simulated poses as it is within a tick, for the rest of this test.
  const engine::Scoped<const engine::SimulatedPoses*> tick(engine::simulatedPoses,
                                                           &Lockstep::Collision::TickPoses::instance);
  Run("UI.SyncTransform(hero, effect)");
  EXPECT_EQ(effect.GetTransform().GetPosition(), engine::Vector3(5, 0, 0));
  // As a child of the hero, the effect belongs at its local origin. Writing the simulated place
  // into it as a world position would leave it off by the distance between the simulated and the
  // drawn hero.
  Run("UI.AttachToParent(effect, hero, 0)  UI.SyncTransform(hero, effect)");
  EXPECT_EQ(effect.GetTransform().GetParent(), &hero.GetTransform());
  EXPECT_EQ(effect.GetTransform().GetLocalPosition(), engine::Vector3());
}

TEST_F(UILuaHelperTest, AScreenshotIsAsHighAsItsCamera) {
  TestFolder folder;
  engine::Folders folders;
  folders.persistentData = folder.path;
  // Sends the screenshot that is written below into the test's folder.
  const engine::ServiceStandIn<engine::Folders> replace(folders);
  screen.width = 1920;
  screen.height = 1080;
  Give("camera", *camera.GetCamera());
  // No `Graphics` exists until `notes` is made, and the function then answers nil and does not
  // fail.
  EXPECT_EQ(Run("return UI.BuildScreenShotImageBytes(camera, 640, false)"), "nil") << "nothing is drawn";
  Notes notes;
  // Only the width is given; the height follows from the screen: 640 * 1080 / 1920 = 360, and 320
  // gives 180 below.
  EXPECT_EQ(Run("return UI.BuildScreenShotImageBytes(camera, 640, false)"), "640x360 of 640");
  // This variant writes a file and returns its path, so the test reads the picture back from
  // there.
  EXPECT_EQ(engine::ReadFile(Run("return UI.BuildScreenShotImagePath(camera, 320)")), "320x180 of 320");
  // Both shots must give back their temporary texture and leave the camera without a target, or it
  // would go on drawing into a texture no longer its own.
  EXPECT_EQ(notes.taken, 0);
  EXPECT_FALSE(camera.GetCamera()->settings.targetTexture);
  engine::RenderTexture preview;
  // A camera that already draws into a texture must get that same one back, not a null.
  camera.GetCamera()->settings.targetTexture = &preview;
  Run("UI.BuildScreenShotImageBytes(camera, 640, 360, false)");
  EXPECT_EQ(camera.GetCamera()->settings.targetTexture, &preview);
  // `preview` is a local and the camera outlives it, so the pointer is cleared first.
  camera.GetCamera()->settings.targetTexture = nullptr;
}

// From the start of a list to its end, wherever its middle stands.
TEST_F(UILuaHelperTest, AListScrollsToItsItem) {
  engine::ui::Panel& shown = MakePanel("view", panel.GetSceneObject());
  shown.SetClipping(true);
  // The window reaches from -50 to 50, while the content of height 1000 reaches from -500 to 500.
  shown.SetBaseClipRegion({0, 0, 100, 100});
  auto& view = shown.GetSceneObject().AddComponent<engine::ui::ScrollView>();
  view.movement = engine::ui::ScrollView::Movement::Vertical;
  auto& content = MakeArea("content", {}, {100, 1000}, 0, &shown);
  auto& item = MakeArea("item", {0, 480}, {100, 20}, 1, &content);
  Give("view", view.GetTransform());
  Give("content", content.GetTransform());
  Give("item", item.GetTransform());
  // The item, 20 high, covers 470 to 490 at one end and the mirror of that at the other, so it is
  // out of view each time. The second round starts from where the first left the list.
  for (const float place : {480.0f, -480.0f}) {
    item.GetTransform().SetLocalPosition({0, place, 0});
    Run("UI.EnsureVisibleInScrollView(view, content, item, 0.1)");
    EXPECT_TRUE(shown.IsVisible(item)) << place;
  }
}

TEST_F(UILuaHelperTest, LocksAndBadgesStandOnTheirWidgets) {
  auto& settings = world.CreateObject("settings").AddComponent<UIGlobalSettings>();
  SceneObject& badge = Blank("Reminder");
  badge.AddComponent<engine::ui::Area>();
  SceneObject& text = Blank("Label", &badge);
  // One deeper than the badge it belongs to; this order is checked on the copy below.
  text.AddComponent<engine::ui::Label>().SetDepth(1);
  settings.uiOptions.reminderSetting.prefab = &badge;
  SceneObject& entry = MakeArea("entry", {}, {200, 60}, 7).GetSceneObject();
  Give("entry", entry.GetTransform());

  // Without a root for the locks, the script gets nil and the log says what is missing.
  EXPECT_EQ(Run("return UI.AddFunctionLock(entry, 'shop')"), "nil");
  EXPECT_TRUE(log.Contains("FunctionLockRoot is not been set in UIGlobalSettings"));
  SceneObject& locks = Blank("locks");
  settings.functionOptions.functionLockRoot = &locks;
  // A lock is looked up below the root by its name, here "shop", with a mask to be fitted to the
  // widget.
  Blank("Mask", &Blank("shop", &locks)).AddComponent<engine::ui::Area>();
  // The copy is named "FunctionLock" and not after its template, so it can be found again on any
  // widget.
  EXPECT_EQ(Run("return UI.AddFunctionLock(entry, 'shop').gameObject.name"), "FunctionLock");
  // Neither name has a template below `locks`, and the two calls must still agree.
  EXPECT_EQ(Run("return UI.AddFunctionLock(entry, '') == UI.AddFunctionLock(entry, 'x')"), "True");
  // The mask takes the width of the entry, 200, whatever size it had in the template.
  EXPECT_EQ(entry.GetTransform().Find("FunctionLock/Mask")->GetComponent<engine::ui::Area>()->GetWidth(),
            200);

  // The offsets 2 and 3 are taken inwards from the upper right corner: the entry measures 200 by
  // 60, so 100 - 2 = 98 and 30 - 3 = 27. The last argument is the number on the badge.
  Run("UI.EnableReminder(entry, true, 0, 2, 3, 12)");
  const Transform* const shown = entry.GetTransform().Find("Reminder");
  ASSERT_TRUE(shown);
  EXPECT_EQ(shown->GetLocalPosition(), (engine::Vector3{98, 27, 0}));
  const auto& number = *shown->Find("Label")->GetComponent<engine::ui::Label>();
  EXPECT_EQ(number.GetText(), "12");
  // The badge is lifted above its entry, and its label has to rise with it or it would vanish
  // behind the badge.
  EXPECT_GT(number.GetDepth(), shown->GetComponent<engine::ui::Widget>()->GetDepth()) << "the number is seen";
  // Switching it off hides the badge and does not destroy it, so `shown` can still be read.
  Run("UI.EnableReminder(entry, false)");
  EXPECT_FALSE(shown->GetSceneObject().IsActiveSelf());
}

}  // namespace
}  // namespace interface
