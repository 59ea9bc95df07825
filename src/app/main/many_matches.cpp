// Plays many matches in one process, as on a phone, and reports the memory that each leaves behind.
#include <malloc.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <new>
#include <span>

#include "VTPackSystem/ResourceManager.h"
#include "app/GameStart.h"
#include "app/LaunchSettings.h"
#include "engine/Application.h"
#include "engine/Clock.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Convert.h"
#include "engine/base/Log.h"
#include "engine/lua/LuaState.h"
#include "launcher/publish/Publish.h"
#include "lockstep/loop/LockstepManager.h"

namespace {

// Bytes allocated and not freed. The system's count would include freed memory kept for reuse.
std::atomic<int64_t> liveBytes{0};

}  // namespace

void* operator new(size_t size) {
  void* const memory = std::malloc(size);
  if (!memory) throw std::bad_alloc();
  liveBytes += static_cast<int64_t>(malloc_usable_size(memory));
  return memory;
}
void operator delete(void* memory) noexcept {
  liveBytes -= static_cast<int64_t>(malloc_usable_size(memory));
  std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
  operator delete(memory);
}

namespace {

namespace fs = std::filesystem;

constexpr const char* kUsage = R"(usage: many_matches PACKED-CONTENT [MATCHES]

Plays short matches, 200 unless told otherwise, without pauses between frames. What is there when a match begins
must not grow from one match to the next.
)";

// Bytes by which the memory in use may grow with each match on average. The limit is less than the smallest
// object needs. It is higher for scripts, as their garbage collector runs at its own time.
constexpr int64_t kTolerance = 16;
constexpr int64_t kScriptTolerance = 512;

struct MemoryLeft {
  int64_t memory;
  int64_t scripts;
  int64_t objects;
};

MemoryLeft Measure() {
  engine::LuaState& scripts = *engine::LuaState::current;
  scripts.CollectGarbage();
  // Normally unused bundles are closed every few seconds; close them now for a reproducible result. Each call
  // closes only some.
  VTPackSystem::ResourceLoader& bundles = VTPackSystem::ResourceManager::Instance->GetLoader();
  for (int i = 0; i < 10; ++i) bundles.CheckUnusedBundles();
  const double kilobytes =
      scripts.DoString("return collectgarbage('count')", "many_matches").at(0).ToDouble();
  const auto objects = engine::Service<engine::World>().FindComponents<engine::Transform>(true).size();
  return {liveBytes, static_cast<int64_t>(kilobytes * 1024), static_cast<int64_t>(objects)};
}

std::vector<MemoryLeft> Play(const fs::path& shipped, int32_t matches) {
  // Replaces the program's clock by one for which sleeping takes no time.
  engine::SteppedClock clock(engine::Service<engine::Clock>().UtcMilliseconds());
  const engine::ServiceStandIn<engine::Clock> fast(clock);
  const std::vector<std::string> settings = {"player=1", "length=400", "data=" + (shipped / "data").string(),
                                             "matches=" + std::to_string(matches)};
  app::LaunchSettings::Read(settings);
  auto& program = engine::Service<engine::Application>();
  std::vector<MemoryLeft> remains;
  remains.reserve(static_cast<size_t>(matches));
  program.AfterFrame([&, wasRunning = false]() mutable {
    const bool running = battle::LockstepManager::Instance && battle::LockstepManager::Instance->running;
    if (std::exchange(wasRunning, running) || !running) return;
    remains.push_back(Measure());
  });
  program.Run([&](engine::World&) { app::StartGame(shipped); });
  return remains;
}

// Returns the median of a figure, as single matches vary.
int64_t Middle(std::span<const MemoryLeft> matches, int64_t MemoryLeft::*what) {
  std::vector<int64_t> figures;
  for (const MemoryLeft& match : matches) figures.push_back(match.*what);
  const auto middle = figures.begin() + std::ssize(figures) / 2;
  std::ranges::nth_element(figures, middle);
  return *middle;
}

// Compares the last quarter of the matches with the quarter before it; pools and caches fill during the first
// ones.
bool IsSteady(std::span<const MemoryLeft> remains) {
  const size_t quarter = remains.size() / 4;
  const auto last = remains.last(quarter);
  const auto before = remains.subspan(remains.size() - 2 * quarter, quarter);
  const auto growth = [&](int64_t MemoryLeft::*what) {
    return static_cast<long>((Middle(last, what) - Middle(before, what)) / static_cast<int64_t>(quarter));
  };
  const long memory = growth(&MemoryLeft::memory);
  const long scripts = growth(&MemoryLeft::scripts);
  const long objects = growth(&MemoryLeft::objects);
  std::printf("%zu matches; at the end each left %ld bytes, %ld of scripts, %ld objects\n", remains.size(),
              memory, scripts, objects);
  return memory <= kTolerance && scripts <= kScriptTolerance && objects <= 0;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 2 || argv[1][0] == '-') {
    std::fputs(kUsage, stderr);
    return 2;
  }
  try {
    const int32_t matches = argc > 2 ? engine::ParseInt32(argv[2]) : 200;
    const fs::path shipped = fs::temp_directory_path() / ("many_matches." + std::to_string(getpid()));
    launcher::ShipWhole(argv[1], shipped);
    const std::vector<MemoryLeft> remains = Play(shipped, matches);
    fs::remove_all(shipped);
    for (size_t i = 0; i < remains.size(); i += std::max<size_t>(1, remains.size() / 10)) {
      std::printf("match %3zu: %ld bytes, %ld objects\n", i + 1, static_cast<long>(remains[i].memory),
                  static_cast<long>(remains[i].objects));
    }
    if (remains.size() != static_cast<size_t>(matches) || matches < 8) {
      std::printf("%zu of %d matches were played\n", remains.size(), matches);
      return 1;
    }
    return IsSteady(remains) && engine::Log::ErrorCount() == 0 ? 0 : 1;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
