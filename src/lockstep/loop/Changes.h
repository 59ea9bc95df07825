// The one way by which something from outside the ticks changes a running battle: the end of a clip or a
// dialogue, a player's choice, an answer of the server. These come at another moment on each client, or to
// one alone. So they travel as an input event, and all clients apply them in the tick of its frame.
//
// Every client may send what it hears: of changes with one key the first counts.
#pragma once

#include <map>
#include <string>
#include <unordered_set>

#include "engine/base/Delegate.h"
#include "engine/base/Json.h"

namespace battle {

class Changes {
 public:
  // Scripts use other events.
  static constexpr int32_t kEventID = -1;
  // `values` name the player or object that is meant; `sender` is whose client was the first to tell.
  using Handler = engine::Delegate<void(const engine::Json& values, int32_t sender)>;

  // Takes the place of the one before.
  void SetHandler(std::string kind, Handler handler) { handlers_[std::move(kind)] = std::move(handler); }
  // `key` names what has changed and how often it had begun, counted in ticks, so that it is the same on
  // every client.
  void Send(std::string key, std::string kind, engine::Json values);

  // All of this client's that no frame has brought yet; null while there is nothing to send. Each goes out
  // again every second, as what was sent may get lost. Their values are texts: servers pass on no others.
  engine::Json TakeDue(int64_t nowMs);
  void SendAgain() { sent_ = 0; }
  // In a tick.
  void Apply(engine::JsonObject& changes, int32_t sender);
  // For a battle from the beginning.
  void Clear();

 private:
  void ApplyOne(const std::string& key, const engine::Json& change, int32_t sender);

  std::map<std::string, Handler, std::less<>> handlers_;
  std::vector<std::pair<std::string, std::string>> waiting_;  // own ones by key, as they travel
  std::unordered_set<std::string> applied_;
  int64_t sent_ = 0;  // when; 0 for at once
};

}  // namespace battle
