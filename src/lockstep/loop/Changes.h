// Applies changes from outside the ticks to a running battle: the end of a clip or a dialogue, a player's
// choice, an answer of the server. These happen at a different moment on each client, or on one client only,
// so they travel as an input event and every client applies them in the tick of its frame. Several clients
// may send the same change: the first one accepted for a key counts. Peers may lie, so a handler accepts only
// a change that the battle awaits.
#pragma once

#include <array>
#include <map>
#include <string>
#include <unordered_set>

#include "engine/base/Delegate.h"
#include "engine/base/Json.h"

namespace battle {

// The part of a change's key behind its kind: numbers, each followed by a comma, then an optional name.
// Handlers must read all of it. Peers could otherwise send one change under many keys, and each would count.
class ChangeID {
 public:
  ChangeID(std::string_view text) : rest_(text) {}
  // Throws without a number, and for one with leading zeros, a plus sign or spaces.
  int32_t TakeNumber();
  std::string_view GetName() const { return rest_; }
  // Reads an id of so many numbers and no name; throws for any other.
  template <size_t count>
  std::array<int32_t, count> ReadNumbers() {
    std::array<int32_t, count> numbers;
    for (int32_t& number : numbers) number = TakeNumber();
    RequireEnd();
    return numbers;
  }

 private:
  void RequireEnd() const;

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

  // Returns this client's changes to send now; null when none are due. A change is sent every second until a
  // frame returns it, as messages may get lost. With `once` a change that was sent isn't due again: the first
  // frame holds all that was sent before it, and would grow with the time that others need to join. Values
  // are sent as texts: servers pass on nothing else.
  engine::Json TakeDue(int64_t nowMs, bool once = false);
  // Makes all changes due. Call when messages may be lost.
  void SendAgain();
  // Call at the start of each tick.
  void BeginTick() { tried_.clear(); }
  // Call in a tick only. Applies a limited number of changes for each sender and tick; honest clients send
  // the others again.
  void Apply(engine::JsonObject& changes, int32_t sender);
  // Call when a battle starts from frame 0.
  void Clear();

 private:
  struct Unconfirmed {
    std::string key, values;
    int64_t sentAtMs = 0;  // time of the last sending in ms; 0 for none
  };
  bool Take(const std::string& key, const std::string& values, int32_t sender);

  std::map<std::string, Handler, std::less<>> handlers_;
  std::vector<Unconfirmed> waiting_;  // own changes that no frame has returned yet
  std::unordered_set<std::string> applied_;
  std::map<int32_t, size_t> tried_;  // number of new changes in this tick, by sender
};

}  // namespace battle
