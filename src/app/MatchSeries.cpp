/*
 * Plays one match per seed, several at once, each in a process of its own, and reports which of
 * them fail. Starting a match derives its options and work folder from the seed and passes them on
 * as command line arguments. A single loop then polls the running matches in turn. Once one falls
 * silent, its exit code decides the verdict and its place goes to the next seed.
 */
#include "app/MatchSeries.h"

#include <cstdio>
#include <list>

#include "app/Process.h"
#include "engine/base/Convert.h"
#include "engine/base/Format.h"

namespace app {
namespace {

struct RunningMatch {
  MatchOptions options;
  std::unique_ptr<Process> process;
  std::string lastLine;
};

std::vector<std::string> Arguments(const MatchOptions& options) {
  std::vector<std::string> arguments;
  std::string text = options.ToString();
  for (size_t begin = 0; begin < text.size();) {
    // At the last word find() gives npos, which min() turns into the text's size, so that begin
    // passes the end and the loop stops. "--a 1" gives "--a" and "1". A value with a space in it
    // would be torn apart.
    const size_t end = std::min(text.find(' ', begin), text.size());
    arguments.push_back(text.substr(begin, end - begin));
    begin = end + 1;
  }
  for (size_t i = 0; i < 2; ++i) {
    if (!options.clients[i].empty())
      arguments.insert(arguments.end(), {engine::Format("--client{0}", i + 1), options.clients[i].string()});
  }
  if (!options.replay) arguments.push_back("--no-replay");
  arguments.insert(arguments.end(), {"--work", options.work.string(), options.content.string()});
  return arguments;
}

RunningMatch Start(MatchOptions options, int32_t seed) {
  // Must precede Vary(), which draws from the seed.
  options.seed = seed;
  options.Vary();
  // A folder for each seed, such as "work/7", keeps matches that run at the same time out of each
  // other's files.
  options.work /= engine::Format("{0}", seed);
  std::filesystem::create_directories(options.work);
  auto process = std::make_unique<Process>(options.programs / "match", Arguments(options),
                                           std::map<std::string, std::string>(), options.work / "errors.txt");
  return {options, std::move(process), {}};
}

// Reads the match's output; true when the match is over.
bool Follow(RunningMatch& match) {
  for (const std::string& line : match.process->Read(5)) {
    // Kept for Tell(), which prints it as the reason of a failure.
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

bool RunMatches(const MatchOptions& options, int32_t firstSeed, int32_t lastSeed, int32_t jobs) {
  std::list<RunningMatch> running;
  int32_t next = firstSeed, failed = 0;
  while (next <= lastSeed || !running.empty()) {
    while (next <= lastSeed && static_cast<int32_t>(running.size()) < jobs)
      running.push_back(Start(options, next++));
    for (auto match = running.begin(); match != running.end();) {
      if (!Follow(*match)) {
        ++match;
        continue;
      }
      failed += Tell(*match) ? 0 : 1;
      // erase() returns the following match, so only the other branch advances the iterator.
      match = running.erase(match);
    }
  }
  std::printf("%d matches, %d of them failed\n", lastSeed - firstSeed + 1, failed);
  return failed == 0;
}

}  // namespace app
