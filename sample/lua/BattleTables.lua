-- Passes the tables in config/battle to the program. Below the column names, each table has a row that describes
-- the columns; it is skipped, like all rows with an empty first cell. A cell holds one value, so lists are texts
-- with ';' between the elements. The columns that are named below, after the functions, hold such lists; they are
-- split into Lua tables first.
local BattleTables = {monsterNames = {}}

local tables = {
  {"skillBasic", SkillDataManager.InitBasicData}, -- before "skill", which copies values from it
  {"skill", SkillDataManager.InitInitiativeData, "efficiencies"},
  {"attackEffect", SkillDataManager.InitAttackEffectItems},
  {"skillPassive", SkillDataManager.InitPassiveData},
  {"skillAI", SkillDataManager.InitAIData},

  {"statusEffect", StatusEffectDataManager.Init},
  {"statusEffectShow", StatusEffectDataManager.InitShow},
  {"stageRandomEffect", StatusEffectDataManager.InitStagerandomEffect},
  {"effectStateBuff", StatusEffectDataManager.InitEffectStateBuff, "affectPuppets", "affectProjectiles"},

  {"monsterBaseFX", MonsterDataManager.InitMonsterBaseFXConfigs}, -- before "monster", which refers to it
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
  {"weaponAmmo", WeaponDataManager.InitWeaponAmmoDataMap}, -- after "weapon", whose rows it completes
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

-- `load(name, done)` must load a configuration table and pass its rows to `done`, or nil if there is no such table.
-- Several calls must be answered in their order.
function BattleTables.Load(load)
  for _, entry in ipairs(tables) do
    local name, init = entry[1], entry[2]
    load("battle." .. name, function(rows)
      if not rows then return end
      for _, row in ipairs(rows) do
        for i = 3, #entry do
          local cell = row[entry[i]]
          if cell then row[entry[i]] = Split(cell) end
        end
        -- Skip a row if its number can't be read. The program logs that.
        local id = name == "monster" and tonumber(row.monsterID)
        if id then BattleTables.monsterNames[id] = row.name end
      end
      init(rows)
    end)
  end
end

return BattleTables
