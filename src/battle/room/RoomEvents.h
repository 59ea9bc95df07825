// Messages about the room, which core::Messenger passes to all listeners.
#pragma once

#include "battle/actors/ActorEvents.h"

namespace battle {
struct CustomRoomMessage;
class WinCamera;
}  // namespace battle

namespace MessengerEvents {

using battle::CustomRoomMessage;
using battle::WinCamera;

inline constexpr Message<WinCamera*> ON_PLAY_WIN_CAMERA{"OnPlayWinCamera"};
inline constexpr Message<CustomRoomMessage> ON_RECEIVE_CUSTOM_ROOM_MESSAGE{"OnReceiveCustomRoomMessage"};

}  // namespace MessengerEvents
