/*
 * Checks effects from the request to the end: where they stand, who sees them, when they stop and
 * what goes back to the pool. The fixture replaces FXManager::Load by a queue, so an effect starts
 * only when the test calls Arrive, and owners can vanish in between. Tests then change the
 * fighter, run a frame and look at the instance that the callback delivered. Frame runs the world
 * and then BattleView::UpdateEffects, so a change shows after the next Frame. An effect without
 * parts lives 0.2 s, which is why many tests use frames of 0.01 s.
 */
#include "battle/actors/MonsterPlayer.h"
#include "battle/actors/Types.h"
#include "battle/actors/ports/MonsterSource.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/room/Preloaders.h"
#include "battle/room/ports/LocalClient.h"
#include "engine/Instantiate.h"
#include "engine/ObjectPool.h"
#include "tests/VTPackSystem/BundleFixture.h"
#include "tests/battle/Arena.h"
#include "tests/battle/Table.h"
#include "view/BattleView.h"
#include "view/Types.h"
#include "view/effects/FXManager.h"
#include "view/effects/HeadFXController.h"

namespace battle {
namespace {

using engine::Vector3;

// Requested templates. The test decides when they arrive.
struct Waiting {
  std::string name;
  FXManager::LoadCallback loaded;
};
// Shared with the loader, which captures nothing. The fixture clears it, because a request left
// over from one test holds a callback into objects that are gone by the next.
std::vector<Waiting> waiting;

// Counts how often it is created. The counter is static and nothing sets it back, so another test
// that uses it must compare with the value it finds.
class Shard final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Shard>& type) { type.Name("Test.Shard").Base<Component>(); }
  void OnCreated() override { ++made; }
  static inline int32_t made = 0;
};

// The least a monster needs as its source: it takes the news of a death and does nothing.
class Lair final : public MonsterSource {
 public:
  static void Describe(engine::TypeBuilder<Lair>& type) { type.Name("Test.Lair").Base<MonsterSource>(); }
  void OnMonsterDead(IMonster&) override {}
};

class EffectsTest : public Arena {
 protected:
  // The queue has to be in place before anything plays. The template is a blank object, so it
  // doesn't count among the effects that the tests find in the world.
  EffectsTest() {
    RegisterViewTypes();
    BattleView::Install();
    waiting.clear();
    FXManager::Load = [](const std::string& name, FXManager::LoadCallback loaded) {
      waiting.push_back({name, std::move(loaded)});
    };
    engine::ObjectPool::Create(PoolKey::FX);
    original = &world.CreateBlank("Spark");
    original->AddComponent<EffectSequencer>();
    hero = &AddPlayer("Hero", V(1, 0, 2), 1);
    hero->transform3D()->canSetPostion = false;  // stands where the test puts it
    hero->GetTransform().SetPosition({1, 0, 2});
    battleValues.selfPlayerID = hero->playerID();
  }
  ~EffectsTest() override {
    // Load is static, so without this the queue would go on catching the requests of other tests.
    FXManager::Load = &FXManager::LoadResource;
    BattleView::Uninstall();
  }

  // Plays and lets the template arrive at once. The callback writes to a local variable, so Arrive
  // must run before the return. If the effect isn't made, the result stays empty and tests as
  // false.
  PlayedFX Play(BaseFX fx, engine::SceneObject& owner) {
    PlayedFX played;
    fx.stateFXName = "Spark";
    EffectPlayer::current->Play(fx, owner, [&](const PlayedFX& made) { played = made; });
    Arrive();
    return played;
  }
  void Arrive() {
    // The list is emptied before the first callback runs. A callback that requests another effect
    // adds to the fresh list and doesn't disturb this loop; that request waits for the next
    // Arrive. Whatever name was asked for, the template is the same.
    for (const Waiting& one : std::exchange(waiting, {})) one.loaded(original);
  }
  void Frame(float seconds = 0.05f) {
    world.Frame(seconds);
    BattleView::UpdateEffects();
  }

  engine::SceneObject* original;
  Player* hero;
};

TEST_F(EffectsTest, FollowsAsItsBindingSays) {
  BaseFX fx;
  fx.translate = {0, 1, 0};
  const PlayedFX always = Play(fx, hero->GetSceneObject());
  fx.bindType = FXBindType::ActorOnce;
  const PlayedFX once = Play(fx, hero->GetSceneObject());
  fx.bindType = FXBindType::Bone;
  fx.bindBoneName = "Hand";
  const PlayedFX lost = Play(fx, hero->GetSceneObject());
  // This frame comes before the move, so the effect bound once already has its place when the hero
  // leaves it.
  Frame();
  hero->GetTransform().SetPosition({5, 0, 5});
  Frame();
  EXPECT_EQ(always.instance->GetTransform().GetPosition(), (Vector3{5, 1, 5}));
  EXPECT_EQ(once.instance->GetTransform().GetPosition(), (Vector3{1, 1, 2}));
  // The hero has no Hand. Such an effect doesn't fall back to the hero at (1, 0, 2) but stands at
  // its translation from the origin of the world.
  EXPECT_EQ(lost.instance->GetTransform().GetPosition(), (Vector3{0, 1, 0}));

  // All end with their owner, those without its bone too.
  world.DestroyNow(hero->GetSceneObject());
  for (const PlayedFX& played : {always, once, lost}) EXPECT_FALSE(EffectPlayer::current->IsPlaying(played));
}

// Without a pool nothing of it stays, but all of it has been there.
TEST_F(EffectsTest, IsMadeReadyWithItsParts) {
  engine::AddTypes<Shard>();
  VTPackSystem::BattleBundles bundles(world);
  bundles.Add(VTPackSystem::ResourceType::Effect, "Spark", R"({"name": "Spark", "components": [
      {"type": "EffectSequencer", "fields": {"noneParticleEffects": [{"gameObject": "Part"}]}}],
      "children": [{"name": "Part", "components": [{"type": "Test.Shard"}]}]})");
  VTPackSystem::ResourceManager::Instance->GetPreloaded("Spark", VTPackSystem::ResourceType::Effect);
  // Stands for a client that pools nothing but still wants effects preloaded. The preloading goes
  // straight to EffectSequencer.
  struct Unpooled final : LocalClient {
    bool IsFXPooled() const override { return false; }
    void PreloadFX(const engine::SceneObject& effect) override { EffectSequencer::Preload(effect); }
  } unpooled;
  LocalClient::current = &unpooled;
  Preloaders::LoadFXs({"Spark"}, {});
  // The client is a local of this test, so the static pointer must not outlive it.
  LocalClient::current = nullptr;
  EXPECT_EQ(Shard::made, 2) << "its own part, and the copy that will show";
  EXPECT_TRUE(world.FindComponents<Shard>(true).empty());
}

TEST_F(EffectsTest, AnOldHolderStopsNobodyElsesEffect) {
  const PlayedFX first = Play({}, hero->GetSceneObject());
  // Five frames of 0.05 s make 0.25 s.
  for (int32_t i = 0; i < 5; ++i) Frame();  // 0.2 s is its life
  EXPECT_FALSE(EffectPlayer::current->IsPlaying(first));
  EXPECT_FALSE(first.instance->IsActiveSelf());

  const PlayedFX second = Play({}, hero->GetSceneObject());
  // The first instance is back in the pool, and the second effect may well use the same one. An
  // old handle must therefore be told from a new one by more than its instance.
  EffectPlayer::current->Stop(first);
  EXPECT_TRUE(EffectPlayer::current->IsPlaying(second));
  EffectPlayer::current->Stop(second);
  EXPECT_FALSE(second.instance->IsActiveSelf());
}

TEST_F(EffectsTest, ACloakThatEndsShowsOnlyWhatItHasHidden) {
  Player& foe = AddPlayer("Foe", V(0, 0, 0), 2);
  BaseFX fx;
  fx.bindType = FXBindType::Actor;
  const PlayedFX played = Play(fx, foe.GetSceneObject());
  const auto& aura = *played.instance;
  for (const bool isBurrowed : {false, true}) {
    // Hidden as long as the hold is kept, which here is the whole inner loop. With the hold, the
    // cloak's end must not show the aura; without it, the aura follows the cloak.
    const auto hold = isBurrowed ? EffectPlayer::current->Hide(played) : nullptr;
    for (const bool isCloaked : {false, true, false}) {
      foe.cloaking = isCloaked;
      // The two rounds take 6 frames of 0.01 s, so the effect is still within its 0.2 s.
      Frame(0.01f);
      EXPECT_EQ(aura.IsActiveSelf(), !isBurrowed && !isCloaked) << isBurrowed;
    }
  }
}

TEST_F(EffectsTest, ACloakHidesEffectsOnEveryPartOfItsPlayer) {
  Player& foe = AddPlayer("Foe", V(0, 0, 0), 2);
  engine::SceneObject& hand = world.CreateObject("Hand", &foe.GetTransform());
  engine::SceneObject& slot = world.CreateObject("Slot", &hand.GetTransform());
  BaseFX onBone;
  onBone.bindType = FXBindType::Bone;
  onBone.bindBoneName = "Hand";
  // One effect on the player itself, one on a bone, and one whose owner is an object two levels
  // below the player. The last has no Player of its own, so the cloak must be found further up.
  const PlayedFX played[] = {Play({}, foe.GetSceneObject()), Play(onBone, foe.GetSceneObject()),
                             Play({}, slot)};
  for (const bool isCloaked : {true, false}) {
    foe.cloaking = isCloaked;
    Frame(0.01f);
    for (const PlayedFX& one : played) EXPECT_EQ(one.instance->IsActiveSelf(), !isCloaked) << one.serial;
  }
}

TEST_F(EffectsTest, EffectsHideWithTheirFighter) {
  auto& sequencer = *original->GetComponent<EffectSequencer>();
  auto& part = sequencer.noneParticleEffects.emplace_back();
  part.gameObject = &world.CreateBlank("Flame");
  // Long enough that no effect ends by itself during the test.
  part.lifeTime = 100;
  Player& foe = AddPlayer("Foe", V(0, 0, 0), 2);
  // Changes the shared template just before each play, so the copies differ. All four play at the
  // same time, so none can be a used copy with old settings.
  const auto play = [&](Player& fighter, bool loops, bool cloaking) {
    part.loop = loops;
    sequencer.cloaking = cloaking;
    return Play({}, fighter.GetSceneObject());
  };
  const PlayedFX all[] = {play(foe, true, true), play(foe, false, true), play(foe, true, false),
                          play(*hero, true, true)};
  // One character for each effect, in the order of `all`: x is visible, - is hidden.
  const auto shown = [&] {
    Frame(0.01f);
    std::string text;
    for (const PlayedFX& one : all) text += one.instance->IsActiveSelf() ? 'x' : '-';
    return text;
  };
  EXPECT_EQ(shown(), "xxxx");
  for (Player* const player : {&foe, hero}) player->stealth.StartCloak(0);
  // The cloak takes both effects of the foe that have `cloaking` set, looping or not. The third
  // has it off and stays. The hero is cloaked too, but he is the own player, and his effect stays
  // visible.
  EXPECT_EQ(shown(), "--xx") << "in grass";
  for (Player* const player : {&foe, hero}) player->EnableRender(false);
  for (Player* const player : {&foe, hero}) player->stealth.StartCloak(1);
  // The cloaks have ended and the bodies are gone. Now an effect hides if it both loops and has
  // `cloaking` set, and this time the own player is no exception. The second doesn't loop and the
  // third isn't cloaking, so they stay.
  EXPECT_EQ(shown(), "-xx-") << "without a body";
  // An effect that begins without a body stays visible: it shows where a burrowed fighter is.
  const PlayedFX trail = play(foe, true, true);
  Frame(0.01f);
  EXPECT_TRUE(trail.instance->IsActiveSelf());
  for (Player* const player : {&foe, hero}) player->EnableRender(true);
  EXPECT_EQ(shown(), "xxxx");
  foe.GetSceneObject().SetActive(false);
  // An inactive fighter takes the same kind of effect with it as one without a body: the first
  // goes, the second and third stay.
  EXPECT_EQ(shown(), "-xxx") << "dead";

  EffectPlayer::current->Stop(all[0]);
  EXPECT_FALSE(all[0].instance->IsActiveSelf()) << "back in its pool";
}

// As the sign on the ground that warns of an attack.
TEST_F(EffectsTest, AnEffectLeftBehindAppearsWithItsPlayer) {
  Player& foe = AddPlayer("Foe", V(0, 0, 0), 2);
  foe.stealth.StartCloak(0);
  const PlayedFX sign = Play({}, foe.GetSceneObject());
  Frame(0.01f);
  // Ends the following of the position, but the sign must still learn when its player becomes
  // visible. It is hidden at this moment and would otherwise stay so.
  EffectPlayer::current->StopFollowing(sign);
  Frame(0.01f);
  EXPECT_FALSE(sign.instance->IsActiveSelf());
  foe.stealth.StartCloak(1);
  Frame(0.01f);
  EXPECT_TRUE(sign.instance->IsActiveSelf());
}

TEST_F(EffectsTest, ACloakThatEndsWhileAMonsterIsBurrowedShowsNoAura) {
  engine::LuaState lua;
  RegisterActorTypes();
  engine::AddTypes<Lair>();
  // Three tables lead from the monster to its aura: monster 7 names the config 'aura', that names
  // the effect Spark, and the tag 'A' finds the health for level 1.
  MonsterDataManager::InitMonsterBaseFXConfigs(Table("{{configID = 'aura', fxName = 'Spark'}}"));
  MonsterDataManager::InitMonsterData(Table("{{monsterID = 7, tag = 'A', baseFXConfigs = 'aura'}}"));
  MonsterDataManager::InitMonsterDataHP(Table("{{tag = 'A', level1 = 1000}}"));
  Player& foe = AddPlayer("Foe", V(0, 0, 0), 2);
  MonsterSpawnInfo info;
  info.monsterID = 7;
  info.level = 1;
  auto& lair = world.CreateObject("Lair").AddComponent<Lair>();
  ASSERT_TRUE(foe.GetSceneObject().AddComponent<MonsterPlayer>().Init(lair, info, {}));
  Arrive();
  const PlayedFX other = Play({}, foe.GetSceneObject());
  // Runs a frame first, since a changed cloak or base effect is applied there. Inactive effects
  // aren't counted. The four calls take 0.04 s in all, well within the life of the other effect.
  const auto countVisible = [&] {
    Frame(0.01f);
    return world.FindComponents<EffectSequencer>(false).size();
  };
  EXPECT_EQ(countVisible(), 2u);
  foe.cloaking = true;
  EXPECT_EQ(countVisible(), 0u);
  // Switched off while the cloak hides the aura anyway. When the cloak ends, one effect returns
  // and not two: the aura now has a reason of its own to stay hidden.
  foe.EnableBaseFXs(false);
  foe.cloaking = false;
  EXPECT_EQ(countVisible(), 1u);
  EXPECT_TRUE(other.instance->IsActiveSelf());
  foe.EnableBaseFXs(true);
  EXPECT_EQ(countVisible(), 2u);
  // The manager is filled through static functions, so its tables would still be there in the next
  // test.
  MonsterDataManager::Clear();
}

TEST_F(EffectsTest, WithoutItsBoneAnEffectEndsAllTheSame) {
  BaseFX fx;
  fx.bindType = FXBindType::Bone;
  fx.bindBoneName = "Hand";
  const PlayedFX lost = Play(fx, hero->GetSceneObject());
  FXInfo info;
  info.name = "Spark";
  PlayedFX placed;
  FXManager::Instance->Play(info, [&](const PlayedFX& made) { placed = made; });
  Arrive();
  // 6 x 0.05 = 0.3 s, more than the 0.2 s after which an effect bound to a fighter ends. The
  // placed one has no owner and no such limit.
  for (int32_t i = 0; i < 6; ++i) Frame();
  EXPECT_FALSE(EffectPlayer::current->IsPlaying(lost));
  EXPECT_TRUE(EffectPlayer::current->IsPlaying(placed))
      << "what somebody put into the world he also takes away";
}

TEST_F(EffectsTest, WhatStopsFollowingEndsInItsOwnTime) {
  const PlayedFX sign = Play({}, hero->GetSceneObject());
  Frame();
  EffectPlayer::current->StopFollowing(sign);
  hero->GetTransform().SetPosition({5, 0, 5});
  Frame();
  EXPECT_EQ(sign.instance->GetTransform().GetPosition(), (Vector3{1, 0, 2}));
  world.DestroyNow(hero->GetSceneObject());
  // Once it has stopped following, the end of its owner no longer ends it. Its own time does: 0.05
  // + 0.05 + 0.2 s is past its 0.2 s.
  EXPECT_TRUE(EffectPlayer::current->IsPlaying(sign));
  Frame(0.2f);
  EXPECT_FALSE(EffectPlayer::current->IsPlaying(sign));
}

TEST_F(EffectsTest, NothingAppearsForWhoHasGone) {
  engine::ObjectPool& pool = engine::ObjectPool::Create("Bolts");
  engine::SceneObject& bolt = world.CreateBlank("Bolt");
  bolt.AddComponent<ResourceOwner>();
  for (const FXBindType bound : {FXBindType::Actor, FXBindType::Bone}) {  // without such a bone it lies free
    for (const bool pooled : {false, true}) {
      // Declared anew in each round, because the callback sets it and must not run in any of the
      // four.
      bool ready = false;
      BaseFX fx;
      fx.stateFXName = "Spark";
      fx.bindType = bound;
      engine::SceneObject& asker = pooled ? *pool.Spawn(&bolt) : engine::Instantiate(bolt);
      EffectPlayer::current->Play(fx, asker, [&](const PlayedFX&) { ready = true; });
      // A despawned asker still exists in its pool, unlike a destroyed one, so asking whether the
      // object is alive isn't enough. The cast gives both branches the type void, as the operator
      // needs.
      pooled ? static_cast<void>(pool.Despawn(asker)) : world.DestroyNow(asker);
      Arrive();
      EXPECT_FALSE(ready) << static_cast<int32_t>(bound) << pooled;
    }
  }
}

TEST_F(EffectsTest, OnlyOpponentsShowWhatIsMeantForEnemies) {
  Player& enemy = AddPlayer("Villain", V(3, 0, 3), 2);
  BaseFX fx;
  fx.showForEnemy = true;
  // For the own side the callback doesn't deliver an effect, so Play returns its empty result.
  EXPECT_FALSE(Play(fx, hero->GetSceneObject()));
  EXPECT_TRUE(Play(fx, enemy.GetSceneObject()));
}

TEST_F(EffectsTest, AMarkerLeadsTheOwnPlayerAsItsStickPoints) {
  engine::SceneObject& original = world.CreateBlank("Arrow");
  settings->playerOptions.moveDian = &original;
  const auto find = [&] { return world.Find("Arrow(Clone)"); };
  // A reference into the input manager: writing to it is how the test moves the stick.
  engine::Vector3& direction = hero->GetInputManager().onSelfMoveDir;
  Frame();
  EXPECT_FALSE(find());
  direction = {0.5f, 0, 0};
  Frame();
  engine::SceneObject* const marker = find();
  ASSERT_TRUE(marker);
  // The marker stands at the hero's place plus the stick's direction: 1 + 0.5 = 1.5. Half a push
  // shortens the distance, but the marker still faces along the full unit vector.
  EXPECT_EQ(marker->GetTransform().GetPosition(), Vector3(1.5f, 0, 2));
  EXPECT_EQ(marker->GetTransform().GetForward(), Vector3(1, 0, 0));
  hero->isDead = true;
  Frame();
  EXPECT_FALSE(marker->IsActiveSelf());
  hero->isDead = false;
  direction = {0, 0, 1};
  Frame();
  EXPECT_TRUE(marker->IsActiveSelf());
  EXPECT_EQ(marker->GetTransform().GetPosition(), Vector3(1, 0, 3));
  // Clearing the keys counts as letting go of the stick, so the marker hides again. It is kept and
  // not destroyed, as after the hero's death.
  hero->GetInputManager().ClearBattleKeys();
  Frame();
  EXPECT_FALSE(marker->IsActiveSelf());
}

TEST_F(EffectsTest, PartsAppearAndGoOnTime) {
  engine::SceneObject& flash = world.CreateBlank("Flash");
  auto& sequencer = *original->GetComponent<EffectSequencer>();
  // Both parts end at 1.5 s: one appears at 0.5 s and lasts 1 s, the other appears at 1 s and
  // lasts 0.5 s. They share one template object.
  for (const auto& [delay, life] : {std::pair(0.5f, 1.0f), std::pair(1.0f, 0.5f)}) {
    auto& part = sequencer.noneParticleEffects.emplace_back();
    part.gameObject = &flash;
    part.delay = delay;
    part.lifeTime = life;
  }
  const PlayedFX played = Play({}, hero->GetSceneObject());
  const engine::Transform& effect = played.instance->GetTransform();
  // One character for each part that has been made so far. A part still in its delay has no child
  // yet and adds nothing.
  const auto shown = [&] {
    std::string text;
    for (const engine::Transform* part : effect.GetChildren())
      text += part->GetSceneObject().IsActiveSelf() ? 'x' : '-';
    return text;
  };
  std::string story;
  for (int32_t i = 0; i < 17; ++i) {
    Frame(0.1f);
    story += shown() + " ";
  }
  // 17 frames of 0.1 s: 4 empty, 5 with one part from 0.5 s on, 5 with both from 1.0 s on, and 3
  // with both inactive from 1.5 s on. The ended parts stay as children.
  EXPECT_EQ(story, "    x x x x x xx xx xx xx xx -- -- -- ");
  EXPECT_FALSE(EffectPlayer::current->IsPlaying(played));
}

// The parts of a used effect were on other ground before.
TEST_F(EffectsTest, PartsLieOnTheGroundBelowThemEachTime) {
  auto& part = original->GetComponent<EffectSequencer>()->noneParticleEffects.emplace_back();
  part.gameObject = &world.CreateBlank("Flash");
  part.lifeTime = 0.1f;
  part.offset = {0, 3, 0};
  const auto show = [&](bool grounded) {
    BaseFX fx;
    fx.placeOnGround = grounded;
    const PlayedFX played = Play(fx, hero->GetSceneObject());
    Frame();
    const float height = played.instance->GetTransform().GetChild(0).GetPosition().y;
    // Stopped each time, so that the next call can get the same instance from the pool. The third
    // call then shows that a part once laid on the ground gets its height of 3 back.
    EffectPlayer::current->Stop(played);
    return height;
  };
  EXPECT_FLOAT_EQ(show(false), 3);
  EXPECT_NEAR(show(true), 0.2f, 1e-3f);
  EXPECT_FLOAT_EQ(show(false), 3);
}

TEST_F(EffectsTest, MarksOverAHeadStandInARow) {
  settings->characterOptions.headFXArgs.fxSpace = 1;
  HeadEffects* const head = CharacterView::current->GetHeadEffects(*hero, true);
  for (const char* name : {"Slow", "Poison", "Stun"}) head->Play(name);
  const engine::Transform& row = *hero->GetTransform().Find("HeadFXPivot");
  // Reads the slots in the order of the children, which needn't be their order in the row.
  const auto places = [&] {
    std::vector<float> x;
    for (const engine::Transform* slot : row.GetChildren()) x.push_back(slot->GetLocalPosition().x);
    return x;
  };
  // With a space of 1, three marks are centred on the head: 1, 0 and -1.
  EXPECT_THAT(places(), testing::ElementsAre(1, 0, -1));
  // The next takes the free place; what was loading for the first ends on arrival.
  head->Stop("Slow");
  // Stopping a mark that isn't there and playing one without a name must both leave the row as it
  // is.
  head->Stop("Nothing");
  head->Play("");
  head->Play("Burn");
  // Burn takes over the first child, which was Slow's, but stands last in the row. Poison moves up
  // to 1 and Stun to 0.
  EXPECT_THAT(places(), testing::ElementsAre(-1, 1, 0));
  Arrive();
  int32_t active = 0;
  for (const auto* effect : world.FindComponents<EffectSequencer>()) active += effect->IsActiveAndEnabled();
  // Four templates arrive, for Slow, Poison, Stun and Burn. Slow was stopped before, so three
  // remain active.
  EXPECT_EQ(active, 3);
}

}  // namespace
}  // namespace battle
