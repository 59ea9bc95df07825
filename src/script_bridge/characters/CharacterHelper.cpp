#include "script_bridge/characters/CharacterHelper.h"

#include <set>

#include "battle/room/Room.h"
#include "engine/base/Log.h"
#include "lockstep/loop/LockstepManager.h"

namespace script_bridge {

Character* Named(const std::string& name) {
  return battle::Room::current ? battle::Room::current->GetCharacter(name) : nullptr;
}

void WarnOutsideTick(const char* member) {
  static std::set<std::string_view> told;
  const battle::LockstepManager* const loop = battle::LockstepManager::Instance.Get();
  if (!loop || loop->frameID == 0 || loop->IsInTick() || !battle::Room::IsOnline()) return;
  if (!told.insert(member).second) return;
  engine::Log::Warning(
      "CharacterHelper.{0} changes a running match outside of its ticks: other clients won't", member);
}

void CharacterHelper::Describe(Builder& type) {
  type.Name("CharacterHelper");
  DescribeQueries(type);
  DescribeData(type);
  DescribeCommands(type);
  DescribePlacement(type);
  DescribeLooks(type);
}

}  // namespace script_bridge
