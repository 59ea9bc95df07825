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

-- Its skills come with a weapon.
local function Practise(playerID)
  return function()
    for slot = 0, 1 do WeaponManager.InitWeaponSkills(playerID, slot) end
  end
end

function Weapons.Give(playerID, weapon, slot)
  WeaponManager.EquipWeapon(playerID, weapon, slot, Practise(playerID))
end

function Weapons.Pick(playerID, weapon, networkID)
  WeaponManager.PickWeapon(playerID, weapon, networkID, Practise(playerID))
end

return Weapons
