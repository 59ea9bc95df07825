// The characters of the current room as scripts reach them: looked up by id or name, asked, ordered about,
// fed with their data, placed and dressed. Nobody there: questions have an empty answer, commands do nothing.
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

// ---- For its parts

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

// A running online match changes in ticks only, where all clients do the same. Logged once for each member.
void WarnOutsideTick(const char* member);
// For what means this device's own player, which is another one on each client.
void WarnOfSelf(const char* member);

}  // namespace script_bridge
