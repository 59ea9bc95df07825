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

-- The weapons of each player in this match, such as held[playerID][weapon] = true. Those in `picked` may still be on
-- their way to the player.
local held, picked = {}, {}

local function Add(list, playerID, weapon)
  list[playerID] = list[playerID] or {}
  list[playerID][weapon] = true
end
local function Has(list, playerID, weapon) return list[playerID] and list[playerID][weapon] or false end

function Weapons.Reset() held, picked = {}, {} end
function Weapons.HoldsTwo(playerID) return Has(held, playerID, Weapons.sword) and Has(held, playerID, Weapons.bow) end

-- Returns whether the player has the weapon or has picked it up. A second one would replace the player's other weapon.
function Weapons.Gets(playerID, weapon) return Has(held, playerID, weapon) or Has(picked, playerID, weapon) end

-- Returns the function to call when the player has got the weapon. It activates the weapon's skills.
local function OnReceived(playerID, weapon)
  return function()
    for slot = 0, 1 do WeaponManager.InitWeaponSkills(playerID, slot) end
    Add(held, playerID, weapon)
    MessengerLuaHelper.Broadcast("OnWeaponsHeld", playerID, Weapons.HoldsTwo(playerID))
  end
end

-- The network id -1 puts the weapon into the first of the player's two slots, so that the next weapon goes into the
-- second one.
function Weapons.Give(playerID, weapon)
  WeaponManager.GetWeapon(playerID, weapon, -1, OnReceived(playerID, weapon))
end

function Weapons.Pick(playerID, weapon, networkID)
  Add(picked, playerID, weapon)
  WeaponManager.PickWeapon(playerID, weapon, networkID, OnReceived(playerID, weapon))
end

return Weapons
