/*
 * Describes the fields of the puppet condition by pointers to members and gives its faction enum
 * an explicit name.
 */
#include "battle/data/PuppetCheckCondition.h"

namespace battle {

void DescribeType(engine::TypeBuilder<PuppetCheckCondition::PuppetFactionType>& type) {
  type.Name("PuppetFactionType");
}

void PuppetCheckCondition::Describe(engine::TypeBuilder<PuppetCheckCondition>& type) {
  using Self = PuppetCheckCondition;
  type.Fields<&Self::puppetIDs, &Self::checkType, &Self::checkRadius, &Self::faction>();
}

}  // namespace battle
