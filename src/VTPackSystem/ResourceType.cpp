#include "VTPackSystem/ResourceType.h"

namespace VTPackSystem {

void DescribeType(engine::TypeBuilder<ResourceType>& type) {
  using enum ResourceType;
  type.Name("VTPackSystem.ResourceType");
  type.Enumerator("UI", UI).Enumerator("Atlas", Atlas).Enumerator("Character", Character);
  type.Enumerator("Equipment", Equipment).Enumerator("WeaponAI", WeaponAI).Enumerator("Reward", Reward);
  type.Enumerator("TreasureBox", TreasureBox).Enumerator("Scene", Scene).Enumerator("Effect", Effect);
  type.Enumerator("Lua", Lua).Enumerator("Config", Config).Enumerator("Animation", Animation);
  type.Enumerator("UITexture", UITexture).Enumerator("UIEquipment", UIEquipment);
  type.Enumerator("StoreyMap", StoreyMap).Enumerator("Common", Common).Enumerator("AudioBank", AudioBank);
  type.Enumerator("RobotAI", RobotAI).Enumerator("RidePlayerAI", RidePlayerAI);
}

}  // namespace VTPackSystem
