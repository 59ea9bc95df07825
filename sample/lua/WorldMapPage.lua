-- The world map of the lobby. Players move it by its bars, tap a place to choose it, and may tap the wolf.
local Pages = require "Pages"

local WorldMapPage = {}

local scene, page, touched -- touched: the creature that the camera looks at

local function LeaveCreature()
  if not touched then return end
  MessengerLuaHelper.Broadcast("OnCancelCreatureClicked", tostring(touched))
  GameMainCamera.Instance:RecoverFreeMove(0.4)
  touched = nil
end

-- The sticks of a battle would lie before the places.
local function ShowControls(shown)
  local controls = UIUtils.FindUIObject("GUI", "Controls", false, false)
  if controls then controls:SetActive(shown) end
end

local function Place(name)
  return WorldMap.Instance:GetSceneObject("Maps/Valley/StageRoot/" .. name)
end

local function Listen(chosen)
  MessengerLuaHelper.AddListener("On3DColliderClicked", 1, function(_, name)
    if touched then return LeaveCreature() end
    local place = Place(name)
    if not place then return end
    WorldMap.Instance:ShowSelEffect(place.transform)
    if not WorldMap.Instance:SetCameraRootPos(place.transform, function() chosen(name) end) then chosen(name) end
  end, WorldMapPage)
  MessengerLuaHelper.AddListener("OnCreatureClicked", 1, function(_, creature)
    touched = creature
  end, WorldMapPage)
end

-- `chosen` gets the name of the battle whose place was tapped, once the camera is there; `opened` is called when the
-- map shows.
function WorldMapPage.Open(chosen, opened)
  local resources = VTPackSystem.ResourceManager.Instance
  scene = resources:LoadScene("valley", function()
    resources:LoadUI("ValleyPage", function(loaded)
      Pages.Close()
      page = loaded
      page.transform:SetParent(UIUtils.FindRootUI("GUI", false, false).transform, false)
      WorldMap.Instance:InitMap("Valley", page.transform:Find("Across"), page.transform:Find("Up"))
      WorldMap.Instance:SetCameraRootPos(Place("duel").transform)
      -- Taps on places and creatures go through this one.
      local rig = WorldMap.Instance.cameraRoot.gameObject
      local camera = ScriptFramework.LuaHelper.GetComponentInChildren(rig, "Engine.Camera")
      GameMainCamera.Instance:SetGameMainCamera(camera, nil)
      ShowControls(false)
      Listen(chosen)
      if opened then opened() end
    end)
  end)
end

function WorldMapPage.Close()
  if not page then return end
  MessengerLuaHelper.RemoveListenersByReceiver(WorldMapPage)
  touched = nil
  ShowControls(true)
  VTPackSystem.ResourceManager.Instance:Unload(page, true)
  VTPackSystem.ResourceManager.Instance:ClearScene(scene)
  page, scene = nil, nil
end

return WorldMapPage
