// Selects puppets (summoned fighters) near a fighter, for the conditions and actions of status effects.
#pragma once

#include "engine/TypeBuilder.h"

namespace battle {

struct PuppetCheckCondition {
  enum class CheckOption : int32_t { Any, All };
  enum class PuppetFactionType : int32_t { Any, Friend, Opponent, Myself };
  static void Describe(engine::TypeBuilder<PuppetCheckCondition>& type);

  std::vector<int32_t> puppetIDs;  // empty for every kind
  CheckOption checkType = CheckOption::Any;
  float checkRadius = 0;
  PuppetFactionType faction = PuppetFactionType::Any;
};
void DescribeType(engine::TypeBuilder<PuppetCheckCondition::PuppetFactionType>& type);

}  // namespace battle
