// Plays a battle between clients on this machine; see Match.h.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <sstream>
#include <string>
#include <vector>

#include "app/BotMatches.h"
#include "app/MatchSeries.h"
#include "engine/base/Convert.h"
#include "engine/base/Format.h"

namespace {

// Goes to stdout when asked for with --help, and to stderr after the message about a wrong
// argument.
constexpr const char* kUsage = R"(usage: ./play [CONTENT-FOLDER] [OPTION...]
       match [OPTION...] PACKED-CONTENT

Starts a game server and clients, lets them play and compares every frame. Also fails if a simulated player's tap
does nothing or two things. ./play takes the content of sample/ unless told another folder.

  --seconds N          how long the battle lasts at most; 30
  --players N          so many clients, up to ten; 2
  --map NAME           meadow, or ruins with walls and doors; --seeds plays on both
  --fill N             so many bots join the players; 4 in the ruins, else none
  --seed N             other fingers of the players
  --fps N,M            frames a second that the clients show; 60,60
  --transport NAME     tcp or kcp
  --link CONDITION,... of the network: delay=MS jitter=MS loss=% reorder=%
  --cut MS             the first client loses its connection then
  --away MS            for so long; 3000
  --restart MS         the first client is killed then, and started anew
  --before PLACE,...   the first client has left other matches before, in the middle: loading, battle, victory or
                       result, where it lost its connection; or preview, a page of the lobby that was closed while
                       its fighter loaded
  --late MS            its bundles take up to so much longer to load, and come in another order
  --last-blow          the match ends while a fighter's state shows a camera of its own
  --story              the stage shows entrances, a dialogue and a cutscene, from the 5th to about the 23rd second. If
                       the first client is cut off or restarted, it checks that its player stands still on return and
                       can move at once
  --hostile            one more takes part, who sends what no client would
  --plain              messages travel as JSON texts, without schemas; with --hostile also those that can't be read
  --client1 PROGRAM    another build of the client for that side, also --client2
  --work FOLDER        for logs and dumps; build/match for ./play
  --draws              the dumps tell where each random number was drawn; slow
  --show               the first client draws; ./play does so by itself
  --displays KIND,...  of the battle, one client after the other: whole, poor (parts are missing), failing (its
                       scripts throw) or none
  --auto               nobody sits before the window: scripts play there too, and tell how long they had to wait for
                       each page, for the battle and for the picture that answers a touch
  --no-replay          does not play the recorded battle again
  --seeds FIRST-LAST   many matches; each has its own network and frame rates
  --jobs N             so many of them at once; 4
  --bots N             N matches of bots alone instead, without a network and as fast as they run
)";

// What the command line asks for. The match options serve all ways of playing; the other fields
// choose between a single match, a series and bot matches.
struct Settings {
  app::MatchOptions match;
  int32_t firstSeed = 0, lastSeed = -1;  // seeds of a series; an empty range plays one match
  // Used by a series and by bot matches; a single match ignores it.
  int32_t jobs = 4;
  // 0 means that none were asked for; --bots itself takes no less than 1.
  int32_t botMatches = 0;
};

// Both limits are allowed values. For instance, "--jobs 0" throws "--jobs takes 1 to 100", which
// main prints above the usage.
int32_t ReadNumber(const std::string& name, std::string_view value, int32_t least, int32_t most) {
  const int32_t number = engine::ParseInt32(value);
  if (number < least || number > most)
    throw std::invalid_argument(engine::Format("{0} takes {1} to {2}", name, least, most));
  return number;
}

// Parses "15,60" or "1-200"; a single number counts for both.
std::array<int32_t, 2> ReadPair(const std::string& name, const std::string& value, char between,
                                int32_t least, int32_t most) {
  // For "15,60" middle is 2, which gives "15" and, from position 3 on, "60". Without a separator
  // middle is npos, and the first substr takes the whole text.
  const size_t middle = value.find(between);
  const int32_t first = ReadNumber(name, value.substr(0, middle), least, most);
  if (middle == value.npos) return {first, first};
  return {first, ReadNumber(name, value.substr(middle + 1), least, most)};
}

// Splits at commas and throws on the first entry that isn't known. Order and repeated entries are
// kept; an empty text gives an empty list, and a comma at the very end adds no entry.
std::vector<std::string> ReadList(const std::string& name, const std::string& list,
                                  std::span<const char* const> known) {
  std::vector<std::string> entries;
  std::istringstream text(list);
  for (std::string entry; std::getline(text, entry, ',');) {
    // entry is a std::string, so this compares the characters and not the addresses of the known
    // names.
    if (std::ranges::find(known, entry) == known.end())
      throw std::invalid_argument(engine::Format("{0} doesn't take {1}", name, entry));
    entries.push_back(entry);
  }
  return entries;
}

// Goes through the arguments once, so options and the content folder may come in any order, and of
// a repeated one the last counts. Throws on the first argument that it can't take.
Settings Read(std::vector<std::string> arguments) {
  Settings settings;
  app::MatchOptions& options = settings.match;
  // The link leads to the running program itself, so its folder is found whatever the working
  // directory is and however the program was called.
  options.programs = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  for (size_t i = 0; i < arguments.size(); ++i) {
    const std::string& name = arguments[i];
    if (name == "--help") {
      // Ends the program here, so later arguments aren't looked at, and no content is needed to
      // get help.
      std::fputs(kUsage, stdout);
      std::exit(0);
    }
    // Options without a value must be handled before the step to the next argument below, and each
    // has to continue; otherwise it would swallow the argument behind it.
    if (name == "--draws") {
      options.draws = true;
      continue;
    }
    if (name == "--show") {
      options.show = true;
      continue;
    }
    if (name == "--last-blow") {
      options.lastBlow = true;
      continue;
    }
    if (name == "--story") {
      options.story = true;
      continue;
    }
    if (name == "--hostile") {
      options.hostile = true;
      continue;
    }
    if (name == "--plain") {
      options.plain = true;
      continue;
    }
    if (name == "--auto") {
      options.automatic = true;
      continue;
    }
    if (name == "--no-replay") {
      // The one switch here that turns something off.
      options.replay = false;
      continue;
    }
    if (!name.starts_with("--")) {
      // Whatever doesn't begin with two dashes is the content folder.
      options.content = name;
      continue;
    }
    // Moves on to the value, and the loop then steps over it: with "--jobs" at 3, i becomes 4 here
    // and 5 for the next option. The references stay valid, as the vector isn't changed.
    if (++i == arguments.size()) throw std::invalid_argument(name + " needs a value");
    const std::string& value = arguments[i];
    if (name == "--seconds") {
      options.seconds = ReadNumber(name, value, 1, 3600);
    } else if (name == "--players") {
      options.players = ReadNumber(name, value, 2, app::kMostPlayers);
    } else if (name == "--map") {
      // Names are checked while reading, so that a mistyped one is reported with the usage before
      // anything starts.
      if (value != "meadow" && value != "ruins") throw std::invalid_argument("--map takes meadow or ruins");
      options.map = value;
    } else if (name == "--fill") {
      options.bots = ReadNumber(name, value, 0, app::kMostPlayers);
    } else if (name == "--seed") {
      options.seed = ReadNumber(name, value, 0, 1'000'000'000);
    } else if (name == "--seeds") {
      // Both ends belong to the series: "1-200" sets 1 and 200, and a single "7" sets 7 twice,
      // which is a series of one match.
      const auto seeds = ReadPair(name, value, '-', 0, 1'000'000'000);
      settings.firstSeed = seeds[0];
      settings.lastSeed = seeds[1];
    } else if (name == "--jobs") {
      settings.jobs = ReadNumber(name, value, 1, 100);
    } else if (name == "--bots") {
      settings.botMatches = ReadNumber(name, value, 1, 1'000'000);
    } else if (name == "--fps") {
      // "60" makes both rates 60, while "15,60" sets them apart.
      options.frameRates = ReadPair(name, value, ',', 1, 1000);
    } else if (name == "--transport") {
      if (value != "tcp" && value != "kcp") throw std::invalid_argument("--transport takes tcp or kcp");
      options.transport = value;
    } else if (name == "--link") {
      // Passed on as it is; its conditions aren't checked here.
      options.link = value;
    } else if (name == "--cut") {
      // In milliseconds, up to one hour, which is also the most that --seconds takes.
      options.cutMs = ReadNumber(name, value, 0, 3'600'000);
    } else if (name == "--away") {
      options.awayMs = ReadNumber(name, value, 0, 3'600'000);
    } else if (name == "--restart") {
      options.restartMs = ReadNumber(name, value, 0, 3'600'000);
    } else if (name == "--before") {
      options.before = ReadList(name, value, app::kPlacesToLeave);
    } else if (name == "--late") {
      options.lateMs = ReadNumber(name, value, 0, 10'000);
    } else if (name == "--displays") {
      options.displays = ReadList(name, value, app::kDisplays);
    } else if (name == "--client1" || name == "--client2") {
      // The last digit of the option picks the entry: 0 for --client1 and 1 for --client2. The
      // path is made absolute, so it still holds for a process with another working directory.
      options.clients[name.back() == '1' ? 0 : 1] = std::filesystem::absolute(value);
    } else if (name == "--work") {
      options.work = std::filesystem::absolute(value);
    } else {
      throw std::invalid_argument("unknown option " + name);
    }
  }
  // Can only be checked after the loop, since the content may be the last argument. Bot matches
  // need it as well.
  if (options.content.empty()) throw std::invalid_argument("there is no content to play");
  // Beside the content: "packs/meadow" gives "packs/match", and a bare "meadow" gives "match" in
  // the working directory.
  if (options.work.empty()) options.work = std::filesystem::absolute(options.content.parent_path() / "match");
  return settings;
}

}  // namespace

// Exit codes: 0 if all went well, 1 if a match failed or could not be run, 2 if the arguments were
// wrong. Reading has a try block of its own, so that the usage is printed for wrong arguments
// only.
int main(int count, char** arguments) {
  Settings settings;
  try {
    // Leaves out the program's name. A char** doesn't convert to a string, so the braces build the
    // vector from the range between both pointers.
    settings = Read({arguments + 1, arguments + count});
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n\n%s", error.what(), kUsage);
    return 2;
  }
  try {
    // False for the defaults 0 and -1, which leaves a single match.
    const bool many = settings.firstSeed <= settings.lastSeed;
    // Bot matches go first: with --bots given, a range of seeds is not used.
    const bool good =
        settings.botMatches > 0 ? app::RunBotMatches(settings.match, settings.botMatches, settings.jobs)
        : many ? app::RunMatches(settings.match, settings.firstSeed, settings.lastSeed, settings.jobs)
               : app::RunMatch(settings.match);
    return good ? 0 : 1;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "error: %s\n", error.what());
    return 1;
  }
}
