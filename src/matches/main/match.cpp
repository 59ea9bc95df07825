// Plays a battle between clients on this machine; see Match.h.
#include <algorithm>
#include <cstdio>

#include "matches/BotMatches.h"
#include "matches/MatchHelp.h"
#include "matches/MatchSeries.h"

namespace {

// Bot matches take precedence over seeds. A range of one seed, such as 5 to 5, is still a series;
// only a first seed above the last means a single match.
bool Run(const matches::MatchOptions& options) {
  if (options.botMatches > 0) return RunBotMatches(options);
  return options.seeds[0] <= options.seeds[1] ? RunMatches(options) : RunMatch(options);
}

}  // namespace

int main(int count, char** arguments) {
  const std::vector<std::string> given(arguments + 1, arguments + count);
  // Looked for before the options are read, so help appears even beside invalid arguments.
  if (std::ranges::find(given, "--help") != given.end()) {
    std::fputs(matches::kUsage, stdout);
    return 0;
  }
  matches::MatchOptions options;
  try {
    options = matches::MatchOptions::Read(given);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n\n%s", error.what(), matches::kUsage);
    return 2;
  }
  try {
    // RunMatches takes any exit code but 0 as a failed match, so errors must not end in 0.
    return Run(options) ? 0 : 1;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "error: %s\n", error.what());
    return 1;
  }
}
