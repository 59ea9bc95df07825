// Runs the game from packed content until its scripts quit. The exit code tells whether errors were logged.
#include <malloc.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <ctime>
#include <fstream>
#include <optional>

#include "app/Display.h"
#include "app/GameStart.h"
#include "app/LateBundles.h"
#include "app/LaunchSettings.h"
#include "app/PoseWatch.h"
#include "device/diagnostics/RuntimeInitialize.h"
#include "engine/Application.h"
#include "engine/Clock.h"
#include "engine/FailureReport.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "lockstep/loop/LockstepManager.h"

namespace {

constexpr const char* kUsage = R"(usage: ./play --alone [CONTENT-FOLDER] [NAME=VALUE...]
       client SHIPPED-CONTENT [NAME=VALUE...]

Starts the game with the content that its application is shipped with: app.dat, version.xml, builtin.ab and
whatever else there is. The rest comes from the servers that app.dat names.

  data=FOLDER   for downloaded content; it may be emptied. Preferences lie elsewhere
  http=1        allows servers without encryption
  fps=N         frames a second; 60
  fast=1        time passes as fast as frames are done, for battles that nobody watches
  screen=1      shows the game in a window
  pictures=FOLDER   without a display, pictures of the game go there
  view=1        runs what a battle shows without drawing it
  record=1      keeps battles: the inputs, and all objects after each tick; with draws=1 the random draws too
  late=MS       each bundle takes up to so much longer to load, so that they come in another order
  reload=1      takes over scripts that are saved in the folder Lua beside the program

Scripts read these and all others, as Launch.Get("name").
)";

using app::LaunchSettings;
using battle::LockstepManager;

engine::Application& Program() {
  return engine::Service<engine::Application>();
}

// Lets the heap grow in large steps and keep some free memory. System calls for memory would lengthen ticks
// in which many fighters appear.
void KeepHeap() {
#ifdef M_TOP_PAD  // other libraries than glibc lack these settings
  constexpr int kMegabyte = 1024 * 1024;
  mallopt(M_TOP_PAD, 16 * kMegabyte);
  mallopt(M_TRIM_THRESHOLD, 64 * kMegabyte);
  mallopt(M_MMAP_THRESHOLD, kMegabyte);
#endif
}

// FNV-1a hash of the battle's state; equal on all clients in step.
uint64_t HashBattle() {
  uint64_t hash = 14695981039346656037u;
  for (const char c : LockstepManager::Instance->GetBattleText())
    hash = (hash ^ static_cast<uint8_t>(c)) * 1099511628211u;
  return hash;
}

// Memory of the process in KB.
long GetMemory() {
  long pages = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> pages >> resident;
  return resident * (sysconf(_SC_PAGESIZE) / 1024);
}

// Processor time of this thread in microseconds; other programs don't influence it.
int64_t GetWork() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return int64_t{time.tv_sec} * 1'000'000 + time.tv_nsec / 1000;
}
int64_t tickBegin = 0;

// Prints a line for each tick, which the calling program reads.
void Report(int32_t frame) {
  const int64_t work = GetWork() - tickBegin;
  const LockstepManager& loop = *LockstepManager::Instance;
  std::printf("tick %d %016lx %d %d %ld %ld\n", frame, static_cast<unsigned long>(HashBattle()),
              std::max(0, loop.GetLatestServerFrameID() - frame), loop.GetPingTime(), static_cast<long>(work),
              GetMemory());
}

// Prints frames that took over 100 ms, without the wait for the next frame.
class SlowFrames {
 public:
  static constexpr std::chrono::milliseconds kSlow{100};
  void Begin() { begin_ = std::chrono::steady_clock::now(); }
  void End() const {
    const auto took =
        std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - begin_);
    if (took > kSlow) std::printf("slow frame: %ld ms\n", static_cast<long>(took.count()));
  }

 private:
  std::chrono::steady_clock::time_point begin_;
};

void Play(const std::string& content) {
  SlowFrames frames;
  LockstepManager::onTickBegin.Add([] { tickBegin = GetWork(); });
  LockstepManager::onTick.Add(&Report);
  app::WatchPoses();
  device::RuntimeInitialize::Install();
  std::unique_ptr<app::Display> display;
  Program().BeforeFrame([&] { frames.Begin(); });
  Program().Run([&](engine::World&) {
    app::StartGame(content);
    display = app::Display::Open();
    Program().AfterFrame([&] { frames.End(); });
  });
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 2 || argv[1][0] == '-') {
    std::fputs(kUsage, stderr);
    return 2;
  }
  KeepHeap();
  // Line buffered, so that a reader gets every line, even if this program is killed.
  std::setvbuf(stdout, nullptr, _IOLBF, BUFSIZ);
  // Create the application now: a signal handler must not allocate.
  Program();
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { Program().Quit(); });
  try {
    const std::vector<std::string> settings(argv + 2, argv + argc);
    LaunchSettings::Read(settings);
    engine::SteppedClock clock(engine::Service<engine::Clock>().UtcMilliseconds());
    std::optional<engine::ServiceStandIn<engine::Clock>> fast;
    if (LaunchSettings::GetNumber("fast", 0) != 0) fast.emplace(clock);
    std::optional<app::LateBundles> disk;
    std::optional<engine::ServiceStandIn<VTPackSystem::BundleOpener>> slow;
    if (const int32_t late = LaunchSettings::GetNumber("late", 0); late > 0) {
      disk.emplace(std::chrono::milliseconds(late),
                   static_cast<uint32_t>(LaunchSettings::GetNumber("seed", 1)));
      slow.emplace(*disk);
    }
    Play(argv[1]);
  } catch (const std::exception& error) {
    engine::Log::Error("{0}", error.what());
    engine::FailureReport::Write("crash", error.what());
  }
  return engine::Log::ErrorCount() == 0 ? 0 : 1;
}
