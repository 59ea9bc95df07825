// Speech bubbles over the fighters of a small battle, and texts that appear letter by letter.
#include <gmock/gmock.h>

#include "battle/fighters/FighterEvents.h"
#include "engine/base/Log.h"
#include "engine/scene/SceneTypes.h"
#include "engine/scene/rendering/Camera.h"
#include "engine/ui/Types.h"
#include "interface/Types.h"
#include "interface/dialogue/ShowTextLiterally.h"
#include "interface/dialogue/UIDialogue3DHandler.h"
#include "interface/toolkit/CombatTextRoot.h"
#include "tests/battle/Arena.h"
#include "tests/interface/PlainAssets.h"

namespace interface {
namespace {

using battle::LVector3;
using battle::Player;
using engine::SceneObject;
using engine::ui::Label;

// The players are declared before the display, so they exist when the handler is set up and it has
// to find them by itself. Their bubbles keep that order: 0 is self, 1 is other.
class BubbleTest : public battle::Arena {
 protected:
  BubbleTest() {
    battle::battleValues.selfPlayerID = self.playerID();
    auto& camera = world.CreateObject("camera").AddComponent<engine::Camera>();
    camera.GetTransform().SetPosition({0, 0, -50});
    bubble = &assets.Read("sample/interface/SpeechBubble.json");
    display.AddComponent<CombatTextRoot>();
    handler.Init(bubble.Get());
  }
  // The widgets of those who were announced.
  std::span<engine::Transform* const> Bubbles() const { return display.GetTransform().GetChildren(); }
  // What shows: nothing, or a text.
  std::string Shown(size_t index) const {
    const auto* const text = Bubbles()[index]->Find("Plain/Text");
    return text->GetSceneObject().IsActiveInHierarchy() ? text->GetComponent<Label>()->GetText() : "";
  }

  // Declared first because the members below are built after it and need the registered types and
  // the layer names.
  struct WithTypes {
    WithTypes() {
      engine::RegisterSceneTypes();
      engine::ui::RegisterTypes();
      RegisterTypes();
      using N = battle::GameLayer::Name;
      engine::Layers::SetNames({N::Default, N::Player, N::Ground, N::AttackBox, "UI"});
    }
  } types;
  PlainAssets assets;
  engine::Ref<SceneObject> bubble;
  Player& self = AddPlayer("self", {}, 1);
  Player& other = AddPlayer("other", LVector3(2, 0, 0), 2);
  SceneObject& display = world.CreateObject("display");
  UIDialogue3DHandler& handler = display.AddComponent<UIDialogue3DHandler>();
};

TEST_F(BubbleTest, TextsFollowOneAnotherOverWhoeverSpeaks) {
  ASSERT_EQ(Bubbles().size(), 2) << "both were there before the display";
  battle::OpenDialogueEventArgs args{
      &other.GetSceneObject(), &other, &other.GetTransform(), "id", {}, {"a", "b"}};
  core::Messenger::Broadcast(MessengerEvents::ON_OPEN_DIALOGUE3D, args);
  EXPECT_EQ(Shown(0) + "|" + Shown(1), "|a");
  // A text stays for about 2.5 s. After 2.6 s "b" has replaced "a", and after 5.1 s nothing is
  // left.
  for (int i = 0; i < 26; ++i) world.Frame(0.1);
  EXPECT_EQ(Shown(1), "b");
  for (int i = 0; i < 25; ++i) world.Frame(0.1);
  EXPECT_EQ(Shown(1), "");
  other.OpenDialogue3DWithText("c", false);
  EXPECT_EQ(Shown(1), "c");
  other.CloseDialogue3D();
  EXPECT_EQ(Shown(1), "");
}

TEST_F(BubbleTest, WhoIsFarAwayIsNotHeard) {
  // The listener stands at the origin, and the limit lies between 29 and 31. The distance counts
  // when a text is opened, so coming closer afterwards doesn't bring back the one that was missed.
  other.GetTransform().SetPosition({31, 0, 0});
  other.OpenDialogue3DWithText("far", false);
  world.Frame(0.1);
  EXPECT_EQ(Shown(1), "");
  other.GetTransform().SetPosition({29, 0, 0});
  world.Frame(0.1);
  EXPECT_EQ(Shown(1), "") << "only the next text is heard";
  other.OpenDialogue3DWithText("near", false);
  EXPECT_EQ(Shown(1), "near");
}

TEST_F(BubbleTest, WhoIsOutOfViewShowsNoTextUntilHeIsBack) {
  engine::Transform& eye = world.Find("camera")->GetTransform();
  const engine::Vector3 before = eye.GetPosition();
  const battle::OpenDialogueEventArgs args{
      &other.GetSceneObject(), &other, &other.GetTransform(), "id", {}, {"a", "b"}};
  // The root may be a parent of the label or the label's own object. Hiding has to work with both,
  // and a hidden root must still come back.
  for (const char* const root : {"Plain", "Plain/Text"}) {
    SCOPED_TRACE(root);
    Bubbles()[1]->GetComponent<Dialogue3DHandler>()->plainTextRoot =
        &Bubbles()[1]->Find(root)->GetSceneObject();
    core::Messenger::Broadcast(MessengerEvents::ON_OPEN_DIALOGUE3D, args);
    world.Frame(0.1);
    EXPECT_EQ(Shown(1), "a");
    eye.SetPosition({500, 0, -50});
    // Time goes on out of view: "a" runs out during these 2.6 s, so "b" is the text that shows on
    // return.
    for (int i = 0; i < 26; ++i) {
      world.Frame(0.1);
      EXPECT_EQ(Shown(1), "");
    }
    eye.SetPosition(before);
    world.Frame(0.1);
    EXPECT_EQ(Shown(1), "b");
  }
}

TEST_F(BubbleTest, RichTextThatABubbleCannotShowIsLogged) {
  // Each call has a log of its own, so the messages of an earlier call can't satisfy a later
  // check.
  const auto say = [&] {
    const engine::LogCapture log;
    other.OpenDialogue3DWithText("<b>a</b>", true);
    std::string text;
    for (const auto& line : log.Lines()) text += line.text;
    return text;
  };
  EXPECT_THAT(say(), testing::HasSubstr("richTextRoot"));
  SceneObject& rich = world.CreateObject("Rich", Bubbles()[1]);
  Bubbles()[1]->GetComponent<Dialogue3DHandler>()->richTextRoot = &rich;
  EXPECT_THAT(say(), testing::HasSubstr("richTextRoot")) << "its label is missing, too";
  rich.AddComponent<UIHTMLLabel>();
  EXPECT_EQ(say(), "");
}

// The second call comes after 1.5 s and brings the same text. The label's text alone can't tell
// that somebody speaks again, but the letters still have to end up visible.
TEST_F(BubbleTest, WhoeverRepeatsHimselfIsHeardAgain) {
  Bubbles()[1]->Find("Plain/Text")->GetSceneObject().AddComponent<ShowTextLiterally>();
  for (int call = 0; call < 2; ++call) {
    other.OpenDialogue3DWithText("a", false);
    for (int i = 0; i < 15; ++i) world.Frame(0.1);
    EXPECT_EQ(Shown(1), "a");
  }
}

// A player made anew has the id of the one before, who leaves afterwards.
TEST_F(BubbleTest, ABubbleBelongsToWhoWasAnnouncedLast) {
  Player& again = AddPlayer("again", {}, 2);
  // With the same id the new player takes over the bubble of `other`, so the number of bubbles
  // stays at two.
  again.networkID(other.networkID());
  core::Messenger::Broadcast(MessengerEvents::INIT_CHARACTER_DIALOGUE3D,
                             static_cast<battle::Character*>(&again), &again.GetTransform());
  EXPECT_EQ(Bubbles().size(), 2);
  // The late farewell of the former owner must leave the bubble alone. Further down the same
  // message from `again` removes it.
  core::Messenger::Broadcast(MessengerEvents::ON_DESTROY_DIALOGUE3D, static_cast<battle::Character*>(&other));
  again.OpenDialogue3DWithText("here", false);
  EXPECT_EQ(Shown(1), "here");
  core::Messenger::Broadcast(MessengerEvents::ON_DESTROY_DIALOGUE3D, static_cast<battle::Character*>(&again));
  EXPECT_EQ(Bubbles().size(), 1);
  // Destroy takes effect later, and Settle carries it out. The handler has to take the remaining
  // bubble along.
  world.Destroy(handler);
  world.Settle();
  EXPECT_EQ(Bubbles().size(), 0);
}

TEST_F(BubbleTest, LettersAppearOneByOne) {
  SceneObject& object = world.CreateObject("text");
  auto& label = object.AddComponent<Label>();
  // The middle letter has three bytes in UTF-8. It has to appear as a whole, so letters are
  // counted and not bytes.
  label.SetText("a草b");
  auto& reveal = object.AddComponent<ShowTextLiterally>();
  reveal.lifeTime = 1;
  const auto wait = [&](int32_t steps) {
    for (; steps > 0; --steps) world.Frame(0.05);
    return label.GetText();
  };
  EXPECT_EQ(label.GetText(), "");
  EXPECT_EQ(wait(1), "a");
  EXPECT_EQ(wait(2), "a草");
  EXPECT_EQ(wait(5), "a草b");
  // What somebody else says begins anew, and has its whole time.
  label.SetText("xyz");
  EXPECT_EQ(wait(1), "x");
  // With the frame before, 18 frames or 0.9 s have passed since "xyz" was set, which is less than
  // the lifeTime of 1. Counted from the first text it would be 26 frames or 1.3 s, and the object
  // would be gone. Three more frames make 1.05 s.
  wait(17);
  EXPECT_TRUE(object.IsActiveSelf());
  wait(3);
  EXPECT_FALSE(object.IsActiveSelf());
  reveal.useAdvancedMode = true;
  // The 0.2 s slow down the beginning: after four frames of 0.05 s only "x" is there, then "y" and
  // "z" follow with one frame each.
  reveal.advanedShowInfos = {{0, 0, 0.2f}};
  object.SetActive(true);
  EXPECT_EQ(wait(4), "x");
  EXPECT_EQ(wait(1), "xy");
  EXPECT_EQ(wait(1), "xyz");
  reveal.showInterval = 0;
  // Turning the object off and on starts the letters anew with the text that the label was given.
  object.SetActive(false);
  object.SetActive(true);
  EXPECT_EQ(label.GetText(), "") << "the intervals of `advanedShowInfos` count";
}

}  // namespace
}  // namespace interface
