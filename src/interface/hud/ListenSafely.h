// Lets a display listen to battle messages. Most of them are sent inside the tick or while a match loads,
// which a display's error must not disturb: it is logged and ends only the display's handler. Setters that
// characters call directly use `engine::Guard` for the same reason.
#pragma once

#include "core/Messenger.h"
#include "engine/Guard.h"
#include "engine/Type.h"

namespace interface {

// Listens until the component ends, like `Listen`. Call it once per message, when the component is created.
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
