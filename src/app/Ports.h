// Implements the interfaces through which lower layers use the rest of the program.
#pragma once

namespace app {

void FillPorts();

}  // namespace app
