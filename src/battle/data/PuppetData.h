// A puppet is a fighter that others summon. Its strength is a part of its owner's.
#pragma once

#include "battle/data/CharacterTypes.h"
#include "battle/data/TableRow.h"

namespace battle {

struct PuppetData {
  int32_t puppetID = 0;
  std::string puppetType;
  std::string prefab;
  std::string name;
  EncryptedFloat hpOfOwner;
  EncryptedFloat attackOfOwner;
  CharacterWeight weight = CharacterWeight::Imm;

  void From(const TableRow& row);
};

}  // namespace battle
