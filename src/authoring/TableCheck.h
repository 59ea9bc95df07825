// Reads the tables of a battle as the game will, and reports errors with file and line.
//
// The content's own script BattleTables tells which file contains which table, and the program's readers
// which columns exist. So this file only lists the columns that refer to something.
#pragma once

#include "packer/check/Content.h"

namespace authoring {

// Does nothing if the content has no script BattleTables.
void CheckBattleTables(packer::Content& content);

}  // namespace authoring
