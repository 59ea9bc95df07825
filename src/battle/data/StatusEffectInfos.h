// Status effects as the tables of skills and monsters write them: a short text whose parts are separated by
// '~'.
#pragma once

#include "core/EncryptedNumber.h"
#include "math/LFloat.h"

namespace battle {

using core::EncryptedFloat;
using core::EncryptedInt;
using Lockstep::Math::LFloat;

// A status effect that a skill's state gives at a frame.
struct StatusEffectInfo {
  int32_t startFrame = 0;
  bool autoRemove = false;
  std::string effectName;
  // "StartFrame~AutoRemove~EffectName"; another number of parts is logged and gives false.
  bool Parse(const std::string& s);
};

struct StatusEffectBonusEffect {
  std::string statusEffectName;
  EncryptedFloat bonusEfficiency;
  EncryptedInt bonusEffectID;
  bool autoRemove = false;
  // "EffectName~BonusEfficiency~BonusEffectID", perhaps with "~1" for `autoRemove`. False without a name or
  // with fewer parts.
  bool Parse(const std::string& str);
};

// How much longer an effect lasts on a monster.
struct BuffTimeBonus {
  std::string buffName;
  LFloat timeBonus;
  // "buffName~timeBonus"; another number of parts is logged and changes nothing.
  bool From(const std::string& str);
};

// How much longer other status effects last while this bonus applies.
struct TimeBonusBuffData {
  std::string buffName;
  LFloat bonus;
};

// A status effect that a hit gives to the attacker or the defender.
struct AttackBoxBuffInfo {
  enum class TargetType : int32_t { Attacker, Defender };
  TargetType targetType = TargetType::Attacker;
  std::string effectName;
  // "TargetType~EffectName"; a text with fewer parts gives false.
  bool Parse(const std::string& text);
  void CopyFrom(const AttackBoxBuffInfo& other) { *this = other; }
};

}  // namespace battle
