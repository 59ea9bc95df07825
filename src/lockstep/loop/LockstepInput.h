// One input of a player: a key with its state, direction and charge, or an event with parameters.
#pragma once

#include "engine/TypeBuilder.h"
#include "engine/base/Json.h"
#include "math/LVector3.h"

namespace battle {

using Lockstep::Math::LFloat;
using Lockstep::Math::LVector3;

enum class BattleKeyType : int32_t {
  Attack,
  Move,
  Skill,
  ChangeDir,  // a new move direction
  SkillAxis,  // a new aim
  None,       // no key: the input is an event
  KeyCount
};
enum class BattleKeyState : int32_t { KeyNone, KeyDown, KeyUp };

struct LockstepInput {
  BattleKeyType key = BattleKeyType::Attack;
  BattleKeyState state = BattleKeyState::KeyNone;
  LVector3 dir;
  LFloat storageValue;
  int32_t eventID = 0;       // 0 for keys
  engine::Json eventParams;  // the event's parameters as received

  // Compares key, state, direction and charge; ignores events.
  bool IsEquals(const LockstepInput& other) const;

  // Limits values from peers: the charge to 0..1, the direction to length 1.
  void Clamp();

  engine::Json ToJson() const;
  // The result is clamped. Throws for a value of the wrong type and for an unknown key.
  static LockstepInput FromJson(const engine::Json& json);
  // Parameters in the form in which they are sent and recorded: an object becomes a list of its members.
  static engine::Json WriteParameters(const engine::Json& parameters);
  // Parameters in the form that the program's handlers get, whether or not they were sent over the network:
  // an object keeps its members and their types; missing parameters become an empty object.
  static engine::Json ReadParameters(const engine::Json& parameters);
};

}  // namespace battle
