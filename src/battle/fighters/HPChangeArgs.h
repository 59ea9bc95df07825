// Content of a floating text above a character: a number, a marker, the symbol of a status effect.
#pragma once

#include <string>

#include "engine/TypeBuilder.h"

namespace battle {

enum class HPChangeEffect : int32_t {
  None,
  Immune,
  Absorb,
  Crit,
  Parry,
  BreakAttack,
  BackAttack,
  BreakTP,
  HitBlood,
  RecSPOnKill,
  RecHPOnDam,
  RecHPOnBlo,
  RecSPOnDam,
  RecSPOnBlo,
  RecSPCommon,
  RecTPCommon,
  DamSPCommon,
  Restrain
};
enum class HPChangeValueType : int32_t {
  None = 0,
  Ignore = 1,
  Treat = 2,
  PlayerDamage = 3,
  PlayerAttack = 4,
  PlayerCrit = 5,
  PetAttack = 6,
  PlayerBreakAttack = 7,
  PlayerBackAttack = 8,
  PlayerSP = 9,
  PlayerTP = 10
};

struct HPChangeArgs {
  struct CustomData {
    static void Describe(engine::TypeBuilder<CustomData>& type);
    std::string symbolCode;
    bool valueValid = false;  // show the number beside the symbol
    int32_t fontSize = 0;
  };
  static void Describe(engine::TypeBuilder<HPChangeArgs>& type);

  HPChangeEffect effect = HPChangeEffect::None;
  HPChangeValueType type = HPChangeValueType::None;
  double value = 0;
  CustomData* customData = nullptr;  // symbol to show in the text; null for none

  // All return one shared instance, which the next call overwrites: listeners copy what they keep.
  static HPChangeArgs* Make(HPChangeEffect effect, HPChangeValueType type, double value);
  static HPChangeArgs* Make(HPChangeEffect effect, HPChangeValueType type, double value,
                            const std::string& symbolCode, int32_t fontSize, bool valueValid);
  // Adds the symbol of the status effect if its data has `visOnHud`.
  static HPChangeArgs* Make(HPChangeEffect effect, HPChangeValueType type, double value,
                            const std::string& buffName, bool valueValid);
  // Text for an added status effect: its name, after the symbol of the effect that triggered it, if any. Null
  // if the added effect's data lacks `visOnHud`.
  static HPChangeArgs* Make(const std::string& buffName, const std::string& triggerBuffName);
};

}  // namespace battle
