/*
 * Looks up characters in the current room, logs warnings about changes that scripts make to a
 * match, and puts the script class together from five groups of functions.
 */
#include "script_bridge/characters/CharacterHelper.h"

#include "battle/room/Room.h"

namespace script_bridge {

Character* Named(const std::string& name) {
  return battle::Room::current ? battle::Room::current->GetCharacter(name) : nullptr;
}

void WarnOutsideTick(const char* member) {
  battle::Room::WarnOutsideTick("CharacterHelper", member);
}

void WarnOfFighter(const char* member, const Character* changed) {
  // Without a room, or for a character outside it, there is no match to disturb, so nothing is
  // logged.
  if (changed && battle::Room::current && battle::Room::current->HasCharacter(*changed))
    WarnOutsideTick(member);
}

void WarnOfSelf(const char* member) {
  battle::Room::WarnOnline("CharacterHelper", member);
}

void CharacterHelper::Describe(Builder& type) {
  DescribeQueries(type);
  DescribeData(type);
  DescribeCommands(type);
  DescribePlacement(type);
  DescribeLooks(type);
}

}  // namespace script_bridge
