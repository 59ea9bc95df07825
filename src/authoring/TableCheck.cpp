/*
 * Checks that names in the battle's tables lead to something: a row, a template, a state or a
 * status effect. `kColumns` says what each column refers to; for each entry `CheckBattleTables`
 * lists the known names through `Names` and compares the cells with them. The role of the column
 * decides whether a wrong name is an error or a warning, and whether an empty cell matters. The
 * check of weapon boxes and `CheckRows` run first on the same tables, and nothing runs if these
 * can't be read.
 */
#include "authoring/TableCheck.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <variant>

#include "authoring/CharacterCheck.h"
#include "authoring/NameCheck.h"
#include "authoring/RowCheck.h"
#include "authoring/TableReader.h"
#include "battle/actors/IMonster.h"
#include "battle/actors/Puppet.h"
#include "battle/effects/StatusEffect.h"
#include "battle/pickups/Food.h"
#include "battle/room/Room.h"
#include "engine/base/Names.h"
#include "engine/base/Split.h"
#include "lockstep/states/BaseState.h"

namespace authoring {
namespace {

using engine::Format;
using VTPackSystem::ResourceType;

// The following three types describe what the names in a column refer to.
struct Rows {  // rows of another table, found by one of its columns
  // The name by which `TableReader::Find` knows the table, not that of its file.
  const char* table;
  const char* column;
};
struct Template {
  ResourceType type;
  // If null, every template of the type will do, and `instead` isn't looked at.
  const engine::Type* component = nullptr;  // a component that the template must have
  const engine::Type* instead = nullptr;    // another one that will do
};
// Names of components inside templates and scenes, rather than names of templates. `NamesOfAll`
// collects them.
enum class TemplateKind { State, StatusEffect };
using Target = std::variant<Rows, Template, TemplateKind>;

// One entry of `kColumns`: the cells of the column `name` in `table` must name something that
// `target` describes. With the role `Plain`, an empty cell is accepted and a wrong name is an
// error.
struct Column {
  enum class Role {
    Plain,
    Needed,  // an empty cell is an error, as the row is useless without what the cell should name
    // A name that leads nowhere does no harm, so it is only a warning: the row describes something that
    // doesn't exist, or the game only compares the name with others.
    Loose,
  };
  const char* table;
  const char* name;
  Target target;
  // With 2, "a~b~Burn" is checked for "Burn", and a value with fewer parts isn't checked at all.
  size_t place = 0;  // for values like "a~b~c": index of the part that contains the name
  Role role = Role::Plain;
};
constexpr auto kNeeded = Column::Role::Needed, kLoose = Column::Role::Loose;

constexpr Rows kMonsters{"monster", "monsterID"}, kTags{"monster", "tag"}, kSkills{"skill basic", "skillID"},
    kAttackEffects{"attack effect", "effectID"}, kPuppets{"puppet", "puppetID"};

// References can go both ways with different roles: a monster needs its row in "monster HP", while
// a row there without a monster is harmless and so `kLoose`. A missing table is skipped, but a
// missing column in a table that is there makes `at` throw in `CheckBattleTables`, so list only
// columns that the reader provides.
const Column kColumns[] = {
    {"skill basic", "stateName", TemplateKind::State, 0, kLoose},
    {"skill initiative", "skillID", kSkills, 0, kLoose},
    {"skill initiative", "toSkillID", kSkills},
    {"skill initiative", "effectIDs", kAttackEffects},
    {"skill initiative", "statusEffects", TemplateKind::StatusEffect, 2},
    {"skill passive", "statusEffects", TemplateKind::StatusEffect},
    {"skill AI", "skillID", kSkills, 0, kLoose},
    {"skill AI", "noBuffs", TemplateKind::StatusEffect, 0, kLoose},
    {"attack effect", "statusEffectName", TemplateKind::StatusEffect},
    {"attack effect", "nextStateName", TemplateKind::State},
    {"attack effect", "deadStateName", TemplateKind::State},

    {"status effect", "name", TemplateKind::StatusEffect, 0, kLoose},
    {"status effect", "puppetIDs", kPuppets},
    {"status effect", "extraBuffTimeBonus", TemplateKind::StatusEffect, 0, kLoose},
    {"status effect", "extraImmnueBuffs", TemplateKind::StatusEffect, 0, kLoose},
    {"status effect show", "name", TemplateKind::StatusEffect, 0, kLoose},
    {"status effect show", "headFX", Template{ResourceType::Effect}},
    {"stage random effect", "name", TemplateKind::StatusEffect},
    {"effect state buff", "requiredBuff", TemplateKind::StatusEffect, 0, kLoose},
    {"effect state buff", "effectName", TemplateKind::StatusEffect},
    {"effect state buff", "affectPuppets", kPuppets},

    {"monster", "tag", Rows{"monster HP", "tag"}, 0, kNeeded},
    // The game makes a monster of a player's template by itself.
    {"monster", "prefab",
     Template{ResourceType::Character, &engine::TypeOf<battle::IMonster>(),
              &engine::TypeOf<battle::Player>()},
     0, kNeeded},
    {"monster", "skillIDs", Rows{"skill initiative", "skillID"}},
    {"monster", "buffImmuneID", Rows{"monster buff immune", "buffImmuneID"}},
    {"monster", "baseFXConfigs", Rows{"monster base FX", "configID"}},
    {"monster", "buffTimeBonuses", TemplateKind::StatusEffect, 0, kLoose},
    {"monster base FX", "fxName", Template{ResourceType::Effect}},
    {"monster buff immune", "buffs", TemplateKind::StatusEffect, 0, kLoose},
    {"monster armor", "tag", kTags, 0, kLoose},
    {"monster HP", "tag", kTags, 0, kLoose},
    {"monster attack", "tag", kTags, 0, kLoose},
    {"monster defence", "tag", kTags, 0, kLoose},
    {"monster crit", "tag", kTags, 0, kLoose},
    {"monster crit resist", "tag", kTags, 0, kLoose},
    {"monster skill", "monsterID", kMonsters, 0, kLoose},
    {"monster skill", "stateName", TemplateKind::State, 0, kLoose},
    {"monster skill", "effectIDs", kAttackEffects},
    {"monster skill", "attackBoxBuffInfo", TemplateKind::StatusEffect, 1},
    {"monster skill", "projectileEffectIDs", kAttackEffects},
    {"monster skill", "statusEffects", TemplateKind::StatusEffect, 2},
    {"monster skill", "statusEffectBonusEffects", TemplateKind::StatusEffect, 0, kLoose},
    {"monster skill", "statusEffectAgainstBonusEffects", TemplateKind::StatusEffect, 0, kLoose},

    {"weapon", "prefab", Template{ResourceType::Equipment}, 0, kNeeded},
    {"weapon", "dropPrefab", Template{ResourceType::Equipment}},
    {"weapon", "aiName", Template{ResourceType::WeaponAI}, 0, kNeeded},
    {"weapon", "attackIDs", Rows{"skill initiative", "skillID"}},
    {"weapon ammo", "weaponID", Rows{"weapon", "weaponID"}, 0, kLoose},
    {"scroll", "prefab", Template{ResourceType::Equipment}, 0, kNeeded},
    {"scroll", "aiName", Template{ResourceType::WeaponAI}, 0, kNeeded},
    {"food", "prefab", Template{ResourceType::Reward, &engine::TypeOf<battle::Food>()}, 0, kNeeded},
    {"food", "effectIDs", TemplateKind::StatusEffect},
    {"puppet", "prefab", Template{ResourceType::Character, &engine::TypeOf<battle::Puppet>()}, 0, kNeeded},
};

// Knows which names exist for a target and how to describe one in a message. States and status
// effects are collected once in the constructor, as many columns refer to them; `List` builds the
// other lists anew with each call. It refers to the content and the tables, which must outlive it.
class Names {
 public:
  Names(const packer::Content& content, const TableReader& tables) : content_(content), tables_(tables) {}

  std::vector<std::string> List(const Target& target) const {
    if (const auto* const wanted = std::get_if<Template>(&target)) {
      std::vector<std::string> names = content_.GetResources(wanted->type);
      // Drops templates that have neither `component` nor `instead`, and those that aren't found,
      // so a template of the wrong sort is reported like a missing one. For "food" and "prefab", a
      // reward without a `Food` component is dropped. Without a wanted component nothing is
      // dropped.
      std::erase_if(names, [&](const std::string& name) {
        const engine::SceneObject* const object = content_.FindTemplate(name);
        const auto has = [&](const engine::Type* type) {
          // `instead` is null for most targets, so test the type before it is used.
          return type && object && object->GetComponent(*type);
        };
        return wanted->component && !has(wanted->component) && !has(wanted->instead);
      });
      return names;
    }
    if (const auto* const part = std::get_if<TemplateKind>(&target))
      return *part == TemplateKind::State ? states_ : statusEffects_;
    std::vector<std::string> names;
    const Rows& rows = std::get<Rows>(target);
    const TableReader::Table* const table = tables_.Find(rows.table);
    // Without the table or the column no name is known, so each filled cell that refers to it is
    // reported.
    if (!table || !table->columns.contains(rows.column)) return names;
    // A cell can hold several values, and each of them counts as a known name.
    for (const TableReader::Cell& cell : table->columns.at(rows.column))
      names.insert(names.end(), cell.values.begin(), cell.values.end());
    return names;
  }

  static bool Has(const std::vector<std::string>& known, const Target& target, const std::string& name) {
    // Rows, states and status effects must match exactly, with the same case. Only for templates
    // does `LeadsTo` decide, with the name from the cell first and the resource second.
    if (!std::holds_alternative<Template>(target)) return std::ranges::count(known, name) > 0;
    return std::ranges::any_of(known, [&](const std::string& one) { return packer::LeadsTo(name, one); });
  }

  // For error messages: describes what a cell refers to by `name`, such as: state "Run".
  std::string Describe(const Target& target, const std::string& name) const {
    if (const auto* const wanted = std::get_if<Template>(&target)) {
      const auto types = engine::TypeOf<ResourceType>().GetEnumNames();
      // Relies on the registered enum having a name for each resource type used in `kColumns`.
      const auto type =
          std::ranges::find(types, static_cast<int64_t>(wanted->type), &engine::EnumName::value);
      return Format("template \"{0}\" of the type \"{1}\"{2}{3}", name, type->name,
                    wanted->component ? " with a component " + NameComponents(*wanted->component) : "",
                    wanted->instead ? " or " + NameComponents(*wanted->instead) : "");
    }
    if (const auto* const part = std::get_if<TemplateKind>(&target))
      return Format("{0} \"{1}\"", *part == TemplateKind::State ? "state" : "status effect", name);
    // Shows the file of the table if there is one, as that is where the author has to add the row;
    // otherwise only the name of the table is known.
    const Rows& rows = std::get<Rows>(target);
    const TableReader::Table* const table = tables_.Find(rows.table);
    return Format("{0} \"{1}\" in {2}", rows.column, name,
                  table ? std::filesystem::path(table->path).filename().string()
                        : Format("a table of the {0}", rows.table));
  }

 private:
  const packer::Content& content_;
  const TableReader& tables_;
  // Both lists are built from `content_`, so they have to be declared after it: members are
  // initialized in the order of their declaration.
  const std::vector<std::string> states_ = NamesOfAll<battle::BaseState>(content_);
  const std::vector<std::string> statusEffects_ = NamesOfAll<battle::StatusEffect>(content_);
};

// Checks for the template of weapon boxes, which weapons on the ground need.
void CheckWeaponBox(packer::Content& content, const TableReader& tables) {
  const TableReader::Table* const weapons = tables.Find("weapon");
  const std::vector<std::string> things = content.GetResources(ResourceType::Equipment);
  // Compares the whole name, without `LeadsTo`. If the box is there, or no table of weapons, there
  // is nothing to report.
  if (!weapons || std::ranges::count(things, battle::Room::WeaponBoxUrl) > 0) return;
  for (const TableReader::Cell& cell : weapons->columns.at("dropPrefab")) {
    // Weapons without a `dropPrefab` don't need the box. Each of the others gets an error in its
    // own line.
    if (cell.values.empty() || cell.values.front().empty()) continue;
    content.Complain(
        weapons->path, cell.line,
        Format("dropPrefab: weapons that lie about take the template \"{0}\" of the type \"Equipment\", "
               "and there is none",
               battle::Room::WeaponBoxUrl));
  }
}

}  // namespace

void CheckBattleTables(packer::Content& content) {
  TableReader tables(content);
  // The code below takes columns with `at` and relies on complete tables, so it must not run after
  // a failed read.
  if (!tables.Read()) return;
  CheckWeaponBox(content, tables);
  CheckRows(content, tables);
  // Created once for all columns, as the constructor walks through the whole content twice.
  const Names names(content, tables);
  for (const Column& column : kColumns) {
    const TableReader::Table* const table = tables.Find(column.table);
    if (!table) continue;
    const std::vector<std::string> known = names.List(column.target);
    std::map<std::string, std::string> hints;  // by wrong name; slow to find among thousands of names
    const auto check = [&](const TableReader::Cell& cell, const std::string& name) {
      const bool isEmpty = name.empty() || name == "0";
      // An empty cell, or a 0, matters only where a name is needed; any other name is reported if
      // it isn't known. So a 0 is an error in `prefab` of "weapon", which is `kNeeded`, and is
      // accepted in its `dropPrefab`.
      if (isEmpty ? column.role != kNeeded : Names::Has(known, column.target, name)) return;
      const std::string what = isEmpty ? "it is empty" : "there is no " + names.Describe(column.target, name);
      const auto [hint, isNew] = hints.try_emplace(name);
      // `isNew` decides and not an empty hint, as there may be nothing to suggest. A wrong name in
      // a hundred rows is searched for once per column.
      if (isNew) hint->second = engine::SuggestNames(name, known);
      const std::string text = Format("{0}: {1}{2}", column.name, what, hint->second);
      column.role == kLoose ? content.Warn(table->path, cell.line, text)
                            : content.Complain(table->path, cell.line, text);
    };
    for (const TableReader::Cell& cell : table->columns.at(column.name)) {
      // A cell without values would skip the loop below, so check it as an empty name here;
      // otherwise a needed name that is missing would go unnoticed.
      if (cell.values.empty()) check(cell, "");
      for (const std::string& value : cell.values) {
        const std::vector<std::string> parts = engine::Split(value, '~');
        // A value with too few parts has no name in this place, so it is passed over, even where
        // the name is needed.
        if (column.place < parts.size()) check(cell, parts[column.place]);
      }
    }
  }
}

}  // namespace authoring
