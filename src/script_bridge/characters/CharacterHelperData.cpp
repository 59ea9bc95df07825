// Script functions for data of players, which scripts manage, and for changing HP and SP (spent on skills).
#include "battle/actors/Monster.h"
#include "battle/data/SkillDataManager.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/room/Room.h"
#include "battle/room/SavedPlayers.h"
#include "core/ScriptTableAccess.h"
#include "engine/base/Convert.h"
#include "engine/base/Format.h"
#include "script_bridge/characters/CharacterHelper.h"

namespace script_bridge {

using battle::ChangeStatus;
using battle::LFloat;
using core::Messenger;

namespace {

// Skips a null character, so callers can pass the result of a lookup such as SelfPlayer() or
// PlayerOf(id) without checking it. The amount is a signed difference, not the new HP. The other
// HP functions here end in this one.
void ChangeHP(FightableCharacter* character, int32_t amount) {
  if (character) character->ChangeHP(amount, nullptr, ChangeStatus::None);
}
// Like ChangeHP, this takes a signed difference and skips null. It reports RecSPCommon for losses
// too, because SetSP also sends its negative differences through here.
void ChangeSP(FightableCharacter* character, int32_t amount) {
  if (character) character->ChangeSP(amount, ChangeStatus::RecSPCommon);
}
// Turns the wanted HP into a difference. With 300 HP now, a wanted 500 becomes +200 and a wanted
// 100 becomes -200. The null check must come first, since curHP() is read before ChangeHP could
// check the pointer. The wanted value isn't limited here.
void SetHP(FightableCharacter* character, int32_t hp) {
  if (character) ChangeHP(character, hp - character->curHP());
}
void SetSP(FightableCharacter* character, int32_t sp) {
  if (character) ChangeSP(character, sp - character->curSP());
}

// Shared by the variants that find the player by name and by scene object. `member` is the script
// function's name, so that the warning tells which of them was called.
void Initialize(const char* member, Player* player, const Table& info, const Table& options) {
  if (!player) return;
  // The player joins the match, unless it already takes part or is an avatar on a page.
  if (!player->IsOnlyShown()) WarnOutsideTick(member);
  player->Initialize(info, options);
}

// Returns a fraction of the character's maximum HP.
int32_t PartOfHP(const FightableCharacter& character, float share) {
  // The fraction is cut off: a maximum of 1001 and a share of 0.25 give 250.25, so 250. A float
  // can't hold every whole number above 16,777,216, so a larger maximum may already be rounded
  // before it is multiplied.
  return engine::TruncateTo<int32_t>(static_cast<float>(character.maxHP()) * share);
}

// The functions below read their numbers in different ways: some as the new value, some as a
// difference, and ratios refer to either the current or the maximum value. Check this before
// replacing one with another.
void DescribeHP(engine::TypeBuilder<CharacterHelper>& type) {
  type.StaticMethod("SetPlayerHP", [](int32_t hp) {
    WarnOfSelf("SetPlayerHP");
    SetHP(SelfPlayer(), hp);
  });
  type.StaticMethod("SetPlayerSP", [](int32_t sp) {
    WarnOfSelf("SetPlayerSP");
    SetSP(SelfPlayer(), sp);
  });
  // The player is looked up once for each value, and a missing player is skipped both times. HP is
  // changed before SP.
  type.StaticMethod("SetPlayerAttrByPlayerID", [](int32_t id, int32_t hp, int32_t sp) {
    WarnOutsideTick("SetPlayerAttrByPlayerID");
    SetHP(PlayerOf(id), hp);
    SetSP(PlayerOf(id), sp);
  });
  // The ratio applies to the current HP, not to the maximum, so repeated calls add up: with 400
  // HP, a ratio of 0.5 leaves 200 and a second call 100. A ratio of 1 changes nothing.
  type.StaticMethod("SetPlayerHPByRatio", [](LFloat ratio) {
    WarnOfSelf("SetPlayerHPByRatio");
    if (Player* const self = SelfPlayer()) SetHP(self, (LFloat(self->curHP()) * ratio).ToInt());
  });
  // Works on the current SP as above. A player with 0 SP stays at 0 whatever the ratio, so this
  // can't refill an empty bar.
  type.StaticMethod("SetPlayerSPByRatio", [](LFloat ratio) {
    WarnOfSelf("SetPlayerSPByRatio");
    if (Player* const self = SelfPlayer()) SetSP(self, (LFloat(self->curSP()) * ratio).ToInt());
  });
  // Adds a part of the maximum to the current HP: with 300 of 1000 HP, a ratio of 0.25 asks for
  // +250. A negative ratio takes HP away.
  type.StaticMethod("IncreaseSelfHPByRatio", [](float ratio) {
    WarnOfSelf("IncreaseSelfHPByRatio");
    if (Player* const self = SelfPlayer()) ChangeHP(self, PartOfHP(*self, ratio));
  });
  type.StaticMethod("ChangePlayerHP", [](std::string name, LFloat value, bool ratio) {
    WarnOutsideTick("ChangePlayerHP");
    Player* const player = Named<Player>(name);
    // With `ratio` set, `value` is a fraction of the maximum: 0.25 of 1000 HP gives +250.
    // Otherwise it is the difference itself. The calculation stays in LFloat until the result is
    // turned into a whole number.
    if (player) ChangeHP(player, (ratio ? value * LFloat(player->maxHP()) : value).ToInt());
  });
  type.StaticMethod("ChangeCharacterHPByRatio", [](std::string name, float ratio) {
    WarnOutsideTick("ChangeCharacterHPByRatio");
    auto* const fighter = Named<FightableCharacter>(name);
    if (!fighter) return;
    // Despite the function's name, the ratio gives the HP to end up with. With 800 of 1000 HP, a
    // ratio of 0.5 wants 500 and so changes HP by -300. A ratio of 0 takes all current HP.
    const float wanted = static_cast<float>(fighter->maxHP()) * ratio;
    ChangeHP(fighter, engine::TruncateTo<int32_t>(wanted - static_cast<float>(fighter->curHP())));
  });
  type.StaticMethod("ChangeCharacterHPByValue", [](std::string name, float value) {
    WarnOutsideTick("ChangeCharacterHPByValue");
    ChangeHP(Named<FightableCharacter>(name), engine::TruncateTo<int32_t>(value));
  });
  // Accepts a number and does nothing, like the function below. It only keeps the name available
  // to scripts.
  type.StaticMethod("SetPlayerFuryRatio", [](float) {});
  type.StaticMethod("SetPlayerFuryValue", [](float) {});
}

void DescribeNews(engine::TypeBuilder<CharacterHelper>& type) {
  // This event carries gold tips and also the tips for gained experience below, so its listeners
  // must not take each text for an amount of gold.
  constexpr auto& kTips = MessengerEvents::ON_SHOW_FLOATING_CHARGOLDTIPS;
  type.StaticMethod("ShowSelfGoldTips", [](std::string spriteName, std::string goldAmount) {
    if (Player* const self = SelfPlayer()) Messenger::Broadcast(kTips, self, spriteName, goldAmount);
  });
  type.StaticMethod("HideSelfGoldTips", [] {
    if (Player* const self = SelfPlayer())
      Messenger::Broadcast(MessengerEvents::ON_HIDE_FLOATING_CHARGOLDTIPS, self);
  });
  // The tip and the event reach different players: the tip appears only for this device's own
  // player and only for a gain, while the event goes out for whatever id the script passes.
  type.StaticMethod("OnPlayerExpChanged", [](int32_t id, int32_t curEXP, int32_t maxEXP, int32_t changeEXP) {
    Player* const self = SelfPlayer();
    if (changeEXP > 0 && self && self->playerID() == id) {
      Messenger::Broadcast(kTips, self, std::string(), engine::Format("+{0}", changeEXP));
    }
    // Stays outside the condition, so that listeners also hear of other players and of changes
    // that aren't gains. They get the new values but not the difference.
    Messenger::Broadcast(MessengerEvents::ON_PLAYER_EXP_CHANGED, id, curEXP, maxEXP);
  });
  type.StaticMethod("OnPlayerBattleCoinChanged", [](int32_t id, int32_t changeCoin) {
    Messenger::Broadcast(kTips, PlayerOf(id), std::string("Gold"), engine::Format("+{0}", changeCoin));
  });
}

}  // namespace

void CharacterHelper::DescribeData(Builder& type) {
  type.StaticMethod("SetPlayerInfo", [](std::string name, Table info, Table options) {
    Initialize("SetPlayerInfo", Named<Player>(name), info, options);
  });
  type.StaticMethod("SetPlayerInfoByCharacter", [](SceneObject* character, Table info, Table options) {
    Initialize("SetPlayerInfoByCharacter", On<Player>(character), info, options);
  });
  type.StaticMethod("SetPlayerLuaDataByCharacter", [](SceneObject* character, Table info) {
    if (auto* const player = On<Player>(character)) player->SetLuaData(info);
  });
  type.StaticMethod("UpdatePlayerInfo", [](int32_t id, Table data) {
    WarnOutsideTick("UpdatePlayerInfo");
    if (Player* const player = PlayerOf(id)) player->UpdatePlayerData(data);
  });
  // The script passes the old values because the player's data is replaced before they are used.
  // Mind the order: SP comes before HP, and as all three are plain integers, swapped arguments
  // would go unnoticed.
  type.StaticMethod("UpdatePlayerInfoAndHPSP",
                    [](int32_t id, Table data, int32_t oldSP, int32_t oldHP, int32_t oldMaxHP) {
                      WarnOutsideTick("UpdatePlayerInfoAndHPSP");
                      Player* const player = PlayerOf(id);
                      if (!player) return;
                      player->UpdatePlayerData(data);
                      battle::UpdatePlayerHPSP(player, oldSP, oldHP, oldMaxHP, false);
                    });
  type.StaticMethod("SetPlayerInitCharSkillData", [](SceneObject* character, Table lt) {
    auto* const player = On<Player>(character);
    WarnOfFighter("SetPlayerInitCharSkillData", player);
    if (player) player->InitCharSkillData(lt);
  });
  type.StaticMethod("SetPlayerInitSecretSkillData", [](SceneObject* character, Table lt) {
    auto* const player = On<Player>(character);
    WarnOfFighter("SetPlayerInitSecretSkillData", player);
    if (player) player->InitSecretSkillData(lt);
  });
  // Looks up the player's skills in the tables. Its only effect is that missing ones are logged.
  type.StaticMethod("InitPlayerSkillData", [](int32_t id, Table skillIDs) {
    if (!PlayerOf(id) || !skillIDs) return;
    battle::SkillInitiativeData data;
    // Script tables count from 1, so the last index is the length itself: three IDs are read at 1,
    // 2 and 3. An empty table skips the loop.
    for (int64_t i = 1; i <= skillIDs->Length(); ++i) {
      battle::SkillDataManager::GetSkillInitiativeData(skillIDs->Get(i).ToInt32(), 1, data);
    }
  });
  type.StaticMethod("SwitchTutorialPlayerInfo", [](Table lt) {
    if (Player* const self = SelfPlayer()) self->SwitchTutorialPlayerInfo(lt);
  });
  type.StaticMethod("UpdateMonsterAttributes", [](std::string name, Table lt) {
    WarnOutsideTick("UpdateMonsterAttributes");
    if (auto* const monster = Named<battle::Monster>(name)) monster->UpdateAttributes(lt);
  });
  type.StaticMethod("LevelUp", [] {
    if (Player* const self = SelfPlayer()) self->OnLevelUp();
  });
  type.StaticMethod("SetSelfPlayerComboCount", [](int32_t count) {
    if (Player* const self = SelfPlayer()) self->comboCount = count;
  });
  // The key ties this to UnregisterSelfEnhancement, so a script must pass the same key there to
  // remove the enhancement. The table is read even if there is no self player.
  type.StaticMethod("RegisterSelfEnhancement", [](std::string key, Table rawData) {
    WarnOfSelf("RegisterSelfEnhancement");
    battle::CharacterEnhancement bundle;
    bundle.From(battle::TableRow(rawData));
    if (Player* const self = SelfPlayer()) self->RegisterEnhancement(key, bundle);
  });
  type.StaticMethod("UnregisterSelfEnhancement", [](std::string key) {
    WarnOfSelf("UnregisterSelfEnhancement");
    if (Player* const self = SelfPlayer()) self->UnregisterEnhancement(key);
  });
  type.StaticMethod("OnEffectItemPicked", [](std::string name, std::string effectName) {
    WarnOutsideTick("OnEffectItemPicked");
    if (auto* const player = Named<Player>(name)) player->OnEffectItemPicked(effectName);
  });
  type.StaticMethod("OnSPBallPicked", [](std::string name) {
    WarnOutsideTick("OnSPBallPicked");
    if (auto* const player = Named<Player>(name)) player->OnSPBallPicked();
  });
  type.StaticMethod("RelivePlayer", [](int32_t id) {
    WarnOutsideTick("RelivePlayer");
    if (battle::Room::current) battle::Room::current->RelivePlayer(id);
  });
  type.StaticMethod("ReliveAllPlayers", [] {
    WarnOutsideTick("ReliveAllPlayers");
    if (battle::Room::current) battle::Room::current->ReliveAllPlayers();
  });
  // These two add their functions to the same builder. Without the calls, scripts would lack the
  // functions for HP, SP, tips and experience.
  DescribeHP(type);
  DescribeNews(type);
}

}  // namespace script_bridge
