// Lets a display listen to battle messages. Most of them are sent inside the tick or while a match loads. An
// error in the display must not disturb these, so it is logged and ends only the display's handler. Functions
// of displays that the battle calls directly use `engine::Guard` for the same reason.
#pragma once

#include "core/Messenger.h"
#include "engine/Guard.h"
#include "engine/Type.h"

namespace interface {

// Listens to `message` until the component is destroyed. Call it once per message, when the component is
// created.
template <class C, class... A>
void ListenSafely(C& display, const core::MessageFor<A...>& message, void (C::*handler)(A...)) {
  core::Messenger::AddListener(message,
                               core::Callback<std::remove_cvref_t<A>...>(
                                   &display, [&display, handler](const std::remove_cvref_t<A>&... arguments) {
                                     engine::Guard(display.GetType().GetName().c_str(),
                                                   [&] { (display.*handler)(arguments...); });
                                   }));
}

}  // namespace interface
