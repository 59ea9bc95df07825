// A visual effect that a monster always shows.
#pragma once

#include "battle/data/TableRow.h"
#include "lockstep/states/Effects.h"

namespace battle {

struct BaseFXConfig {
  std::string configID;
  std::string fxName;
  std::string bone;
  bool grounded = false;
  FXBindType bindType = FXBindType::Actor;

  void From(const TableRow& row);
};

}  // namespace battle
