#include "app/Match.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <functional>
#include <iterator>
#include <map>
#include <optional>
#include <random>
#include <sstream>

#include "VTPackSystem/AssetBundle.h"
#include "VTPackSystem/CSVParser.h"
#include "VTPackSystem/ConfigHolder.h"
#include "app/Process.h"
#include "core/JsonAccess.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Json.h"
#include "launcher/publish/Publish.h"

namespace app {
namespace {

constexpr int32_t kTicksPerSecond = 20;
constexpr int32_t kTickMs = 1000 / kTicksPerSecond;
// A match may take this much longer than its battle, for starting the clients and catching up.
constexpr std::chrono::seconds kPatience(40);
// A client that reports nothing for this long has failed to start or hangs.
constexpr std::chrono::seconds kLongestSilence(20);
// How long the first client can't report ticks because its connection is lost.
std::chrono::milliseconds GetOutage(const MatchOptions& options) {
  return std::chrono::milliseconds(options.cutMs > 0 ? options.awayMs : 0);
}
// Clients store their data in this subfolder of their data folder.
constexpr const char* kDataFolder = "vantorel";
constexpr const char* kShipped = "shipped";
constexpr const char* kServed = "served";
constexpr const char* kPictures = "pictures";
constexpr const char* kForServer = "for_server";
constexpr const char* kCommands = "commands";
constexpr const char* kVersion = "gameVersion";
constexpr const char* kRecording = "lockstep_replay.txt";

template <class... A>
void Say(std::string_view format, const A&... args) {
  std::puts(engine::Format(format, args...).c_str());
  std::fflush(stdout);
}

// A client's report of one tick: "tick 12 <hash> <frames waiting> <latency in ms> <µs of work> <memory in
// KB>".
struct Tick {
  std::string hash;
  int32_t waiting = 0;
  int32_t latencyMs = 0;
  int32_t stepMicroseconds = 0;
  int32_t memoryKB = 0;
};

std::string Join(const std::vector<std::string>& entries) {
  std::string text;
  for (const std::string& entry : entries) text += (text.empty() ? "" : ",") + entry;
  return text;
}

class MatchClient {
 public:
  MatchClient(const MatchOptions& options, const std::string& name, const std::filesystem::path& program,
              std::vector<std::string> settings)
      : name_(name), folder_(options.work / name), patience_(kLongestSilence + GetOutage(options)) {
    std::filesystem::create_directories(folder_);
    std::vector<std::string> arguments = {(options.work / kShipped).string(), "http=1"};
    settings.push_back(engine::Format("length={0}", options.seconds * kTicksPerSecond));
    arguments.insert(arguments.end(), settings.begin(), settings.end());
    process_.emplace(program, arguments,
                     std::map<std::string, std::string>{{"XDG_DATA_HOME", folder_.string()},
                                                        {"XDG_CONFIG_HOME", folder_.string()}},
                     folder_ / "errors.txt");
    log_.open(folder_ / "log.txt");
  }

  void Follow(int waitMs) {
    for (const std::string& line : process_->Read(waitMs)) {
      heard_ = std::chrono::steady_clock::now();
      std::istringstream words(line);
      std::string word;
      size_t frame = 0;
      Tick tick;
      if (words >> word && word == "tick" &&
          words >> frame >> tick.hash >> tick.waiting >> tick.latencyMs >> tick.stepMicroseconds >>
              tick.memoryKB) {
        BeginMatch();
        if (keepsLast && frame == 0) ticks.clear();
        // Store ticks without gaps: leave out a tick that doesn't follow the last stored one.
        if (frame == ticks.size()) ticks.push_back(tick);
      } else if (word == "match" && words >> word) {
        // The client sends "match 2" when it joins match 2, and "match over" at that match's end.
        resting_ = word == "over";
        if (!resting_) next_ = engine::ParseInt32(word);
      } else if (word == "wait" && words >> word) {
        double milliseconds = 0;
        if (words >> milliseconds) waits_.emplace_back(word, milliseconds);
      } else if (word == "tap" && words >> word) {
        int32_t effects = 0;
        words >> effects;
        ++taps_[word];
        if (effects != 1) wrongTaps_.push_back(engine::Format("{0} with {1} effects", word, effects));
      } else if (word == "returned" && words >> word) {
        returned_ = engine::ParseInt32(word);
      } else if (word == "ready") {
        ready_ = true;
      } else if (word == "closed") {
        closed_ = true;
      } else {
        log_ << line << "\n";
      }
    }
  }
  // Whether the client is between two matches.
  bool IsResting() const { return resting_ || match_ != next_; }
  int32_t GetMatch() const { return match_; }
  // Ticks of a match by its number; null if the client took no part in it.
  const std::vector<Tick>* GetTicks(int32_t match) const {
    const auto found = earlier_.find(match);
    return match == match_ ? &ticks : found == earlier_.end() ? nullptr : &found->second;
  }
  // Stops a client that would go on to further matches. Called when the person at the first client has left.
  void SendHome() {
    if (IsOver()) return;
    sentHome_ = true;
    process_->Stop();
  }
  bool IsOver() const { return process_->IsSilent(); }
  // The last frame in which the client has checked that its player can move after an absence; -1 for none.
  int32_t GetReturn() const { return returned_; }
  // True when the client has left all matches of `MatchOptions::before`.
  bool IsReady() const { return ready_; }
  // True when the user has closed the client's window.
  bool IsClosed() const { return closed_; }
  bool HasStopped() const { return std::chrono::steady_clock::now() - heard_ > patience_; }
  // Whether the client has ended without a failure. With `logsErrors` it may have logged errors, which gives
  // exit code 1: some tests cause errors on purpose.
  bool HasEndedWell(bool logsErrors) {
    if (sentHome_) return !HasCrashed();
    return IsOver() && !HasCrashed() && process_->GetExitCode() <= (logsErrors ? 1 : 0);
  }
  // Whether a sanitizer has reported an error.
  bool HasCrashed() const {
    const std::string errors = engine::ReadFile(folder_ / "errors.txt");
    return errors.find("Sanitizer: ") != errors.npos || errors.find(": runtime error: ") != errors.npos;
  }
  const std::filesystem::path& GetFolder() const { return folder_; }
  const std::string& GetName() const { return name_; }

  // The client's last logged error, or else whether it has ended or hangs.
  std::string GetTrouble() const {
    std::ifstream errors(folder_ / "errors.txt");
    std::string trouble = IsOver() ? "it has ended" : "it does not go on";
    for (std::string line; std::getline(errors, line);) {
      if (line.starts_with("error: ")) trouble = line;
    }
    return engine::Format("{0}: {1}", name_, trouble);
  }

  // Prints how long the simulated player waited for pages, and for the picture after a touch. Prints nothing
  // without simulated touches.
  void ShowWaits() const {
    std::string text;
    std::vector<double> touches;
    for (const auto& [what, milliseconds] : waits_) {
      if (what == "touch") {
        touches.push_back(milliseconds);
      } else {
        text += engine::Format("{0}{1} {2:F0}", text.empty() ? "" : ", ", what, milliseconds);
      }
    }
    if (touches.empty()) return;
    std::ranges::nth_element(touches, touches.begin() + static_cast<std::ptrdiff_t>(touches.size() / 2));
    Say("{0} was waited for, in ms: {1}, a touch {2:F0}", name_, text, touches[touches.size() / 2]);
  }

  // Prints how many taps the simulated player has made, by their purpose. False if one of them had no effect
  // in the simulation, or more than one.
  bool ShowTaps() const {
    std::string text;
    for (const auto& [what, count] : taps_)
      text += engine::Format("{0}{1} {2}", text.empty() ? "" : ", ", count, what);
    if (!text.empty()) Say("{0} has tapped: {1}", name_, text);
    for (const std::string& wrong : wrongTaps_) Say("{0}: a tap for a {1}", name_, wrong);
    return wrongTaps_.empty();
  }

  std::vector<Tick> ticks;  // ticks of the current match, or of the last one
  bool keepsLast = false;   // keep only the ticks of the last match

 private:
  // Called at the first tick of each match.
  void BeginMatch() {
    if (match_ == next_) return;
    earlier_[match_] = std::exchange(ticks, {});
    match_ = next_;
  }

  std::map<int32_t, std::vector<Tick>> earlier_;  // ticks of earlier matches by match number
  int32_t match_ = 1, next_ = 1;
  bool resting_ = false;
  bool sentHome_ = false;
  std::vector<std::pair<std::string, double>> waits_;
  std::map<std::string, int32_t> taps_;  // number of taps by their purpose
  std::vector<std::string> wrongTaps_;
  std::string name_;
  bool closed_ = false;
  bool ready_ = false;
  int32_t returned_ = -1;
  std::filesystem::path folder_;
  std::chrono::milliseconds patience_;
  std::chrono::steady_clock::time_point heard_ = std::chrono::steady_clock::now();
  std::optional<Process> process_;
  std::ofstream log_;
};

// Lines of the client's dump for one tick.
std::vector<std::string> ReadDump(const std::filesystem::path& folder, size_t frame) {
  std::vector<std::string> lines;
  std::ifstream file(folder / kDataFolder / "lockstep_objs_1.txt");
  bool inside = false;
  for (std::string line; std::getline(file, line);) {
    if (line.starts_with("- frame ")) inside = line == engine::Format("- frame {0}:", frame);
    if (inside) lines.push_back(line);
  }
  return lines;
}

std::vector<std::string> Words(const std::string& line) {
  std::istringstream text(line);
  return {std::istream_iterator<std::string>(text), {}};
}

// Prints the fields in which two dump lines of one object differ, or both lines if they aren't comparable.
void ShowFields(const std::string& left, const std::string& right) {
  const std::vector<std::string> ours = Words(left), theirs = Words(right);
  if (ours.size() != theirs.size()) return Say("  {0}\n  | {1}", left, right);
  const std::string name = ours.size() > 1 ? ours[0] + " " + ours[1] : "";
  for (size_t i = 0; i < ours.size(); ++i) {
    if (ours[i] != theirs[i]) Say("  {0}: {1} | {2}", name, ours[i], theirs[i]);
  }
}

void ShowDifference(const std::array<const MatchClient*, 2>& sides, size_t frame) {
  const std::array dumps = {ReadDump(sides[0]->GetFolder(), frame), ReadDump(sides[1]->GetFolder(), frame)};
  Say("\nframe {0} differs:", frame);
  for (size_t i = 0; i < std::max(dumps[0].size(), dumps[1].size()); ++i) {
    const std::string left = i < dumps[0].size() ? dumps[0][i] : "";
    const std::string right = i < dumps[1].size() ? dumps[1][i] : "";
    if (left != right) ShowFields(left, right);
  }
}

// Number of frames before the first difference.
size_t InStep(const std::vector<Tick>& a, const std::vector<Tick>& b) {
  const size_t both = std::min(a.size(), b.size());
  size_t frame = 0;
  while (frame < both && a[frame].hash == b[frame].hash) ++frame;
  return frame;
}

// Prints the time for each tick, and the memory after a minute and at the end, which shows leaks.
void ShowCosts(const std::string& name, const std::vector<Tick>& ticks) {
  if (ticks.empty()) return;
  int64_t sum = 0;
  for (const Tick& tick : ticks) sum += tick.stepMicroseconds;
  const Tick& longest = *std::ranges::max_element(ticks, {}, &Tick::stepMicroseconds);
  const auto megabytes = [](const Tick& tick) { return static_cast<double>(tick.memoryKB) / 1024; };
  const Tick& settled = ticks[std::min<size_t>(60 * kTicksPerSecond, ticks.size() - 1)];
  Say("{0}: ticks of {1:F2} ms, the longest {2:F1}; {3:F1} MB after a minute, {4:F1} at the end", name,
      static_cast<double>(sum) / 1000 / static_cast<double>(ticks.size()),
      static_cast<double>(longest.stepMicroseconds) / 1000, megabytes(settled), megabytes(ticks.back()));
}

void ShowSeconds(const MatchClient& a, const MatchClient& b, size_t& shown) {
  if (a.GetMatch() != b.GetMatch()) return;
  // Fewer ticks than shown: a new match has begun.
  if (shown > std::max(a.ticks.size(), b.ticks.size())) shown = 0;
  while (shown + kTicksPerSecond <= std::min(a.ticks.size(), b.ticks.size())) {
    shown += kTicksPerSecond;
    const Tick& left = a.ticks[shown - 1];
    const Tick& right = b.ticks[shown - 1];
    Say("{0,6}  {1,3} {2,3}  {3,5} {4,5} ms  {5} {6} {7}", shown, left.waiting, right.waiting, left.latencyMs,
        right.latencyMs, left.hash, left.hash == right.hash ? "=" : "#", right.hash);
  }
}

// Prints how long a client that has fallen behind needs to catch up.
class CatchUp {
 public:
  void Follow(const MatchClient& behind, const MatchClient& ahead) {
    if (behind.GetMatch() != ahead.GetMatch()) {
      worst_ = 0;
      return;
    }
    const size_t lag = ahead.ticks.size() - std::min(ahead.ticks.size(), behind.ticks.size());
    const auto now = std::chrono::steady_clock::now();
    if (lag >= worst_) {
      // Measure from the largest lag on; for a client that was killed and restarted, from its restart.
      if (!behind.ticks.empty() || worst_ < kTicksPerSecond) since_ = now;
      worst_ = lag;
    } else if (worst_ > kTicksPerSecond && lag < kTicksPerSecond / 4) {
      Say("client1 was {0} frames behind and caught up in {1:F2} s", worst_,
          std::chrono::duration<double>(now - since_).count());
      worst_ = 0;
    }
  }

 private:
  size_t worst_ = 0;
  std::chrono::steady_clock::time_point since_;
};

// Waits for the server's first line, such as "tcp 1234 kcp 1235" or "http ADDRESS", and returns the address.
std::string ReadAddress(Process& server, std::string_view kind) {
  for (int i = 0; i < 100 && !server.IsSilent(); ++i) {
    for (const std::string& line : server.Read(100)) {
      std::istringstream words(line);
      for (std::string word, address; words >> word >> address;) {
        if (word == kind) return address;
      }
    }
  }
  throw std::runtime_error("a server does not start; its output is in the work folder");
}

// Writes parts of the content to files for the game server: the message schemas, the table "commands", which
// lists what the server may let appear in battles, and the table "gameVersion".
void UnpackForServer(const std::filesystem::path& content, const std::filesystem::path& folder) {
  const auto bundle = VTPackSystem::AssetBundle::Open(content / "android/config/config.ab");
  for (const std::string name :
       {"proto.clientProtos", "proto.serverProtos", "proto.dictionary", kCommands, kVersion}) {
    const auto* const entry = bundle->Find("config/" + name, engine::ContentKind::Text);
    if (!entry) throw std::runtime_error("the content has no " + name);
    engine::WriteFile(folder / name, VTPackSystem::ConfigHolder::Scramble(bundle->Read(*entry)));
  }
}

// The name of the battle that clients with this content enter, as in the sample's Connection.lua.
std::string GetBattleName(const MatchOptions& options) {
  const engine::Json rows =
      VTPackSystem::CSVParser::ParseInJson(engine::ReadFile(options.work / kForServer / kVersion));
  return "sample " + CommonExtern::GetString(rows[size_t{0}], "full");
}

// Creates an application without content; its clients download everything as an update.
void ShipApplication(const std::filesystem::path& content, const std::filesystem::path& shipped,
                     const std::string& configServer) {
  std::filesystem::create_directories(shipped);
  std::filesystem::copy_file(content / "builtin.ab", shipped / "builtin.ab");
  launcher::Publish(shipped, {.TimeStamp = "1"});
  engine::WriteFile(
      shipped / "app.dat",
      engine::Format(
          "channelID: TEST0001\nsdkID: 10000\nbuildChannel: android_Sample\nrequestChannelAPIUrl: true\n"
          "channelAPIUrls: [\"{0}\"]\ndefaultLang: en\nlanguages: [en]\n",
          configServer));
}

// Merges the recordings of both clients, as each lacks the frames that it missed and fetched later. Leaves
// out the frame with a negative number, which only starts the battle's clocks.
std::map<int32_t, std::string> JoinRecordings(const std::array<MatchClient*, 2>& sides) {
  std::map<int32_t, std::string> frames;
  for (const MatchClient* side : sides) {
    std::ifstream recorded(side->GetFolder() / kDataFolder / kRecording);
    for (std::string line; std::getline(recorded, line);) {
      const int32_t frame = engine::Json::Parse(line)["frameID"].ToInt32();
      if (frame >= 0) frames.try_emplace(frame, line);
    }
  }
  return frames;
}

bool Replay(const MatchOptions& options, const std::array<MatchClient*, 2>& sides) {
  const MatchClient& played = *sides[0];
  const std::map<int32_t, std::string> recorded = JoinRecordings(sides);
  std::string text;
  int32_t count = 0;
  for (const auto& [frame, line] : recorded) {
    if (frame == count) text += line + "\n";
    count += frame == count ? 1 : 0;
  }
  if (static_cast<size_t>(count) < played.ticks.size()) {
    Say("not played again: both clients missed frame {0} at first", count);
    return true;
  }
  engine::WriteFile(options.work / "replay" / kDataFolder / kRecording, text);
  std::vector<std::string> settings = options.GetBattle();
  // Plays two matches, to test that nothing of the first one influences the second.
  settings.insert(settings.end(), {"player=1", "replay=1", "record=1", "matches=2"});
  MatchClient replay(options, "replay", options.programs / "client", settings);
  replay.keepsLast = true;
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(options.seconds) + kPatience;
  while (!replay.IsOver() && std::chrono::steady_clock::now() < end) replay.Follow(100);
  const size_t frames = InStep(replay.ticks, played.ticks);
  const bool same = replay.ticks.size() == played.ticks.size() && frames == played.ticks.size();
  if (same) {
    Say("the recorded battle plays again without a server: in step");
  } else {
    ShowDifference({&replay, sides[0]}, frames);
    Say("the recorded battle plays differently from frame {0} on; it has {1} frames, the match had {2}",
        frames, replay.ticks.size(), played.ticks.size());
  }
  return same;
}

using MatchClients = std::vector<std::unique_ptr<MatchClient>>;

// Reads the clients' reports until all have ended or one hangs.
void Follow(const MatchOptions& options, const MatchClients& sides, const std::function<void()>& restart) {
  Say(" frame  waiting      latency  state of {0}", sides.size() > 2 ? "two of the clients" : "both clients");
  size_t shown = 0;
  CatchUp catchUp;
  bool restarts = options.restartMs > 0;
  const auto longest = std::chrono::seconds(options.seconds) + kPatience + GetOutage(options);
  auto end = std::chrono::steady_clock::now() + longest;
  const auto isOver = [](const auto& side) { return side->IsOver(); };
  // A person may play as long as they like. If pictures are saved, there is no display and so no person.
  const auto hasPerson = [&] {
    return options.HasCompany() && !std::filesystem::exists(options.work / kPictures);
  };
  const auto isBroken = [&](const auto& side) {
    return side->IsOver() ? side->ticks.empty() : side->HasStopped() && !hasPerson();
  };
  const auto haveAllSeenTheEnd = [&] {
    return std::ranges::all_of(sides, isOver) ||
           (options.HasCompany() && sides[0]->IsOver() &&
            std::ranges::all_of(sides, [](const auto& side) { return side->IsOver() || side->IsResting(); }));
  };
  while (!haveAllSeenTheEnd() && !sides[0]->IsClosed() && std::ranges::none_of(sides, isBroken) &&
         std::chrono::steady_clock::now() < end) {
    for (const auto& side : sides) side->Follow(40 / static_cast<int>(sides.size()));
    if (hasPerson()) end = std::chrono::steady_clock::now() + longest;
    ShowSeconds(*sides[0], *sides[1], shown);
    catchUp.Follow(*sides[0], *sides[1]);
    if (restarts && static_cast<int32_t>(sides[1]->ticks.size()) * kTickMs >= options.restartMs) {
      restarts = false;
      restart();
    }
  }
  if (!options.HasCompany() || !sides[0]->IsOver()) return;
  for (const auto& side : sides) side->SendHome();
}

// Whether both clients had equal ticks in every match that both played, up to the shorter one's end.
bool AreInStep(const MatchOptions& options, const MatchClient& side, const MatchClient& other) {
  for (int32_t match = 1; match <= other.GetMatch(); ++match) {
    const std::vector<Tick>*const left = side.GetTicks(match), *const right = other.GetTicks(match);
    if (!left || !right) continue;
    const size_t frames = InStep(*left, *right);
    if (frames == std::min(left->size(), right->size())) continue;
    // Clients keep dumps only of their last match.
    if (left == &side.ticks && right == &other.ticks) ShowDifference({&side, &other}, frames);
    if (match > 1) Say("match {0} differs from frame {1} on", match, frames);
    Say("to see it again: match {0}", options.ToString());
    return false;
  }
  return true;
}

// Whether all clients have ended properly, with the same number of ticks and the same state in each.
bool Judge(const MatchOptions& options, const MatchClients& sides) {
  const auto ended = [&](MatchClient& side) {
    return side.HasEndedWell(options.hostile || !options.displays.empty());
  };
  MatchClient& second = *sides[1];
  const size_t length = second.ticks.size();
  for (const auto& side : sides) {
    if (!AreInStep(options, *side, second)) return false;
    if (sides[0]->IsClosed()) continue;
    if (length == 0 || side->ticks.size() != length || !ended(*side) || !ended(second)) {
      const bool first = !ended(*side) || (ended(second) && side->ticks.size() < length);
      Say("\nthe battle broke off after {0} frames. {1}; the logs are in {2}",
          std::min(side->ticks.size(), length), (first ? *side : second).GetTrouble(), options.work.string());
      return false;
    }
  }
  if (sides[0]->IsClosed()) {
    Say("\nthe window was closed; in step until then");
    return true;
  }
  const int32_t absence = std::max(options.cutMs > 0 ? options.cutMs + options.awayMs : 0, options.restartMs);
  if (options.story && absence > 0 && sides[0]->GetReturn() * kTickMs < absence) {
    Say("\nthe first client has not checked its return; the match was too short, or never reached the "
        "absence");
    return false;
  }
  Say("\nin step: {0} frames", length);
  return true;
}

}  // namespace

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

std::string MatchOptions::ToString() const {
  std::string text = engine::Format("--seconds {0} --seed {1} --fps {2},{3} --transport {4}", seconds, seed,
                                    frameRates[0], frameRates[1], transport);
  if (!link.empty()) text += " --link " + link;
  if (cutMs > 0) text += engine::Format(" --cut {0} --away {1}", cutMs, awayMs);
  if (draws) text += " --draws";
  if (show) text += " --show";
  if (automatic) text += " --auto";
  if (restartMs > 0) text += engine::Format(" --restart {0}", restartMs);
  if (!before.empty()) text += " --before " + Join(before);
  if (lateMs > 0) text += engine::Format(" --late {0}", lateMs);
  if (!displays.empty()) text += " --displays " + Join(displays);
  if (lastBlow) text += " --last-blow";
  if (story) text += " --story";
  if (hostile) text += " --hostile";
  if (plain) text += " --plain";
  if (!map.empty()) text += " --map " + map;
  if (bots) text += engine::Format(" --fill {0}", *bots);
  if (players != 2) text += engine::Format(" --players {0}", players);
  return text;
}

std::vector<std::string> MatchOptions::GetBattle() const {
  std::vector<std::string> settings = {engine::Format("players={0}", CountPlayers())};
  if (!map.empty()) settings.push_back(map == "ruins" ? "battle=ruins" : "battle=duel");
  if (bots) settings.push_back(engine::Format("bots={0}", *bots));
  // "lastblow" tests that the interface returns after a scripted camera; cameras run only with the view.
  if (lastBlow) settings.insert(settings.end(), {"lastblow=1", "view=1"});
  if (story) settings.insert(settings.end(), {"story=1", "view=1"});
  return settings;
}

bool RunMatch(const MatchOptions& options) {
  if (!std::filesystem::exists(options.content / "builtin.ab"))
    throw std::runtime_error(options.content.string() + " holds no packed content");
  // Delete only known files: the folder may contain the user's own.
  for (const char* made :
       {"replay", "server.txt", "patch_server.txt", kShipped, kServed, kForServer, kPictures})
    std::filesystem::remove_all(options.work / made);
  for (int32_t i = 1; i <= kMostPlayers; ++i)
    std::filesystem::remove_all(options.work / engine::Format("client{0}", i));
  std::filesystem::create_directories(options.work);
  UnpackForServer(options.content, options.work / kForServer);
  std::vector<std::string> settings = {"--commands", (options.work / kForServer / kCommands).string()};
  const std::string schemas = options.plain ? std::string() : (options.work / kForServer).string();
  if (!options.plain) settings.insert(settings.end(), {"--protos", schemas});
  if (!options.link.empty()) settings.insert(settings.end(), {"--link", options.link});
  Process server(options.programs / "game_server", settings, {}, options.work / "server.txt");
  const std::string address = "server=127.0.0.1:" + ReadAddress(server, options.transport);
  std::filesystem::copy(options.content, options.work / kServed, std::filesystem::copy_options::recursive);
  launcher::Publish(options.work / kServed, {});
  Process patchServer(options.programs / "patch_server", {(options.work / kServed).string()}, {},
                      options.work / "patch_server.txt");
  ShipApplication(options.content, options.work / kShipped, ReadAddress(patchServer, "http"));

  const auto start = [&](size_t i, const std::vector<std::string>& before = {}) {
    const bool isOther = i < options.clients.size() && !options.clients[i].empty();
    std::vector<std::string> launch = {address,
                                       "transport=" + options.transport,
                                       engine::Format("player={0}", i + 1),
                                       engine::Format("seed={0}", 2 * options.seed + static_cast<int32_t>(i)),
                                       engine::Format("fps={0}", options.frameRates[i % 2]),
                                       "record=1"};
    const std::vector<std::string> battle = options.GetBattle();
    launch.insert(launch.end(), battle.begin(), battle.end());
    if (i == 0) {
      launch.insert(launch.end(),
                    {engine::Format("cut={0}", options.cutMs), engine::Format("away={0}", options.awayMs),
                     "before=" + Join(before), engine::Format("late={0}", options.lateMs)});
    }
    if (options.draws) launch.push_back("draws=1");
    if (options.plain) launch.push_back("plain=1");
    if (!options.displays.empty())
      launch.push_back("display=" + options.displays[i % options.displays.size()]);
    if (i == 0 && options.automatic) launch.push_back("auto=1");
    if (i != 0 && options.HasCompany()) launch.push_back("matches=1000");
    if (i == 0 && options.show)
      launch.insert(launch.end(), {"screen=1", "pictures=" + (options.work / kPictures).string()});
    return std::make_unique<MatchClient>(options, engine::Format("client{0}", i + 1),
                                         isOther ? options.clients[i] : options.programs / "client", launch);
  };
  MatchClients sides;
  sides.push_back(start(0, options.before));
  // Start the other clients when the first one has left its earlier matches, as they would only wait for it.
  while (!options.before.empty() && !sides[0]->IsReady() && !sides[0]->IsOver() && !sides[0]->HasStopped())
    sides[0]->Follow(100);
  std::optional<Process> cheat;
  if (options.hostile) {
    cheat.emplace(
        options.programs / "hostile_client",
        std::vector<std::string>{address.substr(address.find('=') + 1), options.transport, schemas,
                                 GetBattleName(options), std::to_string(options.CountPlayers()),
                                 std::to_string(options.CountPlayers()), std::to_string(options.seed)},
        std::map<std::string, std::string>(), options.work / "hostile.txt");
  }
  for (int32_t i = 1; i < options.players; ++i) sides.push_back(start(static_cast<size_t>(i)));
  Follow(options, sides, [&] {
    sides[0].reset();  // ended first: the new client uses the same folders
    sides[0] = start(0);
  });
  if (!Judge(options, sides)) return false;
  if (sides[0]->IsClosed()) return true;
  for (const auto& side : sides) ShowCosts(side->GetName(), side->ticks);
  for (const auto& side : sides) side->ShowWaits();
  bool hasWrongTaps = false;
  for (const auto& side : sides) hasWrongTaps |= !side->ShowTaps();
  if (hasWrongTaps) return false;
  if (std::filesystem::exists(options.work / kPictures))
    Say("there is no display; pictures of the match are in {0}", (options.work / kPictures).string());
  return !options.replay || Replay(options, {sides[0].get(), sides[1].get()});
}

}  // namespace app
