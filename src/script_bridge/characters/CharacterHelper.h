// Gives scripts access to the characters in the current battle room: finds them, reads and sets their data,
// and gives them orders. If the character doesn't exist, functions that read return an empty value, and all
// others do nothing.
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

// ---- For the source files that implement this class

using battle::Character;
using battle::FightableCharacter;
using battle::Player;
using engine::SceneObject;
using Table = engine::ScriptTable;
using Action = engine::Delegate<void()>;

inline Player* PlayerOf(int32_t playerID) {
  return battle::Battlefield::current->GetPlayer(playerID);
}
inline Player* SelfPlayer() {
  return battle::Battlefield::current->GetSelfPlayer();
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

// Logs a warning if a script function changes a running online match outside a tick: the other clients would
// not make the same change. Warns only once for each function.
void WarnOutsideTick(const char* member);
// Like `WarnOutsideTick`, but only for characters that take part in the match. Others, such as avatars on
// pages, may change at any time.
void WarnOfFighter(const char* member, const Character* changed);
// Logs a warning if a script function changes this device's own player in a running online match: each client
// would change another player.
void WarnOfSelf(const char* member);

}  // namespace script_bridge
