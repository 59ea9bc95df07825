/*
 * Carries out the actions that give status effects to a fighter or take them away. Execute chooses
 * the names by mode: all in the list, one at random or, when giving, the name passed in the
 * arguments. AddBuff then adds the effect by its name alone, or with a level that GetLevel works
 * out. Random choices go through PickOne, and the number of draws matters, because later draws
 * depend on it.
 */
#include "battle/effects/BuffActions.h"

#include "battle/data/StatusEffectDataManager.h"
#include "core/UtilExRandom.h"

namespace battle {

namespace {

// Draws a random number even from a list of one.
template <class T>
const T& PickOne(const std::vector<T>& list) {
  // The list must not be empty, or the upper bound would be -1; the callers check this first.
  return list[static_cast<size_t>(UtilEx::RandomRange(0, static_cast<int32_t>(list.size()) - 1))];
}

}  // namespace

void AddBuffAction::BuffWithDamage::Describe(engine::TypeBuilder<BuffWithDamage>& type) {
  type.Fields<&BuffWithDamage::buffName, &BuffWithDamage::buffDamage>();
}

void AddBuffAction::Describe(engine::TypeBuilder<AddBuffAction>& type) {
  using Self = AddBuffAction;
  type.Base<LogicActionBase>()
      .Fields<&Self::mode, &Self::buffNames, &Self::enableBuffDamage, &Self::loadDataFromConfig,
              &Self::useAddBuffName, &Self::newBuffLevelFrom, &Self::newBufflevel>()
      .InertFields<&Self::buffInfos>();
}

void RemoveBuffAction::Describe(engine::TypeBuilder<RemoveBuffAction>& type) {
  type.Base<LogicActionBase>().Fields<&RemoveBuffAction::mode, &RemoveBuffAction::buffNames>();
}

// ---- Give

void AddBuffAction::Execute(FightableCharacter& character, const ActionArgs& args) {
  const bool one = mode == Mode::AddOneOfSpecifiedBuffs;
  if (enableBuffDamage) {
    // Status effects with damage are never added, since fighters take no damage from them. Draw the random
    // number all the same, so that later draws don't change.
    if (one && !buffInfos.empty()) PickOne(buffInfos);
    return;
  }
  // Copy the name: the buff may trigger this action again, with another name in `args`.
  if (useAddBuffName) return AddBuff(character, std::string(args.buffName));
  if (one && !buffNames.empty()) return AddBuff(character, PickOne(buffNames));
  // Reached in this mode only with an empty list: nothing is given and no random number is drawn.
  if (one) return;
  // An added effect may remove the fighter, after which `character` must not be used; the
  // reference notices this and the remaining names are passed over.
  const engine::Ref<FightableCharacter> target(&character);
  for (const std::string& name : buffNames) {
    if (target) AddBuff(character, name);
  }
}

void AddBuffAction::AddBuff(FightableCharacter& character, const std::string& buffName) {
  if (buffName.empty()) return;
  const std::string trigger = effectName();
  if (!loadDataFromConfig) {
    character.AddStatusEffect(buffName, ownerObject(), trigger);
    return;
  }
  character.AddBuff(buffName, GetLevel(character, buffName), LFloat::zero, BuffType::None,
                    useAddBuffName ? nullptr : ownerObject(), trigger, false);
}

// In the last case the level comes from another effect on the fighter, named by
// `specifiedLevelBuff` in the new buff's level 1 data. If the fighter has that effect at level 3,
// the buff gets level 3 too. Without data, a name or that effect, the level is 1.
int32_t AddBuffAction::GetLevel(const FightableCharacter& character, const std::string& buffName) const {
  if (newBuffLevelFrom == BuffLevelFrom::useNewBuffLevel) return newBufflevel;
  if (newBuffLevelFrom == BuffLevelFrom::useSelfLevelAsNewBuffLevel) {
    return effectData() ? effectData()->level : 1;
  }
  const StatusEffectData* const data = StatusEffectDataManager::GetStatusEffectData(buffName, 1);
  if (!data || data->specifiedLevelBuff.empty()) return 1;
  const CharacterEffect* const other = character.GetStatusEffect(data->specifiedLevelBuff);
  return other && other->effectData ? other->effectData->level : 1;
}

// ---- Take away

void RemoveBuffAction::Execute(FightableCharacter& character, const ActionArgs&) {
  if (mode == Mode::RemoveAllDebuffs) return character.RemoveAllDebuffs();
  if (mode == Mode::RemoveSpecifiedBuffs) {
    const engine::Ref<FightableCharacter> target(&character);
    for (const std::string& name : buffNames) {
      if (target) character.RemoveStatusEffect(name);
    }
    return;
  }
  // Chooses only among effects the fighter has now, so the action isn't spent on a missing one. A
  // name listed twice is also copied twice, which doubles its chance.
  std::vector<std::string> owned;
  std::ranges::copy_if(buffNames, std::back_inserter(owned),
                       [&](const std::string& name) { return character.ContainsStatusEffect(name); });
  if (owned.empty()) return;
  // A single candidate is removed without a draw, whereas PickOne would use up a random number.
  // Calling PickOne for it too would shift later random results.
  character.RemoveStatusEffect(owned.size() == 1 ? owned.front() : PickOne(owned));
}

}  // namespace battle
