#include "battle/room/Types.h"

#include "battle/room/RoomStatic.h"

namespace battle {

void RegisterRoomTypes() {
  using engine::Registry;
  // What templates may hold by its base alone.
  Registry::Add<RoomNode>();
  Registry::Add<CommandPoint>();
  Registry::Add<CommandImplementers>();
  Registry::Add<WinCamera>();
  Registry::Add<MapPointer>();

  Registry::Add<Room>();
  Registry::Add<RoomStatic>();
  Registry::Add<StatusData>();
  Registry::Add<RoomPlayerPlacer>();
  Registry::Add<CaptureCenter>();
  Registry::Add<CaptureManager>();
  Registry::Add<CustomRoomMessage>();
}

}  // namespace battle
