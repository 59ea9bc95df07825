// Script functions that create characters, place them, and change their clothes and weapons.
#include "VTPackSystem/ResourceManager.h"
#include "battle/actors/CharacterCustomization.h"
#include "battle/actors/loaders/ExternalAILoader.h"
#include "battle/actors/loaders/SubordinateLoader.h"
#include "battle/combat/states/CharacterStatesManager.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/MoveAgentAI.h"
#include "battle/room/Room.h"
#include "collision/SimulatedPose.h"
#include "core/OnlyShown.h"
#include "core/SceneOperations.h"
#include "core/ScriptTableAccess.h"
#include "core/UtilExTools.h"
#include "engine/Instantiate.h"
#include "engine/ScriptedPose.h"
#include "engine/base/Log.h"
#include "engine/scene/rendering/Renderer.h"
#include "lockstep/states/LegacyAnimationCallback.h"
#include "math/LMathExtension.h"
#include "script_bridge/characters/CharacterHelper.h"

namespace script_bridge {

using battle::LVector3;
using battle::Room;
using battle::VTTransform;
using Lockstep::Collision::SimulatedPose;
using Lockstep::Math::LMathExtension;
using Lockstep::Math::LQuaternion;
using VTPackSystem::ResourceManager;
using Created = engine::Delegate<void(SceneObject*)>;

namespace {

// Writes the position twice: to the simulated pose in the simulation's own numbers, and to the
// scene's transform as floats. If only one were written, the two would disagree after this call.
// SetPlayerPosition below writes only the simulated one.
void Place(Character* character, const LVector3& position) {
  if (!character) return;
  WarnOfFighter("SetCharacterPosition", character);
  character->transform3D()->position(position);
  character->GetTransform().SetPosition(LMathExtension::ToVector3(position));
}

// Keeps the simulated pose and the scene's transform in step, as Place does for positions.
void Turn(Character* character, const LQuaternion& rotation) {
  if (!character) return;
  WarnOfFighter("SetCharacterRotation", character);
  character->transform3D()->rotation(rotation);
  character->GetTransform().SetRotation(LMathExtension::ToQuaternion(rotation));
}

// Returns the simulated position and direction of an object in the room, such as a fighter. Returns nullopt
// if there is no object of that name.
std::optional<SimulatedPose> Marker(const std::string& name) {
  // Without a room there is nothing to search, which gives the same result as an unknown name.
  // Callers therefore have just one case to handle.
  const SceneObject* const found = Room::current ? Room::current->FindSceneObject(name) : nullptr;
  return found ? std::optional<SimulatedPose>(found->GetTransform()) : std::nullopt;
}

void TeleportToNearestPlayer(int32_t playerID) {
  WarnOutsideTick("TeleportToNearestPlayer");
  Player* const player = PlayerOf(playerID);
  if (!player || !player->moveAgent()) return;
  // The filter accepts only players, so other friendly fighters are passed over. The largest float
  // as the range means that distance rules nobody out, and Closest then picks among those left. If
  // nobody is found, the player stays where it is.
  const FightableCharacter* const nearest = battle::FactionManager::Instance->FindFriend(
      player, [](const FightableCharacter& one) { return engine::As<Player>(&one) != nullptr; },
      std::numeric_limits<float>::max(), battle::CharacterFindMode::Closest);
  if (nearest) player->moveAgent()->Teleport(nearest->transform3D()->position());
}

void SetPlayerPosInMount(int32_t playerID, SceneObject* mount, const std::string& ai) {
  WarnOutsideTick("SetPlayerPosInMount");
  const Player* const player = PlayerOf(playerID);
  auto* const model = player ? On<battle::CharacterCustomization>(&player->GetSceneObject()) : nullptr;
  // The rider is null if the player, its model or the mount is missing, or if the model returns
  // none. One check below covers all these cases, and after it `model` is known to be valid.
  SceneObject* const rider = model && mount ? model->SetPlayerPosInMount(*mount) : nullptr;
  if (!rider) return;
  const auto* const riderModel = On<battle::CharacterCustomization>(rider);
  // Hides the rider's weapons one by one and leaves their root active. A rider without a model or
  // weapon root skips this but still gets its AI below.
  if (riderModel && riderModel->curMainWeaponRoot) {
    for (engine::Transform* const weapon : riderModel->curMainWeaponRoot->GetChildren()) {
      weapon->GetSceneObject().SetActive(false);
    }
  }
  model->LoadRidePlayerAI(*rider, ai);
}

void DescribePlaces(engine::TypeBuilder<CharacterHelper>& type) {
  // Moves only the simulated pose. Unlike SetCharacterPosition, it doesn't touch the scene's
  // transform itself.
  type.StaticMethod("SetPlayerPosition", [](int32_t id, LVector3 position) {
    WarnOutsideTick("SetPlayerPosition");
    if (Player* const player = PlayerOf(id)) player->transform3D()->position(position);
  });
  type.StaticMethod("SetPlayerPositionSafe", [](int32_t id, LVector3 position) {
    WarnOutsideTick("SetPlayerPositionSafe");
    if (Player* const player = PlayerOf(id)) player->SetPositionSafe(position);
  });
  type.StaticMethod("SetPlayerRotation", [](int32_t id, LQuaternion rotation) {
    WarnOutsideTick("SetPlayerRotation");
    if (Player* const player = PlayerOf(id)) player->transform3D()->rotation(rotation);
  });
  type.StaticMethod("SetCharacterPosition", &Place);
  type.StaticMethod("SetCharacterRotation", &Turn);
  // Puts the object where the named object is, using the float position. Only the scene's
  // transform is written here, not a simulated pose; SetTransform writes both. If either object is
  // missing, nothing moves.
  type.StaticMethod("SetPosition", [](SceneObject* object, std::string name) {
    const auto marker = Marker(name);
    if (object && marker) {
      // Only the named fields are given and the rest keep their defaults, so this request carries
      // no rotation. SetRotation does the reverse.
      PlaceByScript(object->GetTransform(), {.inWorld = true, .position = marker->GetFloatPosition()});
    }
  });
  type.StaticMethod("SetRotation", [](SceneObject* object, std::string name) {
    const auto marker = Marker(name);
    if (object && marker) {
      PlaceByScript(object->GetTransform(), {.inWorld = true, .rotation = marker->GetFloatRotation()});
    }
  });
  type.StaticMethod("SetTransform", [](SceneObject* object, std::string name) {
    const auto marker = Marker(name);
    if (!object || !marker) return;
    PlaceByScript(
        object->GetTransform(),
        {.inWorld = true, .position = marker->GetFloatPosition(), .rotation = marker->GetFloatRotation()});
    // Not every object has a simulated pose. One without it is finished at this point, and the
    // warning about ticks is skipped because the simulation isn't touched.
    auto* const pose = On<VTTransform>(object);
    if (!pose) return;
    WarnOutsideTick("SetTransform");
    // The simulated pose takes the marker's values in the simulation's own number type rather than
    // the floats used above, so nothing is lost by converting them.
    pose->position(marker->GetPosition());
    pose->rotation(marker->GetRotation());
  });
  type.StaticMethod("ScaleCharacter", [](SceneObject* object, float scale) {
    if (object) PlaceByScript(object->GetTransform(), {.growth = scale});
  });
  // Gives all three axes the same scale: 1.5 becomes (1.5, 1.5, 1.5). ScaleCharacter passes its
  // number as `growth` instead, so the two are not interchangeable.
  type.StaticMethod("SetCharacterScale", [](SceneObject* object, float scale) {
    if (object) PlaceByScript(object->GetTransform(), {.scale = engine::Vector3::One() * scale});
  });
  // The angle is the second of the three, so the object turns about the y axis only.
  type.StaticMethod("RotateAroundUp", [](SceneObject* object, float angle) {
    if (object) PlaceByScript(object->GetTransform(), {.turn = engine::Quaternion::Euler({0, angle, 0})});
  });
  // Works only for objects with a MoveAgentAI; others stay where they are. The target is a float
  // vector, unlike the LVector3 that SetPlayerPosition takes.
  type.StaticMethod("TeleportCharacter", [](SceneObject* character, engine::Vector3 position) {
    if (auto* const agent = On<battle::MoveAgentAI>(character)) agent->TeleportAnyway(position);
  });
  type.StaticMethods<&TeleportToNearestPlayer>();
  type.StaticMethod("SetPlayerPosInMount", [](int32_t id, SceneObject* mount, std::string ai) {
    SetPlayerPosInMount(id, mount, ai);
  });
  type.StaticMethod("MountDead", [](int32_t id) {
    WarnOutsideTick("MountDead");
    const Player* const player = PlayerOf(id);
    auto* const model = player ? On<battle::CharacterCustomization>(&player->GetSceneObject()) : nullptr;
    if (model) model->MountDead();
  });
}

// ---- Creation

// Logs an error and returns null without a template.
SceneObject* Copy(const SceneObject* original, const std::string& name, bool isOnlyShown) {
  // `name` serves only for this message. The copy isn't renamed here.
  if (!original) {
    engine::Log::Error("No prefab is found of name [{0}]", name);
    return nullptr;
  }
  SceneObject& copy = engine::CopyTree(*original);
  // Mark the copy before its components are created, as they ask for the mark then.
  if (isOnlyShown) copy.AddComponent<core::OnlyShown>();
  engine::Service<engine::World>().Place(copy);
  return &copy;
}

void CreateCharacter(const std::string& prefabName, const Created& created) {
  // Captures by copy, because loading may end after CreateCharacter has returned, when the
  // arguments it refers to may be gone.
  const auto create = [=](SceneObject* original) {
    SceneObject* const character = Copy(original, prefabName, false);
    // Attaches the character before the script is told, so `created` already finds it in the
    // battle's scene.
    if (character) battle::Battlefield::current->AttachToScene(*character);
    // Also called when the template is missing, then with null. Scripts must check what they get.
    if (created) created(character);
  };
  // `InThisRoom` drops the request if the player leaves the match: nothing would remove the character
  // afterwards.
  ResourceManager::Instance->LoadForBattle(prefabName, VTPackSystem::ResourceType::Character,
                                           ResourceManager::InThisRoom(create));
}

// Prepares a character that is only looked at, for example in a panel.
void PrepareAvatar(SceneObject& avatar) {
  // Otherwise the simulated poses would draw the avatar back to where it was created.
  for (auto* const pose : avatar.GetComponentsInChildren<VTTransform>(true)) pose->canSetPostion = false;
  avatar.SetName(UtilEx::RemoveClonePostfix(avatar.GetName()));
  // This component and the others fetched from the avatar below are optional. An avatar that lacks
  // one just skips that step.
  if (auto* const callback = On<battle::LegacyAnimationCallback>(&avatar)) callback->ignoreTransTime = true;
  if (auto* const animation = On<engine::LayeredAnimation>(&avatar)) {
    animation->m_PlayAutomatically = true;
    animation->Play();
  }
  if (auto* const loader = On<battle::ExternalAILoader>(&avatar)) loader->autoLoad = false;
  for (engine::Renderer* const renderer : avatar.GetComponentsInChildren<engine::Renderer>(true)) {
    for (const auto& material : renderer->GetMaterials()) {
      // Switches the keyword on for each material of the avatar. Empty material slots occur, so
      // the check is needed.
      if (material) material->EnableKeyword("_NOSHADOW");
    }
  }
  // The followers' loader and the move agent are switched off, not removed, so both components can
  // still be found on the avatar.
  if (auto* const followers = On<battle::SubordinateLoader>(&avatar)) followers->SetEnabled(false);
  if (auto* const agent = On<battle::CharacterMoveAgent>(&avatar)) agent->SetEnabled(false);
}

// Creates a character that is only looked at, below `parent`. It takes no part in a match, whatever data it
// gets later.
void CreateUIAvatar(engine::Transform* parent, const std::string& prefabName, int32_t scaleMode,
                    const Created& created) {
  // `hasPlace` remembers whether a parent was asked for, since an empty `place` alone could mean
  // two things. With no parent from the start, the avatar is still created, just not attached. If
  // the parent has been destroyed meanwhile, nothing is created and `created` isn't called. The
  // lambda must use `place` and not `parent`, which may dangle by then.
  ResourceManager::Instance->LoadCharacter(
      prefabName, [=, hasPlace = parent != nullptr,
                   place = engine::Ref<engine::Transform>(parent)](SceneObject* original) {
        if (hasPlace && !place) return;  // `parent` was destroyed while the character was loading
        SceneObject* const avatar = Copy(original, prefabName, true);
        if (avatar && place) {
          CommonExtern::AttachToParent(avatar->GetTransform(), *place,
                                       static_cast<core::AttachScaleMode>(scaleMode));
          // The avatar and its children take over the parent's layer, so that cameras which choose
          // by layer treat them like the panel they are in.
          CommonExtern::SetLayerIncludeChildren(*avatar, place->GetSceneObject().GetLayer());
        }
        // Runs after attaching and also for avatars without a parent. It must come before
        // `created`, so that scripts get a finished avatar.
        if (avatar) PrepareAvatar(*avatar);
        if (created) created(avatar);
      });
}

engine::Value SetupCustomization(SceneObject* character, const Table& context, const Action& done) {
  auto* const player = On<Player>(character);
  if (!player) {
    // `done` is called even if there is no player, so that a script waiting for it goes on.
    Call(done);
    return {};
  }
  WarnOfFighter("SetupCustomizationByCharacter", player);
  battle::CustomizationConfig config;
  const battle::TableRow row(context);
  row.Read("head", config.head);
  row.Read("body", config.body);
  row.Read("scroll", config.scroll);
  std::vector<int32_t> weapons;
  row.ReadArray("weapons", weapons);
  // Copies no more weapons than the config has room for. If it had four slots, a list of six would
  // lose the last two, while a list of two would leave the other slots untouched.
  std::copy_n(weapons.begin(), std::min(weapons.size(), config.weapons.size()), config.weapons.begin());
  // Count the slots up to the last weapon. Do it before the call below, which may finish at once.
  while (!weapons.empty() && weapons.back() == 0) weapons.pop_back();
  player->weaponCount = static_cast<int32_t>(weapons.size());
  // `done` is captured by copy, as it may be called after this function has returned.
  player->SetupComstomization(config, [done] { Call(done); });
  return {};
}

void DescribeCreation(engine::TypeBuilder<CharacterHelper>& type) {
  type.StaticMethods<&CreateCharacter, &CreateUIAvatar>();
  // Loads the prefab but creates nothing from it. The loaded object is ignored, so `done` doesn't
  // tell the script whether the prefab was found.
  type.StaticMethod("PreloadUIAvatar", [](std::string prefabName, Action done) {
    ResourceManager::Instance->LoadCharacter(prefabName, [done](SceneObject*) { Call(done); });
  });
  type.StaticMethod("SetupCustomizationByCharacter", &SetupCustomization);
  type.StaticMethod("SetupCustomization", [](std::string name, Table context, Action done) {
    const Character* const character = Named(name);
    // An unknown name is passed on as null rather than stopped here, so SetupCustomization still
    // calls `done`.
    return SetupCustomization(character ? &character->GetSceneObject() : nullptr, context, done);
  });
  type.StaticMethod("LoadStatesSetConfig", [](std::string configName, Action loaded) {
    battle::CharacterStatesManager::LoadStatesSetConfig(configName, [loaded] { Call(loaded); });
  });
}

}  // namespace

// Both helpers add to the same builder. A new script function belongs in one of them, or it must
// be registered here.
void CharacterHelper::DescribePlacement(Builder& type) {
  DescribePlaces(type);
  DescribeCreation(type);
}

}  // namespace script_bridge
