#include "battle/data/PuppetRequestData.h"

namespace battle {

void PuppetRequestData::From(const TableRow& row) {
  row.Read("puppetRequestID", puppetRequestID);
  row.Read("ownerNetworkID", ownerNetworkID);
  row.Read("puppetID", puppetID);
  row.Read("targetNetworkID", targetNetworkID);
  row.Read("ownerBuffLevel", ownerBuffLevel);
  row.Read("dieWithOwner", dieWithOwner);
  row.Read("isGhost", isGhost);
  row.Read("attackDetailState", attackDetailState);
  row.Read("posX", pos.x);
  row.Read("posY", pos.y);
  row.Read("posZ", pos.z);
  row.Read("dirX", dir.x);
  row.Read("dirY", dir.y);
  row.Read("dirZ", dir.z);
  row.Read("puppetNetworkID", puppetNetworkID);
}

engine::Json PuppetRequestData::ToJson() const {
  return engine::Json::Object({{"puppetRequestID", puppetRequestID},
                               {"ownerNetworkID", ownerNetworkID},
                               {"puppetID", puppetID},
                               {"targetNetworkID", targetNetworkID},
                               {"ownerBuffLevel", ownerBuffLevel},
                               {"dieWithOwner", dieWithOwner ? 1 : 0},
                               {"isGhost", isGhost ? 1 : 0},
                               {"attackDetailState", attackDetailState},
                               {"posX", pos.x},
                               {"posY", pos.y},
                               {"posZ", pos.z},
                               {"dirX", dir.x},
                               {"dirY", dir.y},
                               {"dirZ", dir.z}});
}

}  // namespace battle
