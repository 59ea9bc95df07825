#include "battle/data/PuppetRequestData.h"

namespace battle {

void PuppetRequestData::From(const TableRow& row) {
  row.Read("ownerNetworkID", ownerNetworkID);
  row.Read("puppetID", puppetID);
  row.Read("targetNetworkID", targetNetworkID);
  row.Read("dieWithOwner", dieWithOwner);
  row.Read("attackDetailState", attackDetailState);
  row.Read("posX", pos.x);
  row.Read("posY", pos.y);
  row.Read("posZ", pos.z);
  row.Read("dirX", dir.x);
  row.Read("dirY", dir.y);
  row.Read("dirZ", dir.z);
  row.Read("puppetNetworkID", puppetNetworkID);
}

}  // namespace battle
