// Sends what happens outside the ticks, at another moment on each client (the server's answers, the scripts'
// clock and messages), so that all clients apply it in the same tick. Changes before the stage's start wait
// for it.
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
