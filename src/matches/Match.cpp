#include "matches/Match.h"

#include <algorithm>
#include <functional>
#include <stdexcept>

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "matches/MatchServers.h"
#include "matches/Say.h"
#include "matches/Verdict.h"

namespace matches {
namespace {

// A match may take this much longer than its battle, for starting the clients and catching up.
constexpr std::chrono::seconds kPatience(40);
constexpr const char* kPictures = "pictures";
constexpr const char* kReplay = "replay";

// ---- Starting clients

// The launch settings that describe the battle to all clients.
std::vector<std::string> GetBattle(const MatchOptions& options) {
  std::vector<std::string> settings = {engine::Format("players={0}", options.CountPlayers())};
  if (!options.map.empty()) settings.push_back(options.map == "ruins" ? "battle=ruins" : "battle=duel");
  if (options.addedBots >= 0) settings.push_back(engine::Format("bots={0}", options.addedBots));
  // "lastblow" tests that the interface returns after a scripted camera; cameras run only with the view.
  if (options.lastBlow) settings.insert(settings.end(), {"lastblow=1", "view=1"});
  if (options.trouble) settings.push_back("trouble=1");
  if (options.story) settings.insert(settings.end(), {"story=1", "view=1"});
  return settings;
}

// Starts client `i`, from 0. Only the first one may play other matches `before`.
std::unique_ptr<MatchClient> StartClient(const MatchOptions& options, const MatchServers& servers, size_t i,
                                         std::string_view before = {}) {
  std::vector<std::string> launch = GetBattle(options);
  const auto add = [&](std::string_view name, const auto& value) {
    launch.push_back(engine::Format("{0}={1}", name, value));
  };
  add("server", servers.GetAddress());
  add("transport", options.transport);
  add("player", i + 1);
  add("seed", 2 * options.seed + static_cast<int32_t>(i));
  add("fps", options.frameRates[i % 2]);
  add("record", 1);
  if (i == 0) {
    add("cut", options.cutMs);
    add("away", options.awayMs);
    add("before", before);
    add("late", options.lateMs);
  }
  if (options.draws) add("draws", 1);
  if (options.plain) add("plain", 1);
  if (options.changes) add("changes", 1);
  if (!options.displays.empty()) add("display", options.displays[i % options.displays.size()]);
  if (i == 0 && options.automatic) add("auto", 1);
  if (i != 0 && options.HasCompany()) add("matches", 1000);
  if (i == 0 && options.show) {
    add("screen", 1);
    add("pictures", (options.work / kPictures).string());
  }
  const bool isOther = i < options.clients.size() && !options.clients[i].empty();
  return std::make_unique<MatchClient>(options, engine::Format("client{0}", i + 1),
                                       isOther ? options.clients[i] : options.programs / "client",
                                       servers.GetApplication(), launch);
}

void Wait(const MatchClients& sides, std::chrono::milliseconds time) {
  const auto end = std::chrono::steady_clock::now() + time;
  const auto isOver = [](const auto& side) { return side->IsOver(); };
  while (std::chrono::steady_clock::now() < end && std::ranges::none_of(sides, isOver)) {
    for (const auto& side : sides) side->Follow(10);
  }
}

MatchClients StartClients(const MatchOptions& options, MatchServers& servers) {
  MatchClients sides;
  std::string before;
  for (const std::string& place : options.before) before += (before.empty() ? "" : ",") + place;
  MatchClient& first = *sides.emplace_back(StartClient(options, servers, 0, before));
  // Start the other clients when the first one has left its earlier matches, as they would only wait for it.
  while (!options.before.empty() && !first.IsReady() && !first.IsOver() && !first.HasStopped())
    first.Follow(100);
  if (options.hostile) servers.StartHostileClient();
  for (int32_t i = 1; i < options.players; ++i) {
    if (i == options.players - 1) Wait(sides, std::chrono::milliseconds(options.waitMs));
    sides.push_back(StartClient(options, servers, static_cast<size_t>(i)));
  }
  return sides;
}

// ---- While the match runs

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

// Reads the clients' reports until all have ended or one hangs. Calls `restart` at the time at which the
// first client shall be killed.
void Follow(const MatchOptions& options, const MatchClients& sides, const std::function<void()>& restart) {
  Say(" frame  waiting      latency  state of {0}", sides.size() > 2 ? "two of the clients" : "both clients");
  size_t shown = 0;
  CatchUp catchUp;
  bool restarts = options.restartMs > 0;
  const auto longest = std::chrono::seconds(options.seconds) + kPatience + options.GetOutage();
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

// ---- Playing it again

// Merges the recordings of both clients, as each lacks the frames that it missed and fetched later. Leaves
// out the frame with a negative number, which only starts the battle's clocks.
std::map<int32_t, std::string> JoinRecordings(const std::array<const MatchClient*, 2>& sides) {
  std::map<int32_t, std::string> frames;
  for (const MatchClient* side : sides) {
    std::ifstream recorded(side->GetRecording());
    for (std::string line; std::getline(recorded, line);) {
      const int32_t frame = engine::Json::Parse(line)["frameID"].ToInt32();
      if (frame >= 0) frames.try_emplace(frame, line);
    }
  }
  return frames;
}

bool Replay(const MatchOptions& options, const MatchServers& servers,
            const std::array<const MatchClient*, 2>& sides) {
  const MatchClient& played = *sides[0];
  std::string text;
  int32_t count = 0;
  for (const auto& [frame, line] : JoinRecordings(sides)) {
    if (frame == count) text += line + "\n";
    count += frame == count ? 1 : 0;
  }
  if (static_cast<size_t>(count) < played.ticks.size()) {
    Say("not played again: both clients missed frame {0} at first", count);
    return true;
  }
  engine::WriteFile(MatchClient::GetRecording(options.work / kReplay), text);
  std::vector<std::string> settings = GetBattle(options);
  // Plays two matches, to test that nothing of the first one influences the second.
  settings.insert(settings.end(), {"player=1", "replay=1", "record=1", "matches=2"});
  MatchClient replay(options, kReplay, options.programs / "client", servers.GetApplication(), settings);
  replay.keepsLast = true;
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(options.seconds) + kPatience;
  while (!replay.IsOver() && std::chrono::steady_clock::now() < end) replay.Follow(100);
  const size_t frames = InStep(replay.ticks, played.ticks);
  const bool same = replay.ticks.size() == played.ticks.size() && frames == played.ticks.size();
  if (same) {
    Say("the recorded battle plays again without a server: in step");
  } else {
    ShowDifference({&replay, &played}, frames);
    Say("the recorded battle plays differently from frame {0} on; it has {1} frames, the match had {2}",
        frames, replay.ticks.size(), played.ticks.size());
  }
  return same;
}

// Deletes only known files: the folder may contain the user's own.
void DeleteOldFiles(const MatchOptions& options) {
  for (const char* const made : {kReplay, kPictures}) std::filesystem::remove_all(options.work / made);
  for (int32_t i = 1; i <= kMostPlayers; ++i)
    std::filesystem::remove_all(options.work / engine::Format("client{0}", i));
  MatchServers::DeleteOldFiles(options);
}

}  // namespace

bool RunMatch(const MatchOptions& options) {
  if (!std::filesystem::exists(options.content / "builtin.ab"))
    throw std::runtime_error(options.content.string() + " holds no packed content");
  DeleteOldFiles(options);
  std::filesystem::create_directories(options.work);
  MatchServers servers(options);
  MatchClients sides = StartClients(options, servers);
  Follow(options, sides, [&] {
    sides[0].reset();  // ended first: the new client uses the same folders
    sides[0] = StartClient(options, servers, 0);
  });
  if (!Judge(options, sides)) return false;
  if (sides[0]->IsClosed()) return true;
  for (const auto& side : sides) side->ShowCosts();
  for (const auto& side : sides) side->ShowWaits();
  for (const auto& side : sides) side->ShowTaps();
  if (std::filesystem::exists(options.work / kPictures))
    Say("there is no display; pictures of the match are in {0}", (options.work / kPictures).string());
  return !options.replay || Replay(options, servers, {sides[0].get(), sides[1].get()});
}

}  // namespace matches
