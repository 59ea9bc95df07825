// How displays hear of the battle: most of its messages are sent inside the tick or while a match loads,
// which no error of a display may change. It is logged and ends with the display's own handler. Setters that
// characters call directly do the same by Safely (view/Safely.h).
#pragma once

#include "core/Messenger.h"
#include "engine/Type.h"
#include "view/Safely.h"

namespace interface {

// Ends with the component, like Listen. Call it once for each message, when the component is created.
template <class C, class... A>
void ListenSafely(C& display, const core::MessageFor<A...>& message, void (C::*handler)(A...)) {
  core::Messenger::AddListener(message,
                               core::Callback<std::remove_cvref_t<A>...>(
                                   &display, [&display, handler](const std::remove_cvref_t<A>&... arguments) {
                                     battle::Safely(display.GetType().GetName().c_str(),
                                                    [&] { (display.*handler)(arguments...); });
                                   }));
}

}  // namespace interface
