/*
 * Starts one client as a child process and turns the lines it prints into state that a caller can
 * query. Follow drives everything: it passes each line to Read, which stores ticks, waits, taps
 * and flags, and the getters know no more than the lines followed so far. Ticks gather in one list
 * for the current match, and the first tick of another match moves that list into a map by match
 * number. The client's folder ties the rest together, as errors, log, dump and recording are found
 * below it.
 */
#include "matches/MatchClient.h"

#include <algorithm>
#include <sstream>

#include "engine/base/Convert.h"
#include "engine/base/Files.h"
#include "matches/Say.h"

namespace matches {
namespace {

// A client that reports nothing for this long has failed to start or hangs.
constexpr std::chrono::seconds kLongestSilence(20);
// Clients store their data in this subfolder of their data folder.
constexpr const char* kDataFolder = "vantorel";

}  // namespace

// The time without a connection, or spent waiting for the last client, is added to the patience,
// so that an expected silence doesn't count as a hang.
MatchClient::MatchClient(const MatchOptions& options, const std::string& name,
                         const std::filesystem::path& program, const std::filesystem::path& shipped,
                         const std::vector<std::string>& settings)
    : name_(name), folder_(options.work / name), patience_(kLongestSilence + options.GetOutage()) {
  // The folder must exist before the process starts, as errors.txt goes there.
  std::filesystem::create_directories(folder_);
  std::vector<std::string> arguments = {shipped.string(), "http=1"};
  arguments.insert(arguments.end(), settings.begin(), settings.end());
  // The client counts in ticks: 30 seconds become length=600.
  arguments.push_back(engine::Format("length={0}", options.seconds * kTicksPerSecond));
  // With data and config folders of its own, a client doesn't share stored files with the others
  // on the same machine.
  process_.emplace(program, arguments,
                   std::map<std::string, std::string>{{"XDG_DATA_HOME", folder_.string()},
                                                      {"XDG_CONFIG_HOME", folder_.string()}},
                   folder_ / "errors.txt");
  log_.open(folder_ / "log.txt");
}

// ---- Reports

void MatchClient::Follow(int waitMs) {
  for (const std::string& line : process_->Read(waitMs)) {
    // Any line proves that the client lives, even one that is no report and only goes to the log.
    heard_ = std::chrono::steady_clock::now();
    if (!Read(line)) log_ << line << "\n";
  }
}

// A report whose needed values are missing falls through all branches and returns false, so that
// Follow logs it.
bool MatchClient::Read(const std::string& line) {
  std::istringstream words(line);
  std::string word;
  size_t frame = 0;
  Tick tick;
  if (words >> word && word == "tick" &&
      words >> frame >> tick.hash >> tick.waiting >> tick.latencyMs >> tick.stepMicroseconds >>
          tick.memoryKB) {
    BeginMatch();
    // Without this, a match that starts again under the same number would lose its frame 0, which
    // doesn't follow the stored ticks.
    if (keepsLast && frame == 0) ticks.clear();
    // Store ticks without gaps: leave out a tick that doesn't follow the last stored one.
    if (frame == ticks.size()) ticks.push_back(tick);
  } else if (word == "match" && words >> word) {
    // The client sends "match 2" when it joins match 2, and "match over" at that match's end.
    resting_ = word == "over";
    // Only next_ changes here. Until the first tick calls BeginMatch, match_ differs from it and
    // IsResting stays true.
    if (!resting_) next_ = engine::ParseInt32(word);
  } else if (word == "wait" && words >> word) {
    double milliseconds = 0;
    if (words >> milliseconds) waits_.emplace_back(word, milliseconds);
  } else if (word == "tap" && words >> word) {
    // Examples: "tap strike 1" is right, "tap strike 0" is wrong, "tap strike 0 hit" is excused
    // and counted as "strike beside a hit". A missing number counts as 0.
    int32_t effects = 0;
    std::string event;
    words >> effects >> event;
    if (!event.empty()) word += " beside a " + event;
    ++taps_[word];
    // A tap that is hindered may do nothing, but never two things.
    if (effects > 1 || (effects == 0 && event.empty()))
      wrongTaps_.push_back(engine::Format("{0} with {1} effects", word, effects));
  } else if (word == "returned" && words >> word) {
    returned_ = engine::ParseInt32(word);
  } else if (word == "ready") {
    ready_ = true;
  } else if (word == "closed") {
    closed_ = true;
  } else {
    return false;
  }
  return true;
}

// Does nothing while the number stays the same. Otherwise the exchange leaves `ticks` empty for
// the new match, and a list stored before under the old number is replaced.
void MatchClient::BeginMatch() {
  if (match_ == next_) return;
  earlier_[match_] = std::exchange(ticks, {});
  match_ = next_;
}

// The current match comes first, as the map may hold an older list under its number. The pointer
// then refers to `ticks` itself, whose content moves away when another match begins.
const std::vector<Tick>* MatchClient::GetTicks(int32_t match) const {
  const auto found = earlier_.find(match);
  return match == match_ ? &ticks : found == earlier_.end() ? nullptr : &found->second;
}

// ---- The end

void MatchClient::SendHome() {
  // A client that has ended by itself isn't marked as sent home, so HasEndedWell still judges its
  // exit code.
  if (IsOver()) return;
  sentHome_ = true;
  process_->Stop();
}

bool MatchClient::HasEndedWell(bool logsErrors) {
  if (sentHome_) return !HasCrashed();
  return IsOver() && !HasCrashed() && process_->GetExitCode() <= (logsErrors ? 1 : 0);
}

bool MatchClient::HasCrashed() const {
  const std::string errors = engine::ReadFile(folder_ / "errors.txt");
  // Matches headings such as "AddressSanitizer: " and the ": runtime error: " of the undefined
  // behaviour sanitizer.
  return errors.find("Sanitizer: ") != errors.npos || errors.find(": runtime error: ") != errors.npos;
}

std::string MatchClient::GetTrouble() const {
  std::ifstream errors(folder_ / "errors.txt");
  std::string trouble = IsOver() ? "it has ended" : "it does not go on";
  for (std::string line; std::getline(errors, line);) {
    // Each match overwrites the one before, so the last error wins.
    if (line.starts_with("error: ")) trouble = line;
  }
  return engine::Format("{0}: {1}", name_, trouble);
}

// ---- Files

std::vector<std::string> MatchClient::ReadDump(size_t frame) const {
  std::vector<std::string> lines;
  std::ifstream file(folder_ / kDataFolder / "lockstep_objs_1.txt");
  bool inside = false;
  for (std::string line; std::getline(file, line);) {
    // Each heading opens or closes the section. The whole line is compared, so frame 1 doesn't
    // match "- frame 12:".
    if (line.starts_with("- frame ")) inside = line == engine::Format("- frame {0}:", frame);
    if (inside) lines.push_back(line);
  }
  return lines;
}

std::filesystem::path MatchClient::GetRecording(const std::filesystem::path& folder) {
  return folder / kDataFolder / "lockstep_replay.txt";
}

// ---- What is printed at the end

void MatchClient::ShowCosts() const {
  // The average, the longest tick and back() all need at least one tick.
  if (ticks.empty()) return;
  int64_t sum = 0;
  for (const Tick& tick : ticks) sum += tick.stepMicroseconds;
  const Tick& longest = *std::ranges::max_element(ticks, {}, &Tick::stepMicroseconds);
  const auto megabytes = [](const Tick& tick) { return static_cast<double>(tick.memoryKB) / 1024; };
  // Tick 1200 is a minute in. A shorter match takes its last tick, so both memory figures are
  // equal.
  const Tick& settled = ticks[std::min<size_t>(60 * kTicksPerSecond, ticks.size() - 1)];
  Say("{0}: ticks of {1:F2} ms, the longest {2:F1}; {3:F1} MB after a minute, {4:F1} at the end", name_,
      static_cast<double>(sum) / 1000 / static_cast<double>(ticks.size()),
      static_cast<double>(longest.stepMicroseconds) / 1000, megabytes(settled), megabytes(ticks.back()));
}

void MatchClient::ShowWaits() const {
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
  // Puts the median in place without sorting the rest; of four touches it is the third shortest.
  std::ranges::nth_element(touches, touches.begin() + static_cast<std::ptrdiff_t>(touches.size() / 2));
  Say("{0} was waited for, in ms: {1}, a touch {2:F0}", name_, text, touches[touches.size() / 2]);
}

void MatchClient::ShowTaps() const {
  std::string text;
  for (const auto& [what, count] : taps_)
    text += engine::Format("{0}{1} {2}", text.empty() ? "" : ", ", count, what);
  if (!text.empty()) Say("{0} has tapped: {1}", name_, text);
}

}  // namespace matches
