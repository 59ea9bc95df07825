// Script functions that give orders to characters, and functions that pass the server's answers to the battle
// room.
#include "battle/actors/loaders/ExternalAILoader.h"
#include "battle/actors/loaders/PartLoading.h"
#include "battle/actors/states/MoveToState.h"
#include "battle/bots/RobotAI.h"
#include "battle/room/Room.h"
#include "battle/stage/events/StageRandomEffect.h"
#include "core/Async.h"
#include "engine/LifeRef.h"
#include "lockstep/loop/StepGuard.h"
#include "script_bridge/characters/CharacterHelper.h"

namespace script_bridge {

using battle::AIBehaviors;
using battle::BuffType;
using battle::ExternalAILoader;
using battle::LFloat;
using battle::Room;

namespace {

// Returns false without a character, or if it has no such state.
bool OrderState(Character* character, const std::string& stateName) {
  // Checks the state before giving the order, so that false means nothing was ordered and the
  // caller can try another way.
  if (!character || !character->GetStateByName(stateName)) return false;
  character->orders.Give({.state = stateName});
  return true;
}

// Tries the character first. If the object has none, or the character doesn't know the state, the
// `AIBehaviors` on the same object gets the request. A null object passes through `On` as null,
// and nothing happens.
void ChangeState(const SceneObject* object, const std::string& stateName) {
  auto* const character = On<Character>(object);
  WarnOfFighter("ChangeStateByName", character);
  if (OrderState(character, stateName)) return;
  if (auto* const machine = On<AIBehaviors>(object)) machine->ChangeActiveStateByName(stateName, nullptr);
}
// Lets callers pass on the result of a search without checking it: a missing character becomes a
// null object, which the functions above accept.
const SceneObject* ObjectOf(const Character* character) {
  return character ? &character->GetSceneObject() : nullptr;
}

// Unlike `ChangeState`, this also finds a character below `object` in the hierarchy, and it
// doesn't fall back on `AIBehaviors`.
void ChangeStateAndWait(SceneObject* object, const std::string& stateName, const Action& finished) {
  auto* const character = object ? object->GetComponentInChildren<Character>() : nullptr;
  WarnOfFighter("ChangeStateByName", character);
  // Only a state derived from `GameObjectBaseState` is accepted here. Otherwise no order is given
  // and `finished` is not called.
  if (!character || !engine::As<battle::GameObjectBaseState>(character->GetStateByName(stateName))) return;
  character->orders.Give({.state = stateName, .done = [finished] { Call(finished); }});
}

void SetInitialState(const SceneObject* object, const std::string& stateName) {
  // An object with a character is finished here, even if it has an `AIBehaviors` too.
  if (auto* const character = On<Character>(object)) return character->SetInitialStateName(stateName, false);
  auto* const machine = On<AIBehaviors>(object);
  battle::BaseState* const state = machine ? machine->GetStateByName(stateName) : nullptr;
  // An unknown name keeps the earlier initial state instead of replacing it with null.
  if (state) machine->initialState = state;
}

// Sends a player to an object in the room. `arrived` is also called at once if the player or the
// object is missing or the player is already there, so a script that waits for it can go on.
void MoveToNPC(const std::string& characterName, const std::string& npcName, const Action& arrived) {
  WarnOutsideTick("MoveToNPC");
  auto* const player = Named<Player>(characterName);
  // The lambda below keeps this reference. A plain pointer would dangle if the object were
  // destroyed before the order is prepared.
  const engine::LifeRef<SceneObject> npc = Room::current ? Room::current->FindSceneObject(npcName) : nullptr;
  auto* const state = player ? battle::PlayerMoveToState::Of(*player) : nullptr;
  if (!npc || !state) return Call(arrived);
  if (state->IsBeside(*player, npc->GetTransform())) {
    // An earlier walk to another object ends here, too.
    player->orders.Drop();
    // The callback is empty because no order is given here that it would have to finish.
    state->Setup(player->GetTransform(), npc->GetTransform(), {});
    return Call(arrived);
  }
  // Looks up the state again and checks `npc` once more, since both may have changed between
  // giving the order and preparing it.
  const auto setUp = [npc](Character& walker) {
    auto* const walk = battle::PlayerMoveToState::Of(walker);
    if (!npc || !walk) return false;
    // The end of the walk only finishes the order. `arrived` belongs to the order, as its `.done`.
    // The reference to the walker is weak, because the callback is stored and may outlive the
    // character.
    walk->Setup(walker.GetTransform(), npc->GetTransform(), [self = engine::LifeRef<Character>(&walker)] {
      if (self) self->FinishOrder();
    });
    return true;
  };
  player->orders.Give({.state = state->name, .done = [arrived] { Call(arrived); }, .prepare = setUp});
}

// Loads additional behaviours for a character, one after the other, and adds them to its AI.
void LoadExternalAI(SceneObject* object, const Table& coopAIs, const Action& done) {
  // Loading takes time, and the object may be destroyed meanwhile. Therefore the callbacks below
  // test `loader` again before they use it.
  const engine::LifeRef<ExternalAILoader> loader = On<ExternalAILoader>(object);
  if (!loader || !VTPackSystem::ResourceManager::isValid()) return Call(done);
  std::vector<std::string> names;
  // Script arrays start at 1, so three entries are read with 1, 2 and 3. Without a table the list
  // of names stays empty, and only the loader's present providers are loaded.
  for (int64_t i = 1; coopAIs && i <= coopAIs->Length(); ++i) names.push_back(coopAIs->Get(i).ToText());
  std::erase(names, "");  // an empty name would never be loaded, so `done` would not be called
  // A copy of the present providers, to which the new ones are added. It is shared because the
  // callbacks run after this function has returned. The loader's own list stays as it is until all
  // names are done.
  auto providers = std::make_shared<std::vector<ExternalAILoader::Template>>(loader->cooperatedAIProviders);
  core::Async::Waterfall(
      names,
      [providers, loader](const std::string& name, core::Async::Callback next) {
        // Each path must call `next`, otherwise the chain would stop and `done` would not be
        // called. When the loader is gone, the remaining names are just passed over.
        if (!loader) return next(nullptr);
        const auto loaded = [=](SceneObject* ai) {
          // A part that couldn't be loaded arrives as null. It is left out, and the next name
          // follows, because null is also what `next` gets as error.
          if (ai) providers->emplace_back(ai);
          next(nullptr);
        };
        battle::LoadPart(*loader, name, VTPackSystem::ResourceType::WeaponAI,
                         VTPackSystem::ResourceManager::InThisRoom(loaded));
      },
      [=](core::Async::Error) {
        // The error isn't looked at, since the steps above report none. Even if the loader is
        // gone, `done` is called.
        if (!loader) return Call(done);
        loader->cooperatedAIProviders = *providers;
        // `done` has to wait for this second step, in which the loader works through the completed
        // list.
        loader->Load([done] { Call(done); });
      });
}

// With `fromConfig`, adds a skill buff of the given level. Without it, adds a status effect by
// name, and `level` has no influence.
void AddBuff(SceneObject* object, const std::string& name, int32_t level, bool fromConfig) {
  auto* const character = On<Character>(object);
  WarnOfFighter("AddBuffToCharacter", character);
  if (!character) return;
  if (fromConfig) {
    character->AddBuff(name, level, LFloat::zero, BuffType::PlayerSkillBuff, object, {}, false);
  } else {
    character->AddStatusEffect(name, object);
  }
}

void DescribeStates(engine::TypeBuilder<CharacterHelper>& type) {
  type.StaticMethod("ChangeStateByNameByCharacter",
                    [](SceneObject* character, std::string stateName) { ChangeState(character, stateName); });
  // Same script name as the entry before. The additional callback selects the version that reports
  // the end of the state.
  type.StaticMethod("ChangeStateByNameByCharacter", &ChangeStateAndWait);
  type.StaticMethod("ChangeStateByName", [](std::string name, std::string stateName) {
    ChangeState(ObjectOf(Named(name)), stateName);
  });
  type.StaticMethod("ChangePlayerStateByID", [](int32_t id, std::string stateName) {
    WarnOutsideTick("ChangePlayerStateByID");
    Player* const player = PlayerOf(id);
    // If the player can't take the name as an order, it is handed to the player's own
    // `ChangeStateByName`, not to an `AIBehaviors` as in `ChangeState`.
    if (player && !OrderState(player, stateName)) player->ChangeStateByName(stateName);
  });
  type.StaticMethod("SetInitialStateNameByCharacter", [](SceneObject* character, std::string stateName) {
    SetInitialState(character, stateName);
  });
  type.StaticMethod("SetInitialStateName", [](std::string name, std::string stateName) {
    SetInitialState(ObjectOf(Named(name)), stateName);
  });
  type.StaticMethod("OnPlayerCastSkill", [](int32_t id, int32_t, int32_t level) {
    // The second argument is ignored. The zero is part of the fixed text, not padding: level 2
    // gives "Skill02", and level 12 would give "Skill012".
    ChangeState(ObjectOf(PlayerOf(id)), "Skill0" + std::to_string(level));
  });
  type.StaticMethod("RobotIdleState", [](int32_t id) {
    WarnOutsideTick("RobotIdleState");
    Player* const player = PlayerOf(id);
    // A player that isn't a robot, or whose AI is of another type, is left alone, and its orders
    // are kept.
    auto* const bot = player && player->IsRobot() ? engine::As<battle::RobotAI>(player->robotAI()) : nullptr;
    if (!bot) return;
    // Orders go first, so that one still waiting doesn't take the bot out of its idle state again.
    player->orders.Drop();
    bot->RobotIdleState();
  });
  type.StaticMethod("StopMove", [](std::string name) {
    WarnOutsideTick("StopMove");
    auto* const fighter = Named<FightableCharacter>(name);
    // A dead fighter must keep its state: going idle would make it stand up.
    if (!fighter || fighter->isDead) return;
    fighter->orders.Drop();
    fighter->ChangeToIdleState(false);
  });
  type.StaticMethod("StopCurAttack", [](int32_t id) {
    WarnOutsideTick("StopCurAttack");
    Player* const player = PlayerOf(id);
    if (player) {
      // Doesn't change the state directly. It reports the attack key as not pressed, so the attack
      // ends as if the player had let go of the key.
      player->GetInputManager().OnBattleKeyLocal(battle::BattleKeyType::Attack,
                                                 battle::BattleKeyState::KeyNone);
    }
  });
  // Accepts a fourth argument for scripts that pass one, and ignores it. The version with three
  // arguments is registered below.
  type.StaticMethod("MoveToNPC", [](std::string name, std::string npc, Action arrived, bool) {
    MoveToNPC(name, npc, arrived);
  });
  type.StaticMethods<&MoveToNPC>();
}

void DescribeAI(engine::TypeBuilder<CharacterHelper>& type) {
  type.StaticMethod("EnablePlayerAI", [](std::string name, bool enabled) {
    WarnOutsideTick("EnablePlayerAI");
    if (auto* const player = Named<Player>(name)) player->EnableAI(enabled);
  });
  type.StaticMethod("EnableSelfPlayerAI", [](bool enabled) {
    WarnOfSelf("EnableSelfPlayerAI");
    if (Player* const self = SelfPlayer()) self->EnableAI(enabled);
  });
  type.StaticMethod("LockAllCharactersAI", [] {
    WarnOutsideTick("LockAllCharactersAI");
    battle::Battlefield::current->LockAllCharactersAI();
  });
  type.StaticMethod("UnlockAllCharactersAI", [] {
    WarnOutsideTick("UnlockAllCharactersAI");
    battle::Battlefield::current->UnlockAllCharactersAI();
  });
  // This version loads the providers that the loader already has. The version with a table,
  // registered next, adds more of them first.
  type.StaticMethod("LoadExternalAI", [](SceneObject* object, Action done) {
    auto* const loader = On<ExternalAILoader>(object);
    if (!loader) return Call(done);
    loader->Load([done] { Call(done); });
  });
  type.StaticMethods<&LoadExternalAI>();
  type.StaticMethod("LoadSpecifiedAI", [](SceneObject* object, int32_t kind, Action done) {
    auto* const loader = On<ExternalAILoader>(object);
    // Without a loader there is nothing to wait for, so `done` is called at once. Scripts can then
    // continue in the same way for any object.
    if (!loader) return Call(done);
    loader->LoadSpecifiedAI(kind, [done] { Call(done); });
  });
  type.StaticMethod("InitController", [](std::string name) {
    // Searches all scene objects of the room by name, not only characters, because only the move
    // agent on the object is needed.
    SceneObject* const object = Room::current ? Room::current->FindSceneObject(name) : nullptr;
    if (auto* const agent = On<battle::VTCharacterMoveAgent>(object)) agent->DoInit();
  });
}

void DescribeBuffs(engine::TypeBuilder<CharacterHelper>& type) {
  // The complete form, in which scripts also choose the kind of buff, the buff that triggers it
  // and `loosely`. The shorter forms below go through `AddBuff`, which sets these values itself.
  type.StaticMethod("AddBuffToCharacter", [](SceneObject* object, std::string name, BuffType buffType,
                                             int32_t level, std::string triggerBuffName, bool loosely) {
    auto* const character = On<Character>(object);
    WarnOfFighter("AddBuffToCharacter", character);
    if (character) character->AddBuff(name, level, LFloat::zero, buffType, object, triggerBuffName, loosely);
  });
  type.StaticMethod("AddBuffToCharacter", [](SceneObject* object, std::string name, int32_t level,
                                             bool fromConfig) { AddBuff(object, name, level, fromConfig); });
  type.StaticMethod("AddBuffToCharacter", [](int32_t id, std::string name, int32_t level, bool fromConfig) {
    // An unknown ID ends here. Otherwise the player's object is used, so both short forms behave
    // alike.
    if (Player* const player = PlayerOf(id)) AddBuff(&player->GetSceneObject(), name, level, fromConfig);
  });
  type.StaticMethod("AddBuffsToCharacter",
                    [](SceneObject* object, std::vector<std::string> names, int32_t level, bool fromConfig) {
                      for (const std::string& name : names) {
                        // Skips empty names, so lists with gaps are allowed. A name that occurs
                        // twice is added twice.
                        if (!name.empty()) AddBuff(object, name, level, fromConfig);
                      }
                    });
  type.StaticMethod("RemoveBuffToCharacter", [](int32_t id, std::string name) {
    WarnOutsideTick("RemoveBuffToCharacter");
    if (Player* const player = PlayerOf(id)) player->RemoveStatusEffect(name);
  });
  type.StaticMethod("DestroyCharacter", [](std::string name) {
    WarnOutsideTick("DestroyCharacter");
    // A `Ref` instead of a plain pointer, because removing the character from the battlefield may
    // already destroy it. The second check below then skips `Release`.
    const engine::Ref<Character> character = Named(name);
    if (!character) return;
    battle::Battlefield::current->RemoveCharacter(*character);
    if (character) character->Release();
  });
}

// Registers the functions by which scripts pass the server's answers to the battle room. The room uses an
// answer in the same tick on all clients.
void DescribeAnswers(engine::TypeBuilder<CharacterHelper>& type) {
  // Short form for the list below: `receive` has a different type in each entry, hence `auto`.
  const auto answer = [&](const char* name, auto receive) { type.StaticMethod(name, receive); };
  answer("ReceiveRoomPreloadData", [](Table data) {
    // An answer that arrives after the room has ended is dropped.
    if (Room::current) Room::current->OnReceiveRoomPreloadData(data);
  });
  answer("ReceiveRoomCommand", [](Table data) {
    if (Room::current) Room::current->OnReceiveRoomCommand(data);
  });
  answer("ReceivePuppetRequest", [](Table data) {
    WarnOutsideTick("ReceivePuppetRequest");
    if (Room::current) Room::current->OnReceivePuppetRequest(data);
  });
  answer("ReceiveCustomRoomMessage", [](Table data) {
    WarnOutsideTick("ReceiveCustomRoomMessage");
    if (Room::current) Room::current->OnReceiveCustomRoomMessage(data);
  });
  // Accepts the message and does nothing, so that scripts which still send it don't fail.
  answer("ReceiveGuardianPetRequest", [](Table) {});
  // Needs no check for a room here, because the index goes to a static function of the stage
  // events.
  answer("AttachStageRandomEffect",
         [](int32_t selectIndex) { battle::StageRandomEventObject::OnTrigged({selectIndex}); });
  // Also kept only so that the call exists: the ID is ignored.
  answer("SetReplicationRoomRouteID", [](int32_t) {});
}

}  // namespace

void CharacterHelper::DescribeCommands(Builder& type) {
  DescribeStates(type);
  DescribeAI(type);
  DescribeBuffs(type);
  DescribeAnswers(type);
}

}  // namespace script_bridge
