// Script functions that find characters and read their data.
#include <regex>

#include "battle/actors/CharacterCustomization.h"
#include "battle/actors/Monster.h"
#include "battle/actors/Puppet.h"
#include "battle/effects/StatusController.h"
#include "battle/room/Room.h"
#include "core/UtilExTools.h"
#include "engine/ObjectPool.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "script_bridge/characters/CharacterHelper.h"

namespace script_bridge {

using battle::LFloat;
using battle::LVector3;
using battle::Monster;
using Lockstep::Math::LQuaternion;

namespace {

int32_t IDOf(const Character* character) {
  return character ? character->networkID() : 0;
}
int32_t FactionOf(Character* character) {
  const auto* const fighter = engine::As<FightableCharacter>(character);
  return fighter ? fighter->faction() : -1;
}

int32_t PlayerIDOf(FightableCharacter* character) {
  const auto* const puppet = engine::As<battle::Puppet>(character);
  const auto* const player = engine::As<Player>(puppet ? puppet->owner() : character);
  return player ? player->playerID() : 0;
}

engine::Transform* FindRoot(engine::Transform* from, const std::string& path) {
  if (path.empty())
    return from ? from : battle::Room::current ? &battle::Room::current->GetSceneRoot() : nullptr;
  if (from) return from->Find(path);
  SceneObject* const found = engine::Service<engine::World>().Find(path);
  return found ? &found->GetTransform() : nullptr;
}

void CollectMatches(const engine::Transform& root, const std::regex& pattern, bool withUnused,
                    const Table& found, int64_t& count) {
  for (engine::Transform* const child : root.GetChildren()) {
    const SceneObject& object = child->GetSceneObject();
    if (std::regex_search(object.GetName(), pattern) &&
        (withUnused || !engine::ObjectPool::IsUnused(object))) {
      found->Set(++count, engine::Value::Of(child));
    }
    CollectMatches(*child, pattern, withUnused, found, count);
  }
}

// Finds objects by a text such as "Path/Of/Root/pattern". Returns all objects below "Path/Of/Root" whose
// names match the regular expression "pattern". Leaves out copies that pools don't use, unless the root
// belongs to one.
Table QueryTransforms(engine::Transform* from, const std::string& query) {
  const size_t slash = query.rfind('/');
  const std::string path = slash == std::string::npos ? std::string() : query.substr(0, slash);
  const std::regex pattern(slash == std::string::npos ? query : query.substr(slash + 1));
  const Table found = UtilEx::NewLuaTable(0, 0);
  const engine::Transform* const root = FindRoot(from, path);
  int64_t count = 0;
  if (!root) {
    engine::Log::Warning("Unable to locate {0}", path);
  } else if (found) {
    CollectMatches(*root, pattern, engine::ObjectPool::IsUnused(root->GetSceneObject()), found, count);
  }
  return found;
}

// Returns a list of the character's status effects from food. Returns nil if there is no such character, or
// if it can't have status effects.
engine::Value GetFoodBuffs(int32_t playerID, Character* character) {
  if (!character) character = battle::Battlefield::current->GetCharacterByNetworkID(playerID);
  const auto* const controller =
      engine::As<battle::StatusController>(character ? character->statusController() : nullptr);
  if (!controller) return {};
  std::vector<battle::StatusEffect*> buffs;
  for (const auto& effect : controller->GetStatusEffects()) {
    if (effect && effect->effectData && effect->buffType == battle::BuffType::FoodBuff)
      buffs.push_back(effect.Get());
  }
  return engine::Value::Of(std::move(buffs));
}

int32_t CalcPlayerFoodExp(LFloat exp, int32_t playerID) {
  const Player* const player = PlayerOf(playerID);
  if (!player) return exp.ToInt();
  return (exp * (LFloat::one + player->enhancement.foodExpEnh)).ToInt();
}

}  // namespace

void CharacterHelper::DescribeQueries(Builder& type) {
  // ---- Identity
  type.StaticMethod("GetPlayerByID", [](int32_t id) { return PlayerOf(id); });
  type.StaticMethod("GetPlayerObjByID", [](int32_t id) {
    Player* const player = PlayerOf(id);
    return player ? &player->GetSceneObject() : nullptr;
  });
  type.StaticMethod("GetPlayerObjNameByID", [](int32_t id) {
    const Player* const player = PlayerOf(id);
    return player ? player->GetSceneObject().GetName() : std::string();
  });
  type.StaticMethod("GetPlayerID", [](std::string name) {
    const Player* const player = Named<Player>(name);
    return player ? player->playerID() : 0;
  });
  type.StaticMethod("GetMonsterID", [](std::string name) {
    const Monster* const monster = Named<Monster>(name);
    return monster ? monster->monsterID : 0;
  });
  type.StaticMethod("GetCharacterNetWorkID", [](std::string name) { return IDOf(Named(name)); });
  type.StaticMethod("GetCharacterNetWorkID", [](Character* character) { return IDOf(character); });
  type.StaticMethod("GetCharacterFaction", [](std::string name) { return FactionOf(Named(name)); });
  type.StaticMethod("GetCharacterFaction", [](Character* character) { return FactionOf(character); });
  type.StaticMethod("GetPlayerIDByFightable",
                    [](FightableCharacter* character) { return PlayerIDOf(character); });
  type.StaticMethod("IsMaster", [](int32_t id) { return PlayerOf(id) != nullptr; });
  type.StaticMethod("IsRobot", [](int32_t id) {
    const Player* const player = PlayerOf(id);
    return player && player->IsRobot();
  });
  type.StaticMethod("IsPlayer",
                    [](FightableCharacter* character) { return engine::As<Player>(character) != nullptr; });
  type.StaticMethod("IsMonster",
                    [](FightableCharacter* character) { return engine::As<Monster>(character) != nullptr; });
  type.StaticMethod("IsDead", [](FightableCharacter* character) { return character && character->isDead; });
  type.StaticMethod("IsBoss", [](Character* character) {
    const auto* const monster = engine::As<Monster>(character);
    return monster && monster->isBoss;
  });

  // ---- Condition
  type.StaticMethod("GetMonsterHPRatio", [](Character* character) {
    const auto* const monster = engine::As<Monster>(character);
    return monster ? monster->GetHpRatio() : 0.0f;
  });
  type.StaticMethod("GetPlayerLuaInfo", [](int32_t id) {
    const Player* const player = PlayerOf(id);
    return player ? player->playerData.luaData : Table();
  });
  type.StaticMethod("GetPlayerLuaInfo",
                    [](Player* player) { return player ? player->playerData.luaData : Table(); });
  type.StaticMethod("GetPlayerCurrentHP", [](int32_t id) {
    const Player* const player = PlayerOf(id);
    return player ? static_cast<double>(player->curHP()) : 0.0;
  });
  type.StaticMethod("GetPlayerHPByPlayerID", [](int32_t id) {
    const Player* const player = PlayerOf(id);
    return player ? player->curHP() : 0;
  });
  type.StaticMethod("GetPlayerSPByPlayerID", [](int32_t id) {
    const Player* const player = PlayerOf(id);
    return player ? player->curSP() : 0;
  });
  type.StaticMethod("GetSelfHPRatio", [] {
    const Player* const self = SelfPlayer();
    if (!self || self->maxHP() <= 0) return 0.0f;
    return static_cast<float>(self->curHP()) / static_cast<float>(self->maxHP());
  });
  type.StaticMethod("GetSelfHPValue", [] {
    const Player* const self = SelfPlayer();
    return self ? static_cast<double>(self->curHP()) : 0.0;
  });
  type.StaticMethod("GetPlayerPosition", [](int32_t id) {
    const Player* const player = PlayerOf(id);
    return player ? player->transform3D()->position() : LVector3();
  });
  type.StaticMethod("GetPlayerRotation", [](int32_t id) {
    const Player* const player = PlayerOf(id);
    return player ? player->transform3D()->rotation() : LQuaternion::identity;
  });
  type.StaticMethod("CheckPlayerInState", [](int32_t id, std::string stateName) {
    const Player* const player = PlayerOf(id);
    const battle::BaseState* const state =
        player && player->fsm() ? player->fsm()->GetCurrentState() : nullptr;
    return state && state->name == stateName;
  });
  type.StaticMethod("GetCurrentStateName", [](SceneObject* character) {
    const auto* const machine = On<battle::AIBehaviors>(character);
    const battle::BaseState* const state = machine ? machine->GetCurrentState() : nullptr;
    return state ? state->name : std::string();
  });
  type.StaticMethod("GetMainWeaponRootByCharacter", [](SceneObject* character) {
    const auto* const model = On<battle::CharacterCustomization>(character);
    return model ? model->curMainWeaponRoot.Get() : nullptr;
  });

  type.StaticMethod("QuerySceneTransforms",
                    [](std::string regex) { return QueryTransforms(nullptr, regex); });
  type.StaticMethod("QueryTransforms",
                    [](engine::Transform* from, std::string regex) { return QueryTransforms(from, regex); });
  type.StaticMethods<&GetFoodBuffs, &CalcPlayerFoodExp>();
}

}  // namespace script_bridge
