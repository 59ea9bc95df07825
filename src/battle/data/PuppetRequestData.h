// The request for a puppet: its owner's client sends it, and the server passes it to all clients with the
// puppet's network id.
#pragma once

#include "battle/data/TableRow.h"

namespace battle {

struct PuppetRequestData {
  int32_t puppetRequestID = 0;
  int32_t ownerNetworkID = 0;
  int32_t puppetID = 0;
  int32_t targetNetworkID = 0;  // 0 for none
  int32_t ownerBuffLevel = 0;
  bool dieWithOwner = false;
  bool isGhost = false;
  std::string attackDetailState;
  engine::Vector3 pos;
  engine::Vector3 dir;
  int32_t puppetNetworkID = 0;

  void From(const TableRow& row);
  engine::Json ToJson() const;
};

}  // namespace battle
