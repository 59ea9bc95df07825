-- Hands the tables in config/battle to the program. Each begins with a row that says what its columns mean: rows
-- with an empty first cell don't count. A cell holds one value, so lists are texts with ';' between the elements;
-- the columns named here are split into tables first.
local BattleTables = {monsterNames = {}}

local tables = {
  {"skillBasic", SkillDataManager.InitBasicData}, -- the skills take part of their values from here
  {"skill", SkillDataManager.InitInitiativeData, "efficiencies"},
  {"attackEffect", SkillDataManager.InitAttackEffectItems},
  {"skillPassive", SkillDataManager.InitPassiveData},
  {"skillAI", SkillDataManager.InitAIData},

  {"statusEffect", StatusEffectDataManager.Init},
  {"statusEffectShow", StatusEffectDataManager.InitShow},
  {"stageRandomEffect", StatusEffectDataManager.InitStagerandomEffect},
  {"effectStateBuff", StatusEffectDataManager.InitEffectStateBuff, "affectPuppets", "affectProjectiles"},

  {"monsterBaseFX", MonsterDataManager.InitMonsterBaseFXConfigs}, -- the monsters look for theirs here
  {"monster", MonsterDataManager.InitMonsterData},
  {"monsterArmor", MonsterDataManager.InitMonsterDataArmor},
  {"monsterHP", MonsterDataManager.InitMonsterDataHP},
  {"monsterAttack", MonsterDataManager.InitMonsterDataAttack},
  {"monsterDefence", MonsterDataManager.InitMonsterDataDefence},
  {"monsterCrit", MonsterDataManager.InitMonsterDatCrit},
  {"monsterCritResist", MonsterDataManager.InitMonsterDatCritResist},
  {"monsterBuffImmune", MonsterDataManager.InitMonsterBuffImmune},
  {"monsterHeroCorrection", MonsterDataManager.InitMonsterHeroCorrectData},
  {"monsterSkill", MonsterDataManager.InitMonsterSkillData, "efficiencies"},

  {"weapon", WeaponDataManager.InitWeaponDataMap, "attackIDs"},
  {"weaponAmmo", WeaponDataManager.InitWeaponAmmoDataMap}, -- completes the weapons
  {"food", FoodDataManager.InitFoodDataMap, "effectIDs"},
  {"scroll", ScrollDataManager.InitScrollDataMap},
  {"puppet", PuppetDataManager.Init},
  {"npc", NpcDataManager.InitNpcData},
  {"item", ItemDataManager.Init},
  {"property", PropertyDataManager.InitPropertyData},
  {"guideBoard", GuideBoardDataManager.Init},
}

local function Split(cell)
  local list = {}
  for element in string.gmatch(tostring(cell), "[^;]+") do
    list[#list + 1] = tonumber(element) or element
  end
  return list
end

-- `load(name, done)` hands the rows of a configuration table to `done`, in the order of the calls. A game needs only
-- the tables that it uses.
function BattleTables.Load(load)
  for _, entry in ipairs(tables) do
    local name, init = entry[1], entry[2]
    load("battle." .. name, function(rows)
      if not rows then return end
      for _, row in ipairs(rows) do
        for i = 3, #entry do row[entry[i]] = Split(row[entry[i]]) end
        -- The program tells of rows whose number can't be read.
        local id = name == "monster" and tonumber(row.monsterID)
        if id then BattleTables.monsterNames[id] = row.name end
      end
      init(rows)
    end)
  end
end

return BattleTables
