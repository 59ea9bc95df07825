/*
 * Checks how sounds and music start, fade, stop and change places, on a sound system whose banks
 * are built in memory. The fixture loads the banks, marks them as loaded and adds a manager and a
 * listener. Tests then let time pass in short frames and read the level of the music or the number
 * of instances that play. Music sounds at the listener in charge, and sounds with an owner at that
 * owner. A second fixture loads banks out of bundles instead and checks that missing or damaged
 * ones don't hold up the rest.
 */
#include "view/sound/SoundManager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/DispatcherEx.h"
#include "core/TimeInfoManager.h"
#include "engine/ObjectPool.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/scene/SceneTypes.h"
#include "engine/sound/SoundListener.h"
#include "launcher/identity/GameSettings.h"
#include "tests/VTPackSystem/BundleFixture.h"
#include "tests/engine/sound/Tones.h"
#include "tests/lockstep/TestBattle.h"
#include "view/sound/AudioBankLoader.h"
#include "view/sound/AudioEventListener.h"
#include "view/sound/RoomSounds.h"
#include "view/sound/Types.h"

namespace battle {
namespace {

using engine::SoundResult;
using Fade = AudioEventInstance::Fade;

// The step ends by itself, the other three loop. They share one tone, so the tests tell instances
// apart by their event and not by what is heard.
constexpr const char* kEvents = R"([
  {"path": "event:/step", "sounds": ["short"]},
  {"path": "event:/hum", "sounds": ["short"], "loops": true},
  {"path": "event:/forest", "sounds": ["short"], "loops": true},
  {"path": "event:/cave", "sounds": ["short"], "loops": true}])";
constexpr const char* kNames = R"([{"bank": "Main",
  "events": ["event:/step", "event:/hum", "event:/forest", "event:/cave"]}])";

class SoundManagerTest : public testing::Test {
 protected:
  SoundManagerTest() {
    engine::RegisterSceneTypes();
    engine::RegisterSoundTypes();
    RegisterSoundTypes();
    sound.system.LoadBank("Main.strings", engine::MakeBankBytes("[]", {}, kNames), false);
    sound.system.LoadBank("Main", engine::MakeBankBytes(kEvents, {{"short", engine::MakeTone(0.5)}}), false);
    // The banks were loaded directly, so the flag has to be set by hand. While it is false, plays
    // are held back.
    AudioBankLoader::banksLoaded = true;
    manager = &world.CreateObject("Sounds").AddComponent<SoundManager>();
    listener = &AddListener("Ear");
  }
  // These settings are static and would carry over into the next test.
  ~SoundManagerTest() override {
    AudioBankLoader::banksLoaded = false;
    SoundManager::enableAudioMiddleware = true;
    launcher::GameSettings::enableMusic = true;
  }
  AudioEventListener& AddListener(const std::string& name) {
    return world.CreateObject(name).AddComponent<AudioEventListener>();
  }
  void Run(double seconds) {
    // Counting down can leave a tiny rest from rounding. The limit of 1e-6 keeps it from costing
    // one more frame, so 0.1 seconds are five frames.
    for (double left = seconds; left > 1e-6; left -= 0.02) world.Frame(0.02);
  }
  static size_t Playing(const AudioEventSource* source) {
    return static_cast<size_t>(std::ranges::count_if(
        source->GetInstances(), [](const auto& instance) { return instance->isPlaying(); }));
  }
  // No music gives -1, as 0 is the level of music that plays silently.
  float Level() const { return manager->currentMusic() ? manager->currentMusic()->level() : -1; }

  engine::SoundInMemory sound;
  engine::World world;
  engine::Ref<SoundManager> manager;
  engine::Ref<AudioEventListener> listener;
};

TEST_F(SoundManagerTest, OneTrackGoesOverIntoTheNext) {
  // The third argument, 0, lets the track begin silent; other tests pass 1 to begin at full level.
  // A volume of 1 means a level of 0.6, approached at 0.5 a second: 0.3 after 0.6 seconds and 0.6
  // after 1.2.
  manager->PlayMusic({"forest"}, 1, 0, 0);
  EXPECT_EQ(Level(), 0);
  Run(0.6);
  EXPECT_NEAR(Level(), 0.3f, 0.02f);
  Run(0.7);
  EXPECT_FLOAT_EQ(Level(), 0.6f);
  const AudioEventInstancePtr forest = manager->currentMusic();
  manager->PlayMusic({"forest"}, 0.2f, 1, 1);
  EXPECT_EQ(manager->currentMusic(), forest);

  // Both tracks play for a while. In 0.3 seconds the old one falls from 0.6 to 0.3, a rate of 1 a
  // second, and the new one rises to 0.15. Its full level is 0.3, as the volume 0.5 halves the
  // usual 0.6.
  manager->PlayMusic({"event:/cave"}, 0.5f, 0, 0.01f);
  Run(0.3);
  EXPECT_NEAR(forest->level(), 0.3f, 0.02f);
  EXPECT_NEAR(Level(), 0.15f, 0.02f);
  Run(0.5);
  EXPECT_FALSE(forest->isValid());
  EXPECT_FLOAT_EQ(Level(), 0.3f);
  EXPECT_EQ(Playing(listener->audio()), 1u);
}

TEST_F(SoundManagerTest, MusicOnItsWayOutIsNoMusic) {
  manager->PlayMusic({"forest"}, 1, 1, 0);
  Run(0.1);
  EXPECT_TRUE(manager->currentHasMusic());
  // The time is for the whole way down: 0.6 over 2 seconds leaves 0.3 after one second. The track
  // is still there then, but counts as no music.
  EXPECT_TRUE(manager->FadeOutMusicByTime(2));
  Run(1);
  EXPECT_NEAR(Level(), 0.3f, 0.02f);
  EXPECT_FALSE(manager->currentHasMusic());
  // The same track again is heard.
  const AudioEventInstancePtr before = manager->currentMusic();
  // Unlike in the test before, the same name starts a new instance, because the old one is on its
  // way out.
  manager->PlayMusic({"forest"}, 1, 1, 0);
  EXPECT_NE(manager->currentMusic(), before);
  Run(1.2);
  EXPECT_FALSE(before->isValid());
  EXPECT_FLOAT_EQ(Level(), 0.6f);
  // One that turns round in the middle stays.
  manager->FadeOutMusic(0.0f);
  Run(0.5);
  manager->FadeInMusic(0);
  Run(2);
  EXPECT_FLOAT_EQ(Level(), 0.6f);
  // From 0.6 at 0.5 a second the way down takes 1.2 seconds.
  EXPECT_NEAR(manager->FadeOutMusicAndReturnTime(), 1.2f, 0.01f);
  Run(1.3);
  EXPECT_EQ(manager->currentMusic(), nullptr);
  EXPECT_FALSE(manager->FadeOutMusicByTime(1));
}

TEST_F(SoundManagerTest, MusicWithoutANameEndsWhatPlays) {
  manager->PlayMusic({"forest"}, 1, 1, 1);
  Run(0.1);
  // An empty name starts nothing but still ends the current track. With 1 as the last argument it
  // is gone within 0.1 seconds, where the 0.01 of the first test would need 0.6.
  manager->PlayMusic({""}, 1, 0, 1);
  EXPECT_FALSE(manager->currentHasMusic());
  Run(0.1);
  EXPECT_EQ(Playing(listener->audio()), 0u);
  // One that never plays is no music either.
  SoundManager::enableAudioMiddleware = false;
  manager->PlayMusic({"cave"}, 1, 1, 1);
  EXPECT_FALSE(manager->FadeOutMusicByTime(1));
  EXPECT_EQ(manager->FadeOutMusicAndReturnTime(), 0);
}

// Steps of a runner, whose state no tick ends any more. A cry rings out, and what scripts began goes on.
TEST_F(SoundManagerTest, ABattleThatEndsStopsItsLoops) {
  engine::SceneObject& runner = world.CreateObject("runner");
  BaseAudioInfo steps, cry;
  steps.audioClip = {"hum"};
  cry.audioClip = {"step"};
  SoundPlayer::current->Play(steps, runner);
  SoundPlayer::current->Play(cry, runner);
  // Begun through the manager and not through SoundPlayer, so StopLoops leaves it alone although
  // it loops.
  const AudioEventSource* const page = manager->PlaySound({"hum"});
  SoundPlayer::current->StopLoops();
  const auto* const source = runner.GetComponent<AudioEventSource>();
  ASSERT_EQ(Playing(source), 1u);
  EXPECT_EQ(source->GetInstances()[0]->clip.eventName, "step");
  EXPECT_EQ(Playing(page), 1u);
}

TEST_F(SoundManagerTest, LoopsBeginInTicksUntilTheBattleEnds) {
  struct EndingBattle final : TestBattle {
    bool IsOver() const override { return isOver; }
    bool isOver = false;
  } battle;
  engine::Registry::Add<LockstepManager>();
  auto& loop = world.CreateObject("Lockstep").AddComponent<LockstepManager>();
  BaseAudioInfo steps;
  steps.audioClip = {"hum"};
  for (const bool isOver : {false, true}) {
    battle.isOver = isOver;
    engine::SceneObject& runner = world.CreateObject("runner");
    battle.room = [&] { SoundPlayer::current->Play(steps, runner); };
    loop.ExecuteOneDefaultFrame();
    EXPECT_EQ(Playing(runner.GetComponent<AudioEventSource>()), isOver ? 0u : 1u);
  }
}

TEST_F(SoundManagerTest, ThePlayersSettingsHold) {
  AudioEventSource* const source = manager->PlaySound({"hum"}, 0.5f);
  ASSERT_TRUE(source);
  EXPECT_EQ(source->GetInstances()[0]->volume(), 0.5f);
  manager->PlayMusic({"forest"}, 1, 0, 0);
  Run(0.2);
  launcher::GameSettings::SetMusic(false);
  Run(2);
  EXPECT_EQ(Level(), 0);
  // With music switched off a track is still taken on, silently. Otherwise nothing would be there
  // to hear when the setting is switched on again.
  manager->PlayMusic({"cave"}, 1, 0, 0);
  Run(1);
  EXPECT_EQ(Level(), 0);
  EXPECT_TRUE(manager->currentHasMusic());
  launcher::GameSettings::SetMusic(true);
  // No frame has passed since the switch, so the level is restored at once and doesn't rise.
  EXPECT_EQ(Level(), 0.6f);
  launcher::GameSettings::SetSoundFactor(0.25f);
  // The sound was started with 0.5 and ends up at 0.25, not at the product 0.125.
  EXPECT_EQ(source->GetInstances()[0]->volume(), 0.25f);
  EXPECT_EQ(engine::InterfaceSounds::volume, 0.25f);
  // The factor outlives the test, and the fixture doesn't reset it.
  launcher::GameSettings::SetSoundFactor(1);
}

TEST_F(SoundManagerTest, PlaysWaitForTheBanks) {
  AudioBankLoader::banksLoaded = false;
  engine::SceneObject& wolf = world.CreateObject("Wolf");
  manager->PlaySound(&wolf, {"hum"}, 1, 0, 0);
  AudioEventSource* const source = manager->PlaySound(&wolf, {"step"}, 1, 0, 0);
  // Stops a sound that has not begun yet; it must not turn up when the banks arrive.
  manager->StopAudio(source, "hum", false);
  manager->PlayMusic({"forest"}, 1, 0, 0);
  EXPECT_TRUE(manager->currentHasMusic());
  manager->PlayMusic({"cave"}, 1, 0, 0);
  Run(2);
  EXPECT_EQ(Playing(source), 0u);
  AudioBankLoader::banksLoaded = true;
  Run(0.04);
  EXPECT_EQ(Playing(source), 1u);
  EXPECT_EQ(Playing(listener->audio()), 1u) << "the first track was replaced before it began";
  // That late, it rises ten times slower.
  Run(1.16);
  // About 1.2 seconds have passed since the banks arrived. The usual 0.5 a second would give 0.6;
  // at 0.05 it is 0.06.
  EXPECT_NEAR(Level(), 0.06f, 0.01f);
}

TEST_F(SoundManagerTest, WhatCantBePlayedIsNone) {
  EXPECT_FALSE(manager->PlaySound({""}));
  const engine::LogCapture log;
  // An unknown event still returns the source, but with no instance in it, whereas the empty name
  // above returned null.
  AudioEventSource* const source = manager->PlaySound({"nothing"});
  EXPECT_TRUE(log.Contains("AUDIO: event:/nothing not found"));
  EXPECT_TRUE(source->GetInstances().empty());
  SoundManager::enableAudioMiddleware = false;
  manager->PlaySound({"step"});
  Run(0.1);
  EXPECT_TRUE(source->GetInstances().empty());
  SoundManager::enableAudioMiddleware = true;
  listener->SetEnabled(false);
  EXPECT_FALSE(manager->PlaySound({"step"}));
  manager->PlayMusic({"forest"}, 1, 0, 0);
  EXPECT_FALSE(manager->currentHasMusic());
}

TEST_F(SoundManagerTest, AnEndedSoundLeavesAndAStoppedOneFades) {
  engine::SceneObject& wolf = world.CreateObject("Wolf");
  AudioEventSource* const source = manager->PlaySound(&wolf, {"step"}, 1, 0, 0.01f);
  const AudioEventInstancePtr step = source->GetInstances()[0];
  Run(0.6);
  EXPECT_TRUE(source->GetInstances().empty());
  EXPECT_EQ(step->fade, Fade::None);

  manager->PlaySound(source, {"hum"}, 1, 0, 0.01f);
  const AudioEventInstancePtr hum = source->GetInstances()[0];
  manager->StopAudio(source, "hum", false);
  Run(0.5);
  // The last argument of PlaySound, 0.01, makes the level fall by 1 a second. After 0.5 seconds
  // half is left and the sound still plays; after 1.1 it is gone.
  EXPECT_NEAR(hum->level(), 0.5f, 0.03f);
  EXPECT_TRUE(hum->isPlaying());
  Run(0.6);
  EXPECT_FALSE(hum->isValid());
  // With its object it ends at once.
  manager->PlaySound(source, {"hum"}, 1, 0, 0);
  const AudioEventInstancePtr last = source->GetInstances()[0];
  world.Destroy(wolf);
  Run(0.02);
  EXPECT_FALSE(last->isValid());
}

TEST_F(SoundManagerTest, OneListenerListensAndMusicMovesWithTheRole) {
  manager->PlayMusic({"forest"}, 1, 1, 1);
  manager->PlaySound({"hum"});
  AudioEventListener& second = AddListener("Second");
  AudioEventListener& third = AddListener("Third");
  Run(0.1);
  EXPECT_EQ(AudioEventListener::instance, &third);
  EXPECT_FALSE(listener->IsEnabled() || second.IsEnabled());
  // The newest listener is in charge and the others are disabled. One instance plays there: the
  // music moved over, while the hum stayed behind and ended.
  EXPECT_EQ(Playing(third.audio()), 1u);
  EXPECT_EQ(Playing(listener->audio()), 0u);
  EXPECT_EQ(&engine::SoundListener::current->GetSceneObject(), &third.GetSceneObject());
  // The one before is gone too, so the first takes over.
  world.Destroy(second.GetSceneObject());
  world.Destroy(third.GetSceneObject());
  Run(0.1);
  EXPECT_EQ(AudioEventListener::instance, listener.Get());
  EXPECT_TRUE(listener->IsEnabled());
  EXPECT_TRUE(manager->currentHasMusic());
  EXPECT_EQ(Playing(listener->audio()), 1u);
  // On an object that is switched off it waits for that.
  AudioEventListener& battle = AddListener("Battle");
  listener->GetSceneObject().SetActive(false);
  world.DestroyNow(battle.GetSceneObject());
  // The remaining listener can't take over while its object is off, so there is none until that is
  // switched on.
  EXPECT_EQ(AudioEventListener::instance, nullptr);
  listener->GetSceneObject().SetActive(true);
  EXPECT_EQ(AudioEventListener::instance, listener.Get());
}

TEST_F(SoundManagerTest, DesignersSoundsPlayWhereTheirOwnerIs) {
  SoundPlayer& player = *SoundPlayer::current;
  engine::SceneObject& wolf = world.CreateObject("Wolf");
  BaseAudioInfo step;
  EXPECT_FALSE(player.Play(step, wolf));
  step.audioClip = {"hum"};
  auto* const source = static_cast<AudioEventSource*>(player.Play(step, wolf));
  ASSERT_EQ(source, wolf.GetComponent<AudioEventSource>());
  // Ticks that are made up for in one frame don't sound all at once.
  for (int tick = 0; tick < 20; ++tick) EXPECT_EQ(player.Play(step, wolf), source);
  // Requests for the same sound and owner within one frame start one instance. After the next
  // frame the same request adds another.
  EXPECT_EQ(Playing(source), 1u);
  player.Stop(step, *source);
  player.Play(step, wolf);
  EXPECT_EQ(Playing(source), 1u);
  Run(0.02);
  player.Play(step, wolf);
  EXPECT_EQ(Playing(source), 2u);
  step.is2D = true;
  EXPECT_EQ(player.Play(step, wolf), listener->audio());
  world.DestroyNow(manager->GetSceneObject());
  EXPECT_EQ(SoundPlayer::current, nullptr);
}

TEST_F(SoundManagerTest, MissedTicksStartOnlySoundsThatGoOn) {
  engine::SceneObject& wolf = world.CreateObject("Wolf");
  const MissedTicks missed(world);
  BaseAudioInfo step, hum;
  step.audioClip = {"step"};
  hum.audioClip = {"hum"};
  // The step would be long over for players who heard it in time, so it is left out. The loop
  // would still be going on for them.
  SoundPlayer::current->Play(step, wolf);
  SoundPlayer::current->Play(hum, wolf);
  const AudioEventSource* const source = wolf.GetComponent<AudioEventSource>();
  ASSERT_EQ(Playing(source), 1u);
  EXPECT_EQ(source->GetInstances()[0]->clip.eventName, "hum");
}

TEST_F(SoundManagerTest, APooledOwnerTakesItsLoopsAlongAndLetsTheRestRingOut) {
  engine::ObjectPool& pool = engine::ObjectPool::Create("Wolves");
  engine::SceneObject& original = world.CreateBlank("Wolf");
  world.CreateBlank("Jaw", &original.GetTransform());
  engine::SceneObject* const wolf = pool.Spawn(&original);
  std::vector<AudioEventInstancePtr> sounds, loops;
  // The wolf and its child get one step and one loop each, because the pool has to deal with
  // sounds below the object as well.
  for (engine::SceneObject* const owner : {wolf, &wolf->GetTransform().GetChild(0).GetSceneObject()}) {
    manager->PlaySound(owner, {"step"}, 1, 0, 0);
    manager->PlaySound(owner, {"hum"}, 1, 0, 0.01f);
    const auto instances = owner->GetComponent<AudioEventSource>()->GetInstances();
    sounds.push_back(instances[0]);
    loops.push_back(instances[1]);
  }
  const auto playing = [](const auto& instances) {
    return std::ranges::count_if(instances, [](const auto& instance) { return instance->isPlaying(); });
  };
  pool.Despawn(*wolf);
  EXPECT_EQ(playing(sounds), 2);
  // These loops were started with 0.01, which means a fade of a second after StopAudio, but here
  // they are silent at once.
  EXPECT_EQ(playing(loops), 0);
  engine::SceneObject* const dead = pool.Spawn(&original);
  loops.clear();
  for (engine::SceneObject* const owner : {dead, &dead->GetTransform().GetChild(0).GetSceneObject()})
    loops.push_back(manager->PlaySound(owner, {"hum"}, 1, 0, 0.01f)->GetInstances()[0]);
  // Being hidden doesn't stop a loop; going back to the pool does.
  dead->SetActive(false);
  EXPECT_EQ(playing(loops), 2);
  pool.Despawn(*dead);
  EXPECT_EQ(playing(loops), 0) << "of an object that was hidden before";
  // The pool destroys the wolf when many others have returned.
  const engine::Ref<engine::SceneObject> old(wolf);
  for (int32_t i = 0; old && i < 100; ++i) pool.Despawn(*pool.Spawn(&original));
  world.Frame(0.02);
  EXPECT_FALSE(old);
  // The steps outlast even the destruction of their owner. Just one frame has passed, so they are
  // not over by themselves yet.
  EXPECT_EQ(playing(sounds), 2);
}

TEST_F(SoundManagerTest, AStageChangesTheMusic) {
  auto& play = world.CreateObject("Play").AddComponent<RoomPlayAudioBehavoir>();
  play.clip = {"forest"};
  play.delay = 1;
  const auto start = [&] {
    play.Begin();
    play.SetActivated(true);
  };
  start();
  Run(0.5);
  // Ending the node before its delay of 1 has passed must call the music off. The 1.5 seconds in
  // all would otherwise have been enough to start it.
  play.End();
  Run(1);
  EXPECT_FALSE(manager->currentHasMusic());
  start();
  Run(1.1);
  EXPECT_TRUE(manager->currentHasMusic());
  auto& end = world.CreateObject("End").AddComponent<RoomFadeOutAudioBehavior>();
  end.Begin();
  end.SetActivated(true);
  EXPECT_FALSE(end.IsRunning());
  Run(1.3);
  EXPECT_EQ(manager->currentMusic(), nullptr);
}

// Minutes of ticks run within a few frames.
TEST_F(SoundManagerTest, MissedMusicEndsAsItDidForOthers) {
  const MissedTicks missed(world);
  auto& play = world.CreateObject("Play").AddComponent<RoomPlayAudioBehavoir>();
  play.clip = {"forest"};
  play.delay = 1;
  play.Begin();
  play.SetActivated(true);
  // Twenty ticks are added at once to get past the delay of 1. No frame runs in between, so the
  // start of the music must depend on ticks and not on the time that frames take.
  LockstepManager::Instance->frameID += 20;
  core::TimeInfoManager::DoUpdate();
  core::DispatcherEx::Drain();
  EXPECT_TRUE(manager->currentHasMusic());
  auto& end = world.CreateObject("End").AddComponent<RoomFadeOutAudioBehavior>();
  end.Begin();
  end.SetActivated(true);
  Run(2);
  EXPECT_EQ(manager->currentMusic(), nullptr);
}

TEST_F(SoundManagerTest, MusicThatIsSilentAlreadyEndsAtOnce) {
  manager->PlayMusic({"forest"}, 1, 0, 0);
  ASSERT_EQ(Level(), 0);
  manager->FadeOutMusic(0.0f);
  EXPECT_EQ(manager->currentMusic(), nullptr);
  EXPECT_EQ(Playing(listener->audio()), 0u);
}

class AudioBankLoaderTest : public VTPackSystem::BundleTest {
 protected:
  AudioBankLoaderTest() { engine::RegisterSoundTypes(); }
  ~AudioBankLoaderTest() override { AudioBankLoader::banksLoaded = false; }
  // Wraps the bytes as a text asset in the bundle whose name follows from the resource name, where
  // the loader can find it.
  void WriteBank(const std::string& name, const std::string& bytes) {
    const std::string resource = engine::SoundBank::GetResourceName(name);
    Write("audio/" + VTPackSystem::ResourcePathUtil::GetResAssetBundleName(resource),
          {{engine::ContentKind::Text, resource, bytes}});
  }
  engine::SoundInMemory sound;
};

TEST_F(AudioBankLoaderTest, WhatIsMissingOrDamagedDelaysNobody) {
  VTPackSystem::ResourceConfig config;
  config.configs.emplace_back();
  config.configs.back().resType = VTPackSystem::ResourceType::AudioBank;
  config.configs.back().bundleFolder = "audio";
  VTPackSystem::ResourcePathUtil::Init(config);
  WriteManifest("audio", "{}");
  WriteBank("Main.strings", engine::MakeBankBytes("[]", {}, kNames));
  WriteBank("Main", engine::MakeBankBytes(kEvents, {{"short", engine::MakeTone(0.5)}}));
  WriteBank("Broken", "bytes");
  const engine::LogCapture log;

  engine::SoundSettings settings;
  settings.masterBanks = {"Main"};
  // One bank has no bundle, one holds no bank data, and Main is also listed as a master bank.
  // Loading must get through all three and report once.
  settings.banks = {"Missing", "Broken", "Main"};
  int completed = 0;
  AudioBankLoader::LoadBanks(settings, [&] { ++completed; });
  EXPECT_FALSE(AudioBankLoader::banksLoaded);
  Frames(10);
  EXPECT_TRUE(AudioBankLoader::banksLoaded);
  EXPECT_EQ(completed, 1);
  engine::EventInstance instance;
  EXPECT_EQ(sound.system.CreateInstance("event:/step", instance), SoundResult::Ok);
  // All are there already, or none is wanted.
  AudioBankLoader::LoadBanks({}, [&] { ++completed; });
  // With no banks to load the callback runs before LoadBanks returns, as no frame has passed.
  EXPECT_EQ(completed, 2);
}

}  // namespace
}  // namespace battle
