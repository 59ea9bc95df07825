#include "battle/data/BattleEventFlag.h"

namespace battle {}  // namespace battle
