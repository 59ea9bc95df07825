/*
 * Connects the actors with the rest of the program in one call: it installs the function through
 * which `SkillDataManager` gets a character's data, then adds the types to the engine in groups.
 * The description of `MonsterSource` is defined here too.
 */
#include "battle/actors/Types.h"

#include "battle/actors/CharacterCustomization.h"
#include "battle/actors/LobbyAvatar.h"
#include "battle/actors/Monster.h"
#include "battle/actors/MonsterPlayer.h"
#include "battle/actors/Puppet.h"
#include "battle/actors/WeaponManager.h"
#include "battle/actors/loaders/EquipmentFXLoader.h"
#include "battle/actors/loaders/ExternalAILoader.h"
#include "battle/actors/loaders/GuideBoardLoader.h"
#include "battle/actors/loaders/PlayerAnimationLoader.h"
#include "battle/actors/loaders/SceneLoaders.h"
#include "battle/actors/loaders/SubordinateLoader.h"
#include "battle/actors/ports/MonsterSource.h"
#include "battle/actors/states/MoveToState.h"
#include "battle/actors/states/PlayerStates.h"
#include "battle/actors/states/RunState.h"
#include "battle/actors/states/SatelliteState.h"
#include "battle/actors/states/SplitState.h"
#include "battle/actors/states/StorageState.h"
#include "battle/actors/states/TeleportState.h"
#include "battle/data/SkillDataManager.h"
#include "engine/As.h"

namespace battle {

// Lists `noHeadInfo` as the one field of a source that is described to the engine.
void MonsterSource::Describe(engine::TypeBuilder<MonsterSource>& type) {
  type.Base<Component>().Fields<&MonsterSource::noHeadInfo>();
}

void RegisterActorTypes() {
  // The function captures nothing, so it stays usable after the registration has returned.
  SkillDataManager::getUser = [](engine::Component& character) {
    const auto* const player = engine::As<Player>(&character);
    const auto* const monster = engine::As<Monster>(&character);
    // The casts decide which pointer is set: a `Player` fills the first, a `Monster` the second,
    // and a character that is neither leaves both null. The first points to the player's own data,
    // so it must not be kept longer than the player.
    return SkillDataManager::SkillUser{player ? &player->playerData : nullptr,
                                       monster ? monster->monsterData : nullptr};
  };
  engine::AddTypes<MonsterSource, Monster, MonsterPlayer, Puppet>();
  engine::AddTypes<CharacterCustomization, WeaponManager, ScrollManager>();
  engine::AddTypes<AvatarIdleState, LobbyCameraController, CharacterCreation>();
  engine::AddTypes<EquipmentFXLoader, ExternalAILoader, PlayerAnimationLoader, SubordinateLoader,
                   GuideBoardLoader, GameObjectDynamicLoader, AvatarCameraDynamicLoader, SimpleOrnamentLoader,
                   CameraFXLoader>();
  engine::AddTypes<RunState, RunStateFrog, MoveToState, PlayerMoveToState, PatrolStateEx, SatelliteState,
                   TeleportState, SplitState, StorageState, LockDodgeState, CustomizeCameraState,
                   PlayerInteractState>();
}

}  // namespace battle
