// Messages about rewards that appear on the stage or vanish.
#pragma once

#include "battle/room/RoomEvents.h"

namespace battle {
class Reward;
}  // namespace battle

namespace MessengerEvents {

using battle::Reward;

inline constexpr Message<Reward*, Transform*> ON_ADD_DROP_ITEM_INFO{"OnAddDropItemInfo"};
inline constexpr Message<Reward*> ON_REMOVE_DROP_ITEM_INFO{"OnRemoveDropItemInfo"};

}  // namespace MessengerEvents
