// Finds rows of the battle's tables that do less than their author expects, such as a status effect without a
// chance.
#pragma once

#include "authoring/TableReader.h"

namespace authoring {

void CheckRows(packer::Content& content, const TableReader& tables);

}  // namespace authoring
