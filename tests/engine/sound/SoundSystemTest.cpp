/*
 * Plays events and clips through a sound system that mixes into memory, and judges them by the
 * loudness of each side and by their playback state. The constructor loads the banks, a test
 * starts an event, and Listen then moves the clock on in steps of at most 0.02 seconds and keeps
 * the peaks. The seconds that a test listens add up to a place in its sound, and tones that begin
 * late in their file show whether that place was kept.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/sound/SoundListener.h"
#include "tests/engine/sound/Tones.h"

namespace engine {
namespace {

class SoundSystemTest : public testing::Test {
 protected:
  // The event:/far is named for a bank Other that isn't loaded here, which lets a test tell an
  // event that isn't loaded from one that doesn't exist.
  SoundSystemTest() {
    const std::string events = R"([
      {"path": "event:/step", "sounds": ["short"]},
      {"path": "event:/late", "sounds": ["late"]},
      {"path": "event:/song", "sounds": ["long"]},
      {"path": "event:/hum", "sounds": ["short"], "loops": true, "fadeOut": 1},
      {"path": "event:/wolf", "sounds": ["short"], "loops": true, "nearest": 1, "farthest": 21}])";
    EXPECT_EQ(sound.system.LoadBank("Main.strings", MakeBankBytes("[]", {}, R"([
      {"bank": "Main", "events": ["event:/step", "event:/late", "event:/song", "event:/hum", "event:/wolf"]},
      {"bank": "Other", "events": ["event:/far"]}])"),
                                    true),
              SoundResult::Ok);
    // The short sound lasts 0.5 seconds. The late one lasts 3 with its tone from second 2, and the
    // long one 13 with its tone from second 12, so both end one second after their tone begins.
    EXPECT_EQ(sound.system.LoadBank("Main",
                                    MakeBankBytes(events, {{"short", MakeTone(0.5)},
                                                           {"late", MakeTone(3, 2)},
                                                           {"long", MakeTone(13, 12)}}),
                                    true),
              SoundResult::Ok);
  }
  EventInstance Make(std::string_view path) {
    EventInstance instance;
    EXPECT_EQ(sound.system.CreateInstance(path, instance), SoundResult::Ok);
    return instance;
  }
  // Update(0) lets the system take up the start without any time passing, so what a test listens
  // to afterwards counts from the beginning of the sound.
  EventInstance Start(std::string_view path) {
    EventInstance instance = Make(path);
    EXPECT_EQ(instance.Start(), SoundResult::Ok);
    sound.system.Update(0);
    return instance;
  }
  static PlaybackState StateOf(const EventInstance& instance) {
    PlaybackState state = PlaybackState::Stopped;
    instance.GetPlaybackState(state);
    return state;
  }
  SoundInMemory sound;
};

TEST_F(SoundSystemTest, PlaysAnEventToItsEnd) {
  EventInstance step = Make("event:/step");
  EXPECT_EQ(StateOf(step), PlaybackState::Stopped);
  step.Start();
  EXPECT_EQ(StateOf(step), PlaybackState::Playing);
  sound.system.Update(0);
  const float full = sound.Listen(0.4).left;
  EXPECT_GT(full, 0.2f);
  EXPECT_EQ(StateOf(step), PlaybackState::Playing);
  sound.Listen(0.2);
  EXPECT_EQ(StateOf(step), PlaybackState::Stopped);
  EXPECT_FALSE(sound.Listen(0.2).Any());
  // Again, with another volume.
  step.SetVolume(0.25f);
  step.Start();
  sound.system.Update(0);
  EXPECT_NEAR(sound.Listen(0.4).left, full / 4, 0.01f);
}

TEST_F(SoundSystemTest, SaysWhatCantBePlayed) {
  EventInstance instance = Make("event:/step");
  // A failed creation empties the handle that is passed in, even though it held a valid instance
  // before.
  EXPECT_EQ(sound.system.CreateInstance("event:/nothing", instance), SoundResult::EventNotFound);
  EXPECT_FALSE(instance.IsValid());
  EXPECT_EQ(instance.Start(), SoundResult::NoInstance);
  EXPECT_EQ(sound.system.CreateInstance("event:/far", instance), SoundResult::EventNotLoaded);
  // The name is looked at before the bytes, or the empty text would count as damaged.
  EXPECT_EQ(sound.system.LoadBank("Main", "", true), SoundResult::BankAlreadyLoaded);
  const LogCapture log;
  const std::string bank =
      MakeBankBytes(R"([{"path": "event:/a", "sounds": ["a"]}])", {{"a", MakeTone(0.1)}});
  // Nothing, a piece of the beginning, and all but the last byte. The name stays free after a
  // failure, or the second try would give BankAlreadyLoaded.
  for (const size_t size : {size_t(0), size_t(20), bank.size() - 1})
    EXPECT_EQ(sound.system.LoadBank("Other", bank.substr(0, size), true), SoundResult::BankDamaged);
}

TEST_F(SoundSystemTest, ADamagedSoundIsSilentAndLeavesTheOthersOfItsBank) {
  const LogCapture log;
  const char* const events = R"([{"path": "event:/good", "sounds": ["good"]},
                                 {"path": "event:/bad", "sounds": ["bad"], "loops": true}])";
  const std::string names = R"([{"bank": "Mixed", "events": ["event:/good", "event:/bad"]}])";
  const std::string bank = MakeBankBytes(events, {{"good", MakeTone(1)}, {"bad", "RIFF"}}, names);
  ASSERT_EQ(sound.system.LoadBank("Mixed", bank, false), SoundResult::Ok);
  EventInstance bad = Start("event:/bad");
  EXPECT_FALSE(sound.Listen(0.1).Any());
  // The event loops, so it would not have ended by itself if it were merely silent.
  EXPECT_EQ(StateOf(bad), PlaybackState::Stopped);
  EXPECT_TRUE(log.Contains("bad can't be played"));
  Start("event:/good");
  EXPECT_TRUE(sound.Listen(0.1).Any());
}

TEST_F(SoundSystemTest, PausesWhereItIs) {
  EventInstance late = Start("event:/late");
  // The tone begins at second 2. After the pause the sound goes on from 1.9 and reaches it within
  // 0.3 seconds. Had its clock run through the pause, its 3 seconds would be long over.
  sound.Listen(1.9);
  late.SetPaused(true);
  EXPECT_FALSE(sound.Listen(5).Any());
  EXPECT_EQ(StateOf(late), PlaybackState::Playing);
  late.SetPaused(false);
  EXPECT_TRUE(sound.Listen(0.3).Any());
}

TEST_F(SoundSystemTest, AReleasedEventFadesOut) {
  EventInstance hum = Start("event:/hum");
  const float full = sound.Listen(2).left;
  hum.Stop();
  EXPECT_EQ(StateOf(hum), PlaybackState::Stopping);
  hum.Release();
  EXPECT_FALSE(hum.IsValid());
  sound.Listen(0.5);
  // This is heard between 0.5 and 0.6 seconds into a fade of one second. The 0.5 seconds after it
  // lead to 1.1, past the end.
  const float half = sound.Listen(0.1).left;
  EXPECT_GT(half, full * 0.3f);
  EXPECT_LT(half, full * 0.6f);
  sound.Listen(0.5);
  EXPECT_FALSE(sound.Listen(0.5).Any());
}

TEST_F(SoundSystemTest, ItsPlaceIsHeard) {
  EventInstance wolf = Start("event:/wolf");
  sound.system.SetListener({100, 0, 0}, Quaternion::Euler({0, 90, 0}));  // looks along x
  const auto at = [&](Vector3 position) {
    wolf.SetPosition(position);
    sound.Listen(0.1);
    return sound.Listen(0.1);
  };
  // Whoever looks along x has negative z on the right.
  const Heard right = at({100, 0, -5});
  EXPECT_GT(right.right, 2 * right.left);
  const Heard left = at({100, 0, 5});
  EXPECT_GT(left.left, 2 * left.right);
  EXPECT_LT(at({118, 0, 0}).left, at({102, 0, 0}).left / 2);
  EXPECT_FALSE(at({125, 0, 0}).Any());
}

// The device vanishes before the tone comes, with a sound that is decoded whole and one that is read as it
// plays.
TEST_F(SoundSystemTest, GoesOnWithoutItsOutput) {
  for (const auto& [path, tone] : {std::pair("event:/late", 2.0), {"event:/song", 12.0}}) {
    EventInstance instance = Start(path);
    sound.Listen(0.5);
    sound.system.LoseOutput();
    sound.Listen(0.5);
    EXPECT_EQ(sound.system.GetOutput(), nullptr);
    // One second has passed, half of it without an output, and this leads to 0.2 seconds before
    // the tone. The next 0.1 is still silent, and the 0.5 after that reach the tone.
    sound.Listen(tone - 1 - 0.2);
    EXPECT_TRUE(sound.system.UseOutput(&SoundOutput::OpenMemory));
    EXPECT_FALSE(sound.Listen(0.1).Any()) << path;
    EXPECT_TRUE(sound.Listen(0.5).Any()) << path;
    sound.Listen(1);
    EXPECT_EQ(StateOf(instance), PlaybackState::Stopped) << path;
    // Nobody hears this one at all.
    instance.Start();
    sound.system.LoseOutput();
    sound.Listen(tone);
    EXPECT_EQ(StateOf(instance), PlaybackState::Playing) << path;
    sound.Listen(1.1);
    EXPECT_EQ(StateOf(instance), PlaybackState::Stopped) << path;
    sound.system.UseOutput(&SoundOutput::OpenMemory);
  }
}

TEST_F(SoundSystemTest, FindsAnOutputAgain) {
  int opened = 0;
  // The first and third calls fail, the second and fourth succeed. The system keeps this function
  // and calls it again as time passes, both after a failed opening and after a loss.
  const bool isOpen = sound.system.UseOutput([&] {
    ++opened;
    return opened % 2 == 0 ? SoundOutput::OpenMemory() : nullptr;
  });
  EXPECT_FALSE(isOpen);
  sound.Listen(6);
  EXPECT_NE(sound.system.GetOutput(), nullptr) << "somebody else had the device at the start";
  sound.system.LoseOutput();
  sound.Listen(8);
  EXPECT_EQ(sound.system.GetOutput(), nullptr);
  sound.Listen(4);
  EXPECT_NE(sound.system.GetOutput(), nullptr);
  EXPECT_EQ(opened, 4);
}

// More than the library mixes at once: none is lost, and a long one doesn't fail either.
TEST_F(SoundSystemTest, AnyNumberPlays) {
  std::vector<EventInstance> all;
  for (int i = 0; i < 400; ++i) all.push_back(Start("event:/hum"));
  sound.Listen(1);
  for (const EventInstance& instance : all) EXPECT_EQ(StateOf(instance), PlaybackState::Playing);
  for (EventInstance& instance : all) instance.Stop(false);
  // The returned handle lives until the whole expression ends, so it is still held during the
  // listening.
  EXPECT_TRUE((Start("event:/step"), sound.Listen(0.3).Any()));
}

TEST_F(SoundSystemTest, ALongFrameDoesntEndALongSound) {
  const EventInstance song = Start("event:/song");
  sound.system.Update(3);
  sound.system.Update(0.02);
  EXPECT_EQ(StateOf(song), PlaybackState::Playing);
}

TEST_F(SoundSystemTest, PlaysClipsOfTheInterface) {
  AudioClip clip;
  TextAsset file("click", MakeTone(0.2));
  clip.file = &file;
  sound.system.Play(clip, 1, 1);
  sound.system.Update(0);
  const float full = sound.Listen(0.3).left;
  InterfaceSounds::volume = 0.5f;
  sound.system.Play(clip, 0.5f, 2);
  sound.system.Update(0);
  // Half the volume of the clip times half that of the interface makes a quarter. At pitch 2 the
  // 0.2 seconds last 0.1, so the tone still sounds up to 0.08 and is over at 0.13.
  EXPECT_NEAR(sound.Listen(0.08).left, full / 4, 0.01f);
  sound.Listen(0.05);
  EXPECT_FALSE(sound.Listen(0.1).Any()) << "twice the pitch takes half the time";
  // The volume is static and would otherwise stay at half for the tests that run afterwards.
  InterfaceSounds::volume = 1;
  TextAsset damaged("bad", "RIFF");
  AudioClip bad;
  bad.file = &damaged;
  const LogCapture log;
  sound.system.Play(bad, 1, 1);
  sound.system.Update(0);
  EXPECT_TRUE(log.Contains("can't be played"));
}

TEST_F(SoundSystemTest, OneListenerHears) {
  World world;
  RegisterSoundTypes();
  EventInstance wolf = Start("event:/wolf");
  const auto add = [&](Vector3 position) -> SoundListener& {
    SceneObject& object = world.CreateObject("Ear");
    object.GetTransform().SetPosition(position);
    return object.AddComponent<SoundListener>();
  };
  const auto hears = [&] {
    world.Frame(0.02);
    sound.Listen(0.1);
    return sound.Listen(0.1).Any();
  };
  add({0, 0, 1});
  EXPECT_TRUE(hears());
  // The listener that was added last counts. From 50 away it can't hear the wolf, whose range ends
  // at 21, and once it stops listening the earlier one is used again.
  SoundListener& far = add({50, 0, 0});
  EXPECT_FALSE(hears());
  far.GetComponent<AudioListener>()->SetListening(false);
  EXPECT_TRUE(hears());
}

}  // namespace
}  // namespace engine
