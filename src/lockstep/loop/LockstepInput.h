// One input of a player: a key with its state, direction and charge, or an event with parameters.
#pragma once

#include <array>
#include <optional>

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

// How a key ends that a player held when its fighter died, or when its program ended in the middle of a
// match.
struct KeyRelease {
  BattleKeyType key;
  std::optional<BattleKeyState> onRestart;  // state to send after a new start of the program; empty for none
  bool isClearedOnRevival;
};
// One entry for each key, in the order of `BattleKeyType`. Attack and skill are cancelled: their `KeyUp`
// would strike or cast. A revived player who still holds the stick runs on.
inline constexpr std::array<KeyRelease, static_cast<size_t>(BattleKeyType::KeyCount)> kKeyReleases{
    {{BattleKeyType::Attack, BattleKeyState::KeyNone, true},
     {BattleKeyType::Move, BattleKeyState::KeyUp, false},
     {BattleKeyType::Skill, BattleKeyState::KeyNone, true},
     {BattleKeyType::ChangeDir, BattleKeyState::KeyNone, false},
     {BattleKeyType::SkillAxis, {}, false},
     {BattleKeyType::None, {}, false}}};
static_assert(
    [] {
      for (size_t i = 0; i < kKeyReleases.size(); ++i) {
        if (kKeyReleases[i].key != static_cast<BattleKeyType>(i)) return false;
      }
      return true;
    }(),
    "a key lacks its entry");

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
