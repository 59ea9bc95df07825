-- The world map of the lobby. Players scroll it with its two bars and tap a place to choose a battle. A tap on the
-- wolf moves the camera to it.
local BackKey = require "BackKey"
local Pages = require "Pages"

local WorldMapPage = {}

local scene, page, touched -- the creature that the camera looks at

-- While the camera looks at the wolf, "Away" covers everything else. A tap on it moves the camera back.
local function ShowAway(shown)
  page.transform:Find("Away").gameObject:SetActive(shown)
  page.transform:Find("Hint").gameObject:SetActive(not shown)
end

local function LeaveCreature()
  ShowAway(false)
  MessengerLuaHelper.Broadcast("OnCancelCreatureClicked", tostring(touched))
  GameMainCamera.Instance:RecoverFreeMove(0.4)
end

local function Place(name)
  return WorldMap.Instance:GetSceneObject("Maps/Valley/StageRoot/" .. name)
end

local function Listen(chosen)
  MessengerLuaHelper.AddListener("On3DColliderClicked", 1, function(_, name)
    local place = Place(name)
    if not place then return end
    WorldMap.Instance:ShowSelEffect(place.transform)
    if not WorldMap.Instance:SetCameraRootPos(place.transform, function() chosen(name) end) then chosen(name) end
  end, WorldMapPage)
  MessengerLuaHelper.AddListener("OnCreatureClicked", 1, function(_, creature)
    touched = creature
    ShowAway(true)
  end, WorldMapPage)
  local away = page.transform:Find("Away").gameObject
  Pages.OnClick(away, LeaveCreature)
  BackKey.Set(function()
    if away.activeSelf then LeaveCreature() else chosen(nil) end
  end)
end

-- `chosen` gets the name of the battle whose place was tapped, when the camera has reached the place, or nil if the
-- player goes back. `opened` is called when the map is visible.
function WorldMapPage.Open(chosen, opened)
  local resources = VTPackSystem.ResourceManager.Instance
  scene = resources:LoadScene("valley", function()
    resources:LoadUI("ValleyPage", function(loaded)
      Pages.Close()
      page = loaded
      page.transform:SetParent(UIUtils.FindRootUI("GUI", false, false).transform, false)
      WorldMap.Instance:InitMap("Valley", page.transform:Find("Across"), page.transform:Find("Up"))
      WorldMap.Instance:SetCameraRootPos(Place("duel").transform)
      -- The program finds touched places and creatures with this camera.
      local rig = WorldMap.Instance.cameraRoot.gameObject
      local camera = ScriptFramework.LuaHelper.GetComponentInChildren(rig, "Engine.Camera")
      GameMainCamera.Instance:SetGameMainCamera(camera, nil)
      Listen(chosen)
      if opened then opened() end
    end)
  end)
end

function WorldMapPage.Close()
  if not page then return end
  MessengerLuaHelper.RemoveListenersByReceiver(WorldMapPage)
  VTPackSystem.ResourceManager.Instance:Unload(page, true)
  VTPackSystem.ResourceManager.Instance:ClearScene(scene)
  page, scene = nil, nil
end

return WorldMapPage
