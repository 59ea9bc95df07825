/*
 * Runs display widgets in a small simulated world and checks what they leave there: texts,
 * colours, positions, material values and effects spawned from a pool. The tests put a component
 * on an object, let time pass with Step and read the labels or the sprite's material afterwards.
 * Several of them end, hide or destroy a widget while something is still pending, since callbacks
 * and reused objects can outlast the moment they were meant for.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "battle/data/GameLayer.h"
#include "engine/ObjectPool.h"
#include "interface/Types.h"
#include "interface/hud/combat/CombatTextStack.h"
#include "interface/hud/sprites/HpBar.h"
#include "interface/hud/sprites/UIEffect.h"
#include "interface/hud/sprites/UIParticle.h"
#include "interface/hud/widgets/RollingMessage.h"
#include "interface/hud/widgets/UIPlayFX.h"
#include "tests/engine/ui/Page.h"
#include "view/Types.h"
#include "view/effects/FXManager.h"

namespace interface {
namespace {

using engine::SceneObject;
using engine::ui::Label;
using engine::ui::Sprite;
using testing::ElementsAre;
using testing::FloatEq;

class HudWidgetsTest : public testing::Test, protected engine::ui::Page {
 protected:
  HudWidgetsTest() {
    RegisterTypes();
    engine::ShaderTable table;
    table.shaders = {{"Unlit/Transparent Colored", 3000, {"_MainTex"}},
                     {"Test/Bar", 3000, {"_MainTex", "_Hp"}}};
    table.Apply();
    // Bar takes 40 of these 100 pixels in width, which is the _WidthRate of 0.4 expected of the
    // health bar.
    picture.width = 100;
    picture.height = 50;
    atlas.texture = &picture;
    atlas.sprites = {{"Bar", {10, 5, 40, 20}, {}, {}}, {"Star", {50, 5, 20, 20}, {}, {}}};
  }
  SceneObject& MakeSprite() {
    SceneObject& object = world.CreateObject("sprite", &panel.GetTransform());
    auto& sprite = object.AddComponent<Sprite>();
    sprite.SetAtlas(&atlas);
    sprite.SetSpriteName("Bar");
    return object;
  }
  // Reads through the material without a check, so the widget that provides it must still be
  // there: once an HpBar is destroyed, the sprite's material is null.
  static float Told(const SceneObject& sprite, const char* name) {
    return sprite.GetComponent<Sprite>()->GetMaterial()->GetFloat(name);
  }

  // The atlas points to the picture, which is declared first and so is destroyed after it.
  engine::Texture picture;
  engine::Atlas atlas;
};

// Only numbers of the same sign that come soon after each other are summed: -10 and, half a second
// later, -5 become -15, while +10 gets its own entry and 0 adds nothing. One more second later, -1
// is too late to join -15.
TEST_F(HudWidgetsTest, NumbersOfOneKindAddUpForASecond) {
  auto& texts = MakeArea("texts", {}, {10, 10}).GetSceneObject().AddComponent<CombatTextStack>();
  const auto shown = [&] {
    std::vector<std::string> all;
    for (const auto& entry : texts.GetEntries()) all.push_back(entry.label->GetText());
    return all;
  };
  texts.Add(-10.0f, {}, 0);
  Step(0.5);
  texts.Add(-5.0f, {}, 0);
  texts.Add(10.0f, {}, 0);
  texts.Add(0.0f, {}, 0);
  EXPECT_THAT(shown(), ElementsAre("-15", "+10"));
  Step(1);
  texts.Add(-1.0f, engine::Color{1, 0, 0, 1}, 0, 50);
  EXPECT_THAT(shown(), ElementsAre("-15", "+10", "-1"));
  // They fade while the game is paused, and what comes back looks like new.
  world.GetTime().scale = 0;
  Step(3.1);
  EXPECT_FALSE(texts.isVisible());
  texts.Add("again", {}, 0);
  EXPECT_EQ(texts.GetEntries()[0].label->GetFontSize(), texts.fontSize);
  // Three entries were shown before, so three new ones are needed to be sure of meeting the label
  // that was red. Its green was 0; a value of 1 on all of them shows that the colour was reset.
  for (int i = 0; i < 2; ++i) texts.Add("again", {}, 0);
  for (const auto& entry : texts.GetEntries()) EXPECT_EQ(entry.label->GetColor().g, 1);
  Step();
  world.DestroyNow(texts.GetSceneObject());
  Step();
  // The labels go with their stack, including those that were waiting to be used again.
  EXPECT_TRUE(world.FindComponents<Label>(true).empty());
}

TEST_F(HudWidgetsTest, NumbersRiseSmoothlyAfterWeeks) {
  auto& texts = MakeArea("texts", {}, {10, 10}).GetSceneObject().AddComponent<CombatTextStack>();
  Step(30.0 * 24 * 3600);
  texts.Add(-10.0f, {}, 0);
  for (int32_t i = 1; i <= 10; ++i) {
    Step(0.03);
    EXPECT_NEAR(texts.GetEntries()[0].offset, 0.4f * static_cast<float>(i), 0.001f);
  }
}

TEST_F(HudWidgetsTest, TheNextMessageMayFollowTheLast) {
  SceneObject& object = world.CreateObject("bar", &panel.GetTransform());
  RollingMessage& bar = object.AddComponent<RollingMessage>();
  bar.text = &world.CreateObject("text", &object.GetTransform()).AddComponent<Label>();
  bar.alphaSprite = bar.bg = &MakeArea("bg", {}, {500, 40});
  int told = 0;
  const auto play = [&] { bar.Play("Hello", [&] { ++told; }); };
  // The callback starts the next message while the first is still being ended. The bar must
  // therefore finish its own clearing up before it calls back, or it would wipe out the message
  // just begun.
  bar.Play("Hello", [&] {
    ++told;
    play();
  });
  // 3.9 seconds pass without an end, which then has to come by 4.3; the spare steps allow for the
  // rounding of added tenths.
  for (int i = 0; i < 39; ++i) Step(0.1);
  EXPECT_EQ(told, 0);
  for (int i = 0; i < 4; ++i) Step(0.1);
  EXPECT_EQ(told, 1);
  EXPECT_EQ(bar.state(), RollingMessage::State::BeforeRolling);
  // Ending the second message by hand uses up its callback: the 50 steps that follow must not
  // raise the count again.
  bar.OnFinished();
  EXPECT_EQ(told, 2);
  for (int i = 0; i < 50; ++i) {
    Step(0.1);
    EXPECT_EQ(bar.text->GetTransform().GetLocalPosition(), engine::Vector3()) << "what fits stands still";
  }
  EXPECT_EQ(told, 2);
  EXPECT_EQ(bar.bg->GetAlpha(), 0);
  // What doesn't fit rolls until its end is seen.
  bar.text->SetSize(600, 30);
  bar.Play("A long story", {});
  for (int i = 0; i < 12; ++i) Step(0.3);
  // The text of 600 exceeds the background of 500 by 100, and that is how far left it stops.
  EXPECT_EQ(bar.text->GetTransform().GetLocalPosition().x, -100);
}

TEST_F(HudWidgetsTest, ABarShowsHealthAndShieldTogether) {
  SceneObject& object = MakeSprite();
  // The shader and textures are handed in during AddComponent because the material is read right
  // after it, with no frame in between.
  auto& bar = static_cast<HpBar&>(object.AddComponent(engine::TypeOf<HpBar>(), [&](engine::Component& made) {
    auto& fields = static_cast<HpBar&>(made);
    fields.shader = "Test/Bar";
    fields.hpTex = fields.sheildTex = &picture;
  }));
  EXPECT_THAT(Told(object, "_WidthRate"), FloatEq(0.4f));
  EXPECT_THAT(Told(object, "_YOffset"), FloatEq(0.5f));
  // The bar passes its rates on to the material when the panels are refreshed, so setting a field
  // alone changes nothing yet.
  const auto shown = [&] {
    engine::ui::Panel::RefreshAll();
    return std::array{Told(object, "_Hp"), Told(object, "_Shield"), Told(object, "_IsOver")};
  };
  bar.hpRate = 0.8f;
  bar.sheildRate = 0.4f;
  // Health and shield add up to 1.2, more than a full bar, so both are scaled to that sum: health
  // ends at 0.8 / 1.2 and the shield at 1.2 / 1.2 = 1.
  EXPECT_THAT(shown(), ElementsAre(FloatEq(0.8f / 1.2f), 1, 1));
  bar.sheildRate = 0;
  EXPECT_THAT(shown(), ElementsAre(0.8f, 0, 0));
  world.DestroyNow(bar);
  EXPECT_EQ(object.GetComponent<Sprite>()->GetMaterial(), nullptr);
}

TEST_F(HudWidgetsTest, ALightSweepsOverASpriteAndRests) {
  SceneObject& object = MakeSprite();
  auto& effect = object.AddComponent<UIEffect>();
  effect.isFlow(true);
  std::string course;
  for (int second = 0; second < 16; ++second) {
    Step(1);
    course += effect.isSweeping() ? "*" : "_";
  }
  // One character stands for each second. The pattern asks for at least five of sweeping, at least
  // four of rest and a new sweep, leaving the exact second of each change open.
  EXPECT_THAT(course, testing::MatchesRegex("\\*\\*\\*\\*\\*+____+\\*+"));
  // Shown again, the sprite is crossed from its edge on.
  const float before = Told(object, "_TimeStart");
  object.SetActive(false);
  object.SetActive(true);
  EXPECT_GT(Told(object, "_TimeStart"), before);
  // Another picture may come from another atlas.
  engine::Texture other;
  other.width = other.height = 10;
  engine::Atlas second;
  second.texture = &other;
  second.sprites = {{"Moon", {0, 0, 5, 5}, {}, {}}};
  auto& sprite = *object.GetComponent<Sprite>();
  sprite.SetAtlas(&second);
  sprite.SetSpriteName("Moon");
  Step();
  EXPECT_EQ(sprite.GetMaterial()->GetTexture("_MainTex"), &other);
  // One that the atlas lacks doesn't end the effect for those that follow.
  sprite.SetSpriteName("nothing");
  Step();
  sprite.SetSpriteName("Moon");
  effect.isGray(true);
  Step();
  // Told would read through a null material here, so the test has to stop first.
  ASSERT_TRUE(sprite.GetMaterial());
  EXPECT_EQ(Told(object, "_IsGray"), 1);
  // The sprite still uses the second atlas and its texture, which are locals, so it must go before
  // they do.
  world.DestroyNow(object);
}

// Templates may still be loading when nobody wants the effect any more.
TEST_F(HudWidgetsTest, AnEffectThatComesTooLateIsStopped) {
  // The loader below captures nothing, so it can reach this list only because the list is static.
  static std::vector<battle::FXManager::LoadCallback> waiting;
  battle::RegisterViewTypes();
  battle::FXManager::Load = [](const std::string&, battle::FXManager::LoadCallback loaded) {
    waiting.push_back(std::move(loaded));
  };
  engine::ObjectPool& pool = engine::ObjectPool::Create(battle::PoolKey::FX);
  SceneObject& original = world.CreateBlank("Spark");
  original.AddComponent<battle::EffectSequencer>();
  SceneObject& widget = world.CreateObject("widget", &panel.GetTransform());
  widget.AddComponent(engine::TypeOf<UIPlayFX>(),
                      [](engine::Component& made) { static_cast<UIPlayFX&>(made).fxName = "Spark"; });
  // Answers the loads that are pending and returns how many effects are in use afterwards. The
  // list is emptied before the callbacks run, so a load requested by one of them can't disturb the
  // loop.
  const auto arrive = [&] {
    for (const auto& loaded : std::exchange(waiting, {})) loaded(&original);
    return pool.GetSpawned().size();
  };
  EXPECT_EQ(arrive(), 1u);
  widget.SetActive(false);
  EXPECT_EQ(arrive(), 0u);
  widget.SetActive(true);
  // The widget is hidden again before its load is answered, so the answer must not spawn anything.
  widget.SetActive(false);
  EXPECT_EQ(arrive(), 0u);
  widget.SetActive(true);
  world.DestroyNow(widget);
  EXPECT_EQ(arrive(), 0u);
  // An effect for the widget's end plays once, where the widget was.
  SceneObject& last = world.CreateObject("last", &panel.GetTransform());
  last.GetTransform().SetLocalPosition({72, 36, 0});
  // The place is noted while the object exists; the effect is loaded only after its destruction
  // and must still appear here.
  const engine::Vector3 place = last.GetTransform().GetPosition();
  last.AddComponent(engine::TypeOf<UIPlayFX>(), [](engine::Component& made) {
    auto& fields = static_cast<UIPlayFX&>(made);
    fields.fxName = "Spark";
    fields.startCondition = UIPlayFX::Conditon::OnRemoved;
  });
  world.DestroyNow(last);
  Step();
  ASSERT_EQ(arrive(), 1u);
  const engine::Vector3 seen = pool.GetSpawned()[0]->GetTransform().GetPosition();
  EXPECT_NEAR(seen.x, place.x, 0.001f);
  EXPECT_NEAR(seen.y, place.y, 0.001f);
  // The loader is shared by the whole program, so the real one is put back for later tests.
  battle::FXManager::Load = &battle::FXManager::LoadResource;
  battle::FXManager::Instance.Release();
}

TEST_F(HudWidgetsTest, ParticlesEndAtTheEdgesOfTheirPanel) {
  panel.SetClipping(true);
  panel.SetBaseClipRegion({20, 0, 200, 100});
  panel.SetClipSoftness({10, 0});
  UIParticle::Clip clip;
  clip.Take(panel);
  const float scale = panel.GetTransform().GetLossyScale().x;
  // The vertical softness is 0, and such a hard edge gets the finite sharpness 1000.
  EXPECT_EQ(clip.sharpness, engine::Vector2(10, 1000));
  // The right edge of the rectangle is at 1.
  EXPECT_THAT(120 * scale * clip.range.z + clip.range.x, FloatEq(1));
  // The region is 100 high around 0, so its lower edge at -50 maps to -1. In the same way 200
  // around 20 puts the right edge at 120.
  EXPECT_THAT(-50 * scale * clip.range.w + clip.range.y, FloatEq(-1));
}

}  // namespace
}  // namespace interface
