#include "battle/stage/MatchTime.h"

#include "core/TimeInfoManager.h"
#include "lockstep/loop/LockstepManager.h"

namespace battle {
namespace {

// For delays that no tick ends, as the match is over by then or has not begun.
engine::Routine RunWithoutTicks(float seconds, std::function<void()> run) {
  co_await engine::Seconds(seconds);
  if (!LockstepManager::Instance || !LockstepManager::Instance->HasStarted()) run();
}

}  // namespace

void AfterMatchTime(engine::Component& owner, float seconds, std::function<void()> action) {
  if (seconds <= 0) return action();
  const auto run = [pending = std::make_shared<std::function<void()>>(std::move(action))] {
    if (const auto due = std::exchange(*pending, nullptr)) due();
  };
  core::TimeInfoManager::StartLTimer(LFloat(seconds).RawValue(), 0, {&owner, run});
  owner.StartRoutine(RunWithoutTicks(seconds, run), {}, engine::RoutineLife::WhileItExists);
}

}  // namespace battle
