// Routines written in Lua, which the engine resumes as it does its own:
//
//   local routine = Engine.Routine.Start(function()
//     coroutine.yield()                                    -- until the next frame
//     coroutine.yield(0.5)                                 -- for so many seconds
//     coroutine.yield(function() return door.isOpen end)   -- until the function says true, asked every frame
//     coroutine.yield(other)                               -- until another routine has ended
//     coroutine.yield(file)                                -- until its `MoveNext` returns false
//   end)
//   routine:Stop()                                         -- routine.running tells whether it still goes on
#pragma once

#include "engine/Component.h"

namespace engine {

// Registers Engine.Routine for scripts. Its routines end when the host's object is deactivated or destroyed.
void HostScriptRoutines(Component& host);
void DescribeType(TypeBuilder<RoutineHandle>& type);

}  // namespace engine
