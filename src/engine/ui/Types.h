// Registers everything that scenes, templates and scripts may use of the interface toolkit.
#pragma once

namespace engine::ui {

void RegisterTypes();

}  // namespace engine::ui
