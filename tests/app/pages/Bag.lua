local UI = UILuaHelper
local GetComponent = ScriptFramework.LuaHelper.GetComponent
local page = UIUtils.FindUIObject("GUI", "Bag", false, true).transform
local shown = 12

local function At(path, class) return GetComponent(page:Find(path).gameObject, class) end
local function NameOf(part) return GetComponent(part:Find("Name").gameObject, "Engine.UI.Label") end
local function OnClick(object, call) Engine.UI.EventListener.Get(object).onClick = UI.VoidDelegate(call) end

-- The template stays out of the list.
local template = page:Find("List/Rows/Row")
for i = 1, shown do UIHelper.Clone(template).gameObject.name = "Row" .. i end
template.gameObject:SetActive(false)

local list = At("List/Rows", "UIWrapContentPlus")
list.onInitializeItem = function(item, _, index)
  local name = "Item " .. index
  NameOf(item.transform).text = name
  GetComponent(item, "UICustomDragDropItem"):SetItemData(name)
  OnClick(item, function() clicked = name end)
end

for i = 1, 3 do
  local slot = UIHelper.Clone(page:Find("Slot"))
  slot.gameObject.name = "Slot" .. i
  slot.localPosition = Engine.Vector3(i % 2 == 1 and 330 or 130, i < 2 and 130 or 30, 0)
end
for _, name in ipairs {"Slot", "Slot1", "Slot2", "Slot3"} do
  local slot = page:Find(name)
  local item = GetComponent(slot.gameObject, "UICustomDragDropItem")
  item.onItemDataUpdated = function(data) NameOf(slot).text = data end
  OnClick(slot.gameObject, function()
    At("Popup/Box/Question", "Engine.UI.Label").text = "Throw away " .. item.itemData .. "?"
    page:Find("Popup").gameObject:SetActive(true)
  end)
end
OnClick(page:Find("Popup/Box").gameObject, function() page:Find("Popup").gameObject:SetActive(false) end)

UI.OnInputSubmit(page:Find("Field"), function()
  list:FocusByRealIndex(tonumber(At("Field", "Engine.UI.InputField").value))
end)
