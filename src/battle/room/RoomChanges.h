// Sends changes that reach each client at a different moment, such as answers of the server and messages of
// scripts, so that all clients apply them in the same tick. Changes made before the stage starts are sent at
// its start.
#pragma once

#include <vector>

#include "lockstep/loop/Changes.h"

namespace battle {

class RoomChanges {
 public:
  void SetHandler(std::string kind, Changes::Handler handler);
  // `id` must be the same on every client that sends this change, see lockstep/loop/Changes.h.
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
