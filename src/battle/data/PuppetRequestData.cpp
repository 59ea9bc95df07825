/*
 * Turns a puppet request from a table row into a record and from a record into JSON, under the
 * same names both ways. The two vectors travel as six single numbers. A name changed in one method
 * has to change in the other.
 */
#include "battle/data/PuppetRequestData.h"

namespace battle {

void PuppetRequestData::From(const TableRow& row) {
  using Self = PuppetRequestData;
  row.Read<&Self::puppetRequestID, &Self::ownerNetworkID, &Self::puppetID, &Self::targetNetworkID,
           &Self::ownerBuffLevel, &Self::dieWithOwner, &Self::isGhost, &Self::attackDetailState>(*this);
  row.Read("posX", pos.x);
  row.Read("posY", pos.y);
  row.Read("posZ", pos.z);
  row.Read("dirX", dir.x);
  row.Read("dirY", dir.y);
  row.Read("dirZ", dir.z);
  // Read here but left out of ToJson, because the server adds this ID to the request.
  row.Read<&Self::puppetNetworkID>(*this);
}

engine::Json PuppetRequestData::ToJson() const {
  // The two flags are written as 1 and 0, not as JSON booleans.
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
