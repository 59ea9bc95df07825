// A status effect, at one level, that a place of the stage may offer players to choose.
#pragma once

#include "battle/data/TableRow.h"

namespace battle {

struct StageRandomEffectData {
  enum class TargetType : int32_t { Friend, Opponent, OnlySelf };
  enum class ExecutionMode : int32_t { Once, Loop };
  std::string name;
  int32_t level = 0;
  TargetType targetType = TargetType::Friend;
  ExecutionMode isLoop = ExecutionMode::Once;
  int32_t interval = 0;  // seconds between two rounds of `ExecutionMode::Loop`
  float awayThreshold = 0;

  void From(const TableRow& row);
};

}  // namespace battle
