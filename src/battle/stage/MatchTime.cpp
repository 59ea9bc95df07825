#include "battle/stage/MatchTime.h"

#include "core/DispatcherEx.h"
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
  // Don't run an action in a tick if only this device has started it: scripts take what happens in a tick as
  // happening on all clients.
  const bool isForAll = LockstepManager::Instance && LockstepManager::Instance->IsInTick();
  core::TimeInfoManager::StartLTimer(LFloat(seconds).RawValue(), 0,
                                     {&owner, [run, isForAll, self = engine::Ref(&owner)] {
                                        if (isForAll) return run();
                                        core::DispatcherEx::RunOnMainThread([run, self] {
                                          if (self) run();
                                        });
                                      }});
  owner.StartRoutine(RunWithoutTicks(seconds, run), {}, engine::RoutineLife::WhileItExists);
}

}  // namespace battle
