/*
 * Translates between command line and MatchOptions through one table, in which each entry can both
 * read its value from text and write it back. Read looks up every argument that names an option
 * and lets its entry change the options. Write goes the other way and keeps what differs from a
 * default-constructed MatchOptions, which gives the arguments to repeat a match and a short text
 * to print. Vary instead fills options from random numbers that depend on the seed.
 */
#include "matches/MatchOptions.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <random>
#include <sstream>
#include <stdexcept>

#include "engine/base/Convert.h"
#include "engine/base/Format.h"

namespace matches {
namespace {

using Options = MatchOptions;
using Names = std::span<const std::string_view>;

// The entries of the table keep spans of these arrays, not copies, so the arrays must live as long
// as the program.
constexpr std::array<std::string_view, 2> kMaps{"meadow", "ruins"};
constexpr std::array<std::string_view, 2> kTransports{"tcp", "kcp"};
constexpr std::array<std::string_view, 4> kDisplays{"whole", "poor", "failing", "none"};
constexpr std::array<std::string_view, 5> kPlacesToLeave{"loading", "battle", "victory", "result", "preview"};
// In milliseconds; the upper limit of most options that take a time.
constexpr int32_t kHour = 3'600'000;
constexpr int32_t kMostSeed = 1'000'000'000;

// `read` gets the value's text, which a switch ignores. `write` returns text that is compared with
// that of the defaults, so equal settings must give equal texts.
struct Option {
  std::string name;
  bool hasValue;
  std::function<void(Options&, const std::string&)> read;
  std::function<std::string(const Options&)> write;
  bool isFile = false;
};

// ---- Kinds of options

int32_t ReadNumber(const std::string& name, std::string_view value, int32_t least, int32_t most) {
  const int32_t number = engine::ParseInt32(value);
  // Both limits are allowed: --fps 0 fails with "--fps takes 1 to 1000".
  if (number < least || number > most)
    throw std::invalid_argument(engine::Format("{0} takes {1} to {2}", name, least, most));
  return number;
}

std::string Join(std::span<const std::string> entries, std::string_view between) {
  std::string text;
  for (const std::string& entry : entries) text.append(text.empty() ? "" : between).append(entry);
  return text;
}

// `on` is the value that the switch sets. For --no-replay it is false, so a false `replay` is
// written as "on", and the default true as an empty text.
Option Switch(const std::string& name, bool Options::*member, bool on = true) {
  return {name, false, [=](Options& options, const std::string&) { options.*member = on; },
          [=](const Options& options) { return options.*member == on ? "on" : ""; }};
}

// A default may lie outside the range, as -1 does for --fill. It can't be given on the command
// line, but Write leaves defaults out anyway.
Option Number(const std::string& name, int32_t Options::*member, int32_t least, int32_t most) {
  return {name, true,
          [=](Options& options, const std::string& text) {
            options.*member = ReadNumber(name, text, least, most);
          },
          [=](const Options& options) { return std::to_string(options.*member); }};
}

// Two numbers such as "15,60" or "1-200"; a single one counts for both.
Option Pair(const std::string& name, std::array<int32_t, 2> Options::*member, char between, int32_t least,
            int32_t most) {
  return {name, true,
          [=](Options& options, const std::string& text) {
            // Without the separator `middle` is npos and substr takes the whole text: --seeds 7
            // becomes {7, 7}. The order of the two isn't checked.
            const size_t middle = text.find(between);
            const int32_t first = ReadNumber(name, text.substr(0, middle), least, most);
            const int32_t second =
                middle == text.npos ? first : ReadNumber(name, text.substr(middle + 1), least, most);
            options.*member = {first, second};
          },
          [=](const Options& options) {
            return engine::Format("{0}{1}{2}", (options.*member)[0], std::string(1, between),
                                  (options.*member)[1]);
          }};
}

// A text; with `known` only one of these.
Option Text(const std::string& name, std::string Options::*member, Names known = {}) {
  return {name, true,
          [=](Options& options, const std::string& text) {
            if (!known.empty() && std::ranges::find(known, text) == known.end())
              throw std::invalid_argument(engine::Format("{0} doesn't take {1}", name, text));
            options.*member = text;
          },
          [=](const Options& options) { return options.*member; }};
}

Option List(const std::string& name, std::vector<std::string> Options::*member, Names known) {
  return {name, true,
          [=](Options& options, const std::string& list) {
            // Entries are appended, so an option given twice adds to its list. An empty text adds
            // nothing, but an empty entry as in "loading,,battle" is refused.
            std::istringstream text(list);
            for (std::string entry; std::getline(text, entry, ',');) {
              if (std::ranges::find(known, entry) == known.end())
                throw std::invalid_argument(engine::Format("{0} doesn't take {1}", name, entry));
              (options.*member).push_back(entry);
            }
          },
          [=](const Options& options) { return Join(options.*member, ","); }};
}

// A getter instead of a member pointer, since --client1 and --client2 mean elements of an array.
// Paths become absolute, so that they hold in another working directory. The writer takes a copy
// because `get` needs options that aren't const.
Option File(const std::string& name, std::filesystem::path& (*get)(Options&)) {
  return {name, true,
          [=](Options& options, const std::string& path) { get(options) = std::filesystem::absolute(path); },
          [=](Options options) { return get(options).string(); }, true};
}

// ---- All options, in the order of MatchHelp.h

const std::vector<Option>& All() {
  // Built at the first call and kept, so references from Find stay valid. The order here is also
  // the order in which Write puts the arguments.
  static const std::vector<Option> all = {
      Number("--seconds", &Options::seconds, 1, 3600),
      Number("--players", &Options::players, 2, kMostPlayers),
      Text("--map", &Options::map, kMaps),
      Number("--fill", &Options::addedBots, 0, kMostPlayers),
      Number("--seed", &Options::seed, 0, kMostSeed),
      Pair("--fps", &Options::frameRates, ',', 1, 1000),
      Text("--transport", &Options::transport, kTransports),
      Text("--link", &Options::link),
      Number("--cut", &Options::cutMs, 0, kHour),
      Number("--away", &Options::awayMs, 0, kHour),
      Number("--restart", &Options::restartMs, 0, kHour),
      List("--before", &Options::before, kPlacesToLeave),
      Number("--late", &Options::lateMs, 0, 10'000),
      Number("--wait", &Options::waitMs, 0, kHour),
      Switch("--last-blow", &Options::lastBlow),
      Switch("--story", &Options::story),
      Switch("--changes", &Options::changes),
      Switch("--trouble", &Options::trouble),
      Switch("--hostile", &Options::hostile),
      Switch("--plain", &Options::plain),
      File("--client1", [](Options& options) -> std::filesystem::path& { return options.clients[0]; }),
      File("--client2", [](Options& options) -> std::filesystem::path& { return options.clients[1]; }),
      File("--work", [](Options& options) -> std::filesystem::path& { return options.work; }),
      Switch("--draws", &Options::draws),
      Switch("--show", &Options::show),
      List("--displays", &Options::displays, kDisplays),
      Switch("--auto", &Options::automatic),
      Switch("--no-replay", &Options::replay, false),
      Pair("--seeds", &Options::seeds, '-', 0, kMostSeed),
      Number("--jobs", &Options::jobs, 1, 100),
      Number("--bots", &Options::botMatches, 1, 1'000'000)};
  return all;
}

const Option& Find(const std::string& name) {
  const auto found = std::ranges::find(All(), name, &Option::name);
  if (found == All().end()) throw std::invalid_argument("unknown option " + name);
  return *found;
}

std::vector<std::string> Write(const Options& options, bool withFiles) {
  std::vector<std::string> arguments;
  for (const Option& option : All()) {
    const std::string value = option.write(options);
    // Three players give "--players 3", two give nothing, as that is the default.
    if ((option.isFile && !withFiles) || value == option.write(Options())) continue;
    arguments.push_back(option.name);
    if (option.hasValue) arguments.push_back(value);
  }
  return arguments;
}

}  // namespace

// ---- The command line

MatchOptions MatchOptions::Read(std::span<const std::string> arguments) {
  MatchOptions options;
  // The link leads to the running executable, so the other programs are looked for beside it,
  // whatever the working directory is.
  options.programs = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  for (size_t i = 0; i < arguments.size(); ++i) {
    if (!arguments[i].starts_with("--")) {
      // If several arguments are no options, the last one counts.
      options.content = arguments[i];
      continue;
    }
    const Option& option = Find(arguments[i]);
    // Only an option with a value moves `i` on: for "--cut 2000" it then points at "2000". A value
    // may therefore begin with "--" itself. A switch gets its own name as text.
    if (option.hasValue && ++i == arguments.size())
      throw std::invalid_argument(option.name + " needs a value");
    option.read(options, arguments[i]);
  }
  if (options.content.empty()) throw std::invalid_argument("there is no content to play");
  // Next to the content: /a/build/x gives /a/build/match.
  if (options.work.empty()) options.work = std::filesystem::absolute(options.content.parent_path() / "match");
  return options;
}

std::vector<std::string> MatchOptions::GetNames() {
  std::vector<std::string> names;
  for (const Option& option : All()) names.push_back(option.name);
  return names;
}

// The folder of the programs isn't passed on, as Read finds it anew. The content comes last,
// without an option name.
std::vector<std::string> MatchOptions::GetArguments() const {
  std::vector<std::string> arguments = Write(*this, true);
  arguments.push_back(content.string());
  return arguments;
}

std::string MatchOptions::ToString() const {
  return Join(Write(*this, false), " ");
}

// ---- What follows from the options

bool MatchOptions::HasCompany() const {
  // Without an X11 or Wayland display nobody can sit before a window, even with --show.
  return show && !automatic && (std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY"));
}

// The same seed and options give the same match, so the order of draws matters: one more or less
// shifts all that follow. To vary a match differently without changing those of known seeds, draw
// at the end.
void MatchOptions::Vary() {
  std::mt19937 random(static_cast<uint32_t>(seed));
  const auto draw = [&](int32_t from, int32_t to) {
    // Both ends are included: draw(0, 3) takes the remainder by 4. The standard fixes the output
    // of mt19937 but not that of its distributions, so this gives equal numbers with every
    // standard library.
    return from + static_cast<int32_t>(random() % static_cast<uint32_t>(to - from + 1));
  };
  for (int32_t& rate : frameRates) rate = draw(10, 144);
  transport = draw(0, 1) == 0 ? "tcp" : "kcp";
  // Drawn in separate statements, because the order in which function arguments are evaluated
  // isn't fixed.
  const int32_t delay = draw(0, 150);
  const int32_t jitter = draw(0, 40);
  const int32_t loss = draw(0, 10);
  link = engine::Format("delay={0},jitter={1},loss={2}", delay, jitter, loss);
  // Leaves at least 8 seconds after a cut or restart. A battle of 30 seconds allows 2000 to 22000
  // ms; one of 10 seconds gives 2000, and neither is drawn.
  const int32_t last = seconds * 1000 - 8000;
  cutMs = draw(0, 2) == 0 && last > 2000 ? draw(2000, last) : 0;
  if (map.empty()) map = draw(0, 1) == 0 ? "meadow" : "ruins";
  // Comes after the draw, so that --story doesn't shift the later numbers.
  if (story) map = "meadow";
  if (draw(0, 3) == 0 && last > 2000) restartMs = draw(2000, last);
  // Adds up to three places to those already given; the same one may come twice.
  for (int32_t left = draw(0, 3); left > 0; --left)
    before.emplace_back(kPlacesToLeave[static_cast<size_t>(draw(0, kPlacesToLeave.size() - 1))]);
  if (draw(0, 1) == 0) lateMs = draw(1, 100);
  // The draw stands first so that it is made even if `plain` is set already. The other way round,
  // || would skip it and shift the later draws. The same holds for `lastBlow`.
  plain = draw(0, 3) == 0 || plain;
  lastBlow = draw(0, 1) == 0 || lastBlow;
  if (draw(0, 3) == 0) waitMs = draw(1000, 10'000);
}

}  // namespace matches
