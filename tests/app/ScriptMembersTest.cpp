// Calls functions and properties of the program from scripts, in the same way as real scripts do.
#include "app/GameStart.h"

#include <filesystem>
#include <thread>

#include "VTPackSystem/ResourceManager.h"
#include "VTPackSystem/Types.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/data/StatusEffectDataManager.h"
#include "battle/effects/StatusEffect.h"
#include "battle/stage/events/SceneEvents.h"
#include "battle/stage/shop/WeaponStore.h"
#include "engine/base/Files.h"
#include "engine/lua/ScriptLooper.h"
#include "engine/lua/ScriptRoutines.h"
#include "interface/hud/widgets/RollingMessage.h"
#include "launcher/GameManager.h"
#include "launcher/LauncherManager.h"
#include "launcher/identity/AppData.h"
#include "net/PomeloClientManager.h"
#include "tests/battle/RoomArena.h"
#include "tests/support/TestFolder.h"

namespace app {
namespace {

using engine::Value;
using Lockstep::Collision::V;

class ScriptMembers : public battle::RoomArena {
 protected:
  ScriptMembers() {
    ClearTables();
    app::RegisterTypes();
    VTPackSystem::OpenTypes(lua);
    Lua(R"(
      V, Q, L = Lockstep.Math.LVector3, Lockstep.Math.LQuaternion, Lockstep.Math.LFloat
      function near(a, b) return math.abs(a:ToFloat() - b) < 0.01 end
      function raises(f, ...) return not pcall(f, ...) end
      function filled(fill, size)
        local list, array = {}, Engine.Array()
        fill(list) fill(array)
        return #list == size and #array == size
      end)");
  }
  ~ScriptMembers() override { ClearTables(); }
  // Other tests fill them, too.
  static void ClearTables() {
    battle::MonsterDataManager::Clear();
    battle::StatusEffectDataManager::Clear();
    launcher::AppData::appDataInfo = {};
    launcher::AppData::gameChannel = nullptr;
  }
  Value Lua(const std::string& chunk) {
    const std::vector<Value> results = lua.DoString(chunk, "=test");
    return results.empty() ? Value() : results[0];
  }
  template <class T>
  T& Global(const char* name, T& value) {
    lua.Get("_G").As<engine::ScriptTable>()->Set(name, Value::Of(&value));
    return value;
  }
  template <class T>
  T& AddGlobal(const char* name) {
    return Global(name, world.CreateObject(name).AddComponent<T>());
  }
  // Each line is an expression that holds, or statements that end by one; lines further in go on with it.
  void Check(const std::string& cases) {
    const std::string begin = "\n    ";
    for (size_t at = cases.find(begin); at != cases.npos;) {
      size_t end = cases.find(begin, at + 1);
      while (end != cases.npos && cases[end + begin.size()] == ' ') end = cases.find(begin, end + 1);
      const std::string text = cases.substr(at, end - at);
      at = end;
      if (text.starts_with(begin + "--")) continue;
      try {
        EXPECT_TRUE(Lua(text.find("return") == text.npos ? "return " + text : text).IsTrue()) << text;
      } catch (const std::exception& error) {
        ADD_FAILURE() << text << "\n" << error.what();
      }
    }
  }
};

TEST_F(ScriptMembers, OfNumbersVectorsAndRotations) {
  Check(R"(
    L(1):Equals(L(1)) and not L(1):Equals(nil) and not L(1):Equals(1) and not L(1):Equals(V.one)
    V(1, 2, 3) == V.FromRaw(10000, 20000, 30000) and V(true, 1, 2, 3) == V.FromRaw(1, 2, 3)
    V(L(1), 0.5, 3).y == L.half
    V.half + V.half == V.one and V.back == -V.forward and V.down == -V.up and V.left == -V.right
    V(3, 4, 0).sqrMagnitude == L(25) and V(3, 4, 0):RawSqrMagnitude() == 2500000000
    V(-3, 4, 0).abs == V(3, 4, 0)
    local v = V(3, 4, 0) return v:Normalize(L(10)) == V(6, 8, 0) and v == V(6, 8, 0) and v:Normalize() ~=
      v + v
    local v = V(1, 2, 3) v:Scale(V(2, 2, 2)) return v == V(2, 4, 6) and V.Scale(v, V.zero) == V.zero
    V.Lerp(V.zero, V(2, 4, 6), L.half) == V(1, 2, 3)
    V.Dot(V(1, 2, 3), V.one) == L(6) and V.Cross(V.right, V.up) == V.forward
    V.Distance(V.zero, V(0, 3, 4)) == L(5)
    V.one:Equals(V.one) and not V.one:Equals(nil) and V.one:GetHashCode() ~= V.up:GetHashCode()
    tostring(V(1, 2, 3)) == '(1,2,3)' and V(1, 2, 3):ToString() == '(1,2,3)'
    local v = V(1, 2, 3) v[1] = L(7) return v[0] == L(1) and v.y == L(7) and raises(function() return v[3]
      end)
    L(2) * V.one == V.one * L(2) and V(1, 2, 3) * V(2, 2, 2) == V(2, 4, 6)
    Q.Euler(L(0), L(90), L(0)) == Q.Euler(V(0, 90, 0)) and math.abs(Q.Euler(V(0, 90,
      0)).eulerAngles.y:ToFloat() - 90) < 1
    local q = Q(0, 0, 0, 1) q.eulerAngles = V(0, 90, 0) return q == Q.Euler(V(0, 90, 0))
    near((Q.LookRotation(V.right) * V.forward).x, 1) and Q.LookRotation(V.right) ==
      Q.LookRotation(V.right, V.up)
    local q = Q.identity q:SetLookRotation(V.right) return q == Q.LookAt(V.zero, V.right)
    Q.Angle(Q.identity, Q.identity) == L.zero and Q.Dot(Q.identity, Q.identity) == L.one
    local angle, axis = Q.AngleAxis(L(90), V.up):ToAngleAxis() return math.abs(angle:ToFloat() - 90) < 1
      and near(axis.y, 1)
    local q = Q(1, 2, 3, 4) q:Set(L(0), L(0), L(0), L(2)) q:Normalize() return q == Q.Inverse(q)
    near(Q.Lerp(Q.identity, Q.identity, L.half).w, 1) and near(Q.LerpUnclamped(Q.identity, Q.identity,
      L(2)).w, 1)
    near(Q.Slerp(Q.identity, Q.identity, L(2)).w, 1) and near(Q.SlerpUnclamped(Q.identity, Q.identity,
      L.one).w, 1)
    Q.RotateTowards(Q.identity, Q.identity, L.one) == Q.identity
    Q.identity:Equals(Q.identity) and Q.identity:GetHashCode() ~= 0
    Q.identity[3] == L.one and #tostring(Q.identity) == 12 and Q.identity:ToString() == '(0, 0, 0, 1)'
    filled(function(list) UtilEx.GetListLFloat({5, 6}, list) end, 2))");
}

TEST_F(ScriptMembers, OfTheBattlesTables) {
  Global("ann", AddPlayer("Ann", V(0, 0, 0), 1));
  Lua(R"(
    SkillDataManager.InitBasicData({{skillID = 3, stateName = "Cut"}})
    SkillDataManager.InitInitiativeData({{skillID = 3, level = 1, efficiencies = {15000}}})
    SkillDataManager.InitAIData({{skillID = 3, distanceByStrategyLevels = "1~5"}})
    SkillDataManager.InitPassiveData({{skillID = 4, level = 1, statusEffects = "Poison~2"}})
    SkillDataManager.InitPlayerSkillCache(ann.playerID or 1, {attackIDs = {{skillID = 3, level = 1, isAttack = true}}})
    MonsterDataManager.InitMonsterBaseFXConfigs({{configID = "glow", bone = "Head"}})
    MonsterDataManager.InitMonsterData({{monsterID = 7, tag = "wolf", fxScale = "2", baseFXConfigs = "glow",
      buffTimeBonuses = "Stun~5000", buffImmuneID = 1}})
    MonsterDataManager.InitMonsterBuffImmune({{buffImmuneID = 1, buffs = "Frozen"}})
    MonsterDataManager.InitMonsterDataHP({{tag = "wolf", level1 = 5}})
    MonsterDataManager.InitMonsterSkillData({{monsterID = 7, stateName = "Bite", efficiencies = {15000},
      effectIDs = "1;2", tpDamages = "1", projectileTPDamages = "1", buffDamages = "1", attackBoxBuffInfo = "1~Stun",
      projectileBuffDamages = "1", projectileEfficiencies = "1", projectileEffectIDs = "1", statusEffects = "2~1~Stun",
      statusEffectBonusEffects = "Stun~1~2", statusEffectAgainstBonusEffects = "Stun~1~2"}})
    StatusEffectDataManager.Init({{name = "Stun", level = 1, attackEnh = 5000, extraBuffTimeBonus = "Poison~0.5"}})
    StatusEffectDataManager.InitEffectStateBuff({{requiredBuff = "Stun", affectPuppets = {5}, affectProjectiles = {"Ball"}}})
    wolf, bite = MonsterDataManager.GetMonsterData(7, 1), MonsterDataManager.GetMonsterSkillData(7, "Bite")
    stun, skill = StatusEffectDataManager.GetStatusEffectData("Stun", 1), SkillInitiativeData())");
  Check(R"(
    wolf.fxScale.x == 2 and wolf.baseFXs[0].bindType == 2 and wolf.buffTimeBonuses[0].buffName == 'Stun'
    wolf.immnueBuffs[0] == 'Frozen'
    bite.efficiencies[0] == L(1.5) and bite.effectIDs[1] == 2 and bite.tpDamages[0] == 1
    bite.projectileTPDamages[0] == 1 and bite.buffDamages[0] == 1 and bite.attackBoxBuffInfo.effectName ==
      'Stun'
    bite.projectileBuffDamages[0] == 1 and bite.projectileEfficiencies[0] == 1 and
      bite.projectileEffectIDs[0] == 1
    bite.statusEffects[0].startFrame == 2 and bite.statusEffectBonusEffects[0].bonusEffectID == 2
    bite.statusEffectAgainstBonusEffects[0].statusEffectName == 'Stun'
    stun.attackEnh == L.half and stun.extraBuffTimeBonus[0].buffName == 'Poison' and
      stun.assistData.buffType == 0
    for _, name in ipairs{'attackValueEnh', 'attackEnh', 'defenceValueEnh', 'defenceEnh',
      'attackSpeedEnh', 'damResistEnh', 'foodExpEnh', 'moveSpeedEnh', 'foodAutoPickRadiusEnh',
      'skillCDRecEnh', 'healCoefficientEnh', 'addHPCoefficientEnh', 'addXPCoefficientEnh',
      'recoverAmmoEnh'} do stun[name] = L.two assert(stun[name] == L.two) end return true
    stun.assistData.buffType = 2 return stun.assistData.buffType == 2
    filled(function(list) StatusEffectDataManager.GetEffectForStateDatasByPuppetID(5, list) end, 1)
    filled(function(list) StatusEffectDataManager.GetEffectForStateDatasByProjectileName('Ball', list)
      end, 1)
    SkillDataManager.GetSkillPassiveData(4, 1).statusEffects[0].effectName == 'Poison'
    SkillDataManager.GetSkillAIData(3).distanceByStrategyLevels[0].max == 5
    SkillDataManager.GetSkillID('Cut', ann) == 3 and SkillDataManager.GetSkillID('Cut', nil) == 0
    SkillDataManager.GetSkillBasicData('Cut', ann).skillID == 3 and SkillDataManager.GetSkillAIData('Cut',
      ann).skillID == 3
    SkillDataManager.GetSkillInitiativeData(3, 1, skill) and skill.efficiencies[0] == L(1.5) and
      skill.stateName == 'Cut'
    SkillDataManager.GetSkillInitiativeData(3, 1, ann, skill) and
      SkillDataManager.GetSkillInitiativeData(3, ann, skill)
    SkillDataManager.GetSkillInitiativeData('Cut', ann, skill) and not
      SkillDataManager.GetSkillInitiativeData(3, nil, skill)
    SkillDataManager.GetMonsterSkillData(3, skill) and not SkillDataManager.GetMonsterSkillData('Cut',
      ann, skill)
    SkillDataManager.GetAttackSkillData(1, ann, skill, true)
    not SkillDataManager.GetRunAttackSkillData(9, ann, skill, false)
    not SkillDataManager.GetEquippedSkillData(9, ann, skill, false)
    SkillDataManager.getDodgeSkillInfo = function() return {skillID = 3, level = 1} end return
      SkillDataManager.GetDodgeSkillData(1, ann, skill)
    SkillDataManager.GetPassiveSkills(ann).Length == 0 and
      SkillDataManager.GetMaxSPRequirementBySkillConfig(ann) == 0
    SkillDataManager.testBuffImmune = function(name) return name == 'Stun' end return
      SkillDataManager.TestBuffImmune('Stun', ann) and not SkillDataManager.TestBuffImmune('Slow', ann)
    SkillDataManager.getBuffTimeBonus = function() return 2500 end return
      SkillDataManager.GetBuffTimeBonus('Stun', ann) == L(0.25)
    SkillDataManager.getSkillMode = function() return {efficiencyBonus = 1} end
      SkillDataManager.GetSkillInitiativeData(3, 1, skill) SkillDataManager.CorrectSkillDataByMode(skill,
      ann) return skill.efficiencies[0] == L(3)
    local copy = SkillInitiativeData() SkillDataManager.CorrectSkillData(skill, copy) return copy.skillID
      == 3
    -- What lies inside of others is the thing itself.
    local before = SkillDataManager.SKILL_KEYS[0] SkillDataManager.SKILL_KEYS[0] = 1 local now =
      SkillDataManager.SKILL_KEYS[0] SkillDataManager.SKILL_KEYS[0] = before return now == 1
    info = MonsterSpawnInfo() info.bonusInfo.hpBonus = L.two return info.bonusInfo.hpBonus == L.two
    info.effects = {'a', 'b'} info.effects[1] = 'c' return info.effects[1] == 'c'
    info.rewardData.rewardItemInfos = {RewardItemInfo()} info.rewardData.rewardItemInfos[0].rewardID = 5
      return info.rewardData.rewardItemInfos[0].rewardID == 5
    info.foodSpawnInfos, info.weaponSpawnInfos = {FoodSpawnInfo()}, {WeaponSpawnInfo()} local food =
      FoodSpawnInfo() food.foodID = 4 info.foodSpawnInfos[0] = food info.foodSpawnInfos[0].foodID = 5
      return info.foodSpawnInfos[0].foodID == 4 and info.weaponSpawnInfos[0].weaponID == 0)");
}

TEST_F(ScriptMembers, OfARunningBattle) {
  Global("loop", AddLoop());
  battle::ArenaFighter& wolf = Global("wolf", AddFighter("Wolf", V(1, 0, 0), 2));
  Global("damage", *wolf.GetComponent<battle::Damage>());
  AddGlobal<battle::StatusEffect>("status");
  AddGlobal<battle::WeaponStoreNPCManager>("store");
  Lua("none = RoomStatic.GetFightableCharacters()");
  Open();
  Check(R"(
    loop.pingTime = 7 loop.lastestServerFrameID = 9 return loop.pingTime == 7 and
      loop.lastestServerFrameID == 9
    LockstepManager.Instance = loop return LockstepManager.Instance == loop
    -- Parameters reach scripts as they came.
    local list, part = JsonTableHelper.NewJsonArray(), JsonTableHelper.NewJsonObject() part.name,
      part.value = 'x', '5' JsonTableHelper.ArrayInsert(list, part) loop:RegisterInputNetEvent(7,
      function(params) got = params end) loop:InvokeInputNetEvent(7, list, 3) return got == list and
      got[0].value == '5' and got.x == '5'
    status.name = 'Stun' status.owner = wolf.gameObject status.maker = wolf.gameObject return status.name
      == 'Stun' and status.owner == wolf.gameObject and status.maker == wolf.gameObject and
      status.effectData == nil
    status.maxDuration, status.remainDuration, status.accumulatedTimes = L.two, L.one, 3 return
      status.maxDuration == L.two and status.remainDuration == L.one and status.accumulatedTimes == 3
    damage:OnResilienceDamage(0, nil) == false
    store == WeaponStoreNPCManager.instance and store:GetWeaponStoreNPC(1) == nil
    for _, name in ipairs{'GetWeaponslots', 'HideOtherWeaponSlot', 'ShowSelfBuyWeapon',
      'RefreshSelfBuyWeapon', 'RevertCoinNum', 'ShowAllWeaponSlot'} do assert(store[name], name) end
      return true
    RoomStatic.MonsterDropFood({}) RoomStatic.MonsterDropFood(wolf, {}, V.zero) return true
    filled(function(list) RoomStatic.FindSceneObjects({'BattleConfigs', 'nobody'}, list, true) end, 1)
    -- The lists of the room are the live ones, and the same whenever they are asked for.
    none == RoomStatic.GetFightableCharacters() and none.Length == 1 and none[0] == wolf
    RoomStatic.RemoveCharacter(wolf) local gone = none.Length == 0 RoomStatic.AddCharacter(wolf) return
      gone and none.Length == 1 and raises(function() none[0] = nil end)
    RoomStatic.GetRealPlayers() == RoomStatic.GetRealPlayers() and RoomStatic.GetGrasses() ==
      RoomStatic.GetGrasses()
    RoomStatic.GetFoods(0) == RoomStatic.GetFoods(0) and RoomStatic.GetFoods(1).Length == 0
    -- Who has gone or was never there doesn't count.
    UtilEx.FindCharacter({false and wolf or nil, wolf}, V.zero, nil, 0) == wolf
    local list = Engine.Array() UtilEx.GetListLFloat({1, 2}, list) list[0], list[1] = nil, wolf return
      UtilEx.FindCharacter(list, V.zero, nil, 0) == wolf and UtilEx.FindState(Engine.Array(), 'x') ==
      nil)");
}

TEST_F(ScriptMembers, OfResourcesNetworkAndStart) {
  const engine::LogCapture quiet;
  AddGlobal<VTPackSystem::ResourceManager>("resources");
  AddGlobal<launcher::LauncherManager>("launcher");
  AddGlobal<net::PomeloClientManager>("network");
  Global("game", world.CreateBlank("game").AddComponent<Vantorel::GameManager>());
  auto& handler = AddGlobal<battle::EventHandlerHandlerEx>("handler");
  AddGlobal<interface::RollingMessage>("message");
  Check(R"(
    ResourceType.Effect == VTPackSystem.ResourceType.Effect and VersionCheckResult ==
      VTPackSystem.VersionCheckResult
    VersionFileInfo == VTPackSystem.VersionFileInfo and WebRequestFile == VTPackSystem.WebRequestFile
    local file = WebRequestFile('nowhere') file:Reset() return file.Current == nil
    HttpHelper.RequestUrl('file:///nowhere', 1).Result == nil
    WebRequestFile.WebRequestGet('file:///nowhere').Result == nil
    AppData.FileName = 'x' local name = AppData.FileName AppData.FileName = 'app.dat' return name == 'x'
    AppData.appDataInfo.buildChannel == nil and AppData.appDataInfo.channelID == nil
    AppData.appDataInfo.orientation == nil and AppData.appDataInfo.defaultLang == nil
    AppData.appDataInfo.defaultLang = 'en' local info = AppData.appDataInfo AppData.appDataInfo =
      AppDataInfo() return info.defaultLang == nil and AppData.gameChannel == nil
    AppData.gameChannel = nil return true
    GameConfig.gameVersion = GameConfig.GameVersionConfig() GameConfig.gameVersion.main = '2' return
      GameConfig.gameVersion.main == '2'
    local row = JsonTableHelper.NewJsonObject() row.main, row.full = '1.1', '1.1.1'
      GameConfig.gameVersion:ReadConfig(row) return GameConfig.gameVersion.full == '1.1.1'
    local R = VTPackSystem.ResourceUpdaterHelper R.extractProc[0] = 5 R.extractProgress = {6}
      R.updateZipFileLen = 7 return R.extractProc[0] == 5 and R.extractProgress[0] == 6 and
      R.updateZipFileLen == 7
    filled(function(list) VTPackSystem.ResourceUpdaterHelper.AnalyzeVersionFileList(list, {},
      {VersionFileInfo('a/b', 'b', 1, 'x')}) end, 1)
    launcher.Init ~= nil
    game:OnEventExecute(handler) game:OnEventExecute('name') return true
    message:SetAlpha(0.5) return true
    LogManager.Instance.EnableDebugLog and LogManager.Instance.SetFilterLogType and
      LogManager.Instance.EnableReporter and true
    local array = JsonTableHelper.NewJsonArray() JsonTableHelper.ArrayInsert(array, 1) return
      tostring(JsonTableHelper.ArrayMap(array, function() return {a = {1, 2}} end)) == '[{"a":[1,2]}]'
    local object = JsonTableHelper.NewJsonObject() object.x = 1 return
      tostring(JsonTableHelper.ObjectMap(object, function(l) return {l[0]} end)) == '[["x"]]'
    local loop = {} loop.loop = loop local array = JsonTableHelper.NewJsonArray() return
      raises(JsonTableHelper.ArrayInsert, array, loop)
    DataTrackHelper.SMWithJsonArgs('event', JsonTableHelper.NewJsonObject()) return true)");

  // A listener leaves as it came, and no text is nil.
  Lua(R"(
    heard = ""
    function note(state, text) heard = heard .. tostring(text) .. " " end
    launcher.onUpdateState = launcher.onUpdateState + note
    launcher:SetUpdateState(0)
    launcher:SetUpdateState(0, "text")
    launcher.onUpdateState = launcher.onUpdateState - note
    launcher:SetUpdateState(0, "more"))");
  EXPECT_EQ(Lua("return heard").ToText(), "nil text ");

  world.DestroyNow(handler.GetSceneObject());
  Lua("game:OnEventExecute(handler)");
}

TEST_F(ScriptMembers, OfRequestsThatRoutinesAwait) {
  AddGlobal<VTPackSystem::ResourceManager>("resources");
  AddGlobal<net::PomeloClientManager>("network");
  const std::string url = "file://" + std::filesystem::absolute("README.md").string();
  for (const char* const call : {"HttpHelper.RequestUrl('{0}', 5)", "WebRequestFile.WebRequestGet('{0}')"}) {
    Lua("request = " + engine::Format(call, url));
    // What a routine asks each frame while it waits.
    const auto hasEnded = lua.Get("request").As<engine::ScriptFunction>();
    for (int i = 0; i < 1000 && !hasEnded.CallOne({}).IsTrue(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      world.Frame(0.01);
    }
    EXPECT_TRUE(Lua("return request.Result and #request.Result.text > 100").IsTrue()) << call;
  }
}

TEST_F(ScriptMembers, OfFilesThatRoutinesAwait) {
  const engine::LogCapture quiet;
  AddGlobal<VTPackSystem::ResourceManager>("resources");
  engine::HostScriptRoutines(world.CreateObject("host").AddComponent<engine::ScriptLooper>());
  const TestFolder folder;
  engine::WriteFile(folder.path / "empty", "");
  const std::pair<const char*, const char*> cases[] = {{"empty", "ok, '' true"},
                                                       {"missing", "failed, nil false"}};
  for (const auto& [name, expected] : cases) {
    Lua(engine::Format("path, loaded, awaited = '{0}'", (folder.path / name).string()));
    Lua(R"(
      WebRequestFile(path):LoadFile(function(error, content)
        loaded = (error and 'failed, ' or 'ok, ') .. (content and "'" .. content .. "'" or 'nil')
      end)
      Engine.Routine.Start(function()
        local file = WebRequestFile(path)
        coroutine.yield(file)
        awaited = tostring(file.exist)
      end))");
    for (int i = 0; i < 1000 && !Lua("return loaded and awaited").IsTrue(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      world.Frame(0.01);
    }
    EXPECT_EQ(Lua("return tostring(loaded) .. ' ' .. tostring(awaited)").ToText(), expected);
  }
}

TEST_F(ScriptMembers, OfLoadedBundles) {
  const engine::LogCapture quiet;
  AddGlobal<VTPackSystem::ResourceManager>("resources");
  AddGlobal<net::PomeloClientManager>("network");
  Global("wolf", AddFighter("Wolf", V(1, 0, 0), 2));
  Lua("bundle, map = resources:LoadEffect('nothing', nil), resources:LoadScene('nowhere', nil)");
  Check(R"(
    bundle.dependencies.Length == 0 and bundle.loadingDepCount == 0 and map.isSceneAssets == false
    bundle.refABFile == nil and bundle.parentABFiles.Length == 0 and (bundle.abRequest == nil or
      bundle.abRequest.isDone ~= nil)
    bundle.onBundleLoaded, bundle.onUnloaded = print, print return bundle.onBundleLoaded == print and
      bundle.onUnloaded == print
    bundle.mainObject = wolf.gameObject return bundle.mainObject == wolf.gameObject
    bundle.type = ResourceType.UI map.scene = nil return bundle.type == ResourceType.UI and map.scene == nil
    local client = PomeloNet.PomeloClient('127.0.0.1', 1, PomeloNet.NetworkProtocol.Tcp, nil, 5)
      client.debugName, client.conv = 'x', 6 client:Dispose() return client.debugName == 'x' and
      client.conv == 6
    PomeloClientManager.conv = 4294967295 return PomeloClientManager.conv == -1
    PomeloClientManager.conv = -2147483648 return PomeloClientManager.conv == -2147483648
    raises(function() PomeloClientManager.conv = 4294967296 end)
    raises(function() PomeloClientManager.conv = -2147483649 end))");
  net::PomeloClientManager::conv = 0;
}

}  // namespace
}  // namespace app
