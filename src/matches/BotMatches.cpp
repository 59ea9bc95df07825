/*
 * Lets two client processes play the same seed and compares the tick hashes that they print.
 * RunBotMatches prepares the content once, keeps several PlayTwice calls running and prints their
 * outcomes in the order of the seeds. In each call two BotClients turn their output into
 * MatchRecords, which are then judged together.
 */
#include "matches/BotMatches.h"

#include <algorithm>
#include <cstdio>
#include <deque>
#include <future>

#include "engine/base/Format.h"
#include "launcher/publish/Publish.h"
#include "matches/Process.h"

namespace matches {
namespace {

struct MatchRecord {
  std::vector<std::string> ticks;  // one line for each tick: "tick", its number and its hash
  std::string result;              // empty if the match did not end
  bool failed = false;             // the client has logged an error or crashed
};

class BotClient {
 public:
  // An empty path selects the default program. Each side has its own data folder, configuration
  // folder and error file, as both processes run at the same time.
  BotClient(const MatchOptions& options, size_t side, int32_t seed, int32_t matches)
      : process_(
            options.clients[side].empty() ? options.programs / "client" : options.clients[side],
            {options.content.string(), options.map == "ruins" ? "battle=ruinsbots" : "battle=bots", "fast=1",
             "fps=20", engine::Format("seed={0}", seed), engine::Format("matches={0}", matches),
             engine::Format("data={0}", (options.work / std::to_string(side)).string())},
            {{"XDG_CONFIG_HOME", (options.work / std::to_string(side)).string()}},
            options.work / engine::Format("errors{0}.txt", side)) {}

  // Waits for the end of the process; returns its last match.
  MatchRecord Finish() {
    MatchRecord record;
    while (!process_.IsSilent()) {
      for (std::string& line : process_.Read(100)) {
        // A new match begins: drop the ticks and the result of the one before, so that only the
        // last match counts.
        if (line.starts_with("tick 0 ")) record = {};
        // Keeps the first three words: "tick 12 ab34 5" becomes "tick 12 ab34". The inner search
        // starts behind "tick " and finds the end of the number, the outer one the end of the
        // hash. Without further words the whole line stays.
        if (line.starts_with("tick "))
          record.ticks.push_back(line.substr(0, line.find(' ', line.find(' ', 5) + 1)));
        if (line.starts_with("winner ")) record.result = std::move(line);
      }
    }
    // Set after the loop, where no new match can reset it. The exit code covers the whole process,
    // including earlier matches.
    record.failed = process_.GetExitCode() != 0;
    return record;
  }

 private:
  Process process_;
};

struct Outcome {
  bool good = false;
  std::string text;
};

Outcome PlayTwice(MatchOptions options, int32_t seed) {
  // Each seed gets its own folder, because several seeds run at once.
  options.work /= std::to_string(seed);
  std::filesystem::create_directories(options.work);
  BotClient first(options, 0, seed, 1);
  // Plays two matches, to test that nothing of the first one influences the second.
  BotClient second(options, 1, seed, 2);
  // Both clients are already running here, so waiting for one doesn't delay the start of the
  // other.
  const MatchRecord a = first.Finish();
  const MatchRecord b = second.Finish();
  // Stops at the first difference or at the end of the shorter list. If one client has 300 ticks
  // and the other only the first 280 of them, they differ from tick 280 on. Two empty lists count
  // as equal, so the results are checked as well.
  const auto differ = std::ranges::mismatch(a.ticks, b.ticks);
  const bool same = differ.in1 == a.ticks.end() && differ.in2 == b.ticks.end();
  const bool ended = !a.result.empty() && !b.result.empty();
  std::string text =
      engine::Format("{0,5} ticks  {1}", a.ticks.size(), ended ? a.result : std::string("did not end"));
  if (!same) text += engine::Format("; the clients differ from tick {0} on", differ.in1 - a.ticks.begin());
  if (a.failed || b.failed) {
    text += engine::Format("; a client has logged an error or crashed, see {0}",
                           (options.work / (a.failed ? "errors0.txt" : "errors1.txt")).string());
  }
  return {same && ended && !a.failed && !b.failed, std::move(text)};
}

}  // namespace

bool RunBotMatches(const MatchOptions& options) {
  const int32_t count = options.botMatches;
  MatchOptions shipped = options;
  shipped.content = options.work / "bots";
  launcher::ShipWhole(options.content, shipped.content);
  std::deque<std::future<Outcome>> running;
  int32_t good = 0;
  for (int32_t seed = 1, next = 1; seed <= count; ++seed) {
    // Starts matches up to the limit, which must be at least 1 or the queue would be empty below.
    // With 4 jobs, seed 5 starts only after seed 1 was reported, even if seed 2 ended earlier.
    while (next <= count && running.size() < static_cast<size_t>(options.jobs))
      running.push_back(std::async(std::launch::async, PlayTwice, shipped, next++));
    // The front belongs to this seed, as matches are queued in order. An exception from PlayTwice
    // is thrown again here.
    const Outcome outcome = running.front().get();
    running.pop_front();
    good += outcome.good;
    std::puts(engine::Format("{0,4}  {1}", seed, outcome.text).c_str());
    // Shows each result at once, even if the output goes to a file or pipe.
    std::fflush(stdout);
  }
  std::puts(
      engine::Format("{0} of {1} matches ended without errors, alike in both clients", good, count).c_str());
  return good == count;
}

}  // namespace matches
