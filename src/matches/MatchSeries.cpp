/*
 * Plays one match per seed as child processes, all polled from a single thread. A match goes from
 * Start, which launches it, through Follow, which drains its output until that closes, to Tell,
 * which collects the exit code and reports it. RunMatches drives these steps and holds the running
 * matches in a list.
 */
#include "matches/MatchSeries.h"

#include <cstdio>
#include <list>

#include "engine/base/Convert.h"
#include "engine/base/Format.h"
#include "matches/Process.h"

namespace matches {
namespace {

struct RunningMatch {
  MatchOptions options;
  std::unique_ptr<Process> process;
  std::string lastLine;
};

RunningMatch Start(MatchOptions options, int32_t seed) {
  // Main starts a series whenever the first seed isn't above the last, so the child must not
  // inherit the range of this series.
  options.seeds = MatchOptions().seeds;
  options.jobs = MatchOptions().jobs;
  options.seed = seed;
  options.Vary();
  options.work /= engine::Format("{0}", seed);
  std::filesystem::create_directories(options.work);
  auto process = std::make_unique<Process>(options.programs / "match", options.GetArguments(),
                                           std::map<std::string, std::string>(), options.work / "errors.txt");
  return {options, std::move(process), {}};
}

// Reads the match's output; true when the match is over.
bool Follow(RunningMatch& match) {
  for (const std::string& line : match.process->Read(5)) {
    // The last line that isn't empty is kept, as Tell prints it as the reason of a failure.
    if (!line.empty()) match.lastLine = line;
  }
  return match.process->IsSilent();
}

bool Tell(RunningMatch& match) {
  const bool good = match.process->GetExitCode() == 0;
  std::printf("%s  %s\n", good ? "in step" : "FAILED ", match.options.ToString().c_str());
  if (!good) std::printf("         %s\n", match.lastLine.c_str());
  std::fflush(stdout);
  // Only the files of failed matches are kept, as all would fill the disk.
  if (good) std::filesystem::remove_all(match.options.work);
  return good;
}

}  // namespace

bool RunMatches(const MatchOptions& options) {
  const auto [firstSeed, lastSeed] = options.seeds;
  std::list<RunningMatch> running;
  int32_t next = firstSeed, failed = 0;
  while (next <= lastSeed || !running.empty()) {
    while (next <= lastSeed && static_cast<int32_t>(running.size()) < options.jobs)
      running.push_back(Start(options, next++));
    // The 5 ms wait in Follow keeps this loop from spinning. A finished match is erased, and the
    // outer loop then fills its place: with seeds 1 to 5 and two jobs, seed 3 starts once 1 or 2
    // is over.
    for (auto match = running.begin(); match != running.end();) {
      if (!Follow(*match)) {
        ++match;
        continue;
      }
      failed += Tell(*match) ? 0 : 1;
      match = running.erase(match);
    }
  }
  std::printf("%d matches, %d of them failed\n", lastSeed - firstSeed + 1, failed);
  return failed == 0;
}

}  // namespace matches
