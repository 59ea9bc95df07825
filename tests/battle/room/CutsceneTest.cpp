/*
 * Plays cutscenes through the shared CutsceneManager and checks who is told of their end and what
 * the screen does meanwhile. Play asks a script hook for darkness first, and the cutscene starts
 * when the hook's callback is called; without a hook it starts at once. Tests keep that callback
 * in dark to choose the moment. The manager outlives each test, so the destructor stops it before
 * the hooks and the world go.
 */
#include "battle/room/CutsceneManager.h"

#include <gtest/gtest.h>

#include "engine/World.h"
#include "script_slots/LuaFunctionHelper.h"

namespace battle {
namespace {

class Cutscenes : public testing::Test {
 protected:
  Cutscenes() { engine::Registry::Add<engine::CutscenePlayer>(); }
  ~Cutscenes() override {
    CutsceneManager::Instance->Stop();
    script_slots::LuaFunctionHelper::Clear();
  }
  engine::CutscenePlayer& Add() {
    return world.CreateObject("Cutscene").AddComponent<engine::CutscenePlayer>();
  }
  engine::World world;
  CutsceneManager& manager = *CutsceneManager::Instance;
};

TEST_F(Cutscenes, TheLastToWaitHearsOfTheEnd) {
  std::string heard;
  // Nothing is playing, so the callback runs within the call.
  manager.WaitPlayingCutscene([&] { heard += "0"; });
  EXPECT_EQ(heard, "0");
  engine::CutscenePlayer& cutscene = Add();
  manager.Play(&cutscene);
  EXPECT_TRUE(cutscene.IsPlaying());
  manager.WaitPlayingCutscene([&] { heard += "1"; });
  // There is room for one who waits: this callback replaces the one before it, which is why "1" is
  // never heard.
  manager.WaitPlayingCutscene([&] { heard += "2"; });
  EXPECT_EQ(heard, "0");
  cutscene.Stop();
  EXPECT_EQ(heard, "02");
}

TEST_F(Cutscenes, TheScreenIsDarkFirst) {
  engine::Delegate<void()> dark;
  int32_t lit = 0;
  script_slots::LuaFunctionHelper::FadeInBlackScreen = [&](engine::Delegate<void()> done) { dark = done; };
  script_slots::LuaFunctionHelper::FadeOutBlackScreen = [&](engine::Delegate<void()>) { ++lit; };
  engine::CutscenePlayer& first = Add();
  engine::CutscenePlayer& second = Add();
  manager.Play(&first);
  EXPECT_FALSE(first.IsPlaying());
  // The second cutscene takes the place of the first, which is still waiting for the dark screen.
  // The darkness then starts the second alone.
  manager.Play(&second);
  dark();
  EXPECT_FALSE(first.IsPlaying());
  EXPECT_TRUE(second.IsPlaying());
  second.Stop();
  EXPECT_EQ(lit, 1);
}

TEST_F(Cutscenes, OneThatGoesWhileTheScreenDarkensIsOver) {
  engine::Delegate<void()> dark;
  int32_t lit = 0;
  script_slots::LuaFunctionHelper::FadeInBlackScreen = [&](engine::Delegate<void()> done) { dark = done; };
  script_slots::LuaFunctionHelper::FadeOutBlackScreen = [&](engine::Delegate<void()>) { ++lit; };
  // Hidden or destroyed, the cutscene can no longer start when the screen gets dark. Whoever waits
  // must be told all the same, and the screen must brighten, once a round.
  for (const bool isDestroyed : {false, true}) {
    engine::SceneObject& cutscene = Add().GetSceneObject();
    manager.Play(cutscene.GetComponent<engine::CutscenePlayer>());
    bool seen = false;
    manager.WaitPlayingCutscene([&] { seen = true; });
    if (isDestroyed) {
      world.DestroyNow(cutscene);
    } else {
      cutscene.SetActive(false);
    }
    dark();
    EXPECT_TRUE(seen) << isDestroyed;
  }
  EXPECT_EQ(lit, 2);
  // The match is left with it.
  engine::SceneObject& cutscene = Add().GetSceneObject();
  manager.Play(cutscene.GetComponent<engine::CutscenePlayer>());
  world.DestroyNow(cutscene);
  // The callback for the dark screen never comes here, so Stop itself has to brighten the screen.
  manager.Stop();
  EXPECT_EQ(lit, 3);
}

TEST_F(Cutscenes, AScreenThatFailsHoldsNobodyUp) {
  script_slots::LuaFunctionHelper::FadeInBlackScreen = [](engine::Delegate<void()>) {
    throw std::runtime_error("no");
  };
  script_slots::LuaFunctionHelper::FadeOutBlackScreen = [](engine::Delegate<void()>) {
    throw std::runtime_error("no");
  };
  engine::CutscenePlayer& cutscene = Add();
  // The fade fails before it could report back, so the cutscene has to start without it.
  manager.Play(&cutscene);
  EXPECT_TRUE(cutscene.IsPlaying());
  bool seen = false;
  manager.WaitPlayingCutscene([&] { seen = true; });
  cutscene.Stop();
  EXPECT_TRUE(seen);
}

}  // namespace
}  // namespace battle
