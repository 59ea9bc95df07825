/*
 * Runs whole simulated fights and hashes the dumped state after each tick, so a difference at any
 * tick changes the result. Objects left over at the end are logged as errors, which the log guards
 * print when destroyed and which decide the result of the batch run. A batch reuses one Brawl for
 * its fights, one after another.
 */
#include <algorithm>
#include <cstdio>

#include "digest/Brawl.h"
#include "digest/Groups.h"
#include "engine/base/Log.h"

namespace digest {
namespace {

void Fight(Brawl& brawl, Digest& digest, uint32_t seed, int32_t players, int32_t monsters, int32_t ticks) {
  brawl.Begin(seed, players, monsters);
  for (int32_t tick = 0; tick < ticks; ++tick) {
    brawl.Tick();
    digest.Add(std::string_view(brawl.Dump()));
  }
  for (const std::string& missing : brawl.End()) {
    engine::Log::Error("Fight {0} left something behind: {1}", seed, missing);
  }
}

// Captures the log and prints only errors, when destroyed.
class ErrorsOnlyLog {
 public:
  explicit ErrorsOnlyLog(std::string name) : name_(std::move(name)) {}
  ~ErrorsOnlyLog() {
    for (const auto& line : log_.Lines()) {
      if (line.level == engine::LogLevel::Error)
        std::fprintf(stderr, "%s: %s\n", name_.c_str(), line.text.c_str());
    }
  }
  bool HasErrors() const {
    return std::ranges::any_of(log_.Lines(),
                               [](const auto& line) { return line.level == engine::LogLevel::Error; });
  }

 private:
  std::string name_;
  engine::LogCapture log_;
};

}  // namespace

void DigestBrawl(Digest& digest) {
  const ErrorsOnlyLog quiet("brawl");
  Brawl brawl;
  Fight(brawl, digest, 1, 10, 30, 2000);
}

bool DigestFights(int32_t count, const std::function<void(int32_t seed, const Digest& digest)>& done) {
  bool clean = true;
  const ErrorsOnlyLog begin("the arena");
  Brawl brawl;
  for (int32_t seed = 0; seed < count; ++seed) {
    const ErrorsOnlyLog quiet("fight " + std::to_string(seed));
    Digest digest;
    // Seed 7 gives 2 + 7 % 5 = 4 players and 1 + 7 % 8 = 8 monsters. The sizes repeat after 40
    // seeds.
    Fight(brawl, digest, static_cast<uint32_t>(seed), 2 + seed % 5, 1 + seed % 8, 300);
    done(seed, digest);
    // Read after Fight, so that errors about leftover objects count too.
    clean = clean && !quiet.HasErrors();
  }
  return clean;
}

}  // namespace digest
