/*
 * Checks small helpers of the core, each test with objects of its own. The coroutine, timer and
 * time helpers are static, so their tests move the time by hand through LTime and call DoUpdate
 * for each step. Several cases look at work that is cut short from within: an action that throws,
 * a latch destroyed by its own action, or a hold that outlives its switch.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <thread>

#include "core/CustomQueue.h"
#include "core/HeldSwitch.h"
#include "core/Latches.h"
#include "core/Logging.h"
#include "core/VisibilitySynchronizer.h"
#include "core/unused/CoroutineHelper.h"
#include "core/unused/NativePool.h"
#include "core/unused/PathUtil.h"
#include "core/unused/ReadOnlyDictionary.h"
#include "core/unused/ReflectionUtility.h"
#include "core/unused/WaitForJobExecute.h"
#include "engine/World.h"
#include "engine/base/Files.h"
#include "tests/support/TestFolder.h"

namespace core {
namespace {

using namespace Lockstep::Util;
using engine::Value;
using testing::ElementsAre;

TEST(WaitForJobExecute, TheLastBatchIsSmaller) {
  WaitForJobExecute jobs(3, 7);
  for (int i = 0; i < 3; ++i) jobs.Start();
  EXPECT_TRUE(jobs.Step());
  for (int i = 0; i < 3; ++i) jobs.Done();
  EXPECT_FALSE(jobs.Step());
  for (int i = 0; i < 3; ++i) jobs.Done();
  // Seven jobs in batches of three leave one after six calls of Done, and the batch size shrinks
  // from 3 to 1 with it.
  EXPECT_EQ(jobs.TotalJobCount, 1);
  EXPECT_EQ(jobs.MaxExecutingJobCount, 1);
}

TEST(CountDownLatch, CallsOnce) {
  int calls = 0;
  CountDownLatch latch(2, [&] { ++calls; });
  for (int i = 0; i < 4; ++i) latch.Done();
  EXPECT_EQ(calls, 1);

  std::unique_ptr<CountDownLatch> own;
  // The action destroys the latch that is calling it and then still reads its own capture, so Done
  // must keep the action alive apart from the latch. Forty characters are too long for the
  // string's inner buffer, which puts them on the heap. The total is 1 + 40 = 41.
  own = std::make_unique<CountDownLatch>(1, [&own, &calls, kept = std::string(40, 'x')] {
    own.reset();
    calls += static_cast<int>(kept.size());
  });
  own->Done();
  EXPECT_EQ(calls, 41);
}

TEST(CoroutineHelper, WaitsAndSurvivesAFailingRoutine) {
  const int id = Lockstep::Logging::Logger::kDefaultHandler;
  Lockstep::Logging::Logger::RemoveHandler(id);
  struct Failing final : LRoutine {
    bool Step() override {
      // The first step succeeds and the second throws; a count that stays at 2 through the later
      // updates shows that a failed routine is dropped.
      if (++steps == 2) throw std::runtime_error("broken");
      return true;
    }
    int steps = 0;
  };
  const auto failing = std::make_shared<Failing>();
  CoroutineHelper::StartCoroutine(failing);
  std::vector<std::string> calls;
  LTime::timeSinceLevelLoad = 3;
  LTime::deltaTime = 0.5f;
  LTimer::AfterSeconds(1, [&] { calls.push_back("after"); });
  bool ready = false;
  LTimer::WaitUntil([&] { return ready; }, [&](bool ok) { calls.push_back(ok ? "ready" : "late"); }, 10);
  LTimer::WaitWhile([&] { return true; }, [&](bool ok) { calls.push_back(ok ? "free" : "timeout"); }, 1);
  // The condition holds already, yet a limit of 0 counts as expired. This callback also comes
  // ahead of those registered before it.
  LTimer::WaitUntil([&] { return true; }, [&](bool ok) { calls.push_back(ok ? "?" : "no time"); }, 0);
  LTime::timeSinceLevelLoad = 4;
  CoroutineHelper::DoUpdate();
  // Set only after the first update, so "ready" can't come earlier than the second one.
  ready = true;
  LTime::timeSinceLevelLoad = 4.1f;
  for (int i = 0; i < 3; ++i) CoroutineHelper::DoUpdate();
  EXPECT_THAT(calls, ElementsAre("no time", "after", "ready", "timeout"));
  EXPECT_EQ(failing->steps, 2);
}

TEST(WaitForSecondsRealtime, CanBeUsedAgain) {
  LTime::DoStart();
  WaitForSecondsRealtime wait(0.01f);
  for (int i = 0; i < 2; ++i) {
    // The first step of each round must wait again, which shows that a finished wait starts over
    // by itself.
    ASSERT_TRUE(wait.Step());
    while (wait.Step()) std::this_thread::yield();
  }
}

TEST(LTimer, AnActionThatFailsRunsOnce) {
  int runs = 0;
  LTimer::OnMainThread([&] { ++runs, throw std::runtime_error("broken"); });
  // An action queued by a running action waits for the next DoUpdate, hence 2 runs after the first
  // update and 3 after the second.
  LTimer::OnMainThread([&] { ++runs, LTimer::OnMainThread([&] { ++runs; }); });
  LTimer::DoUpdate();
  EXPECT_EQ(runs, 2);
  LTimer::DoUpdate();
  EXPECT_EQ(runs, 3);
}

TEST(HeldSwitch, IsOnOnceTheLastHoldEndsUnlessItIsSetOff) {
  std::string told;
  auto light = std::make_unique<HeldSwitch>([&](bool on) { told += on ? '1' : '0'; });
  std::shared_ptr<void> first = light->Hold(), second = light->Hold();
  first.reset();
  EXPECT_EQ(told, "0");
  light->Set(true);
  // Set(true) during a hold is only remembered; it takes effect when the last hold ends, which
  // adds the 1 to the text.
  EXPECT_FALSE(light->IsOn());
  second.reset();
  EXPECT_EQ(told, "001");
  first = light->Hold();
  light->Set(false);
  first.reset();
  EXPECT_FALSE(light->IsOn());
  first = light->Hold();
  // The hold is still there when the switch goes, so ending it afterwards must not touch the
  // switch.
  light.reset();
  first.reset();
  EXPECT_EQ(told, "0010000");
}

TEST(CustomQueue, DropsTheOldest) {
  const auto queue = QueueHelper::Create(2);
  for (const char* item : {"a", "b", "c"}) EXPECT_FALSE(QueueHelper::Enqueue(queue.get(), Value::Of(item)));
  // An empty value isn't stored: it would have pushed out "b", which still comes out first.
  QueueHelper::Enqueue(queue.get(), Value());
  EXPECT_EQ(QueueHelper::Dequeue(queue.get()).ToText(), "b");
  EXPECT_EQ(queue->Dequeue().ToText(), "c");
  // On an empty queue the helper returns an empty value, while the queue's own Dequeue throws.
  EXPECT_TRUE(QueueHelper::Dequeue(queue.get()).IsNone());
  EXPECT_THROW(queue->Dequeue(), std::out_of_range);
}

TEST(NativePool, HandsOutClearedBlocksOnce) {
  NativePool pool(7, true);
  EXPECT_EQ(pool.Get(), nullptr);
  std::byte* const block = pool.ForceGet();
  // The last of the 7 bytes, so that clearing only part of the block would be noticed.
  block[6] = std::byte{1};
  pool.Return(block);
  pool.Return(block);
  EXPECT_EQ(pool.MemSize(), 7);
  EXPECT_EQ(pool.ForceGet(), block);
  EXPECT_EQ(block[6], std::byte{0});
  std::byte* const large = NativeHelper::AllocAndZero(8);
  large[1] = std::byte{5};
  std::byte* const small = NativeHelper::Resize(large, 8, 2);
  // Index 1 is the last byte that fits in the new size of 2; its content must survive the
  // shrinking.
  EXPECT_EQ(small[1], std::byte{5});
  NativeHelper::Free(small);
}

TEST(ReadOnlyDictionary, RefusesChanges) {
  std::map<std::string, int> map{{"a", 1}};
  const ReadOnlyDictionary view(map);
  EXPECT_THROW(view.Set("a", 2), std::logic_error);
  map["b"] = 2;
  // The view reads the map it was made from rather than a copy, so later changes show through it
  // and the map must outlive it.
  EXPECT_EQ(view["b"], 2);
}

TEST(VisibilitySynchronizer, SwitchesWhatStillExists) {
  engine::World world;
  engine::Registry::Add<VisibilitySynchronizer>();
  auto& follower = world.CreateObject("x").AddComponent<VisibilitySynchronizer>();
  engine::SceneObject& kept = world.CreateObject("kept");
  // One target is destroyed before the switch and one is null; neither may keep the last one from
  // being switched.
  follower.targets = {&world.CreateObject("gone"), nullptr, &kept};
  world.Destroy(*follower.targets[0]);
  follower.SetEnabled(false);
  EXPECT_FALSE(kept.IsActiveSelf());
  follower.SetEnabled(true);
  EXPECT_TRUE(kept.IsActiveSelf());
}

TEST(ReflectionUtility, KnowsSubTypesAndFields) {
  const engine::World world;
  engine::Registry::Add<VisibilitySynchronizer>();
  const auto& type = engine::TypeOf<VisibilitySynchronizer>();
  EXPECT_THAT(ReflectionUtility::GetSubTypes(engine::TypeOf<engine::Component>()), testing::Contains(&type));
  EXPECT_THAT(ReflectionUtility::GetInterfaces(type), ElementsAre(&type));
  EXPECT_EQ(ReflectionUtility::GetFieldsOfType(type, engine::TypeOf<bool>()).size(), 1u);
}

TEST(PathUtil, WalksByExtension) {
  const TestFolder folder;
  for (const char* name : {"a.PNG", "b.txt", "sub/c.jpg"}) engine::WriteFile(folder.path / name, "x");
  std::vector<std::string> found;
  const auto note = [&](const std::string& path) { found.push_back(std::filesystem::path(path).filename()); };
  PathUtil::Walk(folder.path, "*.png|*.jpg", note);
  // Only the call with true goes into "sub". Both calls find "a.PNG", as the case of the extension
  // doesn't matter.
  PathUtil::Walk(folder.path, "*.png|*.jpg", note, true);
  // Given a file instead of a folder, Walk reports that file.
  PathUtil::Walk(folder.path / "b.txt", "*", note);
  EXPECT_THAT(found, ElementsAre("a.PNG", "a.PNG", "c.jpg", "b.txt"));
}

}  // namespace
}  // namespace core
