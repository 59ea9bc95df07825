// What reaches a running battle from outside its ticks, at another moment on each client: the server's
// answers, the scripts' clock and messages. Each is applied in one tick on all clients; what comes before the
// stage starts waits for it.
#pragma once

#include <vector>

#include "lockstep/loop/Changes.h"

namespace battle {

class RoomChanges {
 public:
  void SetHandler(std::string kind, Changes::Handler handler);
  // `id` names the same change on every client; see Changes.
  void Send(std::string kind, std::string id, engine::Json values);
  void OnStageStart();

 private:
  struct Change {
    std::string kind;
    std::string id;
    engine::Json values;
  };
  std::vector<std::pair<std::string, Changes::Handler>> handlers_;
  std::vector<Change> waiting_;
};

}  // namespace battle
