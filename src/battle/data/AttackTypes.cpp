#include "battle/data/AttackTypes.h"

namespace battle {}  // namespace battle
