/*
 * Tests the object pools, the logging front end and the two kinds of singleton. All but the
 * locally made pools keep static state, so a test has to undo what it changes, such as handlers,
 * prefix, trace path or live instances, before the next one relies on it. Reuse is checked by
 * comparing addresses, and callbacks by counting their calls.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "core/Logging.h"
#include "core/ObjectPool.h"
#include "core/unused/Singletons.h"
#include "engine/base/Files.h"
#include "tests/support/TestFolder.h"

namespace core {
namespace {

using Lockstep::Logging::Debug;
using Lockstep::Logging::Logger;
using testing::ElementsAre;

struct Pooled : Vantorel::IPooledObject {
  void OnEnterPool() override { ++entered; }
  int entered = 0;
};

TEST(ObjectPool, LastReleasedComesOutFirst) {
  using Pool = Vantorel::ObjectPool<Pooled>;
  Pool::Warmup(3);
  EXPECT_EQ(Pool::size(), 3u);
  auto a = Pool::Claim(), b = Pool::Claim();
  // Plain pointers remember which object is which after the owning ones have been moved into the
  // pool.
  const Pooled *const first = a.get(), *const second = b.get();
  Pool::Release(std::move(a));
  Pool::Release(std::move(b));
  a = Pool::Claim();
  b = Pool::Claim();
  EXPECT_EQ(a.get(), second);
  EXPECT_EQ(b.get(), first);
  // Once for the warm-up and once for the release.
  EXPECT_EQ(b->entered, 2);
}

TEST(ObjectPool, ASecondReleaseIsRefused) {
  const engine::LogCapture log;
  VTPool::ObjectPool<std::string> pool;
  std::string& text = pool.Get();
  pool.Release(text);
  // A second entry for the same object would let two later callers share it, so the pool logs the
  // call and keeps its count at 1.
  pool.Release(text);
  EXPECT_EQ(pool.countInactive(), 1u);
  EXPECT_TRUE(log.Contains("already released"));
  auto& list = VTPool::ListPool<int>::Get();
  list = {1, 2};
  VTPool::ListPool<int>::Release(list);
  // The list comes back without the 1 and 2 it was released with.
  EXPECT_TRUE(VTPool::ListPool<int>::Get().empty());
}

TEST(ObjectPool, EachNewObjectIsPreparedOnce) {
  std::vector<int32_t> made;
  int got = 0;
  int back = 0;
  VTPool::ObjectPool<std::string> pool([&](auto&) { ++got; }, [&](auto&) { ++back; },
                                       [&](auto&, int32_t number) { made.push_back(number); }, 3);
  EXPECT_EQ(pool.countInactive(), 3u);
  // Objects made in advance also go through the get and release callbacks, once each.
  EXPECT_EQ(got, 3);
  EXPECT_EQ(back, 3);
  for (int i = 0; i < 4; ++i) pool.Get();
  // Numbers run from 0 to 2 for the objects made in advance, but the first one made on demand gets
  // 4.
  EXPECT_THAT(made, ElementsAre(0, 1, 2, 4));
  EXPECT_EQ(pool.countActive(), 4u);
}

TEST(Logging, FiltersFormatsAndPrefixes) {
  std::vector<std::string> lines;
  Logger::RemoveHandler(Logger::kDefaultHandler);
  const int id = Logger::AddHandler([&](const auto& args) { lines.push_back(args.Message); });
  Logger::Trace("hidden");
  // Without arguments the text isn't treated as a format, so the braces stay.
  Debug::Log("a{0}");
  Debug::Log("a{0}", "x");
  Debug::prefix.SetPrefix("p:");
  Debug::Assert(true, "fine");
  Debug::Assert(false, "m");
  // An exception is logged as its type and its text, and braces in that text are left alone too.
  Debug::LogError(std::out_of_range("{0}"));
  Debug::prefix.SetPrefix("");
  Logger::RemoveHandler(id);
  Debug::LogError("nobody");
  EXPECT_THAT(lines, ElementsAre("a{0}", "ax", "AssertFailed!!! p:m", "p:std::out_of_range: {0}"));
}

TEST(Logging, TracesIntoAFreshFile) {
  const TestFolder folder;
  const std::filesystem::path path = folder.path / "trace.txt";
  engine::WriteFile(path, "an older and longer text");
  // No path is set yet, so this text is lost rather than kept for the file.
  Debug::Trace("dropped", true);
  Debug::SetTraceSavePath(path);
  Debug::Trace("kept", true);
  Debug::FlushTrace();
  Debug::SetTraceSavePath("");
  std::ifstream file(path);
  EXPECT_EQ(std::string(std::istreambuf_iterator<char>(file), {}), "kept\n");
}

struct Counter : Vantorel::Singleton<Counter> {
  void Init() override { ++count; }
  int count = 0;
};

TEST(Singleton, IsMadeAnewAfterItsRelease) {
  Counter::instance().count += 5;
  // Init ran once, for the first access: 1 + 5 = 6.
  EXPECT_EQ(Counter::instance().count, 6);
  Counter::Release();
  EXPECT_EQ(Counter::instance().count, 1);
}

class Service : public Vantorel::MonoSingleton<Service> {
 public:
  static void Describe(engine::TypeBuilder<Service>& type) {
    type.Name("Test.Service").Base<engine::Component>();
  }
  void Init() override { ++inits; }
  static inline int inits = 0;
};

TEST(MonoSingleton, IsFoundOrMadeUnderBoot) {
  engine::World world;
  engine::Registry::Add<Service>();
  Service::Instance().Startup();
  EXPECT_EQ(world.Find("Boot/Service"), &Service::Instance().GetSceneObject());
  // Needed for the next step: while this instance lives, Instance would have no reason to look for
  // the placed one.
  Service::Instance().DestroySelf();
  Service& placed = world.CreateObject("x").AddComponent<Service>();
  EXPECT_EQ(&Service::Instance(), &placed);
  // One for the instance that was made and one for the placed one.
  EXPECT_EQ(Service::inits, 2);
  world.UnloadScene(world.GetActiveScene());
  // On an object without a parent, the service outlives its scene.
  EXPECT_TRUE(placed.IsAlive());
  placed.DestroySelf();

  // One inside a battle doesn't keep the whole battle.
  const engine::Ref<engine::SceneObject> battle(&world.CreateObject("battle"));
  world.CreateObject("x", &battle->GetTransform()).AddComponent<Service>();
  world.UnloadScene(world.GetActiveScene());
  EXPECT_FALSE(battle);
}

}  // namespace
}  // namespace core
