// What reaches a running battle from outside its ticks, at another moment on each client: the server's
// answers, the scripts' clock and messages. Each is applied in one tick on all clients; what comes before the
// stage starts waits for it.
#pragma once

#include <functional>
#include <vector>

#include "engine/JsonValue.h"

namespace battle {

class RoomChanges {
 public:
  using Handler = std::function<void(const engine::Json& values, int32_t sender)>;

  void SetHandler(std::string kind, Handler handler);
  // `key` names the same change on every client.
  void Send(std::string kind, const std::string& key, engine::Json values);
  void OnStageStart();

 private:
  struct Change {
    std::string key;
    std::string kind;
    engine::Json values;
  };
  std::vector<std::pair<std::string, Handler>> handlers_;
  std::vector<Change> waiting_;
  bool started_ = false;
};

}  // namespace battle
