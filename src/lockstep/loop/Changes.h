// The one way by which something from outside the ticks changes a running battle: the end of a clip or a
// dialogue, a player's choice, an answer of the server. These come at another moment on each client, or to
// one alone. So they travel as an input event, and all clients apply them in the tick of its frame.
//
// Every client may send what it hears: of changes with one key the first that is taken counts. Peers may lie,
// so a handler takes only what is awaited.
#pragma once

#include <map>
#include <string>
#include <unordered_set>

#include "engine/base/Delegate.h"
#include "engine/base/Json.h"

namespace battle {

// What of a change identifies it: numbers, each with a comma behind it, then perhaps a name.
class ChangeID {
 public:
  ChangeID(std::string_view text) : rest_(text) {}
  // Throws when there is none.
  int32_t TakeNumber();
  std::string_view GetName() const { return rest_; }

 private:
  std::string_view rest_;
};

class Changes {
 public:
  // Scripts use other events.
  static constexpr int32_t kEventID = -1;
  // `sender` is whose client was the first to tell. False, or an error, when it isn't awaited: then one that
  // is may still come under that key.
  using Handler = engine::Delegate<bool(ChangeID id, const engine::Json& values, int32_t sender)>;

  // Takes the place of the one before.
  void SetHandler(std::string kind, Handler handler) { handlers_[std::move(kind)] = std::move(handler); }
  // `id` names what has changed and how often it had begun, counted in ticks, so that it is the same on every
  // client. With the kind it is the change's key.
  void Send(const std::string& kind, const std::string& id, const engine::Json& values);

  // Of this client's what no frame has brought yet, as much as one event may hold; null while there is
  // nothing to send. It goes out again every second, as what was sent may get lost. The values are texts:
  // servers pass on no others.
  engine::Json TakeDue(int64_t nowMs);
  void SendAgain() { sent_ = 0; }
  // In a tick.
  void Apply(engine::JsonObject& changes, int32_t sender);
  // For a battle from the beginning.
  void Clear();

 private:
  bool Take(const std::string& key, const std::string& values, int32_t sender);
  void ForgetOwn(const std::string& key);

  std::map<std::string, Handler, std::less<>> handlers_;
  std::vector<std::pair<std::string, std::string>> waiting_;  // own ones by key, as they travel
  std::unordered_set<std::string> applied_;
  int64_t sent_ = 0;   // when; 0 for at once
  bool more_ = false;  // than one event could hold
};

}  // namespace battle
