// The display of a battle. A small battle sends it the events.
#include "battle/fighters/FighterEvents.h"
#include "interface/hud/BattleUI.h"

#include "engine/ObjectCount.h"
#include "engine/ObjectFile.h"
#include "engine/scene/SceneTypes.h"
#include "engine/ui/Types.h"
#include "interface/Types.h"
#include "interface/heads/CharacterHeadInfo.h"
#include "interface/toolkit/CombatTextRoot.h"
#include "script_slots/LuaFunctionHelper.h"
#include "tests/battle/Arena.h"
#include "tests/lockstep/TestBattle.h"

namespace interface {
namespace {

using battle::FightableCharacter;
using battle::HPChangeValueType;
using battle::Player;
using core::Messenger;
using engine::SceneObject;
using engine::ui::Label;
using testing::ElementsAre;
using testing::IsEmpty;

// The three head fields name the same child, so all heads are copies of one template. Numbers and
// Tip are inactive and stay out of sight until they are copied. Head has two labels and Tip has
// one; the label counts in the tests below rest on that.
constexpr const char* kDisplay = R"({
  "name": "Display",
  "components": [
    {"type": "CombatTextRoot"},
    {
      "type": "BattleUI",
      "fields": {
        "floatingSelfInfoTemplate": "Head", "floatingCharInfoTemplate": "Head", "floatingMonInfoTemplate": "Head",
        "floatingTextTemplate": "Numbers", "tipTextTemplate": "Tip"
      }
    }
  ],
  "children": [
    {
      "name": "Head",
      "components": [{"type": "CharacterHeadInfo"}],
      "children": [
        {"name": "Name", "components": [{"type": "Engine.UI.Label"}]},
        {"name": "Level", "components": [{"type": "Engine.UI.Label"}]},
        {
          "name": "HP",
          "components": [
            {"type": "Engine.UI.ProgressBar"},
            {"type": "Engine.UI.Sprite", "fields": {"type": "Tiled"}}
          ]
        },
        {"name": "HP_Bg"},
        {"name": "AmmoRoot"},
        {"name": "DevilsTip"}
      ]
    },
    {"name": "Numbers", "active": false, "components": [{"type": "CombatTextStack"}]},
    {"name": "Tip", "active": false, "components": [{"type": "Engine.UI.Label"}]}
  ]
})";

class BattleUITest : public battle::Arena {
 protected:
  BattleUITest() {
    engine::RegisterSceneTypes();
    engine::ui::RegisterTypes();
    RegisterTypes();
    world.CreateObject("eye").AddComponent<engine::Camera>();
    battle::battleValues.selfPlayerID = 1;
  }
  // The function is shared by the whole program, and one test puts in one that throws. Without the
  // reset it would stay for the tests that follow.
  ~BattleUITest() override { script_slots::LuaFunctionHelper::GetFormattedLevel = {}; }

  // The template refers only to its own children, so a lookup that finds nothing is enough to read
  // it.
  struct NoAssets final : engine::Assets {
    engine::Object* Find(std::string_view, const engine::Type&) override { return nullptr; }
  };
  // A second call makes another display and leaves the first in the world. Whoever wants to remove
  // the old one has to keep a reference to it.
  void Open() {
    NoAssets assets;
    display = &engine::ReadTemplate(kDisplay, "display", assets);
    world.Place(*display);
  }
  Player& Join(const std::string& name, int32_t faction) {
    Player& player = AddPlayer(name, {}, faction);
    Announce(player);
    return player;
  }
  // Also serves for a player who gets new data: health goes back to full. The values are set
  // before InitUI so that the head can show them from the start.
  static void Announce(Player& player) {
    player.playerData.name = player.GetSceneObject().GetName();
    player.curHP(player.maxHP());
    player.isFloatingCharInfoEnabled = true;
    player.InitUI();
  }
  // The head takes its percentage from the fighter's health, while the floating number comes from
  // the message. Both are needed, and the loss is sent as a negative value: damage 25 gives "-25".
  static void Hurt(FightableCharacter& fighter, int32_t damage) {
    fighter.curHP(fighter.curHP() - damage);
    battle::HPChangeArgs args;
    args.type = HPChangeValueType::PlayerDamage;
    args.value = -damage;
    Messenger::Broadcast(MessengerEvents::ON_CHANGE_HP_FLOATING_TEXT, &fighter, args);
  }
  // Needs an open display. The result is null if the id has no head; otherwise it points into the
  // display's map, so don't keep it beyond the removal of that head.
  static const BattleUI::FloatingCharInfo* InfoOf(int32_t id) {
    const auto& infos = BattleUI::Instansce->floatingCharInfoMap();
    const auto found = infos.find(id);
    return found == infos.end() ? nullptr : &found->second;
  }
  // What a person sees of a head: "name 70%".
  static std::string Seen(const Player& player) {
    const auto* const info = InfoOf(player.playerID());
    if (!info || !info->instance->IsActiveInHierarchy()) return "nothing";
    std::string text;
    if (info->goName->IsActiveInHierarchy()) text += info->goName->GetComponent<Label>()->GetText() + " ";
    if (info->goHP->IsActiveInHierarchy())
      text += engine::Format("{0}%", 100 * info->goHP->GetComponent<engine::ui::ProgressBar>()->GetValue());
    return text;
  }
  std::vector<std::string> Numbers() const {
    std::vector<std::string> texts;
    for (const auto* stack : display->GetComponentsInChildren<CombatTextStack>())
      for (const auto& entry : stack->GetEntries()) texts.push_back(entry.label->GetText());
    return texts;
  }

  engine::Ref<SceneObject> display;
};

// A mount takes over the head of its rider.
TEST_F(BattleUITest, AHeadThatIsUsedAgainShowsNoFormerWeapon) {
  Open();
  Player& ann = Join("Ann", 1);
  const engine::Ref<SceneObject> rounds = InfoOf(1)->goAmmoRoot;
  rounds->SetActive(true);
  // The second announcement for the same id keeps the head, so `rounds` still refers to a part of
  // the one in use.
  Announce(ann);
  EXPECT_FALSE(rounds->IsActiveSelf());
}

TEST_F(BattleUITest, HeadsAndNumbersTellWhoIsHurt) {
  Open();
  Player &ann = Join("Ann", 1), &bob = Join("Bob", 2);
  Hurt(bob, 25);
  EXPECT_EQ(Seen(ann), "Ann 100%");
  EXPECT_EQ(Seen(bob), "Bob 75%");
  EXPECT_THAT(Numbers(), ElementsAre("[FF0000]-25[-]"));
  // 32 frames of 0.1 s are 3.2 s, by which time the number has run out.
  for (int i = 0; i < 32; ++i) world.Frame(0.1);
  EXPECT_THAT(Numbers(), IsEmpty());
  Hurt(bob, 5);
  // Three heads with 2 labels each (the template, Ann's and Bob's) make 6, the template of the tip
  // adds 1, and the two stacks of numbers have 10 each: 27. The second hit must not add to them.
  EXPECT_EQ(display->GetComponentsInChildren<Label>(true).size(), 2 * 2 + 2 + 1 + 2 * 10)
      << "labels are used again";
}

TEST_F(BattleUITest, MissedTicksShowHealthButNoNumbers) {
  Open();
  Player& bob = Join("Bob", 2);
  // Stands for ticks that are being caught up for as long as it lives. Health is a state and has
  // to be right afterwards, but the numbers of past hits would come too late.
  const battle::MissedTicks missed(world);
  Hurt(bob, 25);
  EXPECT_EQ(Seen(bob), "Bob 75%");
  EXPECT_THAT(Numbers(), IsEmpty());
}

TEST_F(BattleUITest, WhoFallsAndComesBackIsSeenAgain) {
  Open();
  Player& ann = Join("Ann", 1);
  // Set after the head was made, so the display has to read it again later for the level to
  // disappear.
  ann.playerData.disableLevelOfCharInfo = true;
  Hurt(ann, 100);
  Messenger::Broadcast(MessengerEvents::ON_ENABLE_FLOATING_CHAR_INFO, &ann, false);
  EXPECT_EQ(Seen(ann), "nothing");
  // The health is set before the message, so the head returns with 40% and not with the 0% she
  // fell with.
  ann.curHP(40);
  Messenger::Broadcast(MessengerEvents::ON_PLAYER_RELIVE, ann.playerID());
  EXPECT_EQ(Seen(ann), "Ann 40%");
  EXPECT_FALSE(InfoOf(1)->goExp->IsActiveSelf()) << "the player's own data hide the level";
}

TEST_F(BattleUITest, WhateverHidesAFighterHidesItsHead) {
  Open();
  Join("Ann", 1);
  Player& bob = Join("Bob", 2);
  const std::string seen = "Bob 100%", hidden = "nothing";
  // The steps run in this order on the same Bob, and each begins with what the former left behind.
  // Render state, cloak and death hide the head independently: StartCloak(1) ends an effect in the
  // second step, but he stays hidden because EnableRender(false) still holds.
  const struct {
    const char* name;
    std::function<void()> happen;
    const std::string& shown;
  } steps[] = {
      {"a state hides him", [&] { bob.EnableRender(false); }, hidden},
      {"an effect ends", [&] { bob.stealth.StartCloak(1); }, hidden},
      {"the state ends", [&] { bob.EnableRender(true); }, seen},
      {"an effect cloaks him",
       [&] {
         bob.cloaking = true;
         bob.stealth.StartCloak(0);
       },
       hidden},
      {"a state hides and shows him while he is cloaked",
       [&] {
         bob.EnableRender(false);
         bob.EnableRender(true);
       },
       hidden},
      // This also ends `cloaking`, but not the effect.
      {"he gets new data while he is cloaked",
       [&] {
         // The flag is set again only after Announce. The head is therefore announced with
         // `cloaking` off, and the running effect alone has to keep it hidden.
         bob.InitController();
         Announce(bob);
         bob.cloaking = true;
       },
       hidden},
      {"the own team finds him", [&] { bob.stealth.OnCloakBeFound(); }, seen},
      {"a state hides and shows him after that",
       [&] {
         bob.EnableRender(false);
         // Checks the middle of the step, too. Otherwise a head that ignored the render state
         // altogether would pass.
         EXPECT_EQ(Seen(bob), hidden);
         bob.EnableRender(true);
       },
       seen},
      {"he dies",
       [&] {
         bob.isDead = true;
         Messenger::Broadcast(MessengerEvents::ON_ENABLE_FLOATING_CHAR_INFO, &bob, false);
       },
       hidden},
      {"a state hides and shows his body",
       [&] {
         // Rendering a body again must not bring back the head of somebody dead.
         bob.EnableRender(false);
         bob.EnableRender(true);
       },
       hidden},
      {"he gets new data, which don't revive him", [&] { Announce(bob); }, hidden},
      {"he comes back",
       [&] {
         // Both reasons to hide are gone before the message makes the display show him again.
         bob.isDead = bob.cloaking = false;
         Messenger::Broadcast(MessengerEvents::ON_PLAYER_RELIVE, bob.playerID());
       },
       seen},
  };
  for (const auto& [name, happen, shown] : steps) {
    happen();
    EXPECT_EQ(Seen(bob), shown) << name;
  }
}

TEST_F(BattleUITest, AnObjectThatWasReplacedTakesNothingAlong) {
  Open();
  Player &old = Join("Old", 1), &other = AddPlayer("New", {}, 1);
  other.networkID(old.networkID());
  other.playerData.playerID = old.playerID();
  // Old joined first, so the first entry is his. From here on the shared ids lead to the new
  // object.
  players.erase(players.begin());
  Announce(other);
  // Both calls come from the former object after the new one was announced under the same ids.
  // They must neither hide nor remove a head that now belongs to another; the same call by its
  // owner further down does remove it.
  Messenger::Broadcast(MessengerEvents::ON_ENABLE_FLOATING_CHAR_INFO, &old, false);
  old.UnintUI();
  EXPECT_EQ(Seen(other), "New 100%");
  Hurt(other, 10);
  EXPECT_THAT(Numbers(), ElementsAre("[FF0000]-10[-]"));
  other.UnintUI();
  EXPECT_FALSE(InfoOf(1));
}

TEST_F(BattleUITest, WhoCameFirstIsSeenToo) {
  // No display exists yet, so the announcements and all changes up to Open reach nobody. The
  // display has to read health, death, cloak and render state from the fighters themselves.
  Player &ann = Join("Ann", 1), &bob = Join("Bob", 2), &cat = Join("Cat", 2), &dan = Join("Dan", 2);
  ann.playerData.maxHP = 250;
  ann.curHP(100);
  bob.isDead = true;
  cat.cloaking = true;
  cat.stealth.StartCloak(0);
  dan.EnableRender(false);
  // The box is older than the display as well. No ON_ADD_TIP_TEXT is sent for it here, yet its tip
  // has to show.
  SceneObject& box = world.CreateObject("box");
  world.CreateObject("HudTextPivot", &box.GetTransform());
  Open();
  EXPECT_EQ(Seen(ann), "Ann 40%");
  // The bar is tiled with one cell for 100 health. 250 health need 2.5 cells in the same width, so
  // the scale is 1 / 2.5 = 0.4.
  EXPECT_EQ(InfoOf(1)->goHP->GetTransform().GetLocalScale().x, 0.4f) << "two and a half cells";
  EXPECT_EQ(Seen(bob), "nothing");
  EXPECT_EQ(Seen(cat), "nothing") << "nobody finds her by her name";
  EXPECT_EQ(Seen(dan), "nothing") << "a state hides him";
  dan.EnableRender(true);
  EXPECT_EQ(Seen(dan), "Dan 100%");
  Messenger::Broadcast(MessengerEvents::ON_SHOW_TIP_TEXT, &box, true, std::string("Open it"));
  const SceneObject* const tip = world.Find("Tip(Clone)");
  ASSERT_TRUE(tip);
  EXPECT_EQ(tip->GetComponent<Label>()->GetText(), "Open it");
}

TEST_F(BattleUITest, AnOldDisplayLeavesNothingOnTheNext) {
  Open();
  const engine::Ref<SceneObject> old = display;
  Open();
  Join("Ann", 1);
  SceneObject& box = world.CreateObject("box");
  Messenger::Broadcast(MessengerEvents::ON_ADD_TIP_TEXT, &box, &box.GetTransform());
  world.DestroyNow(*old);
  world.Frame(0.05);
  EXPECT_EQ(display->GetComponentsInChildren<CombatTextStack>(true).size(), 2u) << "the template and Ann's";
  // Two heads with 2 labels each (the template and Ann's), two tips (the template and the box's)
  // and the 10 labels of Ann's stack: 16. Anything that the old display left here would raise the
  // count.
  EXPECT_EQ(display->GetComponentsInChildren<Label>(true).size(), 2 * 2 + 2 + 10u);
}

TEST_F(BattleUITest, AnEndedDisplayRemovesItsWidgetsBelowOtherRoots) {
  SceneObject& root = world.CreateObject("Root");
  const auto count = [&] { return root.GetTransform().GetChildCount(); };
  Open();
  CombatTextRoot::go = &root;
  // Widgets are now made below Root and not below the display, so destroying the display's object
  // doesn't take them along.
  display->GetTransform().Find("Head")->SetParent(&root.GetTransform());
  BattleUI& ui = *BattleUI::Instansce;
  ui.floatingCharBattleGoldTipsTemplate = &world.CreateObject("Gold", &root.GetTransform());
  ui.playerDeadPositionTemplate = ui.tipTextTemplate;
  // Counted after the templates were moved and before anybody joins, so it is the number to which
  // the end has to return.
  const size_t templates = count();

  Player& ann = Join("Ann", 1);
  Messenger::Broadcast(MessengerEvents::ON_ADD_FLOATING_CHAR_GOLDTIPS, &ann, &ann.GetTransform());
  Messenger::Broadcast(MessengerEvents::ON_SPAWN_PLAYER_DEAD_POSITION, engine::Vector3(), std::string("Ann"));
  // Head, stack of numbers, gold tip and place of death: at least four widgets were added.
  EXPECT_GT(count(), templates + 3);
  world.DestroyNow(*display);
  world.Frame(0.05);
  EXPECT_EQ(count(), templates);
}

// Most of this is told inside the tick, which must go on.
TEST_F(BattleUITest, ErrorsOfTheDisplayReachNobody) {
  engine::LogCapture log;
  script_slots::LuaFunctionHelper::GetFormattedLevel = [](int32_t) -> std::string {
    throw std::runtime_error("no such level");
  };
  // The exception is thrown while Ann's head is being filled. Join and Hurt must return as usual,
  // and only the log tells of it.
  Open();
  Player& ann = Join("Ann", 1);
  Hurt(ann, 10);
  EXPECT_TRUE(log.Contains("no such level"));
  ann.UnintUI();
  EXPECT_FALSE(InfoOf(1)) << "what failed half-way is taken away all the same";
}

TEST_F(BattleUITest, OneHeadAtATimeIsMarked) {
  Open();
  Join("Ann", 1);
  Join("Bob", 2);
  // Joins the ids of the marked heads, so "12" means heads 1 and 2.
  const auto marked = [] {
    std::string ids;
    for (const auto& [id, info] : BattleUI::Instansce->floatingCharInfoMap())
      if (info.headInfo->devilsTip->IsActiveSelf()) ids += engine::ToText(int64_t{id});
    return ids;
  };
  Messenger::Broadcast(MessengerEvents::ON_PLAYER_BECOME_DEVILS, std::string("2"));
  EXPECT_EQ(marked(), "2");
  // An id without a head is passed over, and the next message moves the mark from 2 to 1.
  Messenger::Broadcast(MessengerEvents::ON_PLAYER_BECOME_DEVILS, std::string("nobody"));
  Messenger::Broadcast(MessengerEvents::ON_PLAYER_BECOME_DEVILS, std::string("1"));
  EXPECT_EQ(marked(), "1");
  // The number is cut to 2, not rounded to 3. The crown has its own holder but uses the same mark,
  // so head 1 stays marked beside it; 0 takes away the crown's mark alone.
  Messenger::Broadcast(MessengerEvents::ON_PLAYER_BECOME_CROWN, 2.9);
  EXPECT_EQ(marked(), "12");
  Messenger::Broadcast(MessengerEvents::ON_PLAYER_BECOME_CROWN, 0.0);
  EXPECT_EQ(marked(), "1");
}

TEST_F(BattleUITest, ThousandsComeAndGoWithoutATrace) {
  Open();
  Player& visitor = AddPlayer("Visitor", {}, 2);
  const auto comeAndGo = [&](int32_t first, int32_t last) {
    // One player object plays all visitors by changing its ids. The frame after UnintUI gives
    // removals that were put off the time to happen.
    for (int32_t id = first; id <= last; ++id) {
      visitor.networkID(id);
      visitor.playerData.playerID = id;
      Announce(visitor);
      Hurt(visitor, 10);
      world.Frame(0.05);
      visitor.UnintUI();
      world.Frame(0.05);
    }
  };
  // The first twenty fill whatever is kept for reuse, so the count is taken after them. The next
  // 980 must not change it.
  comeAndGo(1, 20);
  const int64_t before = engine::CountObjects();
  comeAndGo(21, 1000);
  EXPECT_EQ(engine::CountObjects(), before);
  // Cleaning up must not depend on the display being active.
  display->SetActive(false);
  comeAndGo(1001, 1020);
  EXPECT_EQ(engine::CountObjects(), before) << "while the display is hidden";
}

}  // namespace
}  // namespace interface
