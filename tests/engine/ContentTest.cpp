/*
 * Checks how JSON text becomes templates, records and scenes, and how they are written back. The
 * fixture is itself the content source: a test puts texts into `files`, and Content asks for them
 * through Read(). Gun has a field for each kind of value under test and logs its callbacks, which
 * shows that templates stay dormant while their copies and loaded scenes come alive. ObjectWriter
 * turns the results into text again, so that the comparison covers the format down to its white
 * space.
 */
#include "engine/Content.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Instantiate.h"
#include "engine/Layers.h"
#include "engine/base/Log.h"
#include "tests/support/ObjectWriter.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class Gun : public Component {
 public:
  static void Describe(TypeBuilder<Gun>& type) {
    type.Name("Test.Gun").Base<Component>();
    type.Fields<&Gun::speed, &Gun::muzzle, &Gun::friends, &Gun::shot, &Gun::table, &Gun::fade, &Gun::targets,
                &Gun::turn>();
  }
  void OnCreated() override {
    calls.push_back(GetSceneObject().GetName() + ".created");
    // References are filled in before this callback runs, even those to objects that stand later
    // in the file.
    EXPECT_TRUE(friends.empty() || friends[0]);
  }
  void OnEnabled() override { calls.push_back(GetSceneObject().GetName() + ".enabled"); }
  float speed = 1;
  Ref<SceneObject> muzzle;
  std::vector<Ref<Gun>> friends;
  Ref<Gun> shot;  // a template
  Ref<TextAsset> table;
  Curve fade;
  LayerMask targets;
  // The default is not zero, so a file that leaves the field out must keep this value, and the
  // writer must leave it out again.
  Vector3 turn{0, 1, 0};
  static inline std::vector<std::string> calls;
};

class Options : public Object {
 public:
  static void Describe(TypeBuilder<Options>& type) {
    type.Name("Test.Options").Base<Object>();
    type.Fields<&Options::volume, &Options::next>();
  }
  float volume = 1;
  Ref<Options> next;
};

class ContentTest : public testing::Test, public ContentSource {
 protected:
  ContentTest() {
    Registry::Add<Gun>();
    Registry::Add<Options>();
    // Layer 2 has an empty name on purpose: it can be given by number alone, as the Muzzle in
    // kTank does.
    Layers::SetNames({"Default", "Player", "", "Monster"});
    Gun::calls.clear();
  }
  std::optional<std::string> Read(std::string_view name, ContentKind) override {
    const auto file = files.find(std::string(name));
    // An empty optional means that there is no such file, which differs from a file with empty
    // text.
    return file == files.end() ? std::nullopt : std::optional(file->second);
  }
  World world;
  std::map<std::string, std::string> files;
  Content content{*this};
};

// This is exactly what the writer produces, so any change of its layout has to be made here too.
// Two children are called Tower: the name finds the first, and the second is reached by its index,
// [1]. Component numbers count the Guns here from 1, so 2 is the first Tower's second Gun. Fields
// with default values are left out. The mask 4 is bit 2, the layer without a name, and therefore
// stays a number. Infinity is a string because JSON has no such number.
constexpr const char* kTank = R"({
  "name": "Tank",
  "tag": "Vehicle",
  "layer": "Monster",
  "position": [1, 0.1, -2.5],
  "components": [
    {
      "type": "Test.Gun",
      "fields": {
        "speed": 2.5,
        "muzzle": "Tower/Muzzle",
        "friends": ["Tower", {"object": "Tower", "component": 2}, {"object": [1], "component": 1}, null],
        "shot": {"asset": "Shot"},
        "table": {"asset": "Table"},
        "fade": [[0, 1, 0, -1], [2, 0, "Infinity", 0]],
        "targets": ["Player", "Monster"]
      }
    }
  ],
  "children": [
    {
      "name": "Tower",
      "active": false,
      "components": [
        {"type": "Test.Gun", "fields": {"enabled": false, "muzzle": "."}},
        {"type": "Test.Gun", "fields": {"targets": 4}}
      ],
      "children": [{"name": "Muzzle", "layer": 2}]
    },
    {"name": "Tower", "components": [{"type": "Test.Gun"}]}
  ]
}
)";

TEST_F(ContentTest, ATemplateIsReadAndWrittenBackAsTheSameText) {
  files = {{"Tank", kTank},
           {"Shot", R"({"name": "Shot", "components": [{"type": "Test.Gun"}]})"},
           {"Table", "1;2"}};
  SceneObject* const tank = content.FindTemplate("Tank");
  ASSERT_TRUE(tank);
  // Asking again returns the same object; a template is read once and shared.
  EXPECT_EQ(content.FindTemplate("Tank"), tank);
  const Gun& gun = *tank->GetComponent<Gun>();
  const auto towers = tank->GetTransform().GetChildren();
  EXPECT_EQ(gun.muzzle->GetName(), "Muzzle");
  EXPECT_EQ(gun.friends[2].Get(), towers[1]->GetComponent<Gun>());
  EXPECT_EQ(gun.shot, content.Find<Gun>("Shot"));
  EXPECT_EQ(gun.table->GetText(), "1;2");
  // Player is layer 1 and Monster layer 3, so bits 1 and 3 are set.
  EXPECT_EQ(gun.targets.bits, 0b1010);
  EXPECT_EQ(gun.turn, Vector3::Up());
  EXPECT_EQ(tank->GetLayer(), 3);
  // References that leave the tree are written as asset names, which the writer takes from this
  // map.
  EXPECT_EQ(
      ObjectWriter::WriteTemplate(*tank, {{&gun.shot->GetSceneObject(), "Shot"}, {gun.table.Get(), "Table"}}),
      kTank);
  // Reading a template runs none of its components' callbacks.
  EXPECT_THAT(Gun::calls, ElementsAre());

  const Gun& copy = *Instantiate(*tank).GetComponent<Gun>();
  // A reference to another asset is kept as it is, while one into the tree leads to the copy's own
  // object.
  EXPECT_EQ(copy.shot, gun.shot);
  EXPECT_NE(copy.muzzle, gun.muzzle);
  // The first Tower is inactive, so its two Guns stay silent; the line for Tower comes from the
  // second one. Both components are created before either is enabled.
  EXPECT_THAT(Gun::calls,
              ElementsAre("Tank(Clone).created", "Tower.created", "Tank(Clone).enabled", "Tower.enabled"));
}

TEST_F(ContentTest, SaysWhatIsWrongAndWhere) {
  const std::pair<const char*, const char*> cases[] = {
      {"{\n\"name\": x}", "Bad: line 2, column 9"},
      {"[]", "Bad: The JSON value is not an object"},
      {R"({"name": "A",
           "children": [
             {"name": "B"}, {"name": "C",
              "components": [{"type": "No.Such"}]}]})",
       "Bad, line 4: A/C: there is no component type \"No.Such\""},
      {R"({"name": "A", "components": [{"type": "Test.Options"}]})", "Test.Options cannot be added to [A]"},
      {R"({"name": "A", "components": [{"type": "Test.Gun", "fields": {
             "speed": 1,
             "muzzle": "B/C"}}]})",
       "Bad, line 3: A, Test.Gun.muzzle: there is no SceneObject at \"B/C\""},
      {R"({"name": "A", "components": [{"type": "Test.Gun", "fields": {"speed": []}}]})",
       "Bad, line 1: A, Test.Gun.speed: a JSON array is not a number"},
      {R"({"name": "A", "layer": "Moon"})", "there is no layer \"Moon\""},
      {R"({"name": "A", "children": 3})", "Bad, line 1: A: The JSON value is not an array"},
  };
  for (const auto& [text, message] : cases) {
    // The same name is used again and again, so a failure must not be remembered: the next attempt
    // has to read the new text.
    files["Bad"] = text;
    const LogCapture log;
    EXPECT_EQ(content.FindTemplate("Bad"), nullptr);
    // Exactly one line: an error must not be reported again on its way up.
    ASSERT_EQ(log.Lines().size(), 1u) << text;
    EXPECT_THAT(log.Lines()[0].text, HasSubstr(message));
  }
  // These leave the rest usable.
  files["Odd"] = R"({"name": "A", "size": 1, "components": [{"type": "Test.Gun", "fields": {
                       "spede": 2, "table": {"asset": "None"}}}]})";
  const LogCapture log;
  EXPECT_TRUE(content.FindTemplate("Odd"));
  // An unknown member, a misspelt field and a missing asset are reported, but the template is
  // still made.
  EXPECT_TRUE(log.Contains("Odd, line 1: A: unknown member \"size\""));
  EXPECT_TRUE(log.Contains("Odd, line 2: A, Test.Gun.spede: unknown field"));
  EXPECT_TRUE(log.Contains("Odd, line 2: A, Test.Gun.table: there is no TextAsset \"None\""));
}

TEST_F(ContentTest, FilesMayReferToEachOtherInARing) {
  files = {{"Hen",
            R"({"name": "Hen", "components": [{"type": "Test.Gun", "fields": {"shot": {"asset": "Egg"}}}]})"},
           {"Egg",
            R"({"name": "Egg", "components": [{"type": "Test.Gun", "fields": {"shot": {"asset": "Hen"}}}]})"},
           {"Loop", R"({"type": "Test.Options", "fields": {"volume": 0.5, "next": {"asset": "Loop"}}})"}};
  // Hen needs Egg, which needs Hen again. This ends only if a template can be found by name before
  // its own references are filled in.
  const Gun* const hen = content.Find<Gun>("Hen");
  EXPECT_EQ(hen->shot->shot.Get(), hen);
  const Options* const options = content.Find<Options>("Loop");
  ASSERT_TRUE(options);
  // A record may even refer to itself.
  EXPECT_EQ(options->next.Get(), options);
  // The writer ends its text with a line break, which the text above does not have.
  EXPECT_EQ(ObjectWriter::WriteRecord(*options, {{options, "Loop"}}), files["Loop"] + "\n");
}

TEST_F(ContentTest, WhatNobodyOutsideHoldsIsUnloaded) {
  files = {
      {"Hen",
       R"({"name": "Hen", "components": [{"type": "Test.Gun", "fields": {"shot": {"asset": "Egg"}}}]})"},
      {"Egg",
       R"({"name": "Egg", "components": [{"type": "Test.Gun", "fields": {"shot": {"asset": "Hen"}}}]})"},
      {"Cage", R"({"name": "Cage", "components": [{"type": "Test.Gun", "fields": {"muzzle": "Door", "table":
                  {"asset": "Table"}}}], "children": [{"name": "Door"}]})"},
      {"Table", "1;2"}};
  // Hen is held by its object, and Egg by one of its components through a Ref to the base class
  // Object. Either kind must keep the whole template.
  Ref<SceneObject> hen = content.FindTemplate("Hen");
  Ref<Object> held = content.Find<Gun>("Egg");
  const Ref<TextAsset> table = content.Find<TextAsset>("Table");
  // The copy lives in the world and refers to Table, but no longer to the template it was made
  // from.
  SceneObject& cage = Instantiate(*content.FindTemplate("Cage"));
  content.UnloadUnused();
  // Four are loaded, and Cage is the one that goes.
  EXPECT_EQ(content.Size(), 3u) << "only the cage's template goes: its copy needs the table alone";
  EXPECT_TRUE(cage.GetComponent<Gun>()->table);
  held = nullptr;
  hen = nullptr;
  content.UnloadUnused();
  // Hen and Egg still refer to each other, so asking whether anything refers to them would keep
  // both for good. What counts is whether they can be reached from outside, which leaves Table.
  EXPECT_EQ(content.Size(), 1u) << "a ring holds itself but nobody else does";
  EXPECT_TRUE(table);
}

TEST_F(ContentTest, OnlyWhatHasANameCanBeWritten) {
  SceneObject& root = world.CreateBlank("a");
  // The stranger is neither below the root nor in a map of names, so no text could lead back to
  // it. The writer has to throw rather than drop the reference.
  root.AddComponent<Gun>().muzzle = &world.CreateObject("stranger");
  EXPECT_THROW(ObjectWriter::WriteTemplate(root), FileError);
}

TEST_F(ContentTest, ScenesLoadBesideEachOtherAndWhole) {
  // Room refers to an object inside Camera, which comes later, and Camera refers back to Room.
  // References can therefore be resolved only when all the objects exist.
  files["fight"] = R"({
  "settings": {"fog": true},
  "objects": [
    {"name": "Room", "components": [{"type": "Test.Gun", "fields": {"muzzle": "Camera/Lens"}}]},
    {
      "name": "Camera",
      "components": [{"type": "Test.Gun", "fields": {"friends": ["Room"]}}],
      "children": [{"name": "Lens"}, {"name": "Off", "active": false, "components": [{"type": "Test.Gun"}]}]
    }
  ]
}
)";
  SceneObject& before = world.CreateObject("before");
  Scene* const scene = content.LoadScene("fight");
  ASSERT_TRUE(scene);
  // All components of the scene are created before the first is enabled. The Gun on the inactive
  // Off does neither.
  EXPECT_THAT(Gun::calls, ElementsAre("Room.created", "Camera.created", "Room.enabled", "Camera.enabled"));
  EXPECT_EQ(world.FindScene("fight"), scene);
  EXPECT_TRUE(scene->GetSettings()["fog"].ToBool());
  EXPECT_EQ(world.Find("Room")->GetComponent<Gun>()->muzzle.Get(), world.Find("/Camera/Lens"));
  EXPECT_EQ(ObjectWriter::WriteScene(*scene), files["fight"]);
  const LogCapture log;
  // A scene that does not exist gives null and leaves the loaded one alone.
  EXPECT_EQ(content.LoadScene("none"), nullptr);
  world.UnloadScene(*scene);
  EXPECT_EQ(world.Find("Room"), nullptr);
  // Unloading takes the scene's own objects and nothing that was in the world before.
  EXPECT_EQ(world.Find("before"), &before);
}

TEST(Curve, IsSmoothBetweenItsKeysAndFlatOutside) {
  const float inf = std::numeric_limits<float>::infinity();
  // A key is time, value, slope before it and slope after it. The keys are given out of order, so
  // the curve has to sort them.
  const Curve curve({{2, 4, 2, 0}, {0, 0, 0, 2}, {3, 5, inf, 0}, {4, 6, 0, 0}});
  // From 0 to 2 both slopes are 2 and the value rises by 4, so the curve is a straight line: 0.5
  // gives 1. The infinite slope before time 3 makes a step: 2.9 still gives 4. From 3 to 4 the
  // slopes are 0, and the middle is 5.5. Before the first and after the last key the end values
  // hold.
  const std::pair<float, float> cases[] = {{-1, 0},   {0, 0}, {0.5f, 1},    {1, 2}, {2, 4},
                                           {2.9f, 4}, {3, 5}, {3.5f, 5.5f}, {9, 6}};
  for (const auto& [time, value] : cases) EXPECT_FLOAT_EQ(curve.Evaluate(time), value) << time;
  // Without keys the value is 0.
  EXPECT_EQ(Curve().Evaluate(1), 0);
}

}  // namespace
}  // namespace engine
