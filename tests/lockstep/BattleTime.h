// Lets a test set the simulation's clock.
#pragma once

#include "core/SimulationClock.h"
#include "core/TimeInfoManager.h"
#include "lockstep/loop/Tick.h"

namespace battle {

struct BattleTime {
  BattleTime() {
    now = LFloat::zero;
    core::SimulationClock::SetSource(+[] { return now; });
  }
  ~BattleTime() {
    core::SimulationClock::SetSource(nullptr);
    core::TimeInfoManager::Reset(std::make_unique<core::TimerScheduler>());
  }
  // To the next tick, which begins with the timers.
  static void Tick() {
    now += kTick;
    core::TimeInfoManager::DoUpdate();
  }
  static void Restart() {
    now = LFloat::zero;
    core::SimulationClock::Restart();
  }
  static inline LFloat now;
};

}  // namespace battle
