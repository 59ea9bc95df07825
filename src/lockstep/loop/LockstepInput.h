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
  None,       // an event
  KeyCount
};
enum class BattleKeyState : int32_t { KeyNone, KeyDown, KeyUp };

struct LockstepInput {
  BattleKeyType key = BattleKeyType::Attack;
  BattleKeyState state = BattleKeyState::KeyNone;
  LVector3 dir;
  LFloat storageValue;
  int32_t eventID = 0;  // 0 for keys
  engine::Json eventParams;

  // The same press; events are not looked at.
  bool IsEquals(const LockstepInput& other) const;

  // What anybody may send: a charge of 0 to 1, and no direction longer than 1.
  void Clamp();

  engine::Json ToJson() const;
  // Clamped. Throws when a value is of the wrong kind, or there is no such key.
  static LockstepInput FromJson(const engine::Json& json);
  // Parameters as every handler gets them, whether or not they have travelled: what was sent as an object is
  // an object with values of the same kinds, and none are an empty one.
  static engine::Json ReadParameters(const engine::Json& parameters);
};

}  // namespace battle
