#include "battle/data/CharacterTypes.h"

namespace battle {}  // namespace battle
