/*
 * Keeps one tick's inputs as one entry for each player, merges and copies such frames, and
 * converts them to and from JSON. Entries that a frame gives up go to `spare_`, from which
 * `Append` takes them again, so a pooled frame reuses the memory of its lists. Reading goes down
 * from the frame to its players to their inputs. An error in the frame's own fields reaches the
 * caller, while one below that level is logged and costs no more than that player's or that
 * input's data.
 */
#include "lockstep/loop/LockstepFrame.h"

#include <algorithm>
#include <cmath>

#include "lockstep/loop/Battle.h"

namespace battle {

using engine::Json;

namespace {

constexpr const char* kTooMuch = "the player sends too much for one frame";
// Size that each input adds, besides its parameters, to the player's inputs in a frame (see `kMostWeight`).
constexpr size_t kInputWeight = 128;

// Subtracts the value's size (text lengths, plus 16 for each value) from `left`, the rest of the limit.
// Throws if `left` is too small, and for what can't be recorded: non-finite numbers, deep nesting.
void Weigh(const Json& value, size_t& left, int32_t depth = 0) {
  // The object {"a": "xyz"} weighs 36: 16 for the object, 1 for the name, 16 for the text value
  // and 3 for its characters.
  constexpr size_t kValue = 16;
  constexpr int32_t kDeepest = 200;
  // The outermost value has depth 0, so values up to 200 levels below it pass.
  if (depth > kDeepest) throw std::runtime_error("a parameter is nested too deeply");
  if (value.IsNumber() && !std::isfinite(value.ToDouble())) {
    throw std::runtime_error("a parameter is " + value.ToText());
  }
  const auto take = [&](size_t weight) {
    // Compared before subtracting, since `left` is unsigned and would wrap around to a huge rest.
    if (weight > left) throw std::runtime_error(kTooMuch);
    left -= weight;
  };
  take(kValue);
  if (value.IsString()) {
    take(value.String().size());
  } else if (value.IsArray()) {
    for (const Json& element : value.Elements().Items()) Weigh(element, left, depth + 1);
  } else if (value.IsObject()) {
    for (const auto& [name, member] : value.Members()) {
      take(name.size());
      Weigh(member, left, depth + 1);
    }
  }
}

}  // namespace

LockstepFrame LockstepFrame::DefaultValue;

void LockstepFrame::OnEnterPool() {
  frameID = 0;
  sendTime = 0;
  bSend = false;
  Clear();
}

void LockstepFrame::Clear() {
  // The entries move with their old inputs still in them; `Append` empties them when it uses them
  // again. `clear` then drops the moved-from shells.
  std::move(playerInputs.begin(), playerInputs.end(), std::back_inserter(spare_));
  playerInputs.clear();
}

void LockstepFrame::ClearInputs(size_t index) {
  if (auto* inputs = GetInputs(index)) inputs->clear();
}

std::vector<LockstepInput>* LockstepFrame::GetInputs(size_t index) {
  return index < playerInputs.size() ? &playerInputs[index].inputs : nullptr;
}

// The result points into `playerInputs`, so adding a player or clearing the frame can make it
// invalid.
LockstepFrame::PlayerInputs* LockstepFrame::GetSelfPlayer() {
  if (!Battle::current) return nullptr;
  const auto found = std::ranges::find(playerInputs, battleValues.selfPlayerID, &PlayerInputs::playerID);
  return found == playerInputs.end() ? nullptr : &*found;
}

LockstepFrame::PlayerInputs& LockstepFrame::AddPlayerInput(int32_t playerID) {
  const auto found = std::ranges::find(playerInputs, playerID, &PlayerInputs::playerID);
  return found == playerInputs.end() ? Append(playerID) : *found;
}

LockstepFrame::PlayerInputs& LockstepFrame::Append(int32_t playerID) {
  if (spare_.empty()) {
    playerInputs.emplace_back();
  } else {
    playerInputs.push_back(std::move(spare_.back()));
    spare_.pop_back();
  }
  playerInputs.back().playerID = playerID;
  // A spare entry still holds the inputs of an earlier use. Clearing the list drops them and keeps
  // its capacity.
  playerInputs.back().inputs.clear();
  return playerInputs.back();
}

// Keys have event 0 and events have the key `None`, so the pair identifies both kinds. A `KeyDown`
// followed by a `KeyUp` of the same key leaves just the `KeyUp`, at the place of the first.
bool LockstepFrame::UpdateInputs(std::vector<LockstepInput>& list, const LockstepInput& input) {
  const auto found = std::ranges::find_if(list, [&](const LockstepInput& entry) {
    return entry.key == input.key && entry.eventID == input.eventID;
  });
  if (found == list.end()) {
    list.push_back(input);
    return false;
  }
  *found = input;
  return true;
}

void LockstepFrame::UpdateInputs(const LockstepFrame& other) {
  frameID = other.frameID;
  for (const PlayerInputs& entry : other.playerInputs) UpdateInputsByPlayerID(entry.playerID, entry.inputs);
}

void LockstepFrame::UpdateInputsByPlayerID(int32_t playerID, std::span<const LockstepInput> list) {
  // Adds the entry even when `list` is empty. The reference stays valid because the loop adds no
  // players.
  PlayerInputs& entry = AddPlayerInput(playerID);
  for (const LockstepInput& input : list) UpdateInputs(entry.inputs, input);
}

bool LockstepFrame::HasKey(std::span<const LockstepInput> list, BattleKeyType key) {
  return std::ranges::find(list, key, &LockstepInput::key) != list.end();
}

bool LockstepFrame::IsEquals(std::span<const LockstepInput> list, const LockstepInput& input) {
  return std::ranges::any_of(list, [&](const LockstepInput& entry) { return entry.IsEquals(input); });
}

void LockstepFrame::CopyFrom(const LockstepFrame& other) {
  // Empties the lists but keeps the entries, unlike `Clear`: a player who is missing in `other`
  // stays here with no inputs. `sendTime` and `bSend` aren't copied.
  for (PlayerInputs& entry : playerInputs) entry.inputs.clear();
  frameID = other.frameID;
  for (const PlayerInputs& entry : other.playerInputs) {
    auto& inputs = AddPlayerInput(entry.playerID).inputs;
    inputs.insert(inputs.end(), entry.inputs.begin(), entry.inputs.end());
  }
}

Json LockstepFrame::ToJson() const {
  Json players = Json::Array();
  for (const PlayerInputs& entry : playerInputs) {
    Json inputs = Json::Array();
    for (const LockstepInput& input : entry.inputs) inputs.Elements().Add(input.ToJson());
    players.Elements().Add(Json::Object({{"playerID", entry.playerID}, {"inputs", inputs}}));
  }
  return Json::Object({{"frameID", frameID}, {"playerInputs", players}});
}

void LockstepFrame::FromJson(const Json& json) {
  Clear();
  frameID = json.Members().Get("frameID").ToInt32();
  // Messages encoded with a schema omit empty lists: a frame without "playerInputs" has no inputs.
  if (json.Members().Contains("frameID") && !json.Members().Contains("playerInputs")) return;
  for (const Json& player : json["playerInputs"].Elements().Items()) ReadPlayer(player);
}

void LockstepFrame::ReadPlayer(const Json& player) {
  try {
    // The number is read before the entry is added, so an unreadable one leaves no entry behind.
    // If the inputs fail later, the player stays with those read so far.
    PlayerInputs& entry = Append(player.Members().Get("playerID").ToInt32());
    if (player.Members().Contains("inputs")) ReadInputs(player["inputs"], entry);
  } catch (const std::exception& error) {
    engine::Log::Error("Frame {0}: the inputs of a player are left out: {1}", frameID, error.what());
  }
}

void LockstepFrame::ReadInputs(const Json& inputs, PlayerInputs& entry) const {
  // An input with null parameters takes 144: 128 for itself and 16 for the empty object that
  // `ReadParameters` returns. 455 of these fit into the 65536.
  size_t left = kMostWeight;
  int32_t leftOut = 0;
  std::string why;
  for (const Json& element : inputs.Elements().Items()) {
    try {
      if (element.IsNull()) throw std::runtime_error("the message's decoder left it out");
      LockstepInput input = LockstepInput::FromJson(element);
      // Weighed on a copy, so a rejected input uses up nothing and smaller ones after it may still
      // fit.
      size_t rest = left;
      Weigh(LockstepInput::ReadParameters(input.eventParams), rest);
      // Limit the size of the recorded form too, so that a replay accepts what was played. Scripts get the
      // parameters as received, which are never larger than the recorded form.
      size_t most = 2 * kMostWeight;
      Weigh(LockstepInput::WriteParameters(input.eventParams), most);
      if (rest < kInputWeight) throw std::runtime_error(kTooMuch);
      left = rest - kInputWeight;
      entry.inputs.push_back(std::move(input));
    } catch (const std::exception& error) {
      // Keeps the first reason only, so that a flood of bad inputs gives one line in the log.
      if (leftOut++ == 0) why = error.what();
    }
  }
  if (leftOut == 0) return;
  engine::Log::Error("Frame {0}: {1} inputs of player {2} are left out: {3}", frameID, leftOut,
                     entry.playerID, why);
}

}  // namespace battle
