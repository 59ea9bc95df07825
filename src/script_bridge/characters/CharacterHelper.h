// Gives scripts access to the characters of the current room: finding, querying, controlling, placing and
// dressing them, and setting their data. Without the character, queries return an empty value and commands do
// nothing.
#pragma once

#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "engine/As.h"

namespace script_bridge {

class CharacterHelper {
 public:
  static void Describe(engine::TypeBuilder<CharacterHelper>& type);

 private:
  using Builder = engine::TypeBuilder<CharacterHelper>;
  static void DescribeQueries(Builder& type);
  static void DescribeData(Builder& type);
  static void DescribeCommands(Builder& type);
  static void DescribePlacement(Builder& type);
  static void DescribeLooks(Builder& type);
};

// ---- Shared by the source files of this class

using battle::Character;
using battle::FightableCharacter;
using battle::Player;
using engine::SceneObject;
using Table = engine::ScriptTable;
using Action = engine::Delegate<void()>;

inline Player* PlayerOf(int32_t playerID) {
  return battle::Battlefield::Get().GetPlayer(playerID);
}
inline Player* SelfPlayer() {
  return battle::Battlefield::Get().GetSelfPlayer();
}
Character* Named(const std::string& name);
template <class T>
T* Named(const std::string& name) {
  return engine::As<T>(Named(name));
}
template <class T>
T* On(const SceneObject* object) {
  return object ? object->GetComponent<T>() : nullptr;
}
inline void Call(const Action& action) {
  if (action) action();
}

// Logs a warning, once for each member, if a command changes a running online match outside a tick: other
// clients would not execute it.
void WarnOutsideTick(const char* member);
// Warns of commands for the local player, who is a different one on each client.
void WarnOfSelf(const char* member);

}  // namespace script_bridge
