// A puppet on its way: the server tells everybody of it, with the network id that it gets.
#pragma once

#include "battle/data/TableRow.h"

namespace battle {

struct PuppetRequestData {
  int32_t ownerNetworkID = 0;
  int32_t puppetID = 0;
  int32_t targetNetworkID = 0;  // 0 for none
  bool dieWithOwner = false;
  std::string attackDetailState;
  engine::Vector3 pos;
  engine::Vector3 dir;
  int32_t puppetNetworkID = 0;

  void From(const TableRow& row);
};

}  // namespace battle
