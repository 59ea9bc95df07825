-- The start of the scripts: the program calls `GameMain.OnInitOK` when configuration and scripts are
-- loaded.
require "Json"
local BattleTables = require "BattleTables"

GameMain = {}

local resources = VTPackSystem.ResourceManager.Instance

-- Answers what the stage asks a server: which monsters it needs to load, and which one appears now.
local function AnswerStage()
  LuaFunctionHelper.PreloadRoomData = function()
    CharacterHelper.ReceiveRoomPreloadData({preloadMonsterInfos = {{monsterID = 1, count = 1}}})
  end
  LuaFunctionHelper.StrictlyMonitorNetRequest = function(_, handlerID)
    local wolf = {monsterID = 1, networkID = 1001, level = 1, faction = 2}
    CharacterHelper.ReceiveRoomCommand({handlerID = handlerID, commandType = 1, monsterData = {monsterInfos = {wolf}}})
  end
end

local function AddHero()
  SkillDataManager.InitPlayerSkillCache(1, {attackIDs = {{skillID = 1, level = 1, isAttack = true}}})
  CharacterHelper.CreateCharacter("Hero", function(hero)
    local info = {playerID = 1, name = "You", level = 1, faction = 1, maxHP = 100, attack = 20, moveSpeed = 50000}
    CharacterHelper.SetPlayerInfoByCharacter(hero, info, {isInTutorial = false, isMount = false})
    RoomStatic.PlacePlayer(RoomStatic.GetPlayer(1))
  end)
end

-- Without a window nobody can play, so the hero attacks by itself: each call presses the attack key or
-- releases it.
local isDown = false
local function Strike()
  isDown = not isDown
  local LFloat, LVector3 = Lockstep.Math.LFloat, Lockstep.Math.LVector3
  local forward = LVector3(LFloat(0), LFloat(0), LFloat(1))
  local state = isDown and BattleKeyState.KeyDown or BattleKeyState.KeyUp
  LockstepManager.Instance:AddInput(BattleKeyType.Attack, state, forward, LFloat(0), 0, nil)
end

-- Shows the result with a button that ends the program.
local function ShowResult(text)
  print(text)
  if not Launch.hasWindow then return Launch.Quit() end
  resources:LoadUI("Result", function(page)
    page.transform:SetParent(UIUtils.FindRootUI("GUI", false, false).transform, false)
    local button = page.transform:Find("Button").gameObject
    ScriptFramework.LuaHelper.GetComponent(button.transform:Find("Label").gameObject, "Engine.UI.Label").text = text
    Engine.UI.EventListener.Get(button).onClick = function() Launch.Quit() end
  end)
end

local function Play()
  resources:UnloadLauncherUI()
  AnswerStage()
  RoomStatic.SetSelfPlayerID(1)
  RoomStatic.InitRoom({battleConfig = "Field"})
  AddHero()
  local isLost = false
  MessengerLuaHelper.AddListener("OnPlayerDead", 1, function() RoomStatic.Fail() end)
  -- The stage can fail the match, too. The match goes on until a script ends it.
  MessengerLuaHelper.AddListener("OnStageFail", 0, function()
    isLost = true
    RoomStatic.Finish()
  end)
  MessengerLuaHelper.AddListener("OnStageComplete", 0, function() ShowResult(isLost and "You have lost" or "You have won") end)
  RoomStatic.Preload(function()
    RoomStatic.FirstLoadBegin(function()
      GameMainCamera.Instance.startFollow = true
      RoomStatic.Begin()
      -- The stage's nodes may wait for the first message. The program ignores touches until the second one.
      MessengerLuaHelper.Broadcast("LoadingCompleted")
      MessengerLuaHelper.Broadcast("OnBattleStart")
      if not Launch.hasWindow then TimeInfoManager.StartLTimer(3000, 3000, Strike) end
    end)
  end)
end

function GameMain.OnInitOK()
  BattleTables.Load(function(name, done) resources:LoadCSVFileInLua(name, done) end)
  resources:LoadScene("field", Play)
end

function GameMain.OnApplicationQuit() end
function GameMain.OnDestroy() end
