/*
 * Describes the room's component types to the engine and registers the room's types. Each
 * `Describe` here names just the direct base, so `WinCamera` reaches `Component` through
 * `StageShow`. Describing a type doesn't put it on a list: `RegisterRoomTypes` names the types it
 * adds, and `EntranceCamera` and `StageMachine`, for example, are not among them.
 */
#include "battle/room/Types.h"

#include "battle/room/BaseRoom.h"
#include "battle/room/RoomStatic.h"
#include "battle/room/ports/Shows.h"
#include "battle/room/ports/StageParts.h"

namespace battle {

void BaseRoom::Describe(engine::TypeBuilder<BaseRoom>& type) {
  type.Base<Component>();
}

void StageShow::Describe(engine::TypeBuilder<StageShow>& type) {
  type.Base<Component>();
}

void WinCamera::Describe(engine::TypeBuilder<WinCamera>& type) {
  type.Base<StageShow>();
}

void MapPointer::Describe(engine::TypeBuilder<MapPointer>& type) {
  type.Base<Component>();
}

void EntranceCamera::Describe(engine::TypeBuilder<EntranceCamera>& type) {
  type.Base<StageShow>();
}

void RoomNode::Describe(engine::TypeBuilder<RoomNode>& type) {
  type.Base<Component>();
}

void StageMachine::Describe(engine::TypeBuilder<StageMachine>& type) {
  type.Base<Component>();
}

void AIMoveTargetBase::Describe(engine::TypeBuilder<AIMoveTargetBase>& type) {
  type.Base<Component>();
}

void CommandPoint::Describe(engine::TypeBuilder<CommandPoint>& type) {
  type.Base<AIMoveTargetBase>();
}

void CommandImplementers::Describe(engine::TypeBuilder<CommandImplementers>& type) {
  type.Base<Component>();
}

void RegisterRoomTypes() {
  using engine::Registry;
  // Base classes, which templates may refer to.
  engine::AddTypes<RoomNode, CommandPoint, CommandImplementers, StageShow, CutsceneRoot, WinCamera,
                   MapPointer>();

  // `RoomStatic` and `StatusData` are no components. Scripts use them through the members that
  // their own `Describe` lists.
  engine::AddTypes<Room, RoomStatic, StatusData, RoomPlayerPlacer, CaptureCenter, CaptureManager,
                   CustomRoomMessage>();
}

}  // namespace battle
