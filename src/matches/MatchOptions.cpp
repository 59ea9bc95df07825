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

constexpr std::array<std::string_view, 2> kMaps{"meadow", "ruins"};
constexpr std::array<std::string_view, 2> kTransports{"tcp", "kcp"};
constexpr std::array<std::string_view, 4> kDisplays{"whole", "poor", "failing", "none"};
constexpr std::array<std::string_view, 5> kPlacesToLeave{"loading", "battle", "victory", "result", "preview"};
constexpr int32_t kHour = 3'600'000;
constexpr int32_t kMostSeed = 1'000'000'000;

struct Option {
  std::string name;
  std::string value;  // stands for the value in the help text; empty for a switch
  std::string help;
  std::function<void(Options&, const std::string&)> read;
  std::function<std::string(const Options&)> write;
  bool isFile = false;
};

// ---- Kinds of options

int32_t ReadNumber(const std::string& name, std::string_view value, int32_t least, int32_t most) {
  const int32_t number = engine::ParseInt32(value);
  if (number < least || number > most)
    throw std::invalid_argument(engine::Format("{0} takes {1} to {2}", name, least, most));
  return number;
}

std::string Join(std::span<const std::string> entries, std::string_view between) {
  std::string text;
  for (const std::string& entry : entries) text.append(text.empty() ? "" : between).append(entry);
  return text;
}

Option Switch(const std::string& name, const std::string& help, bool Options::*member, bool on = true) {
  return {name, "", help, [=](Options& options, const std::string&) { options.*member = on; },
          [=](const Options& options) { return options.*member == on ? "on" : ""; }};
}

Option Number(const std::string& name, const std::string& value, const std::string& help,
              int32_t Options::*member, int32_t least, int32_t most) {
  return {name, value, help,
          [=](Options& options, const std::string& text) {
            options.*member = ReadNumber(name, text, least, most);
          },
          [=](const Options& options) { return std::to_string(options.*member); }};
}

// Two numbers such as "15,60" or "1-200"; a single one counts for both.
Option Pair(const std::string& name, const std::string& value, const std::string& help,
            std::array<int32_t, 2> Options::*member, char between, int32_t least, int32_t most) {
  return {name, value, help,
          [=](Options& options, const std::string& text) {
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
Option Text(const std::string& name, const std::string& value, const std::string& help,
            std::string Options::*member, Names known = {}) {
  return {name, value, help,
          [=](Options& options, const std::string& text) {
            if (!known.empty() && std::ranges::find(known, text) == known.end())
              throw std::invalid_argument(engine::Format("{0} doesn't take {1}", name, text));
            options.*member = text;
          },
          [=](const Options& options) { return options.*member; }};
}

Option List(const std::string& name, const std::string& value, const std::string& help,
            std::vector<std::string> Options::*member, Names known) {
  return {name, value, help,
          [=](Options& options, const std::string& list) {
            std::istringstream text(list);
            for (std::string entry; std::getline(text, entry, ',');) {
              if (std::ranges::find(known, entry) == known.end())
                throw std::invalid_argument(engine::Format("{0} doesn't take {1}", name, entry));
              (options.*member).push_back(entry);
            }
          },
          [=](const Options& options) { return Join(options.*member, ","); }};
}

Option File(const std::string& name, const std::string& value, const std::string& help,
            std::filesystem::path& (*get)(Options&)) {
  return {name,
          value,
          help,
          [=](Options& options, const std::string& path) { get(options) = std::filesystem::absolute(path); },
          [=](Options options) { return get(options).string(); },
          true};
}

// ---- All options, in the order of the help text

const std::vector<Option>& All() {
  static const std::vector<Option> all = {
      Number("--seconds", "N", "how long the battle lasts at most; 30", &Options::seconds, 1, 3600),
      Number("--players", "N", "so many clients, up to ten; 2", &Options::players, 2, kMostPlayers),
      Text("--map", "NAME", "meadow, or ruins with walls and doors; --seeds plays on both", &Options::map,
           kMaps),
      Number("--fill", "N", "so many bots join the players; 4 in the ruins, else none", &Options::addedBots,
             0, kMostPlayers),
      Number("--seed", "N", "other fingers of the players", &Options::seed, 0, kMostSeed),
      Pair("--fps", "N,M", "frames a second that the clients show; 60,60", &Options::frameRates, ',', 1,
           1000),
      Text("--transport", "NAME", "tcp or kcp", &Options::transport, kTransports),
      Text("--link", "CONDITION,...", "of the network: delay=MS jitter=MS loss=% reorder=%", &Options::link),
      Number("--cut", "MS", "the first client loses its connection then", &Options::cutMs, 0, kHour),
      Number("--away", "MS", "for so long; 3000", &Options::awayMs, 0, kHour),
      Number("--restart", "MS", "the first client is killed then, and started anew", &Options::restartMs, 0,
             kHour),
      List("--before", "PLACE,...",
           "the first client has left other matches before, in the middle: loading, battle, victory or\n"
           "result, where it lost its connection; or preview, a page of the lobby that was closed while\n"
           "its fighter loaded",
           &Options::before, kPlacesToLeave),
      Number("--late", "MS", "its bundles take up to so much longer to load, and come in another order",
             &Options::lateMs, 0, 10'000),
      Switch("--last-blow", "the match ends while a fighter's state shows a camera of its own",
             &Options::lastBlow),
      Switch(
          "--story",
          "the stage shows entrances, a dialogue and a cutscene, from the 5th to about the 23rd second. If\n"
          "the first client is cut off or restarted, it checks that its player stands still on return and\n"
          "can move at once",
          &Options::story),
      Switch("--changes",
             "the players only attack and change weapons, less than 0.3 seconds apart. Each tap must do one "
             "thing",
             &Options::changes),
      Switch("--hostile", "one more takes part, who sends what no client would", &Options::hostile),
      Switch("--plain",
             "messages travel as JSON texts, without schemas; with --hostile also those that can't be read",
             &Options::plain),
      File("--client1", "PROGRAM", "another build of the client for that side",
           [](Options& options) -> std::filesystem::path& { return options.clients[0]; }),
      File("--client2", "PROGRAM", "the same for the other side",
           [](Options& options) -> std::filesystem::path& { return options.clients[1]; }),
      File("--work", "FOLDER", "for logs and dumps; build/match for ./play",
           [](Options& options) -> std::filesystem::path& { return options.work; }),
      Switch("--draws", "the dumps tell where each random number was drawn; slow", &Options::draws),
      Switch("--show", "the first client draws; ./play does so by itself", &Options::show),
      List("--displays", "KIND,...",
           "of the battle, one client after the other: whole, poor (parts are missing), failing (its\n"
           "scripts throw) or none",
           &Options::displays, kDisplays),
      Switch("--auto",
             "nobody sits before the window: scripts play there too, and tell how long they had to wait for\n"
             "each page, for the battle and for the picture that answers a touch",
             &Options::automatic),
      Switch("--no-replay", "does not play the recorded battle again", &Options::replay, false),
      Pair("--seeds", "FIRST-LAST", "many matches; each has its own network and frame rates", &Options::seeds,
           '-', 0, kMostSeed),
      Number("--jobs", "N", "so many of them at once; 4", &Options::jobs, 1, 100),
      Number("--bots", "N", "N matches of bots alone instead, without a network and as fast as they run",
             &Options::botMatches, 1, 1'000'000)};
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
    if ((option.isFile && !withFiles) || value == option.write(Options())) continue;
    arguments.push_back(option.name);
    if (!option.value.empty()) arguments.push_back(value);
  }
  return arguments;
}

}  // namespace

// ---- The command line

MatchOptions MatchOptions::Read(std::span<const std::string> arguments) {
  MatchOptions options;
  options.programs = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  for (size_t i = 0; i < arguments.size(); ++i) {
    if (!arguments[i].starts_with("--")) {
      options.content = arguments[i];
      continue;
    }
    const Option& option = Find(arguments[i]);
    if (!option.value.empty() && ++i == arguments.size())
      throw std::invalid_argument(option.name + " needs a value");
    option.read(options, arguments[i]);
  }
  if (options.content.empty()) throw std::invalid_argument("there is no content to play");
  if (options.work.empty()) options.work = std::filesystem::absolute(options.content.parent_path() / "match");
  return options;
}

std::string MatchOptions::GetHelp() {
  constexpr size_t kColumn = 23;
  std::string text;
  for (const Option& option : All()) {
    std::string line = "  " + option.name + (option.value.empty() ? "" : " ") + option.value;
    std::istringstream help(option.help);
    for (std::string part; std::getline(help, part); line.clear()) {
      line.resize(std::max(kColumn, line.size() + 1), ' ');
      text += line + part + "\n";
    }
  }
  return text;
}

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
  return show && !automatic && (std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY"));
}

void MatchOptions::Vary() {
  std::mt19937 random(static_cast<uint32_t>(seed));
  const auto draw = [&](int32_t from, int32_t to) {
    return from + static_cast<int32_t>(random() % static_cast<uint32_t>(to - from + 1));
  };
  for (int32_t& rate : frameRates) rate = draw(10, 144);
  transport = draw(0, 1) == 0 ? "tcp" : "kcp";
  const int32_t delay = draw(0, 150);
  const int32_t jitter = draw(0, 40);
  const int32_t loss = draw(0, 10);
  link = engine::Format("delay={0},jitter={1},loss={2}", delay, jitter, loss);
  const int32_t last = seconds * 1000 - 8000;
  cutMs = draw(0, 2) == 0 && last > 2000 ? draw(2000, last) : 0;
  if (map.empty()) map = draw(0, 1) == 0 ? "meadow" : "ruins";
  if (story) map = "meadow";
  if (draw(0, 3) == 0 && last > 2000) restartMs = draw(2000, last);
  for (int32_t left = draw(0, 3); left > 0; --left)
    before.emplace_back(kPlacesToLeave[static_cast<size_t>(draw(0, kPlacesToLeave.size() - 1))]);
  if (draw(0, 1) == 0) lateMs = draw(1, 100);
  plain = draw(0, 3) == 0 || plain;
  lastBlow = draw(0, 1) == 0 || lastBlow;
}

}  // namespace matches
