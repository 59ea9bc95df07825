// Answers what the lower layers ask of the whole program.
#pragma once

namespace app {

void FillPorts();

}  // namespace app
