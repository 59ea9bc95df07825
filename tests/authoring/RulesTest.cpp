/*
 * Checks which errors and warnings packer::Pack reports when it gets the rules from MakeRules().
 * The fixture copies docs/start to a temporary folder; a test edits files there, packs the copy
 * through Find() and compares the messages, while the packed output is thrown away. The two
 * longest tests are tables of single edits, each undone before the next, so that a message can be
 * traced to one change. Find() reads the folder anew, so an edit has to be written before it and
 * restored after it. Paths such as docs/start and sample are relative to the root of the
 * repository.
 */
#include "authoring/GameChecks.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>

#include "engine/base/Files.h"
#include "engine/base/Split.h"

namespace authoring {
namespace {

namespace fs = std::filesystem;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

// A copy of docs/start, the small battle that authors begin with. The tests change it and pack it.
class RulesTest : public testing::Test {
 protected:
  // Without the overwrite option fs::copy fails on files that exist, so leftovers of an earlier
  // process with the same number have to go first.
  RulesTest() {
    fs::remove_all(source);
    fs::copy("docs/start", source, fs::copy_options::recursive);
  }
  ~RulesTest() override { fs::remove_all(source); }

  // The callback that would receive the packed data does nothing, since only the findings matter.
  // Passing the rules is what adds the checks of the game to those of the packer.
  packer::Findings Find() const {
    return packer::Pack(
        source, [](auto&, auto&) {}, &rules);
  }
  std::vector<std::string> Errors() const { return Find().errors; }
  void Write(const char* file, const std::string& text) const { engine::WriteFile(source / file, text); }
  // Replaces only the first place where the text stands, so `from` has to be long enough to be
  // unique up to there. When it is missing, the assertion fails the test and leaves this method
  // without writing, but the calling test runs on.
  void Change(const char* file, const std::string& from, const std::string& to) const {
    const std::string before = engine::ReadFile(source / file);
    const size_t at = before.find(from);
    ASSERT_NE(at, std::string::npos) << from;
    Write(file, std::string(before).replace(at, from.size(), to));
  }

  // Made once per test and only read afterwards, so that every Find() of a test judges by the same
  // rules.
  const packer::GameRules rules = MakeRules();
  // The process number keeps tests apart that run at the same time. Tests within one process share
  // the path one after the other, which is why the destructor has to empty it.
  const fs::path source = fs::temp_directory_path() / ("start" + std::to_string(getpid()));
};

TEST_F(RulesTest, PeopleHearOfFaultsBeforeAPlayerDoes) {
  // The untouched copy must give no finding at all. Otherwise a case below could pass because of
  // something that was there before its edit.
  const packer::Findings none = Find();
  EXPECT_THAT(none.errors, ElementsAre());
  EXPECT_THAT(none.warnings, ElementsAre());
  // One edit and a part of the message that has to follow. `to` is ignored when `from` is null, as
  // the file is then removed.
  struct Case {
    const char* file;
    const char* from;  // null: the file is missing
    const char* to;
    const char* error;  // "#" is the line of `from`
    // Says which of the two lists is searched. A message that turns up in the other list fails the
    // case.
    bool isWarning = false;
  };
  const char* const monsters = "config/battle/monster.csv";
  const char* const skills = "config/battle/skill.csv";
  const char* const hero = "characters/Hero.json";
  const char* const wolf = "characters/Wolf.json";
  const char* const page = "interface/Result.json";
  const char* const scene = "scenes/field.json";
  const char* const start = "Resources/GameManager.json";
  // A row names the smallest edit that causes its message. In monster.csv, for example, "Wolf,2"
  // becomes "Wolf,3": the table skill.csv has only the skills 1 and 2, so the message lists those
  // two. Shortened to "Wolf" the same row has 5 cells instead of 6, which is only a warning. A row
  // edits the first match in its file, so `from` often carries some text around the word that
  // matters.
  const Case cases[] = {
      // Tables
      {monsters, ",prefab,", ",prefabs,",
       "monster.csv, line #: nothing reads the column \"prefabs\"; there are \"prefab\"", true},
      {monsters, "Wolf,2", "Wolf", "monster.csv: line 3: it has 5 cells, but line 1 names 6 columns", true},
      {monsters, "Wolf,2", "Wolf,2,grey", "monster.csv: line 3: it has 7 cells, but line 1 names 6", true},
      {monsters, "monsterID,tag,prefab,name,skillIDs,weight", "monsterID;tag;prefab;name;skillIDs;weight",
       "monster.csv: line 1: the columns stand between semicolons, a table has commas"},
      {monsters, "1,wolf", "one,wolf", "monster.csv, line #: \"monsterID\" is not readable: "},
      {monsters, "Wolf,Wolf", "Wolv,Wolf",
       "monster.csv, line #: prefab: there is no template \"Wolv\" of the type \"Character\" with a "
       "component"},
      {monsters, "Wolf,2", "Wolf,3",
       "monster.csv, line #: skillIDs: there is no skillID \"3\" in skill.csv; there are \"1\" and "
       "\"2\""},
      {monsters, "Wolf,2", "W\xF6lfchen,2", "monster.csv: line #: a letter is not in UTF-8"},
      {monsters, "1,wolf,Wolf,Wolf,2,", "1,wolf,Wolf,Wolf,2,Min\n1,wolf,Wolf,Wolf,2,",
       "monster.csv, line 4: Duplicated"},
      {"config/battle/monsterHP.csv", "wolf", "wolff",
       "monsterHP.csv, line #: tag: there is no tag \"wolff\" in monster.csv; there is \"wolf\"", true},
      {"config/battle/skillBasic.csv", "Punch", "Pinch",
       "skillBasic.csv, line #: stateName: there is no state \"Pinch\"; there are \"Punch\"", true},
      {"config/battle/attackEffect.csv", "effectID,attackFlinch,attackFlinchTime\n",
       "effectID,nextStateName,strength2\n",
       "attackEffect.csv, line #: nothing reads the column \"strength2\"", true},
      {skills, "1,1,,1,", "1,1,,7,",
       "skill.csv, line #: effectIDs: there is no effectID \"7\" in attackEffect.csv"},
      {skills, "1,1,,1,", "1,1,1.5,1,",
       "skill.csv, line #: \"cdTime\" is not readable: 1.5 is no whole number. Where the second row says \"x "
       "10000\", "
       "15000 stands for it"},
      {"config/proto/dictionary.json", nullptr, "", "no table \"proto.dictionary\""},
      {"config/proto/dictionary.json", "[]", "{}", "\"proto.dictionary\" is no list"},
      {"config/proto/clientProtos.json", "{}", "{\"a.b.c\": 1}", "messages, \"proto\": "},
      {"config/proto/serverProtos.json", "{}", "{\"a.b.c\": {\"optional int23 level\": 1}}",
       "serverProtos.json: [Pomelo] message a.b.c: the field level has no usable type or tag: int23", true},
      {wolf, "{\"type\": \"Monster\"}", "{\"type\": \"NPC\"}",
       "monster.csv, line 3: prefab: there is no template \"Wolf\" of the type \"Character\" with a "
       "component \"Monster\""},
      {monsters, "1,wolf,Wolf", "1,wolf,",
       "monster.csv, line #: prefab: it is empty; there are \"Hero\" and \"Wolf\""},
      // Scripts
      {"lua/GameMain.lua", "\"field\"", "\"feld\"",
       "GameMain.lua, line #: LoadScene: there is no \"feld\"; there is \"field\"", true},
      {"lua/GameMain.lua", "require \"Json\"", "require \"json\"",
       "GameMain.lua, line #: require: there is no \"json\"", true},
      {"lua/GameMain.lua", "function GameMain.OnInitOK", "function GameMain.OnInitOk",
       "GameMain.lua: there is no GameMain.OnInitOK"},
      // Characters
      {wolf, "\"movementSpeed\": 30000", "\"movementSpeed\": 3.5",
       "Wolf.json, line #: \"movementSpeed\" takes a whole number, not 3.5. Lengths, times and speeds are "
       "stored x "
       "10000: there 35000"},
      {wolf, "\"startFrame\"", "\"startframe\"",
       "Wolf.json, line #: unknown field \"startframe\"; there are \"startFrame\""},
      {wolf, "LessThanOrEqual", "LessThenOrEqual",
       "no value of DistanceToTargetTrigger.CompareMode; there are \"LessThanOrEqual\""},
      {wolf, "\"layer\": \"Monster\"", "\"layer\": \"Monsters\"",
       "Wolf.json, line #: there is no layer \"Monsters\"; there are \"Monster\""},
      {wolf, "{\"asset\": \"WolfBody/Hop\"}", "{\"asset\": \"WolfBody/Hopp\"}",
       "Wolf.json, line #: there is no \"WolfBody/Hopp\"; there are \"WolfBody/Hop\""},
      {hero, "\"name\": \"Punch\", \"animationStates\"",
       "\"stateFXs\": [{\"stateFXName\": \"fx_none\"}], \"name\": \"Punch\", \"animationStates\"",
       "Hero/States: there is no template \"fx_none\" of the type \"Effect\""},
      {hero, "\"name\": \"Punch\", \"animationStates\"",
       "\"audioInfos\": [{\"audioClip\": {\"eventName\": \"battle/swing\"}}], \"name\": \"Punch\", "
       "\"animationStates\"",
       "Hero.json, line #: Hero/States: there is no sound event \"battle/swing\"", true},
      {hero, "{\"type\": \"Player\"}",
       "{\"type\": \"Player\", \"fields\": {\"statusEffectOnRelive\": \"Shield\"}}",
       "Hero.json, line #: Hero: there is no status effect \"Shield\""},
      {"common/Effects.json", "\"components\": [",
       "\"components\": [{\"type\": \"StatusEffectNameSpace.StunLogic\", \"fields\": {\"stunState\": "
       "\"Stunned\"}}, ",
       "Effects.json, line #: Effects: there is no state \"Stunned\""},
      {hero, "\"initialState\": {\"object\": \"States\"", "\"initialState\": {\"object\": \"Stats\"",
       "Hero.json, line #: "},
      {hero, "{\"type\": \"SCharacterController\"}, ", "",
       "Hero: a character takes beside it a component \"SCharacterController\""},
      {wolf, "{\"name\": \"Hop\", \"clip\"", "{\"name\": \"Hopp\", \"clip\"",
       "Wolf/States/Hunt: LayeredAnimation has no state \"Hop\" to play; there are \"Hopp\""},
      {wolf, "\"type\": \"LayeredAnimation\"", "\"enabled\": false, \"type\": \"LegacyAnimationCallback\"",
       "Wolf: there is no LayeredAnimation beside it"},
      {wolf, "\"States/Bite\", \"States/Dead\"", "\"States/Bite\"", "Wolf: its states lack \"Dead\""},
      {wolf, "\"Bip001\"", "\"Bip01\"", "there is no object \"Bip001\""},
      {wolf, "\"initialState\": \"States/Idle\", ", "",
       "Wolf: it never begins without an \"initialState\"; there are \"Bite\""},
      {wolf, "{\"type\": \"CharacterAttackController\"}, ", "",
       "Wolf: its attacks hit nobody without a component \"CharacterAttackController\""},
      {wolf, "\"fields\": {\"allColliderInfos\"", "\"feilds\": {\"allColliderInfos\"",
       "Wolf.json, line #: Wolf: unknown member \"feilds\"; there are \"fields\""},
      {hero, "{\"startFrame\": 5", "{\"startFrame\": 40",
       "Hero.json, line #: Hero/States: it begins in frame 40, but the animation \"Swing\" ends with "
       "frame 12"},
      // What a battle and a game can't do without
      {"Resources/ResourceConfig.json", "{\"resType\": \"Character\"",
       "{\"valid\": false, \"resType\": \"Character\"",
       "ResourceConfig.json has no rule for it. Such a rule has the path \"characters\" and a resType; there "
       "are "
       "\"Character\""},
      {"robotai/RobotAI.json", nullptr, "",
       "field.json, line 8: Room: a battle loads the template \"RobotAI\""},
      {start, "\"attackBoxCube\": {\"asset\": \"AttackBoxCube\"}, ", "",
       "line 8: Room: a battle takes attack boxes"},
      {start, "\"mainSettings\"", "\"enabled\": false, \"mainSettings\"",
       "GameManager.json, line #: GameManager: ScriptFramework.Main is switched off"},
      {start, "\"name\": \"GameManager\"", "\"name\": \"GameManager\", \"active\": false",
       "ScriptFramework.Main is switched off"},
      {"scenes/field.json", "{\"type\": \"RoomPlayerPlacer\"}", "",
       "\"BattleConfigs/Field\" lacks a RoomPlayerPlacer"},
      {"Resources/GUI.json", nullptr, "", "no Engine.SceneObject \"GUI\""},
      {"Resources/ProjectSettings.json", nullptr, "", "no Engine.ProjectSettings \"ProjectSettings\""},
      {"Resources/SoundSettings.json", nullptr, "", "no Engine.SoundSettings \"SoundSettings\""},
      {"common/Managers.json", nullptr, "", "no StatusEffects \"Managers\""},
      {"lua/GameMain.lua", nullptr, "", "no script \"GameMain\""},
      // Scenes
      {scene, "[0.5, 0.5, 0.5]", "[0.5, 0.5]",
       "field.json, line #: SceneSettings.ambientLight: it takes 3 values, as [0.5,0.5,"},
      {scene, "\"ambientLight\"", "\"ambientlight\"", "unknown field; there is \"ambientLight\""},
      {"navigation/FieldPaths.txt", "2, 3]", "2, 4]",
       "Room: \"FieldPaths\" is damaged: A navigation mesh names vertex 4 of 4"},
      {scene, "\"settings\"", "\"setting\"",
       "field.json, line #: unknown member \"setting\"; there are \"settings\""},
      // Pages
      {page, "\"Box\"", "\"Bax\"",
       "Result.json, line #: Result/Button: its atlas has no sprite \"Bax\"; there are \"Box\"", true},
      {"Resources/InterfaceAtlas.json", "[36, 1, 20, 20]", "[36, 1, 200, 20]",
       "InterfaceAtlas.json, line #: \"Disc\" reaches beyond the picture"},
      {page, ", \"font\": {\"asset\": \"Letters\"}", "", "Result/Button/Label: a text without a font", true},
      {page, "\"depth\": 20", "\"dept\": 20",
       "Result.json, line #: Result, Engine.UI.Panel.dept: unknown field; there are \"depth\""},
      {page, "\"Sliced\"", "\"Slised\"", "Result.json, line #: Result/Button, Engine.UI.Sprite"},
      {page, "Engine.BoxCollider", "Engine.Box",
       "Result.json, line #: Result/Button: there is no component type \"Engine.Box\"; there are "},
      {page, "\"size\": [360, 90, 0]", "\"size\": {}", "Result.json, line #: "},
      {page, "{\"asset\": \"InterfaceAtlas\"}", "{\"asset\": \"Effects\"}",
       "line #: Result/Button, Engine.UI.Sprite.atlas: there is no"},
      {"Resources/GUI.json", "orthographicSize", "orthograficSize",
       "GUI.json, line #: unknown field \"orthograficSize\"; there are \"orthographicSize\""},
  };
  // The edit, the check and the repair belong together: the next case relies on finding the folder
  // as it was at the start.
  for (const Case& one : cases) {
    const std::string before = engine::ReadFile(source / one.file);
    // A copy, because the line number is filled in below and the row itself is constant.
    std::string error = one.error;
    if (one.from) {
      // Only the first match counts, both for the edit and for the line number. A row whose text
      // has vanished from docs/start ends the whole test here, as its result would mean nothing.
      const size_t at = before.find(one.from);
      ASSERT_NE(at, std::string::npos) << one.from;
      engine::WriteFile(source / one.file, std::string(before).replace(at, std::strlen(one.from), one.to));
      const auto line =
          std::count(before.begin(), before.begin() + static_cast<std::ptrdiff_t>(at), '\n') + 1;
      engine::ReplaceAll(error, "#", std::to_string(line));
    } else {
      // Its content was read above, so the write at the end of the loop can create it again.
      fs::remove(source / one.file);
    }
    const packer::Findings found = Find();
    // Other findings may stand beside the expected one, since one fault often causes several: a
    // missing template, say, is also missed by whatever refers to it.
    EXPECT_THAT(one.isWarning ? found.warnings : found.errors, Contains(HasSubstr(error))) << one.file;
    engine::WriteFile(source / one.file, before);
  }
  // The target is relative and doesn't exist. From here on ElementsAre wants exactly one error, so
  // each of these files has to be gone or harmless before the next check.
  fs::create_symlink("nowhere", source / "characters/Fox.json");
  EXPECT_THAT(Errors(), ElementsAre(HasSubstr("Fox.json: this link leads nowhere")));
  // This removes the link itself and doesn't follow it.
  fs::remove(source / "characters/Fox.json");
  fs::create_directory(source / "sounds");
  // The bank itself is well formed, but nothing delivers its folder. A later test writes the same
  // bank after adding a rule for "sounds", and there it causes no error.
  engine::WriteFile(source / "sounds/Master.json", R"({"type": "Engine.SoundBank"})");
  EXPECT_THAT(Errors(), ElementsAre(HasSubstr("Master.json: no player gets it")));
  fs::remove_all(source / "sounds");
  // What people say of another tool's file.
  Write("Resources/InterfacePictures.png.import.json", "{\"\": {\n\"filtrMode\": \"Point\"}}");
  EXPECT_THAT(
      Errors(),
      ElementsAre(HasSubstr("InterfacePictures.png.import.json, line 2: Engine.Texture.filtrMode: unknown")));
  // An empty object sets nothing and is accepted, so the next check sees only the error of the
  // model's file.
  Write("Resources/InterfacePictures.png.import.json", "{}");
  Write("models/WolfBody.glb.import.json", "{\"Fur\":\n{\"shader\": \"Scene/Lot\"}}");
  EXPECT_THAT(Errors(),
              ElementsAre(HasSubstr(
                  "WolfBody.glb.import.json, line 2: there is no shader \"Scene/Lot\"; there are")));
}

// All edits stay in place together and are checked by one Find(). No error may come of them, and
// the warnings have to match in number and order, so an addition here needs its place in the list
// below.
TEST_F(RulesTest, WhatMayBeRightIsOnlyAWarning) {
  // A character of this type gets by with these two components. No error may ask for states or an
  // animation.
  Write("characters/Guide.json", R"({"name": "Guide", "components": [
    {"type": "Lockstep.Collision.VTTransform"}, {"type": "NPC"}]})");
  // The wolf gets its last state from those that all have in common.
  Write("common/CommonStates.json", R"({"name": "CommonStates", "components": [
    {"type": "LayeredAnimation", "fields": {
      "m_Layers": [{"states": [{"name": "Fall", "clip": {"asset": "WolfBody/Fall"}}]}]}},
    {"type": "AIBehaviors", "fields": {"statesGameObject": "States"}}], "children": [{"name": "States",
    "components": [{"type": "AIAnimationState", "fields": {"name": "Fall", "length": 10000}},
                   {"type": "DeadStateEx", "fields": {"name": "Dead", "animationStates": ["States"]}}]}]})");
  // The table of the first test makes the same edit and gets the error that the states lack
  // "Dead". Here CommonStates supplies that state, so the error must not come.
  Change("characters/Wolf.json", "\"States/Bite\", \"States/Dead\"", "\"States/Bite\"");
  // In the same way the wolf loses its own animation for "Fall", which the LayeredAnimation of
  // CommonStates has.
  Change("characters/Wolf.json",
         ",\n              {\"name\": \"Fall\", \"clip\": {\"asset\": \"WolfBody/Fall\"}}", "");
  // This reference joins the two templates. Without it the states removed above would be missing
  // for good.
  Change("characters/Wolf.json", "{\"type\": \"StatusController\"}",
         R"({"type": "StatusController"}, {"type": "CharacterCommonStates", "fields": {
             "commonStatesPrefab": {"asset": "CommonStates"}}})");
  // Only food appears, which needs no ways.
  Change("scenes/field.json", "{\"asset\": \"FieldPaths\"}", "null");
  // The script below does load such a table, but puts its name together from "battle.arena" and a
  // number. The check can't see that, and so the finding is no more than a warning.
  Write("config/battle/arena1.csv", "a\n1\n");
  // "Fear" is no status effect of this content. Here and in skillAI.csv the name only says what a
  // rule applies to, so a wrong one is a warning.
  Write("config/battle/monsterBuffImmune.csv", "buffImmuneID,buffs\n1,Fear\n");
  Write("config/battle/skillAI.csv", "skillID,noBuffs\n1,Fear\n");
  // These three lines earn three warnings: drop1 is only read under a name that is put together,
  // no monster has the tag "boar", and its row has 2 cells for 3 columns.
  Write("config/battle/monsterHP.csv", "tag,level1,drop1\nwolf,60,3\nboar,90\n");
  // The script mixes what deserves a warning with what doesn't. "table.new" is a module of LuaJIT
  // and stays unmentioned, "socket.tls" is reported although pcall guards it, and the names in
  // print are plain text, not calls that load something.
  Change("lua/GameMain.lua", "require \"Json\"", R"(require "Json"
    local newTable = require "table.new"
    local hasSocket, socket = pcall(function() return require "socket.tls" end)
    local function Drop(row, i) return row["drop" .. i], Load("battle.arena" .. i) end
    print("CreateCharacter", "a wolf", "LoadUI")
  )");
  const packer::Findings found = Find();
  EXPECT_THAT(found.errors, ElementsAre());
  // "table.new" and the words in print are missing from this list on purpose: ElementsAre also
  // fails when there is a warning too many.
  EXPECT_THAT(
      found.warnings,
      ElementsAre(HasSubstr("no script asks for the table \"battle.arena1\""),
                  HasSubstr("monsterBuffImmune.csv, line 2: buffs: there is no status effect \"Fear\""),
                  HasSubstr("monsterHP.csv, line 1: nothing reads the column \"drop1\""),
                  HasSubstr("monsterHP.csv, line 3: tag: there is no tag \"boar\""),
                  HasSubstr("monsterHP.csv: line 3: it has 2 cells"),
                  HasSubstr("skillAI.csv, line 2: noBuffs: there is no status effect \"Fear\""),
                  HasSubstr("require: there is no \"socket.tls\""), HasSubstr("can't hunt")));
}

TEST_F(RulesTest, SettingsWithoutEffectAreNamed) {
  const auto warn = [&](const std::string& component) {
    Write("common/Odd.json", R"({"name": "Odd", "components": [)" + component + "]}");
    const packer::Findings found = Find();
    EXPECT_THAT(found.errors, ElementsAre()) << component;
    return found.warnings;
  };
  const auto isInert = [](const std::string& field) {
    return ElementsAre(HasSubstr("Odd.json, line 2: \"" + field + "\" has no effect"));
  };
  // Of the two options only the first is inert. The second is spelled as the program reads it, and
  // no warning may name it.
  EXPECT_THAT(warn(R"({"type": "GameGlobalSettings", "fields": {"characterOptions": {
    "maxFuryValue": 5, "charcterSafePosY": 1}}})"),
              isInert("maxFuryValue"));
  EXPECT_THAT(warn(R"({"type": "AddBuffAction", "fields": {
    "buffInfos": [{"buffName": "Rage"}]}})"),
              isInert("buffInfos"));
  EXPECT_THAT(warn(R"({"type": "AnimCurveManager", "fields": {
    "curveItemsJsonData": "old"}})"),
              isInert("curveItemsJsonData"));
  EXPECT_THAT(warn(R"({"type": "AIBehaviors", "fields": {
    "animationCallbackMethodName": "OnPlay"}})"),
              isInert("animationCallbackMethodName"));
  EXPECT_THAT(warn(R"({"type": "CharacterColliderComponent", "fields": {
    "colliderType": "Capsule"}})"),
              isInert("colliderType"));
  // The counterpart to the cases above: these settings do something, so nothing may be said about
  // them.
  EXPECT_THAT(warn(R"({"type": "UIEffect", "fields": {"isGray": true, "isFlow": true}},
    {"type": "UIFollowUIObject", "fields": {"fxPlane": {"normal": [0, 1, 0], "distance": 2}}})"),
              ElementsAre());
}

// A file of the content, and the warning that it gets; null without one.
struct Row {
  // The file may be new or one of the copy. The loop tells these apart and removes or restores it.
  const char* file;
  // The whole content of the file, not an edit. Rows that need only a small change build it from
  // the old text.
  std::string text;
  // With a text exactly one warning is allowed and has to contain it; with null there may be none.
  const char* warning;
};

// A content with the status effect "Rage" that has these logics.
std::string Rage(const std::string& logics) {
  // Components are counted from 1 and child objects from 0: [0] is the child "Rage", its component
  // 1 is the effect itself, and 2 and 3 are the logics that get inserted. Callers therefore pass
  // two logics, separated by a comma. A third one is listed nowhere, which one of the rows uses.
  return R"({"name": "Effects", "components": [
    {"type": "StatusEffectManager", "fields": {"statusEffects": ["Rage"]}}], "children": [{"name": "Rage",
    "components": [{"type": "StatusEffectNameSpace.StatusEffectEx", "fields": {"name": "Rage",
    "duration": 10000, "subLogics": [{"object": [0], "component": 2}, {"object": [0], "component": 3}]}}, )" +
         logics + "]}]}";
}

TEST_F(RulesTest, ContentThatSilentlyDoesNothingIsNamed) {
  const char* const hits = "config/battle/attackEffect.csv";
  const char* const effects = "config/battle/statusEffect.csv";
  const char* const logics = "common/Effects.json";
  // The logics from here on are parts for Rage(). Whether one is sound depends on its partner and
  // on the row of "Rage" in statusEffect.csv, so the rows below combine them.
  const std::string change = R"({"type": "StatusEffectNameSpace.ChangeHPLogic"})";
  const std::string strength = R"({"type": "StatusEffectNameSpace.EnhancementLogic"})";
  const std::string longer = R"({"type": "StatusEffectNameSpace.ExtraBuffTimeBonusLogic"})";
  const std::string trigger = R"({"type": "StatusEffectNameSpace.TriggerActionLogic"})";
  // Differs from the plain trigger only in that it doesn't take its chance from the table. The
  // table of this test has no column for one, so the plain trigger never triggers and this one
  // does.
  const std::string ownChance =
      R"({"type": "StatusEffectNameSpace.TriggerActionLogic", "fields": {"ignoreTriggerRatioOfConfig": true}})";
  const std::string venom = R"({"type": "StatusEffectNameSpace.AttackAddOnEffects"})";
  // Applies only to critical hits. Paired with a logic that isn't about hits, it is expected to be
  // reported as never applying.
  const std::string onCrit = R"({"type": "StatusEffectNameSpace.BattleEnhancementLogic", "fields": {
    "attackDetailType": ["CritAttack"]}})";
  // A square with sides of 9, cut into two triangles. 0, 1, 2 runs round in one direction and 0,
  // 3, 2 in the other, so the second, which the message counts as 1, faces down. With 0, 2, 3 both
  // would agree.
  const std::string oddMesh = R"({"pathVertices": [
    {"_x": 0, "_y": 0, "_z": 0}, {"_x": 0, "_y": 0, "_z": 9}, {"_x": 9, "_y": 0, "_z": 9},
    {"_x": 9, "_y": 0, "_z": 0}], "pathTriangles": [0, 1, 2, 0, 3, 2]})";
  const char* const skills = "config/battle/skill.csv";
  const char* const weapons = "config/battle/weapon.csv";
  const char* const swordStates = "weaponai/SwordStates.json";
  // Has the two states that a charging attack passes through, StoragePre and Storage. Rows take
  // away or rename one of them to see that both are asked for.
  const std::string charging = R"({"name": "SwordStates", "components": [{"type": "AIAnimationState"},
    {"type": "StorageState", "fields": {"name": "StoragePre", "animationStates": ["."]}},
    {"type": "StorageState", "fields": {"name": "Storage", "animationStates": ["."]}}]})";
  const char* const odd = "common/Odd.json";
  const char* const hero = "characters/Hero.json";
  const char* const scene = "scenes/field.json";
  // Rows add their own lines under this header. The order of the cells matters: in
  // "1,1,1,3,10000,1" the 3 is attackRangeType, 10000 is maxStoreTimes and the last 1 is ammoCost.
  const std::string skill = "skillID,level,storagePowerType,attackRangeType,maxStoreTimes,ammoCost\n";
  // Ends within the row, just before attackIDs, so a user has to add the numbers and the line
  // break.
  const std::string weapon = "weaponID,prefab,aiName,attackIDs\n1,Sword,SwordStates,";
  const std::string fury = R"({"type": "StatusEffectNameSpace.StatusEffectEx", "fields": {"name": "Fury"}})";
  // An object to be put among the children of others in the scene. Its name equals one that the
  // scene has already, which matters only where both can be found together.
  const std::string point = R"({"name": "Wolf", "components": [{"type": "RoomCommandHandler"}]})";
  // Read before the loop, while both files are still untouched.
  const std::string heroText = engine::ReadFile(source / hero), sceneText = engine::ReadFile(source / scene);
  // Works on its own copy, so the original text can serve several rows. `from` has to occur in the
  // text, as its position is used directly.
  const auto changed = [](std::string text, std::string_view from, std::string_view to) {
    EXPECT_NE(text.find(from), text.npos) << from;
    return text.replace(text.find(from), from.size(), to);
  };
  const auto with = [](const std::string& component) {
    return R"({"name": "Odd", "components": [)" + component + "]}";
  };
  // Two states of the same name stand on one object, and the later one can't be reached by it.
  // What is passed as `more` may give the second a use, as the loader with its random states does.
  const auto twoPoses = [&](const std::string& more) {
    const std::string pose =
        R"({"type": "IdleStateEx", "fields": {"name": "Pose", "animationStates": ["."]}}, )";
    return with(pose + pose + R"({"type": "AIAnimationState"}, {"type": "AIBehaviors", "fields": {
      "statesGameObject": "."}})" +
                more);
  };
  // The projectile is told to replace its target, so it needs a way to find one. The added fields
  // begin with a comma, as they follow another field; area() works alike.
  const auto shot = [](const std::string& fields) {
    return R"({"name": "Shot", "components": [{"type": "ProjectileState", "fields": {"overrideTarget": true)" +
           fields + "}}]}";
  };
  // The mode comes with its own quotation marks, so that a caller can let further fields follow it
  // in the same text.
  const auto flight = [](const std::string& mode) {
    return R"({"type": "ProjectileState", "fields": {"moveMode": )" + mode + "}}";
  };
  const auto area = [](const std::string& fields) {
    return R"({"type": "ProjectileStatusEffectState", "fields": {"effectName": "Rage")" + fields + "}}";
  };
  // The effect gives itself again at a level. The table of this test has "Rage" at level 1 only,
  // so again(1) finds its row and again(2) gives nothing.
  const auto again = [](int32_t level) {
    return R"({"type": "StatusEffectNameSpace.BuffTimerLogic", "fields": {"effectName": "Rage", "time": 10000,
      "effectLevel": )" +
           std::to_string(level) + "}}";
  };
  // Rows often come in pairs, where one lacks something and the next adds just that. A chance of
  // 5000 in statusEffectProbabilityAtBack is reported while it stands alone, for example, and is
  // fine once applyStatusEffectByDir is 1. Similarly a parabolic flight ends at once with a range
  // but no time, and lasts when totalMoveTime is added. Rows with null are as important as the
  // others, since they keep a check from reporting content that works.
  const Row rows[] = {
      {"config/battle/skillBasic.csv", "skillID,stateName\n1,Punch\n2,Punch\n",
       "monster.csv, line 3: skillIDs: hits of the state \"Bite\" do plain damage"},
      {hits, "effectID,statusEffectName\n1,Rage\n", "attackEffect.csv, line 2: no hit gives"},
      {hits, "effectID,statusEffectName,statusEffectProbability\n1,Rage,5000\n", nullptr},
      {hits, "effectID,statusEffectName,statusEffectProbabilityAtBack\n1,Rage,5000\n", "no hit gives"},
      {hits,
       "effectID,statusEffectName,statusEffectProbabilityAtBack,applyStatusEffectByDir\n1,Rage,5000,1\n",
       nullptr},
      {logics, Rage(trigger + ", " + change), "statusEffect.csv, line 2: \"Rage\" never triggers"},
      {logics, Rage(change + ", " + venom), "never triggers"},
      {logics, Rage(ownChance + ", " + change), nullptr},
      {logics, Rage(strength + ", " + strength), "Effects/Rage: of several logics"},
      {logics, Rage(longer + ", " + longer), "Effects/Rage: of several logics"},
      {logics, Rage(longer + ", " + strength), nullptr},
      {logics, Rage(onCrit + ", " + strength), "Effects/Rage: it never applies"},
      {logics, Rage(change + ", " + strength + ", " + longer), "Effects/Rage: no status effect lists it"},
      {"common/Shot.json", shot(""), "Shot: it finds no target of its own"},
      {"common/Shot.json", shot(", \"historyTargetsFilterMode\": \"ExcludeAllHistoryTargets\""), nullptr},
      {odd, with(flight("\"ParabolicMotion\"")), "Odd: it ends at once"},
      {odd, with(flight(R"("ParabolicMotion", "parabolaInfo": {"moveRange": 50000})")),
       "Odd: it ends at once"},
      {odd, with(flight(R"("ParabolicMotion", "parabolaInfo": {"moveRange": 50000, "totalMoveTime": 9000})")),
       nullptr},
      {odd, with(R"({"type": "AIAnimationState"}, {"type": "AttackStateEx", "fields": {
        "animationStates": ["."], "attackScopeType": "Parabola", "parabolaInfo": {"totalMoveTime": 9000}}})"),
       "Odd: aiming shows no curve"},
      {odd, with(flight("\"AttachToOwner\"")), "Odd: it never follows"},
      {odd, with(flight("\"AttachToTarget\", \"acceleration\": 1")), nullptr},
      {odd, with(flight("\"AttachToTargetOnce\"")), nullptr},
      {odd, with(area("")), "Odd: it never gives its effectName"},
      {odd, with(area(", \"removeOnAway\": true")), "Odd: it never gives"},
      {odd, with(area(", \"removeOnAway\": true, \"attackInfos\": [{}]")), nullptr},  // its hits may give it
      {odd, with(area(", \"getEffectFromOwner\": true")), nullptr},
      {logics, Rage(again(1) + ", " + strength), nullptr},
      {logics, Rage(again(2) + ", " + strength), "Effects/Rage: it never gives \"Rage\" without a row"},
      {"navigation/FieldPaths.txt", oddMesh, "Room: \"FieldPaths\": triangle 1 is turned over"},
      {"config/locales/de-DE/loc.txt", "Win,Gewonnen", "there is no Resources/Loc/de-DE/launcher.txt"},
      {"config/locales/en/loc.txt", "Win,Won", nullptr},
      {"config/locales/sources.txt", "Win,seen after a match", nullptr},
      {"sounds/Forest.json", R"({"type": "Engine.SoundBank"})", "doesn't name the bank \"Forest\""},
      {"Resources/SoundSettings.json", R"({"type": "Engine.SoundSettings"})", "nobody hears any sound event"},

      {skills, skill + "1,1,1,,10000,1\n2,1,,,,\n",
       "skill.csv, line 2: storagePowerType: the attack never charges without attackRangeType"},
      {skills, skill + "1,1,2,3,,1\n2,1,,,,\n", "the attack never charges without maxStoreTimes"},
      {skills, skill + "1,1,1,3,10000,\n2,1,,,,\n", "without ammoCost a touch attacks at once, and again"},
      {skills, skill + "1,1,9,,,\n2,1,,,,\n", nullptr},
      {weapons, weapon + "2\n",
       "skill.csv, line 2: storagePowerType: the attack never charges, as no weapon has it"},
      {weapons, weapon + "1\n", "weapon.csv, line 2: attackIDs: short taps do nothing"},
      {swordStates, R"({"name": "SwordStates"})",
       "weapon.csv, line 2: attackIDs: the attack 1 never charges, as \"SwordStates\" has no state "
       "\"StoragePre\""},
      {swordStates, changed(charging, "\"Storage\"", "\"Hold\""), "has no state \"Storage\""},
      {skills, skill + "1,,1,3,10000,1\n2,1,,,,\n", "skill.csv, line 2: level: "},
      {"config/battle/skillPassive.csv", "skillID,level,statusEffects\n1,,Rage~1\n",
       "skillPassive.csv, line 2: level"},
      {"config/battle/stageRandomEffect.csv", "name,level\nRage,\n", "stageRandomEffect.csv, line 2: level"},
      {effects, "name,level,time\nRage,,20000\n", "statusEffect.csv, line 2: level"},
      {"config/battle/food.csv", "foodID,prefab,foodType\n1,Apple,1\n2,Apple,\n",
       "food.csv, line 3: foodType: nobody can eat"},

      {odd, with(R"({"type": "AddBuffAction", "fields": {"buffNames": ["Rage", "Fear"]}})"),
       "Odd.json, line 1: Odd: there is no status effect \"Fear\"; there is \"Rage\""},
      {odd, with(R"({"type": "StatusEffectNameSpace.StatusEffectEx", "fields": {"subLogics": ["."]}},
        {"type": "StatusEffectNameSpace.AttackAddOnEffects", "fields": {"addOnEffects": ["Fear"]}})"),
       "no status effect \"Fear\""},
      {odd, with(R"({"type": "ChangeAttrAction", "fields": {"specifiedBuffs": [{"buffName": "Fear"}]}})"),
       "no status effect \"Fear\""},
      {hero, changed(heroText, R"("animationStates": [{"object": "States", "component": 7}],)", ""),
       "Hero/States: the state \"Punch\" has no animation"},
      {"models/WolfBody.glb.import.json", R"({"Hop": {"legacy": true}})",
       "Wolf: a LayeredAnimation refuses the clip of \"Hop\""},
      {odd, with(R"({"type": "IdleStateEx", "fields": {"name": "Run"}})"),
       nullptr},  // the hero keeps his own
      {odd, with(R"({"type": "TreasureBox"}, {"type": "TreasureBoxIdleState", "fields": {"name": "Run"}})"),
       "Odd: the state \"Run\" has no animation"},
      {odd, with(R"({"type": "BlankState", "fields": {"name": "Slash"}})"),
       "Odd: the state \"Slash\" has no animation"},
      {hero, changed(heroText, R"("name": "Run")", R"("name": "Punch")"),
       "Hero/States: there is an earlier state \"Punch\""},
      {odd, twoPoses(""), "Odd: there is an earlier state \"Pose\""},
      {odd,
       twoPoses(R"(, {"type": "ExternalAILoader", "fields": {"cooperatedAIRandomStateProviders": ["."]}})"),
       nullptr},
      {logics,
       R"({"name": "Effects", "components": [{"type": "StatusEffectManager", "fields": {"statusEffects": [
        {"object": ".", "component": 2}, {"object": ".", "component": 3}, {"object": ".", "component": 4}]}}, )" +
           fury + ", " + fury +
           R"(, {"type": "StatusEffectNameSpace.StatusEffectEx", "fields": {"name": "Rage"}}]})",
       "Effects: there is an earlier status effect \"Fury\""},
      {"common/Managers.json", R"({"name": "Managers", "components": [{"type": "StatusEffects", "fields": {
        "playerEffectPrefabs": [{"asset": "Effects"}], "puppetEffectPrefabs": [{"asset": "Effects"}]}}]})",
       "there is an earlier status effect \"Rage\""},
      {scene, changed(sceneText, "\"name\": \"End\",", "\"name\": \"End\", \"children\": [" + point + "],"),
       "End/Wolf: there is an earlier RoomCommandHandler \"Wolf\""},
      {scene,
       changed(
           sceneText, "\"name\": \"BattleConfigs\",\n          \"children\": [",
           R"("name": "BattleConfigs", "children": [{"name": "Other", "components": [{"type": "RoomPlayerPlacer"}], "children": [)" +
               point + "]},"),
       nullptr},
  };
  // Adds rules for four more folders, which the files below need in order to be delivered. This
  // stays in place for the whole test.
  Change("Resources/ResourceConfig.json", "\"configs\": [", R"("configs": [
    {"resType": "AudioBank", "path": "sounds", "bundleFolder": "audio", "bundleType": "AudioBank"},
    {"resType": "Equipment", "path": "equipment", "bundleFolder": "equipment", "bundleType": "Common"},
    {"resType": "WeaponAI", "path": "weaponai", "bundleFolder": "weaponai", "bundleType": "Common"},
    {"resType": "Reward", "path": "rewards", "bundleFolder": "reward", "bundleType": "Common"},)");
  // From here to the last Write before the loop, the files form content that fits together without
  // a warning. Each row then breaks one link of it, so a new file here must not cause a finding of
  // its own.
  Write("equipment/Sword.json", R"({"name": "Sword", "components": [{"type": "Weapon"}]})");
  Write(swordStates, charging);
  // The same states in a file that no weapon names. When a row takes the states from SwordStates,
  // these must not be accepted in their place.
  Write("weaponai/BowStates.json", charging);
  Write("rewards/Apple.json", R"({"name": "Apple", "components": [{"type": "Food"}]})");
  // Skill 1 charges and skill 2 is a plain attack. The weapon below has both, so that long and
  // short taps each do something.
  Write(skills, skill + "1,1,1,3,10000,1\n2,1,,,,\n");
  Write(weapons, weapon + "1;2\n");
  // The settings name this bank as a master bank, so it is loaded. The row with "Forest" adds a
  // bank that they don't name.
  Write("sounds/Master.json", R"({"type": "Engine.SoundBank"})");
  Write("Resources/SoundSettings.json",
        R"({"type": "Engine.SoundSettings", "fields": {"masterBanks": ["Master"]}})");
  // One row at level 1. The checks on levels and on again() depend on it.
  Write(effects, "name,level,time\nRage,1,20000\n");
  Write(logics, Rage(change + ", " + strength));
  for (const Row& row : rows) {
    // Has to be asked before the write, as the file exists afterwards in any case.
    const bool isNew = !fs::exists(source / row.file);
    const std::string before = isNew ? "" : engine::ReadFile(source / row.file);
    Write(row.file, row.text);
    const packer::Findings found = Find();
    // Everything in this table can be packed and played; it only has no effect. An error would be
    // too strict.
    EXPECT_THAT(found.errors, ElementsAre()) << row.text;
    if (row.warning) {
      // Exactly one warning, so an edit must not set off a second check by accident.
      EXPECT_THAT(found.warnings, ElementsAre(HasSubstr(row.warning))) << row.text;
    } else {
      EXPECT_THAT(found.warnings, ElementsAre()) << row.text;
    }
    // The cast makes both branches void, as the conditional operator needs it: fs::remove returns
    // a bool and Write nothing.
    isNew ? static_cast<void>(fs::remove(source / row.file)) : Write(row.file, before);
  }
  // Without the table not even level 1 has a row. The same logic passed in the loop, where the
  // table was there.
  fs::remove(source / effects);
  Write(logics, Rage(again(1) + ", " + strength));
  EXPECT_THAT(Find().warnings, ElementsAre(HasSubstr("it never gives \"Rage\"")));
  // Puts back an effect that needs no row for itself, so that only the levels are tested next.
  Write(logics, Rage(change + ", " + strength));
  // A hit without a level finds the row without one. So does what a status effect without a level adds.
  Write(effects, "name,level,time\nRage,,20000\nFury,,20000\n");
  // The table has no column for a level. In the loop the row of "Rage" had level 1, here its level
  // is empty, and the hit has to find it all the same.
  Write(hits, "effectID,statusEffectName,statusEffectProbability\n1,Rage,5000\n");
  // "Fury" exists only in this template and is added without a level. It also shows that an effect
  // is found outside the template of the manager.
  Write(odd, with(fury + R"(, {"type": "AddBuffAction", "fields": {"buffNames": ["Fury"]}})"));
  EXPECT_THAT(Find().warnings, ElementsAre());
}

TEST_F(RulesTest, AMonstersAttackNeedsASkillOnlyIfItsHitsAskForOne) {
  const char* const wolf = "characters/Wolf.json";
  // Tries one edit of the wolf and undoes it before anything is compared, so the calls don't build
  // on each other.
  const auto warnings = [&](const std::string& from, const std::string& to) {
    const std::string before = engine::ReadFile(source / wolf);
    Change(wolf, from, to);
    const packer::Findings found = Find();
    Write(wolf, before);
    EXPECT_THAT(found.errors, ElementsAre()) << to;
    return found.warnings;
  };
  // A skill counts when the table ties it to the state or when the hit names it. This warning is
  // expected whenever real hits have neither.
  const auto isNamed = ElementsAre(HasSubstr("skillIDs: hits of the state \"Bite\" do plain damage"));
  // Both skills belong to "Punch" now, so the table gives "Bite" none.
  Write("config/battle/skillBasic.csv", "skillID,stateName\n1,Punch\n2,Punch\n");
  // The text is cut off in the middle of a hit window that begins with frame 6, so that fields can
  // be put in front of startFrame.
  const std::string window = "{\"startFrame\": 6", trigger = "{\"isTrigger\": true, \"startFrame\": 6";
  // The number 0 counts as no skill, whereas 2 in the next line names one and settles the matter.
  EXPECT_THAT(warnings(window, "{\"skillID\": 0, \"startFrame\": 6"), isNamed);
  EXPECT_THAT(warnings(window, "{\"skillID\": 2, \"startFrame\": 6"), ElementsAre());
  // A mere trigger does no damage, so it needs no skill.
  EXPECT_THAT(warnings(window, trigger), ElementsAre());
  // The state still exists here, but the wolf no longer lists it and so never uses it.
  EXPECT_THAT(warnings("\"States/Bite\", \"States/Dead\"]", "\"States/Dead\"]"), ElementsAre());

  // This edit stays. The state's own window asks for no skill any more, and what add() finds can
  // only come from the added fields.
  Change(wolf, window, trigger);
  // Puts the fields in front of the first "targetFindRadius" in the file, so they need no comma at
  // their end.
  const auto add = [&](const std::string& fields) {
    return warnings("\"targetFindRadius\"", fields + ", \"targetFindRadius\"");
  };
  // Hits that belong to the passes of a loop. They count only while the state may loop, as the
  // next two lines show: without allowLoop nobody is ever hit by them.
  const std::string passes = R"("stateLoopInfos": [{"attackInfos": [{"startFrame": 6, "endFrame": 9}]}])";
  EXPECT_THAT(add(passes), ElementsAre());
  EXPECT_THAT(add("\"allowLoop\": true, " + passes), isNamed);
  // With "{}" the projectile has one hit with default values, with "" it has none. The hits of a
  // projectile are thus charged to the state that fires it, and a harmless projectile gives no
  // warning.
  for (const std::string hits : {"{}", ""}) {
    Write("common/Shot.json", R"({"name": "Shot", "components": [
      {"type": "ProjectileState", "fields": {"attackInfos": [)" +
                                  hits + "]}}]}");
    const auto found = add(R"("projectiles": [{"projectile": {"asset": "Shot"}, "startFrame": 6}])");
    EXPECT_EQ(found.size(), hits.empty() ? 0u : 1u) << hits;
  }
}

TEST_F(RulesTest, TheSampleGetsNoWarnings) {
  // Packs the sample itself and leaves the copy of this fixture unused. New content in the sample
  // has to pass all rules, warnings included.
  const packer::Findings found = packer::Pack(
      "sample", [](auto&, auto&) {}, &rules);
  EXPECT_THAT(found.errors, ElementsAre());
  EXPECT_THAT(found.warnings, ElementsAre());
}

// Monsters need ways to hunt, but only where some appear; and scenery notices nobody.
TEST_F(RulesTest, ScenesHaveWhatTheyNeed) {
  const auto add = [&](const std::string& components) {
    engine::WriteFile(
        source / "scenes/cave.json",
        "{\"objects\": [{\"name\": \"Room\", \"components\": [{\"type\": \"Room\"}" + components + "]}]}");
  };
  // A room without anything else is complete, so the findings below come from what is added to it.
  add("");
  EXPECT_THAT(Errors(), ElementsAre());
  add(R"(, {"type": "Lockstep.Collision.VTColliderProxy"})");
  EXPECT_THAT(Errors(), ElementsAre(HasSubstr("cave.json, line 1: Room: it is nowhere without a component "
                                              "\"Lockstep.Collision.VTTransform\"")));
  add(R"(, {"type": "RoomCommandHandler"})");
  // Only a warning, as the place might never let a monster appear.
  EXPECT_THAT(Find().warnings, ElementsAre(HasSubstr("cave.json, line 1: Room: monsters that appear here")));
  // Both types wait for somebody to come near, and so depend on their collider.
  for (const std::string visited : {"CloakGrass", "WeaponStoreNPC"}) {
    const std::string area = R"(, {"type": "Lockstep.Collision.VTTransform"}, {"type": ")" + visited + "\"}";
    // Left open at its end, so that the first use closes it and the second can add fields.
    const std::string collider = R"(, {"type": "Lockstep.Collision.VTColliderProxy")";
    add(area + collider + "}");
    EXPECT_THAT(Errors(), ElementsAre());
    // The only difference to the version that passed is the static collider.
    add(area + collider + R"(, "fields": {"IsStatic": true}})");
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr(visited + " would never notice anybody")));
  }
}

// The game is less strict than people, so what it plays well is right.
TEST_F(RulesTest, WhatTheGamePlaysIsRight) {
  const char* const start = "lua/GameMain.lua";
  // EF BB BF is the mark that some editors put at the start of a UTF-8 file. It must not disturb
  // the reading of the settings, nor must the comment after it.
  Change("Resources/ResourceConfig.json", "// Where", "\xEF\xBB\xBF// Where");
  engine::WriteFile(source / "Resources/InterfacePictures.png.import.json", "\xEF\xBB\xBF{}");
  // Only the case of a letter changes, here and in the name of the scene below, while monster.csv
  // and the script go on as before. Both names have to be found regardless.
  fs::rename(source / "characters/Wolf.json", source / "characters/wolf.json");
  Change(start, "\"field\"", "\"Field\"");
  // A monster may look like the hero, although the template has no component "Monster".
  Change("config/battle/monster.csv", "1,wolf,Wolf", "1,wolf,Hero");
  // Leaves out columns that the table had before. Columns without use may be absent, but both
  // skills remain, as others refer to them.
  Write("config/battle/skill.csv", "skillID,level,effectIDs\n1,1,1\n2,1,1\n");
  // This file and the next belong to other tools. They are JSON as well, and even have members
  // named "name" or "type", but must not be taken for broken templates.
  engine::WriteFile(source / "models/Wolf.json", R"({"name": "drawn elsewhere", "frames": {}})");
  engine::WriteFile(source / "models/Map.json", R"({"type": "map"})");
  fs::create_directory(source / "lua/pages");
  engine::WriteFile(source / "lua/pages/Shop.lua", "return {}");
  // A slash in the name leads to the script in the subfolder. The long comment after it spans two
  // lines and mentions a script that doesn't exist, so the check has to skip comments as Lua does,
  // with the same number of "=" at both ends.
  Change(
      start, "require \"Json\"\n",
      "require \"Json\"\nlocal shop = require \"pages/Shop\" --[==[ once it was\nrequire \"OldShop\" ]==]\n");
  EXPECT_THAT(Errors(), ElementsAre());
  // The script defines a LoadUI of its own. Its argument needn't be a page of the game, so "shop"
  // must not be reported. The text to replace exists only because of the edit before.
  Change(start, "local shop", "function Pages.LoadUI(name) end\nPages.LoadUI(\"shop\")\nlocal shop");
  const packer::Findings found = Find();
  EXPECT_THAT(found.errors, ElementsAre());
  EXPECT_THAT(found.warnings, ElementsAre());
}

// A transition shortens the time in which hits can land, unless the state repeats its animation.
TEST_F(RulesTest, LoopingAttacksMayHitDuringTheCrossFade) {
  const char* const hero = "characters/Hero.json";
  // The length of 6000 equals 12 frames, so a frame takes 500 and the transition of 2000 takes 4
  // of them. That leaves 12 - 4 = 8 frames.
  Change(hero, "\"name\": \"Swing\", \"length\": 6000",
         "\"name\": \"Swing\", \"length\": 6000, \"defaultTransitionTime\": 2000");
  // Moves the hit to the frames 10 and 11, within the animation but after frame 8.
  Change(hero, "\"startFrame\": 5, \"endFrame\": 9", "\"startFrame\": 10, \"endFrame\": 11");
  EXPECT_THAT(Errors(), ElementsAre(HasSubstr("ends with frame 8")));
  // Now the state goes on looping up to frame 12 without changing, so the same window is reached
  // and the error has to vanish.
  Change(hero, "\"name\": \"Punch\", \"animationStates\"",
         "\"allowLoop\": true, \"loopChangeState\": false, \"loopEndFrame\": 12, "
         "\"name\": \"Punch\", \"animationStates\"");
  EXPECT_THAT(Errors(), ElementsAre());
}

TEST_F(RulesTest, TablesMayBeginWithAMarkAndHaveColumnsForScripts) {
  const fs::path monsters = source / "config/battle/monster.csv";
  // With the mark taken for a part of the first name, the column "monsterID" would be unknown.
  engine::WriteFile(monsters, "\xEF\xBB\xBF" + engine::ReadFile(monsters));
  const fs::path health = source / "config/battle/monsterHP.csv";
  // The column is reported as long as neither the program nor a script reads it.
  engine::WriteFile(health, "tag,level1,honey\nwolf,60,3\n");
  EXPECT_THAT(Find().warnings, ElementsAre(HasSubstr("nothing reads the column \"honey\"")));
  // Reading the field in any script is enough, even in one that no other script loads.
  engine::WriteFile(source / "lua/Honey.lua", "return function(row) return row.honey end");
  EXPECT_THAT(Find().warnings, ElementsAre());
  // Unlike templates, tables are asked for by their exact name, so one letter in another case
  // separates this one from its readers. Contains allows for further warnings.
  fs::rename(health, source / "config/battle/monsterHp.csv");
  EXPECT_THAT(
      Find().warnings,
      Contains(HasSubstr("monsterHp.csv: no script asks for the table \"battle.monsterHp\"; there are "
                         "\"battle.monsterHP\"")));
}

}  // namespace
}  // namespace authoring
