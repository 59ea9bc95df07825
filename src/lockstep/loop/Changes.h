// Applies changes from outside the ticks to a running battle: the end of a clip or a dialogue, a player's
// choice, an answer of the server. These happen at a different moment on each client, or on one client only,
// so they travel as an input event and every client applies them in the tick of its frame. Several clients
// may send the same change: the first one accepted for a key counts. Peers may lie, so a handler accepts only
// a change that the battle awaits.
#pragma once

#include <map>
#include <string>
#include <unordered_set>

#include "engine/base/Delegate.h"
#include "engine/base/Json.h"

namespace battle {

// The part of a change's key behind its kind: numbers, each followed by a comma, then an optional name.
class ChangeID {
 public:
  ChangeID(std::string_view text) : rest_(text) {}
  // Throws without a number.
  int32_t TakeNumber();
  std::string_view GetName() const { return rest_; }

 private:
  std::string_view rest_;
};

class Changes {
 public:
  // Id of the input event that carries changes to the battle; events of scripts have other ids.
  static constexpr int32_t kEventID = -1;
  // `sender` is the player whose client sent the change first. A handler that returns false or throws rejects
  // it; a later change with the same key may still be accepted.
  using Handler = engine::Delegate<bool(ChangeID id, const engine::Json& values, int32_t sender)>;

  // Replaces the handler for changes of this kind.
  void SetHandler(std::string kind, Handler handler) { handlers_[std::move(kind)] = std::move(handler); }
  // Sends a change to the battle, such as the end of a cutscene, to all clients. Several clients may send the
  // same change: they must use the same `kind` and `id`, so build `id` from values that are equal on all.
  void Send(const std::string& kind, const std::string& id, const engine::Json& values);

  // Returns this client's changes to send now, as many as fit into one event; null when none are due. A
  // change is sent every second until a frame returns it, as messages may get lost. Values are sent as texts:
  // servers pass on nothing else.
  engine::Json TakeDue(int64_t nowMs);
  void SendAgain() { sentAtMs_ = 0; }
  // Call in a tick only.
  void Apply(engine::JsonObject& changes, int32_t sender);
  // Call when a battle starts from frame 0.
  void Clear();

 private:
  bool Take(const std::string& key, const std::string& values, int32_t sender);
  void ForgetOwn(const std::string& key);

  std::map<std::string, Handler, std::less<>> handlers_;
  std::vector<std::pair<std::string, std::string>> waiting_;  // unconfirmed own changes: key, values
  std::unordered_set<std::string> applied_;
  int64_t sentAtMs_ = 0;  // time of the last sending in ms; 0 sends at once
  bool more_ = false;     // some of `waiting_` did not fit into the last event
};

}  // namespace battle
