-- The weapons and skills of the sample's players. The numbers are ids of the tables weapon, skill and skillBasic.
local Weapons = {sword = 1, bow = 2}

local punch = 103
-- This skill has its own button and comes first in the list. The other skills come with weapons.
Weapons.skill = 201
local skills = {
  {skillID = Weapons.skill, level = 1}, {skillID = 101, level = 1}, {skillID = 102, level = 1}, {skillID = 202, level = 1},
}

function Weapons.InitSkills(playerID)
  SkillDataManager.InitPlayerSkillCache(playerID, {
    skillIDs = skills, attackIDs = {{skillID = punch, level = 1, isAttack = true}},
  })
end

-- The weapons of each player in this match, such as held[playerID][weapon] = true.
local held = {}
-- Weapons that were picked up from the ground, and by whom, by network id. Such a weapon may lie there until a fighter
-- comes near; after its first seconds, this fighter can pick it up instead.
local picked = {}

local function Holds(playerID, weapon) return held[playerID] and held[playerID][weapon] or false end

function Weapons.Reset() held, picked = {}, {} end
function Weapons.HoldsTwo(playerID) return Holds(playerID, Weapons.sword) and Holds(playerID, Weapons.bow) end

-- Returns whether the player has the weapon or will get it. A second one would replace the player's other weapon.
function Weapons.Gets(playerID, weapon)
  for _, pick in pairs(picked) do
    if pick.playerID == playerID and pick.weapon == weapon then return true end
  end
  return Holds(playerID, weapon)
end

-- Returns the function to call when the player has got the weapon. It activates the weapon's skills.
local function OnReceived(playerID, weapon)
  return function()
    for slot = 0, 1 do WeaponManager.InitWeaponSkills(playerID, slot) end
    held[playerID] = held[playerID] or {}
    held[playerID][weapon] = true
    MessengerLuaHelper.Broadcast("OnWeaponsHeld", playerID, Weapons.HoldsTwo(playerID))
  end
end

-- The network id -1 puts the weapon into the first of the player's two slots, so that the next weapon goes into the
-- second one.
function Weapons.Give(playerID, weapon)
  WeaponManager.GetWeapon(playerID, weapon, -1, OnReceived(playerID, weapon))
end

function Weapons.Pick(playerID, weapon, networkID)
  picked[networkID] = {playerID = playerID, weapon = weapon}
  WeaponManager.PickWeapon(playerID, weapon, networkID, OnReceived(playerID, weapon))
end

return Weapons
