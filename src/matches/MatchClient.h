// A client of a match: a process of its own, with what it has reported.
#pragma once

#include <chrono>
#include <fstream>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "matches/MatchOptions.h"
#include "matches/Process.h"

namespace matches {

constexpr int32_t kTicksPerSecond = 20;
constexpr int32_t kTickMs = 1000 / kTicksPerSecond;

// The lines by which clients report, and the file that prints each:
//
//   tick FRAME HASH WAITING LATENCY WORK MEMORY    main/client.cpp; after each tick, see `Tick`
//   match NUMBER          Connection.lua: a match begins; 0 for one without the other clients
//   match over            Connection.lua: the match has ended
//   ready                 AbandonedMatches.lua: all matches of `MatchOptions::before` are left
//   returned FRAME        Story.lua: the player was away, and can move again
//   wait PAGE MS          Waits.cpp: how long a page took, or the picture after a "touch"
//   tap PURPOSE EFFECTS [EVENT]    Taps.cpp: what a simulated player's tap has done; 1 is right, and 0
//                         with an event
//   closed                Display.cpp: the user has closed the window

// Values of a "tick" line: the state of a client after one tick.
struct Tick {
  std::string hash;
  int32_t waiting = 0;  // frames that have arrived and wait
  int32_t latencyMs = 0;
  int32_t stepMicroseconds = 0;
  int32_t memoryKB = 0;
};

class MatchClient {
 public:
  // `shipped` is the application's folder. `settings` are launch settings.
  MatchClient(const MatchOptions& options, const std::string& name, const std::filesystem::path& program,
              const std::filesystem::path& shipped, const std::vector<std::string>& settings);

  // Reads new reports; waits up to `waitMs` for the first.
  void Follow(int waitMs);
  // Whether the client is between two matches.
  bool IsResting() const { return resting_ || match_ != next_; }
  int32_t GetMatch() const { return match_; }
  // Ticks of a match by its number; null if the client took no part in it.
  const std::vector<Tick>* GetTicks(int32_t match) const;
  // Stops a client that would go on to further matches. Called when the person at the first client has left.
  void SendHome();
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
  bool HasEndedWell(bool logsErrors);
  // Whether a sanitizer has reported an error.
  bool HasCrashed() const;
  const std::string& GetName() const { return name_; }
  // The client's last logged error, or else whether it has ended or hangs.
  std::string GetTrouble() const;

  // The lines of the client's dump for one tick.
  std::vector<std::string> ReadDump(size_t frame) const;
  std::filesystem::path GetRecording() const { return GetRecording(folder_); }
  // Where a client whose data are below `folder` records its battle, and reads the one to replay.
  static std::filesystem::path GetRecording(const std::filesystem::path& folder);

  // Prints the time for each tick, and the memory after a minute and at the end, which shows leaks.
  void ShowCosts() const;
  // Prints how long the simulated player waited for pages, and for the picture after a touch. Prints nothing
  // without simulated touches.
  void ShowWaits() const;
  // Prints how many taps the simulated player has made, by their purpose.
  void ShowTaps() const;
  // The taps that had no effect in the simulation, or more than one.
  const std::vector<std::string>& GetWrongTaps() const { return wrongTaps_; }

  std::vector<Tick> ticks;  // ticks of the current match, or of the last one
  bool keepsLast = false;   // keep only the ticks of the last match

 private:
  // Handles a report; false for any other line.
  bool Read(const std::string& line);
  // Called at the first tick of each match.
  void BeginMatch();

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

}  // namespace matches
