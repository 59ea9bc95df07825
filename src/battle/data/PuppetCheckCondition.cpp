#include "battle/data/PuppetCheckCondition.h"

namespace battle {

void DescribeType(engine::TypeBuilder<PuppetCheckCondition::CheckOption>& type) {
  using O = PuppetCheckCondition::CheckOption;
  type.Name("PuppetCheckCondition.CheckOption").Enumerator("Any", O::Any).Enumerator("All", O::All);
}

void DescribeType(engine::TypeBuilder<PuppetCheckCondition::PuppetFactionType>& type) {
  using F = PuppetCheckCondition::PuppetFactionType;
  type.Name("PuppetFactionType").Enumerator("Any", F::Any).Enumerator("Friend", F::Friend);
  type.Enumerator("Opponent", F::Opponent).Enumerator("Myself", F::Myself);
}

void PuppetCheckCondition::Describe(engine::TypeBuilder<PuppetCheckCondition>& type) {
  using Self = PuppetCheckCondition;
  type.Name("PuppetCheckCondition")
      .Fields<&Self::puppetIDs, &Self::checkType, &Self::checkRadius, &Self::faction>();
}

}  // namespace battle
