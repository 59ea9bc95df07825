// The running routines of a world, in the order they were started.
#pragma once

#include <string_view>
#include <vector>

#include "engine/Routine.h"

namespace engine {

class Routines {
 public:
  RoutineHandle Start(Component& owner, Routine routine, std::string name, RoutineLife life);
  // Resumes the routines whose wait is over.
  void Run(RoutineWait::Moment moment, const FrameTime& time);

  void Stop(const Component& owner, std::string_view name);
  void StopAll(const Component& owner);
  // Stops only routines that last WhileActive, as the owner's object was deactivated.
  void StopActive(const Component& owner);

 private:
  friend class RoutineHandle;
  friend class RoutineWait;
  static void Step(RoutineRun& run);
  static void End(RoutineRun& run);
  int64_t Now(RoutineWait::Moment moment, const FrameTime& time) const;
  template <class Condition>
  void StopIf(const Component& owner, Condition condition);
  static bool IsOver(RoutineRun& run, const FrameTime& time);

  std::vector<std::shared_ptr<RoutineRun>> runs_;
  int64_t pass_ = 0;
};

}  // namespace engine
