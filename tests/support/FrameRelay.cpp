/*
 * Advances each battle on its own timer: uploads gather in a pending list, and each tick turns
 * that list into the next numbered frame, keeps it and pushes it to the members that are
 * connected. A client enters first and gets a number, by which its later battle requests find the
 * battle again. Kept frames answer clients that were away. The timers hold battles only weakly, so
 * erasing one from `battles_` ends it. Requests that don't fit throw, and the caller of the
 * handlers deals with that.
 */
#include "tests/support/FrameRelay.h"

#include <algorithm>
#include <stdexcept>

namespace game_server {

using engine::Json;
using std::chrono::milliseconds;
using std::chrono::steady_clock;

namespace {

// At this pace the 1200 deserted frames below last 60 seconds.
constexpr milliseconds kFrame(50);
// When all clients have left a battle, it ends after this number of frames.
constexpr int kMaxDeserted = 1200;
constexpr const char* kFramePush = "onCharStateChange";

// Gives a new `networkID` to everything in an answer. Each answer creates new objects, which clients tell
// apart by these numbers.
void NumberNewThings(const Json& answer, int32_t& last) {
  if (answer.IsArray()) {
    for (const Json& element : answer.Elements().Items()) NumberNewThings(element, last);
  } else if (answer.IsObject()) {
    for (auto&& [name, value] : answer.Members()) {
      if (name == "networkID") {
        // `lastThing_` starts at 10000, so the first number given is 10001.
        value = ++last;
      } else {
        NumberNewThings(value, last);
      }
    }
  }
}

Json MakeFrame(int64_t frameID, const Json& playerInputs) {
  return Json::Object({{"frameID", frameID}, {"playerInputs", playerInputs}});
}

}  // namespace

class FrameRelay::Battle : public std::enable_shared_from_this<Battle> {
 public:
  Battle(boost::asio::io_context& io, int64_t players) : players_(players), timer_(io) {}

  bool Has(int32_t guid) const { return members_.contains(guid); }
  bool HasBegun() const { return started_; }
  bool IsOver() const { return deserted_ > kMaxDeserted; }

  void Enter(int32_t guid, Client& client) {
    members_[guid] = client.weak_from_this();
    deserted_ = 0;
    // A client that comes back finds the battle started and must not start it again. Members that
    // left while it waited don't count.
    if (started_ || CountConnected() < players_) return;
    started_ = true;
    // Starts the clients' clocks; frame 0 follows.
    Push(MakeFrame(-1, Json::Array()));
    // Frame 0 is due 50 ms after the starting push, which isn't kept in `frames_`.
    begin_ = steady_clock::now() + kFrame;
    Tick();
  }

  int64_t GetTime() const {
    if (!started_) return 0;
    // Until frame 0 is due, `begin_` lies ahead and the difference is negative.
    return std::max<int64_t>(0,
                             std::chrono::duration_cast<milliseconds>(steady_clock::now() - begin_).count());
  }

  // This server has no accounts, so a client's first upload settles its player number.
  void Upload(int32_t guid, int32_t playerID, const Json& inputs) {
    // `try_emplace` keeps the number of the first upload, so a later upload with another number is
    // refused.
    const int32_t own = numbers_.try_emplace(guid, playerID).first->second;
    if (playerID != own) throw std::invalid_argument("player " + std::to_string(own) + " sends as another");
    const Json& all = InputsOf(playerID);
    for (const Json& input : inputs.Elements()) all.Elements().Add(input);
  }

  Json GetFrames(int64_t first, int64_t length) const {
    const Json found = Json::Array();
    // With 10 frames kept, a request for 5 from frame 8 ends at min(13, 10) and gets frames 8 and
    // 9. A start beyond the last frame gets an empty array.
    const auto end = std::min<int64_t>(first + length, static_cast<int64_t>(frames_.size()));
    for (int64_t i = std::max<int64_t>(first, 0); i < end; ++i)
      found.Elements().Add(frames_[static_cast<size_t>(i)]);
    return found;
  }

 private:
  int64_t CountConnected() const {
    return std::ranges::count_if(members_, [](const auto& entry) {
      const auto client = entry.second.lock();
      return client && client->IsOpen();
    });
  }

  // Finds or adds the player's entry, so a frame has one entry per player however many uploads
  // came.
  const Json& InputsOf(int32_t playerID) {
    for (const Json& entry : pending_.Elements().Items()) {
      if (entry["playerID"].ToInt32() == playerID) return entry["inputs"];
    }
    pending_.Elements().Add(Json::Object({{"playerID", playerID}, {"inputs", Json::Array()}}));
    return pending_.Elements().Items().back()["inputs"];
  }

  void Tick() {
    // Counted from `begin_` and not from now, so that delays don't add up: with 3 frames kept, the
    // next is due 150 ms after frame 0.
    timer_.expires_at(begin_ + frames_.size() * kFrame);
    timer_.async_wait([weak = weak_from_this()](const boost::system::error_code& stopped) {
      const auto self = weak.lock();
      if (!self || stopped) return;
      // The size before the addition becomes the ID, so a frame's ID is its index, on which
      // `GetFrames` relies.
      self->frames_.push_back(MakeFrame(static_cast<int64_t>(self->frames_.size()), self->pending_));
      // A new array, as the frame just kept needs the inputs of the old one.
      self->pending_ = Json::Array();
      self->Push(self->frames_.back());
      if (!self->IsOver()) self->Tick();
    });
  }

  // Counts the frame as deserted first and takes that back when a client is open. The 1201st in a
  // row without one ends the battle.
  void Push(const Json& frame) {
    ++deserted_;
    for (const auto& [guid, member] : members_) {
      const auto client = member.lock();
      if (!client || !client->IsOpen()) continue;
      client->Push(kFramePush, frame);
      deserted_ = 0;
    }
  }

  const int64_t players_;
  boost::asio::steady_timer timer_;
  // Entries stay when a connection ends, so that the client can come back under its number.
  std::map<int32_t, std::weak_ptr<Client>> members_;
  std::map<int32_t, int32_t> numbers_;  // player numbers by client
  bool started_ = false;
  steady_clock::time_point begin_;  // of frame 0
  std::vector<Json> frames_;
  Json pending_ = Json::Array();
  int deserted_ = 0;
};

FrameRelay::~FrameRelay() = default;

std::map<std::string, Handler> FrameRelay::GetRoutes() {
  const std::string prefix = "replicator.replicationHandler.";
  return {{"room.roomHandler.requestRoomCommand",
           [this](Client&, const Json& body) { return AnswerCommand(body); }},
          {prefix + "enter", [this](Client& client, const Json& body) { return Enter(client, body); }},
          {prefix + "heartBeat",
           [this](Client&, const Json& body) {
             return Json::Object({{"sendTime", Find(body["uid"]).GetTime()}});
           }},
          {prefix + "uploadCharState",
           [this](Client&, const Json& body) {
             const int32_t guid = body["clientGuid"].ToInt32();
             Find(guid).Upload(guid, body["playerID"].ToInt32(), body["inputs"]);
             // This null answer makes `GameServer::OnMessage` send no response.
             return Json();
           }},
          {prefix + "fetchReplay", [this](Client&, const Json& body) {
             const Battle& battle = Find(body["clientGuid"]);
             return Json::Object(
                 {{"frames", battle.GetFrames(body["frameID"].ToInt32(), body["length"].ToInt32())}});
           }}};
}

Json FrameRelay::AnswerCommand(const Json& body) {
  const Json& command = commands_.Members().Get(body["commandID"].ToText());
  if (command.IsNull()) throw std::invalid_argument("there is no command " + body["commandID"].ToText());
  // The numbering writes into the answer itself, so it needs a clone to leave `commands_` as it
  // is.
  const Json answer = command.Clone();
  NumberNewThings(answer, lastThing_);
  answer.Members().Set("handlerID", body["handlerID"]);
  return answer;
}

Json FrameRelay::Enter(Client& client, const Json& body) {
  // A battle that is over has stopped its timer. It must go before the search, or a returning
  // client would enter it and get no frames.
  std::erase_if(battles_, [](const auto& entry) { return entry.second->IsOver(); });
  const std::string name = body["battle"].ToText();
  int32_t guid = body["clientGuid"].ToInt32();
  const bool isNew = guid == 0;
  const auto [first, last] = battles_.equal_range(name);
  auto entry = std::find_if(first, last, [&](const auto& running) {
    return isNew ? !running.second->HasBegun() : running.second->Has(guid);
  });
  if (entry == last) {
    if (!isNew) return Json::Object({{"code", 404}});
    // Only the client that opens a battle sets the number of players; that of later ones is
    // ignored.
    entry = battles_.emplace(name, std::make_shared<Battle>(io_, body["players"].ToInt64()));
  }
  // Numbers begin at 1, which leaves 0 to mean a new client, and are unique across all battles.
  if (isNew) guid = ++lastGuid_;
  entry->second->Enter(guid, client);
  return Json::Object({{"code", 200}, {"clientGuid", guid}});
}

FrameRelay::Battle& FrameRelay::Find(const Json& clientGuid) const {
  const int32_t guid = clientGuid.ToInt32();
  for (const auto& [name, battle] : battles_) {
    if (battle->Has(guid)) return *battle;
  }
  throw std::invalid_argument("no battle has the client " + clientGuid.ToText());
}

}  // namespace game_server
