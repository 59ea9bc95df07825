-- What players of the sample hold, and what they can do with it. The numbers are those of the tables weapon, skill and
-- skillBasic.
local Weapons = {sword = 1, bow = 2}

local punch = 103
-- The skill with a button of its own comes first; the others come with weapons.
Weapons.skill = 201
local skills = {
  {skillID = Weapons.skill, level = 1}, {skillID = 101, level = 1}, {skillID = 102, level = 1}, {skillID = 202, level = 1},
}

function Weapons.Teach(playerID)
  SkillDataManager.InitPlayerSkillCache(playerID, {
    skillIDs = skills, attackIDs = {{skillID = punch, level = 1, isAttack = true}},
  })
end

local held = {} -- of each player in this match, by weapon

function Weapons.Forget() held = {} end
function Weapons.Holds(playerID, weapon) return held[playerID] and held[playerID][weapon] or false end
function Weapons.HoldsTwo(playerID) return Weapons.Holds(playerID, Weapons.sword) and Weapons.Holds(playerID, Weapons.bow) end

-- Its skills come with a weapon.
local function Practise(playerID, weapon)
  return function()
    for slot = 0, 1 do WeaponManager.InitWeaponSkills(playerID, slot) end
    held[playerID] = held[playerID] or {}
    held[playerID][weapon] = true
    MessengerLuaHelper.Broadcast("OnWeaponsHeld", playerID, Weapons.HoldsTwo(playerID))
  end
end

-- Without a network id it counts as the first of two, so that the next one doesn't take its place.
function Weapons.Give(playerID, weapon)
  WeaponManager.GetWeapon(playerID, weapon, -1, Practise(playerID, weapon))
end

function Weapons.Pick(playerID, weapon, networkID)
  WeaponManager.PickWeapon(playerID, weapon, networkID, Practise(playerID, weapon))
end

return Weapons
