// Reads the tables of a battle as a game will and says what is wrong in them, with file and line.
//
// The content's own script BattleTables says which file is which table, and the program's readers which
// columns there are. So only what a column names is told here.
#pragma once

#include "packer/check/Content.h"

namespace authoring {

// A game without that script has no such tables.
void CheckBattleTables(packer::Content& content);

}  // namespace authoring
