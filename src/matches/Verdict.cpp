/*
 * Decides whether a match has passed, and prints why not. Judge compares the tick hashes of each
 * client with those of the second one, then the lengths and endings, then the return after an
 * absence, and finally the taps. A difference found by AreInStep leads to ShowDifference, which
 * narrows it down from the dumps to single fields.
 */
#include "matches/Verdict.h"

#include <algorithm>
#include <iterator>
#include <sstream>

#include "matches/Say.h"

namespace matches {

// Returns the shorter length if nothing differs, so callers must compare the result with it.
// Hashes 5 7 9 against 5 7 8 1 give 2, the index of the first difference.
size_t InStep(const std::vector<Tick>& a, const std::vector<Tick>& b) {
  const size_t both = std::min(a.size(), b.size());
  size_t frame = 0;
  while (frame < both && a[frame].hash == b[frame].hash) ++frame;
  return frame;
}

// ---- A difference

namespace {

std::vector<std::string> Words(const std::string& line) {
  std::istringstream text(line);
  return {std::istream_iterator<std::string>(text), {}};
}

// Prints the fields in which two dump lines of one object differ, or both lines if they aren't comparable.
void ShowFields(const std::string& left, const std::string& right) {
  const std::vector<std::string> ours = Words(left), theirs = Words(right);
  if (ours.size() != theirs.size()) return Say("  {0}\n  | {1}", left, right);
  // The first two words serve as the object's label: "Unit 7 hp 10" against "Unit 7 hp 9" prints
  // "Unit 7: 10 | 9".
  const std::string name = ours.size() > 1 ? ours[0] + " " + ours[1] : "";
  for (size_t i = 0; i < ours.size(); ++i) {
    if (ours[i] != theirs[i]) Say("  {0}: {1} | {2}", name, ours[i], theirs[i]);
  }
}

}  // namespace

void ShowDifference(const std::array<const MatchClient*, 2>& sides, size_t frame) {
  const std::array dumps = {sides[0]->ReadDump(frame), sides[1]->ReadDump(frame)};
  Say("\nframe {0} differs:", frame);
  // Runs to the end of the longer dump. A line that the other side lacks counts as empty, so
  // ShowFields prints it whole.
  for (size_t i = 0; i < std::max(dumps[0].size(), dumps[1].size()); ++i) {
    const std::string left = i < dumps[0].size() ? dumps[0][i] : "";
    const std::string right = i < dumps[1].size() ? dumps[1][i] : "";
    if (left != right) ShowFields(left, right);
  }
}

// ---- The whole match

namespace {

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

}  // namespace

bool Judge(const MatchOptions& options, const MatchClients& sides) {
  const auto ended = [&](MatchClient& side) {
    return side.HasEndedWell(options.hostile || !options.displays.empty());
  };
  MatchClient& second = *sides[1];
  const size_t length = second.ticks.size();
  // The second client is also compared with itself, which does no harm. `sides` must hold at least
  // two clients.
  for (const auto& side : sides) {
    if (!AreInStep(options, *side, second)) return false;
    // When the first client's window was closed, lengths and endings may differ, so only the
    // hashes count.
    if (sides[0]->IsClosed()) continue;
    if (length == 0 || side->ticks.size() != length || !ended(*side) || !ended(second)) {
      // Picks whose trouble to print: this client if it ended badly, or if the second ended well
      // but this one is shorter. With 300 and 500 ticks and two good endings, this one is blamed
      // and 300 frames are reported.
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
  // The longer of the two absences, where the time away counts only if there is a cut: a cut at
  // 2000, 3000 away and a restart of 4000 give 5000. The return, converted from ticks to
  // milliseconds, must not lie before that.
  const int32_t absence = std::max(options.cutMs > 0 ? options.cutMs + options.awayMs : 0, options.restartMs);
  if (options.story && absence > 0 && sides[0]->GetReturn() * kTickMs < absence) {
    Say("\nthe first client has not checked its return; the match was too short, or never reached the "
        "absence");
    return false;
  }
  Say("\nin step: {0} frames", length);
  // Remembered rather than returned at once, so that the wrong taps of all clients are printed.
  bool areTapsRight = true;
  for (const auto& side : sides) {
    if (side->GetWrongTaps().empty()) continue;
    areTapsRight = false;
    side->ShowTaps();  // of how many they are
    for (const std::string& wrong : side->GetWrongTaps()) Say("{0}: a tap for a {1}", side->GetName(), wrong);
  }
  return areTapsRight;
}

}  // namespace matches
