// Plays one match after the other in one process, as a phone does for hours, and tells what each leaves
// behind.
#include <malloc.h>

#include <cstdio>
#include <cstdlib>

#include "app/GameStart.h"
#include "app/LaunchSettings.h"
#include "engine/Application.h"
#include "engine/Clock.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Convert.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/lua/LuaState.h"
#include "launcher/publish/Publish.h"
#include "lockstep/loop/LockstepManager.h"

namespace {

namespace fs = std::filesystem;

constexpr const char* kUsage = R"(usage: many_matches PACKED-CONTENT [MATCHES]

Plays short matches, 200 unless told otherwise, without pauses between frames. What is there when a match begins
must not grow from one match to the next.
)";

// What may stay of a match, such as a longer log, in bytes.
constexpr int64_t kTolerance = 64;

struct Remains {
  int64_t memory;
  int64_t objects;
};

Remains Measure() {
  engine::LuaState& scripts = *engine::LuaState::Current();
  scripts.CollectGarbage();
  const double kilobytes =
      scripts.DoString("return collectgarbage('count')", "many_matches").at(0).ToDouble();
  const struct mallinfo2 heap = mallinfo2();
  const auto objects = engine::World::Get().FindComponents<engine::Transform>(true).size();
  return {static_cast<int64_t>(heap.uordblks + heap.hblkhd) + static_cast<int64_t>(kilobytes * 1024),
          static_cast<int64_t>(objects)};
}

// As an application that needs no server.
void Ship(const fs::path& content, const fs::path& shipped) {
  fs::remove_all(shipped);
  fs::copy(content, shipped, fs::copy_options::recursive);
  launcher::Publish(shipped, {});
  engine::WriteFile(shipped / "app.dat", "requestChannelAPIUrl: false\ndefaultLang: en\nlanguages: [en]\n");
}

std::vector<Remains> Play(const fs::path& shipped, int32_t matches) {
  // Sleeping takes no time.
  engine::SteppedClock clock(engine::Service<engine::Clock>().UtcMilliseconds());
  const engine::Replace<engine::Clock> fast(clock);
  const std::vector<std::string> settings = {"player=1", "length=400", "data=" + (shipped / "data").string(),
                                             "matches=" + std::to_string(matches)};
  app::LaunchSettings::Read(settings);
  auto& program = engine::Service<engine::Application>();
  std::vector<Remains> remains;
  remains.reserve(static_cast<size_t>(matches));
  program.AfterFrame([&, was_running = false]() mutable {
    const bool running = battle::LockstepManager::Instance && battle::LockstepManager::Instance->running;
    if (std::exchange(was_running, running) || !running) return;
    remains.push_back(Measure());
  });
  program.Run([&](engine::World&) { app::StartGame(shipped); });
  return remains;
}

bool IsSteady(const std::vector<Remains>& remains) {
  // Pools and caches fill during the first ones.
  const size_t first = remains.size() / 4;
  const auto count = static_cast<int64_t>(remains.size() - 1 - first);
  const int64_t memory = (remains.back().memory - remains[first].memory) / count;
  const int64_t objects = remains.back().objects - remains[first].objects;
  std::printf("%zu matches; since the %zuth each has left %ld bytes, all together %ld objects\n",
              remains.size(), first + 1, static_cast<long>(memory), static_cast<long>(objects));
  return memory <= kTolerance && objects <= 0;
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
    Ship(argv[1], shipped);
    const std::vector<Remains> remains = Play(shipped, matches);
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
