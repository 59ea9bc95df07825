-- Skills, monsters and status effects as tables give them. The test sets `ann`, a player.

SkillDataManager.InitBasicData({{skillID = 3, stateName = "Cut"}})
SkillDataManager.InitInitiativeData({{skillID = 3, level = 1, efficiencies = {15000}}})
SkillDataManager.InitAIData({{skillID = 3, distanceByStrategyLevels = "1~5"}})
SkillDataManager.InitPassiveData({{skillID = 4, level = 1, statusEffects = "Poison~2"}})
SkillDataManager.InitPlayerSkillCache(ann.playerID or 1, {
  attackIDs = {{skillID = 3, level = 1, isAttack = true}}
})
MonsterDataManager.InitMonsterBaseFXConfigs({{configID = "glow", bone = "Head"}})
MonsterDataManager.InitMonsterData({{monsterID = 7, tag = "wolf", fxScale = "2", baseFXConfigs = "glow",
  buffTimeBonuses = "Stun~5000", buffImmuneID = 1}})
MonsterDataManager.InitMonsterBuffImmune({{buffImmuneID = 1, buffs = "Frozen"}})
MonsterDataManager.InitMonsterDataHP({{tag = "wolf", level1 = 5}})
MonsterDataManager.InitMonsterSkillData({{monsterID = 7, stateName = "Bite", efficiencies = {15000},
  effectIDs = "1;2", tpDamages = "1", projectileTPDamages = "1", buffDamages = "1",
  attackBoxBuffInfo = "1~Stun", projectileBuffDamages = "1", projectileEfficiencies = "1",
  projectileEffectIDs = "1", statusEffects = "2~1~Stun",
  statusEffectBonusEffects = "Stun~1~2", statusEffectAgainstBonusEffects = "Stun~1~2"}})
StatusEffectDataManager.Init({{name = "Stun", level = 1, attackEnh = 5000, extraBuffTimeBonus = "Poison~0.5"}})
StatusEffectDataManager.InitEffectStateBuff({{requiredBuff = "Stun",
  affectPuppets = {5}, affectProjectiles = {"Ball"}}})
wolf, bite = MonsterDataManager.GetMonsterData(7, 1), MonsterDataManager.GetMonsterSkillData(7, "Bite")
stun, skill = StatusEffectDataManager.GetStatusEffectData("Stun", 1), SkillInitiativeData()

assert(wolf.fxScale.x == 2)
assert(wolf.baseFXs[0].bindType == 2)
assert(wolf.buffTimeBonuses[0].buffName == 'Stun')
assert(wolf.immnueBuffs[0] == 'Frozen')
assert(bite.efficiencies[0] == L(1.5))
assert(bite.effectIDs[1] == 2)
assert(bite.tpDamages[0] == 1)
assert(bite.projectileTPDamages[0] == 1)
assert(bite.buffDamages[0] == 1)
assert(bite.attackBoxBuffInfo.effectName == 'Stun')
assert(bite.projectileBuffDamages[0] == 1)
assert(bite.projectileEfficiencies[0] == 1)
assert(bite.projectileEffectIDs[0] == 1)
assert(bite.statusEffects[0].startFrame == 2)
assert(bite.statusEffectBonusEffects[0].bonusEffectID == 2)
assert(bite.statusEffectAgainstBonusEffects[0].statusEffectName == 'Stun')
assert(stun.attackEnh == L.half)
assert(stun.extraBuffTimeBonus[0].buffName == 'Poison')
assert(stun.assistData.buffType == 0)
for _, name in ipairs{
  'attackValueEnh', 'attackEnh', 'defenceValueEnh', 'defenceEnh', 'attackSpeedEnh', 'damResistEnh',
  'foodExpEnh', 'moveSpeedEnh', 'foodAutoPickRadiusEnh', 'skillCDRecEnh', 'healCoefficientEnh',
  'addHPCoefficientEnh', 'addXPCoefficientEnh', 'recoverAmmoEnh'
} do
  stun[name] = L.two
  assert(stun[name] == L.two)
end
stun.assistData.buffType = 2
assert(stun.assistData.buffType == 2)
assert(filled(function(list) StatusEffectDataManager.GetEffectForStateDatasByPuppetID(5, list) end, 1))
assert(filled(function(list)
  StatusEffectDataManager.GetEffectForStateDatasByProjectileName('Ball', list)
end, 1))
assert(SkillDataManager.GetSkillPassiveData(4, 1).statusEffects[0].effectName == 'Poison')
assert(SkillDataManager.GetSkillAIData(3).distanceByStrategyLevels[0].max == 5)
assert(SkillDataManager.GetSkillID('Cut', ann) == 3)
assert(SkillDataManager.GetSkillID('Cut', nil) == 0)
assert(SkillDataManager.GetSkillBasicData('Cut', ann).skillID == 3)
assert(SkillDataManager.GetSkillAIData('Cut', ann).skillID == 3)
assert(SkillDataManager.GetSkillInitiativeData(3, 1, skill))
assert(skill.efficiencies[0] == L(1.5))
assert(skill.stateName == 'Cut')
assert(SkillDataManager.GetSkillInitiativeData(3, 1, ann, skill))
assert(SkillDataManager.GetSkillInitiativeData(3, ann, skill))
assert(SkillDataManager.GetSkillInitiativeData('Cut', ann, skill))
assert(not SkillDataManager.GetSkillInitiativeData(3, nil, skill))
assert(SkillDataManager.GetMonsterSkillData(3, skill))
assert(not SkillDataManager.GetMonsterSkillData('Cut', ann, skill))
assert(SkillDataManager.GetAttackSkillData(1, ann, skill, true))
assert(not SkillDataManager.GetRunAttackSkillData(9, ann, skill, false))
assert(not SkillDataManager.GetEquippedSkillData(9, ann, skill, false))
SkillDataManager.getDodgeSkillInfo = function() return {skillID = 3, level = 1} end
assert(SkillDataManager.GetDodgeSkillData(1, ann, skill))
assert(SkillDataManager.GetPassiveSkills(ann).Length == 0)
assert(SkillDataManager.GetMaxSPRequirementBySkillConfig(ann) == 0)
SkillDataManager.testBuffImmune = function(name) return name == 'Stun' end
assert(SkillDataManager.TestBuffImmune('Stun', ann))
assert(not SkillDataManager.TestBuffImmune('Slow', ann))
SkillDataManager.getBuffTimeBonus = function() return 2500 end
assert(SkillDataManager.GetBuffTimeBonus('Stun', ann) == L(0.25))
SkillDataManager.getSkillMode = function() return {efficiencyBonus = 1} end
SkillDataManager.GetSkillInitiativeData(3, 1, skill)
SkillDataManager.CorrectSkillDataByMode(skill, ann)
assert(skill.efficiencies[0] == L(3))
do
  local copy = SkillInitiativeData()
  SkillDataManager.CorrectSkillData(skill, copy)
  assert(copy.skillID == 3)
end

-- What lies inside of others is the thing itself.
do
  local before = SkillDataManager.SKILL_KEYS[0]
  SkillDataManager.SKILL_KEYS[0] = 1
  local now = SkillDataManager.SKILL_KEYS[0]
  SkillDataManager.SKILL_KEYS[0] = before
  assert(now == 1)
end
info = MonsterSpawnInfo()
info.bonusInfo.hpBonus = L.two
assert(info.bonusInfo.hpBonus == L.two)
info.effects = {'a', 'b'}
info.effects[1] = 'c'
assert(info.effects[1] == 'c')
info.rewardData.rewardItemInfos = {RewardItemInfo()}
info.rewardData.rewardItemInfos[0].rewardID = 5
assert(info.rewardData.rewardItemInfos[0].rewardID == 5)
do
  info.foodSpawnInfos, info.weaponSpawnInfos = {FoodSpawnInfo()}, {WeaponSpawnInfo()}
  local food = FoodSpawnInfo()
  food.foodID = 4
  info.foodSpawnInfos[0] = food
  info.foodSpawnInfos[0].foodID = 5
  assert(info.foodSpawnInfos[0].foodID == 4)
  assert(info.weaponSpawnInfos[0].weaponID == 0)
end
