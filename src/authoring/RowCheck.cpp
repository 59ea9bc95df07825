/*
 * Warns of rows that have less effect in battle than they seem to have. `CheckRows` runs the
 * checks one after the other, and they share only the content and the tables. Most of them list a
 * table's rows with `ListRows` and read cells by column name through `Row`; some join these with
 * components in templates and scenes. The tables must have been read before. Findings are passed
 * on as warnings, never as errors.
 */
#include "authoring/RowCheck.h"

#include <algorithm>
#include <map>
#include <set>

#include "authoring/NameCheck.h"
#include "battle/actors/Monster.h"
#include "battle/combat/AttackStateEx.h"
#include "battle/combat/projectiles/ProjectileState.h"
#include "battle/data/SkillInitiativeData.h"
#include "battle/data/StatusEffectDataManager.h"
#include "battle/effects/AddOnLogics.h"
#include "battle/effects/BuffActions.h"
#include "battle/effects/ShotLogics.h"
#include "battle/effects/TriggerActionLogic.h"
#include "engine/As.h"

namespace authoring {
namespace {

using engine::Format;

// One line of a table. Cells are stored by column, each with its line, so a row is just a table
// and a line number, and each read searches the column again. It must not outlive the table it
// refers to.
class Row {
 public:
  Row(const TableReader::Table& table, size_t line) : table_(table), line_(line) {}

  std::vector<std::string> List(const std::string& column) const {
    // A missing column and a column without a cell in this line both give an empty list, so
    // callers can't tell them apart.
    const auto cells = table_.columns.find(column);
    if (cells == table_.columns.end()) return {};
    const auto cell = std::ranges::find(cells->second, line_, &TableReader::Cell::line);
    return cell == cells->second.end() ? std::vector<std::string>() : cell->values;
  }
  std::string Get(const std::string& column) const {
    // Takes only the first value; read lists such as `attackIDs` through `List`.
    const std::vector<std::string> values = List(column);
    return values.empty() ? std::string() : values.front();
  }
  // Whether the cell is empty or 0.
  bool Lacks(const std::string& column) const {
    // Compares text, not numbers: "" and "0" have nothing but zeros and count as lacking, while
    // "10" and "0.5" have another character and don't.
    return Get(column).find_first_not_of("0") == std::string::npos;
  }

  void Warn(packer::Content& content, const std::string& what) const {
    content.Warn(table_.path, line_, what);
  }

 private:
  const TableReader::Table& table_;
  size_t line_;
};

// `key` is a column that the program reads in each row.
std::vector<Row> ListRows(const TableReader& tables, const char* name, const char* key) {
  std::vector<Row> rows;
  // A missing table gives no rows, so the checks pass over it. In a table that is there, `at`
  // throws if the key column is missing, unlike `Row::List`.
  if (const TableReader::Table* const table = tables.Find(name)) {
    for (const TableReader::Cell& cell : table->columns.at(key)) rows.emplace_back(*table, cell.line);
  }
  return rows;
}

void CheckChances(packer::Content& content, const TableReader& tables) {
  for (const Row& row : ListRows(tables, "attack effect", "effectID")) {
    // The chance at the back counts only together with `applyStatusEffectByDir`. With 1 there and
    // 50 at the back, an empty `statusEffectProbability` gives no warning; with 0 in either cell
    // it does.
    const bool mayComeFromBack =
        !row.Lacks("applyStatusEffectByDir") && !row.Lacks("statusEffectProbabilityAtBack");
    if (!row.Get("statusEffectName").empty() && row.Lacks("statusEffectProbability") && !mayComeFromBack)
      row.Warn(content, Format("no hit gives the status effect \"{0}\" without a statusEffectProbability",
                               row.Get("statusEffectName")));
  }
}

// Whether the logic takes its chance from the table "statusEffect".
bool ReadsChance(const battle::BaseSubLogic* logic) {
  const auto* const trigger = engine::As<battle::TriggerActionLogic>(logic);
  // The first two logics count by their type alone, a trigger only while it doesn't ignore the
  // table's ratio. A new logic that reads `triggerRatio` must be added here, or `CheckTriggers`
  // misses its rows.
  return engine::As<battle::AttackAddOnEffects>(logic) ||
         engine::As<battle::GenerateProjectailLogic>(logic) ||
         (trigger && !trigger->ignoreTriggerRatioOfConfig);
}

void CheckTriggers(packer::Content& content, const TableReader& tables) {
  // Logics are in templates and chances in the table, so collect the effects first and join them
  // to rows by name. If "Burn" has three rows and one lacks `triggerRatio`, only that one is
  // reported.
  std::vector<std::string> triggered;
  content.ForEachObject([&](const engine::SceneObject& root) {
    for (const auto* const effect : root.GetComponentsInChildren<battle::StatusEffect>(true)) {
      if (std::ranges::any_of(effect->subLogics, [](const auto& logic) { return ReadsChance(logic.Get()); }))
        triggered.push_back(effect->name);
    }
  });
  for (const Row& row : ListRows(tables, "status effect", "name")) {
    if (std::ranges::count(triggered, row.Get("name")) > 0 && row.Lacks("triggerRatio"))
      row.Warn(content, Format("\"{0}\" never triggers without a triggerRatio", row.Get("name")));
  }
}

// Leaves out names that no status effect has, of which `CheckNames` warns.
void CheckTimers(packer::Content& content) {
  const std::vector<std::string> effects = NamesOfAll<battle::StatusEffect>(content);
  content.ForEachObject([&](const engine::SceneObject& root) {
    for (const auto* const timer : root.GetComponentsInChildren<battle::BuffTimerLogic>(true)) {
      const std::string& name = timer->effectName;
      // The data comes from the battle's own manager and not from `TableReader`, so it has to be
      // loaded by now; otherwise timers with known effects would be reported for want of it.
      if (std::ranges::count(effects, name) == 0 ||
          battle::StatusEffectDataManager::GetStatusEffectData(name, timer->effectLevel))
        continue;
      content.Warn(*timer,
                   Format("it never gives \"{0}\" without a row for it in the table statusEffect, with the "
                          "level {1}",
                          name, timer->effectLevel),
                   "effectName");
    }
  });
}

// Returns which of the states that a charge takes a player with this weapon can't have; empty if none. Only
// the states of other weapons don't count: players may get theirs from any other template.
std::string_view FindMissingCharge(const packer::Content& content, const std::string& weaponStates) {
  // Roots are compared by address: templates of weapons that `weaponStates` doesn't lead to are
  // collected here and passed over below. A state in any other template or in a scene counts as
  // there.
  std::set<const engine::SceneObject*> others;
  for (const std::string& name : content.GetResources(VTPackSystem::ResourceType::WeaponAI)) {
    if (!packer::LeadsTo(weaponStates, name)) others.insert(content.FindTemplate(name));
  }
  std::set<std::string> states;
  content.ForEachObject([&](const engine::SceneObject& root) {
    if (others.contains(&root)) return;
    for (const auto* const state : root.GetComponentsInChildren<battle::BaseState>(true))
      states.insert(state->name);
  });
  // If both are missing, only "StoragePre" is returned. The view refers to a literal, so
  // `CheckCharges` can keep it in its map after the strings of this function are gone.
  for (const char* const name : {"StoragePre", "Storage"}) {
    if (!states.contains(name)) return name;
  }
  return {};
}

// Warns of attacks that are held to charge them, and never do or can only be held.
void CheckCharges(packer::Content& content, const TableReader& tables) {
  // The order of the three loops matters: the first collects the attacks that weapons have, which
  // the loop over skills needs. That one collects the attacks that charge, which the last loop
  // over weapons needs.
  std::set<std::string> charging, ofWeapons;
  for (const Row& weapon : ListRows(tables, "weapon", "weaponID")) {
    for (const std::string& skill : weapon.List("attackIDs")) ofWeapons.insert(skill);
  }
  for (const Row& skill : ListRows(tables, "skill initiative", "skillID")) {
    // The cell is compared as text with the number of the enum value. An empty cell matches
    // neither type, so its skill is skipped.
    const std::string power = skill.Get("storagePowerType");
    if (power != std::to_string(battle::StoragePowerType::Hurt) &&
        power != std::to_string(battle::StoragePowerType::Range))
      continue;
    charging.insert(skill.Get("skillID"));
    if (!ofWeapons.contains(skill.Get("skillID")))
      skill.Warn(content,
                 "storagePowerType: the attack never charges, as no weapon has it among its attackIDs");
    for (const char* const column : {"attackRangeType", "maxStoreTimes"}) {
      if (skill.Lacks(column))
        skill.Warn(content, Format("storagePowerType: the attack never charges without {0}", column));
    }
    if (skill.Lacks("ammoCost"))
      skill.Warn(content,
                 "storagePowerType: without ammoCost a touch attacks at once, and again when it ends");
  }
  std::map<std::string, std::string_view> missingStates;  // by `aiName`, which many weapons share
  for (const Row& weapon : ListRows(tables, "weapon", "weaponID")) {
    const std::vector<std::string> attacks = weapon.List("attackIDs");
    // One charged attack is enough, as the missing state depends on `aiName` and not on the
    // attack.
    const auto charged =
        std::ranges::find_if(attacks, [&](const std::string& skill) { return charging.contains(skill); });
    if (charged != attacks.end()) {
      const std::string states = weapon.Get("aiName");
      // `isNew` tells a name that wasn't searched yet from one with nothing missing, as both have
      // an empty view. Three weapons with the same `aiName` cost one walk through the content, and
      // each still gets its warning.
      const auto [missing, isNew] = missingStates.try_emplace(states);
      if (isNew) missing->second = FindMissingCharge(content, states);
      if (!missing->second.empty())
        weapon.Warn(content,
                    Format("attackIDs: the attack {0} never charges, as \"{1}\" has no state \"{2}\"",
                           *charged, states, missing->second));
    }
    if (attacks.size() == 1 && charging.contains(attacks.front()))
      weapon.Warn(content, "attackIDs: short taps do nothing, as the only attack has to be charged");
  }
}

// The status effects that are given without a level, which is level 0.
std::set<std::string> ListEffectsWithoutLevel(const packer::Content& content, const TableReader& tables) {
  std::set<std::string> names;
  for (const Row& hit : ListRows(tables, "attack effect", "effectID")) {
    if (hit.Lacks("statusEffectLevel")) names.insert(hit.Get("statusEffectName"));
  }
  const bool areThereAny = !names.empty();
  content.ForEachObject([&](const engine::SceneObject& root) {
    for (const auto* const action : root.GetComponentsInChildren<battle::AddBuffAction>(true)) {
      // By default an added effect has the level of the one that adds it.
      using From = battle::AddBuffAction::BuffLevelFrom;
      // An inherited level is 0 if the effect that adds the new one has level 0. Which effect that
      // is isn't traced: with `areThereAny`, all inherited names count. A name too many only
      // silences a warning in `CheckEmptyCells`.
      const bool hasOwnLevel = action->newBuffLevelFrom == From::useNewBuffLevel;
      const bool isInherited = action->newBuffLevelFrom == From::useSelfLevelAsNewBuffLevel;
      if ((hasOwnLevel && action->newBufflevel == 0) || (isInherited && areThereAny))
        names.insert(action->buffNames.begin(), action->buffNames.end());
    }
  });
  return names;
}

// Warns of rows that nothing finds or uses, because a cell is empty.
void CheckEmptyCells(packer::Content& content, const TableReader& tables) {
  // `found` holds keys that are asked for at level 0, where a row without a level is of use. If a
  // hit gives "Burn" without a `statusEffectLevel`, the row of "Burn" with an empty `level` gets
  // no warning.
  const auto checkLevels = [&](const char* table, const char* key, const std::set<std::string>& found = {}) {
    for (const Row& row : ListRows(tables, table, key)) {
      if (row.Lacks("level") && !found.contains(row.Get(key)))
        row.Warn(content, "level: without one the row isn't found at level 1, the first");
    }
  };
  checkLevels("skill initiative", "skillID");
  checkLevels("skill passive", "skillID");
  checkLevels("stage random effect", "name");
  checkLevels("status effect", "name", ListEffectsWithoutLevel(content, tables));
  for (const Row& row : ListRows(tables, "food", "foodID")) {
    if (row.Lacks("foodType")) row.Warn(content, "foodType: nobody can eat food without a type");
  }
}

// The first character that `prefab` leads to and whose template is found decides. If it has no
// `Monster`, the result is null, as without a match, and `CheckAttackSkills` skips the row.
const battle::Monster* FindMonster(const packer::Content& content, const std::string& prefab) {
  for (const std::string& name : content.GetResources(VTPackSystem::ResourceType::Character)) {
    const engine::SceneObject* const found =
        packer::LeadsTo(prefab, name) ? content.FindTemplate(name) : nullptr;
    if (found) return found->GetComponent<battle::Monster>();
  }
  return nullptr;
}

// Whether any of the hits takes its damage and effects from the skill that belongs to the state. The others
// only report contacts or name a skill themselves.
template <class Infos>
bool NeedSkillOfState(const Infos& infos) {
  return std::ranges::any_of(
      infos, [](const battle::AttackInfo& info) { return info.skillID <= 0 && !info.isTrigger; });
}

// Looks for such hits in the state itself, in its single and batched projectiles, and in the
// passes of its loop. The passes count only with `allowLoop`.
bool NeedsSkill(const battle::AttackStateEx& attack) {
  const auto shoots = [](const auto& launched) {
    if (!launched.projectile) return false;
    const auto flights = launched.projectile->template GetComponentsInChildren<battle::ProjectileState>(true);
    return std::ranges::any_of(flights,
                               [](const auto* flight) { return NeedSkillOfState(flight->attackInfos); });
  };
  const auto hits = [&](const battle::StateLoopInfo& pass) {
    return NeedSkillOfState(pass.attackInfos) || std::ranges::any_of(pass.batchProjectiles, shoots);
  };
  return NeedSkillOfState(attack.attackInfos) || std::ranges::any_of(attack.projectiles, shoots) ||
         std::ranges::any_of(attack.batchProjectiles, shoots) ||
         (attack.allowLoop && std::ranges::any_of(attack.stateLoopInfos, hits));
}

void CheckAttackSkills(packer::Content& content, const TableReader& tables) {
  // `emplace` keeps the first row if a skill occurs again.
  std::map<std::string, std::string> stateOfSkill;
  for (const Row& row : ListRows(tables, "skill basic", "skillID"))
    stateOfSkill.emplace(row.Get("skillID"), row.Get("stateName"));
  for (const Row& row : ListRows(tables, "monster", "monsterID")) {
    const battle::Monster* const monster = FindMonster(content, row.Get("prefab"));
    const auto* const machine = monster ? monster->GetComponent<battle::AIBehaviors>() : nullptr;
    if (!machine) continue;
    std::set<std::string> states;
    for (const std::string& skill : row.List("skillIDs")) {
      if (const auto found = stateOfSkill.find(skill); found != stateOfSkill.end())
        states.insert(found->second);
    }
    for (const auto& state : machine->states) {
      // If the skills of the row belong to "Bite" and "Run", a state "Claw" with a hit that names
      // no skill is reported, and "Bite" isn't.
      const auto* const attack = engine::As<battle::AttackStateEx>(state.Get());
      if (attack && NeedsSkill(*attack) && !states.contains(attack->name))
        row.Warn(content, Format("skillIDs: hits of the state \"{0}\" do plain damage without effects, as "
                                 "none of these skills belongs to it",
                                 attack->name));
    }
  }
}

}  // namespace

// The order of the calls only decides the order of the warnings.
void CheckRows(packer::Content& content, const TableReader& tables) {
  CheckChances(content, tables);
  CheckTriggers(content, tables);
  CheckTimers(content);
  CheckCharges(content, tables);
  CheckEmptyCells(content, tables);
  CheckAttackSkills(content, tables);
}

}  // namespace authoring
