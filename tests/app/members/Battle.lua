-- A running battle. The test sets `loop`, `wolf`, `damage`, `status`, `store`, and `none`: the list of
-- fighters, taken while it was empty.

loop.pingTime = 7
loop.lastestServerFrameID = 9
assert(loop.pingTime == 7)
assert(loop.lastestServerFrameID == 9)
LockstepManager.Instance = loop
assert(LockstepManager.Instance == loop)

-- Parameters reach scripts as they came.
do
  local list, part = JsonTableHelper.NewJsonArray(), JsonTableHelper.NewJsonObject()
  part.name, part.value = 'x', '5'
  JsonTableHelper.ArrayInsert(list, part)
  loop:RegisterInputNetEvent(7, function(params) got = params end)
  loop:InvokeInputNetEvent(7, list, 3)
  assert(got == list)
  assert(got[0].value == '5')
  assert(got.x == '5')
end
status.name = 'Stun'
status.owner = wolf.gameObject
status.maker = wolf.gameObject
assert(status.name == 'Stun')
assert(status.owner == wolf.gameObject)
assert(status.maker == wolf.gameObject)
assert(status.effectData == nil)
status.maxDuration, status.remainDuration, status.accumulatedTimes = L.two, L.one, 3
assert(status.maxDuration == L.two)
assert(status.remainDuration == L.one)
assert(status.accumulatedTimes == 3)
assert(damage:OnResilienceDamage(0, nil) == false)
assert(store == WeaponStoreNPCManager.instance)
assert(store:GetWeaponStoreNPC(1) == nil)
for _, name in ipairs{
  'GetWeaponslots', 'HideOtherWeaponSlot', 'ShowSelfBuyWeapon', 'RefreshSelfBuyWeapon',
  'RevertCoinNum', 'ShowAllWeaponSlot'
} do
  assert(store[name], name)
end
RoomStatic.MonsterDropFood({})
RoomStatic.MonsterDropFood(wolf, {}, V.zero)
assert(filled(function(list) RoomStatic.FindSceneObjects({'BattleConfigs', 'nobody'}, list, true) end, 1))

-- The lists of the room are the live ones, and the same whenever they are asked for.
assert(none == RoomStatic.GetFightableCharacters())
assert(none.Length == 1)
assert(none[0] == wolf)
do
  RoomStatic.RemoveCharacter(wolf)
  local gone = none.Length == 0
  RoomStatic.AddCharacter(wolf)
  assert(gone)
  assert(none.Length == 1)
  assert(raises(function() none[0] = nil end))
end
assert(RoomStatic.GetRealPlayers() == RoomStatic.GetRealPlayers())
assert(RoomStatic.GetGrasses() == RoomStatic.GetGrasses())
assert(RoomStatic.GetFoods(0) == RoomStatic.GetFoods(0))
assert(RoomStatic.GetFoods(1).Length == 0)

-- Who has gone or was never there doesn't count.
assert(UtilEx.FindCharacter({false and wolf or nil, wolf}, V.zero, nil, 0) == wolf)
do
  local list = Engine.Array()
  UtilEx.GetListLFloat({1, 2}, list)
  list[0], list[1] = nil, wolf
  assert(UtilEx.FindCharacter(list, V.zero, nil, 0) == wolf)
  assert(UtilEx.FindState(Engine.Array(), 'x') == nil)
end
