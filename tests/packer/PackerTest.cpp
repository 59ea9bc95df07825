/*
 * Writes small source folders, packs them, and checks the outcome from the client's side or by the
 * errors told. Pack hands each packed file to a callback, while PackFolder writes into a folder.
 * Tests that load through the manager pack into folders.shippedAssets, request objects with
 * callbacks and then run some frames before they look at the results. Layer names, registered
 * types and the viewer count are shared by the whole program. The paths of the hero and the sample
 * are relative, so the tests need the project's root as working directory.
 */
#include "packer/Packer.h"

#include "VTPackSystem/ConfigLoader.h"
#include "VTPackSystem/LuaManager.h"
#include "engine/Instantiate.h"
#include "engine/Layers.h"
#include "engine/scene/animation/LayeredAnimation.h"
#include "engine/scene/physics/EngineCollider.h"
#include "engine/scene/rendering/Mesh.h"
#include "engine/scene/rendering/Renderer.h"
#include "engine/scene/rendering/Shader.h"
#include "packer/import/Imported.h"
#include "tests/VTPackSystem/BundleFixture.h"
#include "tests/engine/sound/Tones.h"

namespace packer {
namespace {

using namespace VTPackSystem;

using testing::ElementsAre;
using testing::HasSubstr;

// Effects, configs and scripts are searched in subfolders too, which is how
// effects/fire/Spark.json is found. No rule covers the "shared" folder, so a file there can only
// get packed because another one refers to it.
constexpr const char* kRules = R"({"type": "VTPackSystem.ResourceConfig", "fields": {"configs": [
  {"resType": "Character", "path": "character", "bundleFolder": "character"},
  {"resType": "Effect", "path": "effects", "bundleFolder": "effect", "searchOption": "AllDirectories"},
  {"resType": "Scene", "path": "scenes", "bundleFolder": "scene"},
  {"resType": "Config", "path": "config", "bundleFolder": "config", "bundleType": "Config",
   "filters": "*", "searchOption": "AllDirectories"},
  {"resType": "Lua", "path": "lua", "bundleFolder": "lua", "bundleType": "Lua",
   "filters": "*.lua", "searchOption": "AllDirectories"}
]}})";

class PackerTest : public BundleTest {
 protected:
  // Every folder that a rule names is created, so a test can leave out the kinds of files it
  // doesn't care about.
  PackerTest() {
    Source("Resources/ResourceConfig.json", kRules);
    Source("Resources/ProjectSettings.json",
           R"({"type": "Engine.ProjectSettings", "fields": {"layers": ["Default", "Player"]}})");
    for (const char* name : {"character", "effects", "scenes", "config", "lua"})
      std::filesystem::create_directories(source / name);
  }
  // Writing to a path again replaces the file, which the tests use to change the settings made by
  // the constructor.
  void Source(const std::string& path, const std::string& text) const {
    engine::WriteFile(source / path, text);
  }
  // Collects names and bytes in memory. Comparing two such maps compares the set of files and
  // their contents at once.
  std::map<std::string, std::string> Packed() const {
    std::map<std::string, std::string> files;
    EXPECT_THAT(Pack(source, [&](auto& path, auto& bytes) { files[path] = bytes; }).errors, ElementsAre());
    return files;
  }
  const std::filesystem::path source = folder.path / "source";
};

TEST_F(PackerTest, TheClientLoadsWhatWasPacked) {
  Source("Resources/Loc/en/launcher.txt", "Hello");
  // Big Boss and Minion refer to each other. Packing and loading must both cope with the circle,
  // and the client must end up with one object of each.
  Source("character/Big Boss.json", R"({"name": "Big Boss", "components": [
    {"type": "VTPackSystem.ResourceConfigManager", "fields": {"resourceConfig": {"asset": "Options"}}}],
    "children": [{"name": "Arm", "components": [
      {"type": "Test.Holder", "fields": {"minion": {"asset": "Minion"}}}]}]})");
  Source("character/Minion.json", R"({"name": "Minion", "components": [
    {"type": "Test.Holder", "fields": {"minion": {"asset": "Big Boss"}}}]})");
  Source("effects/fire/Spark.json", R"({"name": "Spark"})");
  Source("shared/Options.json", R"({"type": "VTPackSystem.ResourceConfig"})");
  Source("scenes/fight.json", R"({"objects": [{"name": "Room"}]})");
  Source("config/proto/dictionary.json", "[\"a\"]");
  Source("config/gameVersion.csv", "a\n1\n");
  Source("lua/ui/Login.lua", "return 1");

  // A component known to this test alone. It has to be registered before PackFolder, which meets
  // "Test.Holder" in the sources.
  struct Holder : engine::Component {
    static void Describe(engine::TypeBuilder<Holder>& type) {
      type.Name("Test.Holder").Base<Component>().Fields<&Holder::minion>();
    }
    engine::Ref<engine::SceneObject> minion;
  };
  engine::Registry::Add<Holder>();
  const PackResult result = PackFolder(source, folders.shippedAssets);
  EXPECT_THAT(result.errors, ElementsAre());

  ResourceConfig config;
  // The explicit std::pair gives the list its element type; the second entry in braces is
  // converted to it.
  for (const auto& [type, name] : {std::pair(ResourceType::Config, "config"), {ResourceType::Lua, "lua"}}) {
    ResourceConfigData rule;
    rule.resType = type;
    rule.bundleFolder = name;
    config.configs.push_back(rule);
  }
  ResourcePathUtil::Init(config);
  // Starts before the first load so that the check at the end of the test sees errors logged on
  // the way.
  const engine::LogCapture log;
  auto& scripts = manager->GetSceneObject().AddComponent<LuaManager>();
  engine::Ref<engine::SceneObject> boss, spark;
  manager->LoadCharacter("Big Boss", [&](engine::SceneObject* object) { boss = object; });
  manager->LoadEffect("Spark", [&](engine::SceneObject* object) { spark = object; });
  manager->LoadScene("fight", {});
  ConfigLoader::Init({});
  LuaLoader& loader = scripts.GetLoader();
  loader.Init();
  // The loads above only ask for objects. The callbacks fill boss and spark by the end of these
  // frames, so the checks can't move up.
  Frames(4);
  ASSERT_TRUE(boss);
  const auto& minion = boss->GetComponentInChildren<Holder>(true)->minion;
  ASSERT_TRUE(minion);
  // The way back leads to the very object that the callback received, not to a second copy of it.
  EXPECT_EQ(minion->GetComponent<Holder>()->minion, boss);
  EXPECT_TRUE(boss->GetComponent<ResourceConfigManager>()->resourceConfig) << "packed along";
  EXPECT_THAT(opener.opened, testing::Contains("minion")) << "a bundle of its own";
  EXPECT_TRUE(spark);
  EXPECT_TRUE(world.Find("Room"));
  // The dot stands for the folder: config/proto/dictionary.json is asked for as
  // "proto.dictionary".
  EXPECT_EQ(ConfigLoader::GetConfigFileContent("proto.dictionary"), "[\"a\"]");
  EXPECT_TRUE(ConfigLoader::GetConfigCSVLuaTable("gameVersion"));
  EXPECT_EQ(loader.ReadFile("ui/Login.lua"), "return 1");
  for (const auto& line : log.Lines()) EXPECT_NE(line.level, engine::LogLevel::Error) << line.text;
  ConfigLoader::Clear();

  BundleAssets builtIn;
  const auto bundle = AssetBundle::Open(folders.shippedAssets / "builtin.ab");
  builtIn.Add(bundle);
  // Files below Resources are found by their path from there without the extension, so
  // Resources/Loc/en/launcher.txt becomes "Loc/en/launcher".
  EXPECT_EQ(builtIn.GetContent().Find<engine::TextAsset>("Loc/en/launcher")->GetText(), "Hello");
}

// First packs a shader that includes another file and finds it by the name in its text, not by its
// file name. Then adds three faulty ones, which must all be told in a single run.
TEST_F(PackerTest, ShadersBecomeOneTableWithTheNamesThatMaterialsUse) {
  Source("Resources/looks/Half.glsl", "vec4 Half() { return vec4(0.5); }");
  Source("Resources/looks/Grey.shader", R"(shader Packed/Grey
queue 2450
texture _MainTex
global float _Rate
pass
fragment
#include "Half.glsl"
vec4 Fragment() { return Half(); }
)");
  ASSERT_THAT(PackFolder(source, folders.shippedAssets).errors, ElementsAre());
  BundleAssets builtIn;
  const auto bundle = AssetBundle::Open(folders.shippedAssets / "builtin.ab");
  builtIn.Add(bundle);
  // Find searches by name among the shaders known to the engine, so the table has to be applied
  // first.
  builtIn.GetContent().Find<engine::ShaderTable>("Shaders")->Apply();
  const engine::Shader* const shader = engine::Shader::Find("Packed/Grey");
  ASSERT_TRUE(shader);
  EXPECT_EQ(shader->renderQueue, 2450);
  EXPECT_TRUE(shader->Declares("_MainTex"));
  EXPECT_FALSE(shader->Declares("_Rate")) << "belongs to no material";
  EXPECT_THAT(shader->text, HasSubstr("vec4 Half() {"));

  // Its file name is new, but the name inside is that of Grey.shader, and materials could not tell
  // the two apart.
  Source("Resources/looks/Copy.shader", "shader Packed/Grey\npass\nfragment\n");
  Source("Resources/looks/Odd.shader", "shader Packed/Odd\npass\nblend odd\n");
  Source("Resources/looks/Lost.shader", "shader Packed/Lost\npass\nfragment\n#include \"None.glsl\"\n");
  // ElementsAre also fixes the order, Copy, Lost, Odd, which is not the order in which the files
  // were written above.
  EXPECT_THAT(PackFolder(source, folders.shippedAssets).errors,
              ElementsAre(HasSubstr("Copy.shader has the same name"),
                          HasSubstr("Lost.shader: line 4: there is no file"),
                          HasSubstr("Odd.shader: line 3: \"odd\"")));
}

TEST_F(PackerTest, AModelBecomesAPlayableCharacter) {
  // Without further options copy takes the files directly in the folder and leaves out subfolders.
  std::filesystem::copy("tests/packer/hero", source / "character");
  // The length is given because the text contains zero bytes; without it the string would end at
  // the first one.
  Source("character/Step.wav", std::string("RIFF\x28\0\0\0WAVEfmt \x10\0\0\0\x01\0\x01\0\x40\x1f\0\0"
                                           "\x80\x3e\0\0\x02\0\x10\0"
                                           "data\x04\0\0\0\0\0\x01\0",
                                           48));
  ASSERT_THAT(PackFolder(source, folders.shippedAssets).errors, ElementsAre());
  engine::Layers::SetNames({"Default", "Player"});
  const engine::LogCapture log;
  engine::Ref<engine::SceneObject> fighter;
  manager->LoadCharacter("Fighter", [&](engine::SceneObject* object) { fighter = object; });
  Frames(4);
  // On failure the last line of the log usually says more than an empty reference.
  ASSERT_TRUE(fighter) << log.Lines().back().text;
  const auto& animation = *fighter->GetComponent<engine::LayeredAnimation>();
  EXPECT_TRUE(animation.FindClip("Default", 0)->loops);
  EXPECT_FALSE(animation.FindClip("Hit", 0)->loops);
  EXPECT_EQ(animation.GetAnimationClipByName("Default")->length, 1);
  EXPECT_EQ(animation.GetAnimationClipByName("Default")->events[0].stringParameter, "step");
  EXPECT_EQ(engine::FindCollider(*fighter)->GetReach(), 0) << "a capsule tells nothing";

  // The copy must be whole in itself: its skin has to point to the bones of the copy, not to those
  // of the original. That is why the spine is looked up below the copy.
  engine::SceneObject& copy = engine::Instantiate(*fighter);
  const auto& skin = *copy.GetComponentInChildren<engine::SkinnedMeshRenderer>();
  engine::Transform& spine = *copy.GetTransform().Find("Model/Hips/Spine");
  EXPECT_EQ(skin.bones[1], &spine);
  EXPECT_EQ(skin.GetSharedMaterial()->GetShaderName(), "Custom/Character/CharacterFace");
  EXPECT_EQ(skin.GetSharedMaterial()->GetTexture("_MainTex")->width, 2);
  EXPECT_EQ(skin.localBounds.center, (engine::Vector3{-0.5f, 1, 0}))
      << "the other way round than in the file";
  const engine::MeshData& mesh = skin.sharedMesh->GetData();
  // A bind pose takes a point of the mesh into the space of its bone. Here (0, 1, 0) becomes the
  // origin, so bone 1 rests at height 1.
  EXPECT_EQ(mesh.bindPoses[1].Point({0, 1, 0}), engine::Vector3::Zero());
  EXPECT_EQ(mesh.uv[0].y, 0);
  const auto corner = [&](size_t i) { return mesh.vertices[mesh.triangles[0][i]]; };
  // The cross product of two edges points to the side from which the corners run in the expected
  // order, and must agree with the stored normal. Mirroring a model reverses that order, so an
  // importer that turns the positions but not the indices would make this negative.
  EXPECT_GT((corner(1) - corner(0)).Cross(corner(2) - corner(0)).Dot(mesh.normals[0]), 0)
      << "shows its inside";

  // The count is static and would reach into later tests, so it is lowered again after the pose
  // has been checked.
  ++engine::Animator::viewerCount;
  Frames(1);
  // Half a second is the middle of the clip, whose length of 1 was checked above. Sample applies
  // the pose at once, without waiting for a frame.
  copy.GetComponent<engine::LayeredAnimation>()->GetState("Default").time(0.5f);
  copy.GetComponent<engine::LayeredAnimation>()->Sample();
  // Angles are told from 0 to 360 here, so a turn by -90 degrees reads as 270.
  EXPECT_NEAR(spine.GetLocalEulerAngles().z, 270, 0.01);
  --engine::Animator::viewerCount;
  for (const auto& line : log.Lines()) EXPECT_NE(line.level, engine::LogLevel::Error) << line.text;
}

TEST_F(PackerTest, AModelInAPageIsOnThePagesLayer) {
  // Replaces the constructor's settings. The place in the list is the layer's number: AttackBox is
  // 1 and UIAvatar is 2.
  Source("Resources/ProjectSettings.json",
         R"({"type": "Engine.ProjectSettings", "fields": {"layers": ["Default", "AttackBox", "UIAvatar"]}})");
  // Takes just the model with its data and picture; the page below is the one character that uses
  // it.
  for (const char* name : {"Body.gltf", "Body.bin", "Skin.png"})
    std::filesystem::copy(std::filesystem::path("tests/packer/hero") / name, source / "character");
  Source("character/Page.json", R"({"name": "Page", "children": [
           {"name": "Shown", "layer": "UIAvatar", "children": [{"name": "Hat"}], "model": "Body"},
           {"name": "Range", "layer": "AttackBox", "model": "Body"}]})");
  ASSERT_THAT(PackFolder(source, folders.shippedAssets).errors, ElementsAre());
  // GetLayer returns numbers, so the names must stand in the same order as in the packed settings.
  engine::Layers::SetNames({"Default", "AttackBox", "UIAvatar"});
  engine::Ref<engine::SceneObject> page;
  manager->LoadCharacter("Page", [&](engine::SceneObject* object) { page = object; });
  Frames(4);
  ASSERT_TRUE(page);
  const auto layerOf = [&](const char* part) {
    return page->GetTransform().Find(part)->GetSceneObject().GetLayer();
  };
  // The nodes that come from the model take over the layer of a page's object on UIAvatar.
  for (const char* part : {"Shown/Hips", "Shown/Hips/Spine"}) EXPECT_EQ(layerOf(part), 2) << part;
  // Hat is written in the page itself and keeps its own layer, the default 0. The model below
  // Range stays on 0 too, so AttackBox is not passed down as UIAvatar is.
  for (const char* part : {"Shown/Hat", "Range/Hips", "Range/Hips/Spine"})
    EXPECT_EQ(layerOf(part), 0) << part;
}

// Faces in the same place flicker.
TEST_F(PackerTest, TheLidOfTheSamplesChestEndsBesideItsBox) {
  // Reads the sample's model by the importer alone; nothing is packed here.
  const auto assets = Import("sample/models/ChestModel.glb", "ChestModel");
  // The name alone isn't enough to pick the mesh, so the kind of content is compared as well.
  const auto found = std::ranges::find_if(assets, [](const ImportedAsset& asset) {
    return asset.name == "ChestModel/Chest" && asset.kind == engine::ContentKind::Text;
  });
  ASSERT_NE(found, assets.end());
  const engine::MeshData mesh = engine::ReadMesh(found->content);
  std::map<int32_t, std::set<uint16_t>> bonesByPlace;  // of the faces that look aside, in millimetres
  for (const auto& triangles : mesh.triangles) {
    for (size_t i = 0; i < triangles.size(); i += 3) {
      // Rounding to whole millimetres puts corners together that differ only by tiny errors:
      // 0.2504 and 0.2498 both give 250.
      const auto placeOf = [&](size_t k) {
        return static_cast<int32_t>(std::lround(mesh.vertices[triangles[i + k]].x * 1000));
      };
      // A triangle whose three corners share one x lies in a plane that faces sideways. The first
      // bone of its first corner stands for the part it belongs to, lid or box.
      if (placeOf(0) == placeOf(1) && placeOf(0) == placeOf(2))
        bonesByPlace[placeOf(0)].insert(mesh.influences[triangles[i]].bones[0]);
    }
  }
  // Without this an empty map would pass the loop below, which would then prove nothing.
  EXPECT_GT(bonesByPlace.size(), 4u);
  // Two bones at one place would mean that faces of separately moving parts lie in the same plane.
  for (const auto& [place, bones] : bonesByPlace) EXPECT_EQ(bones.size(), 1u) << place;
}

TEST_F(PackerTest, DamagedFilesOfOtherToolsAreErrors) {
  // Each round damages one file of an otherwise complete set, so the first error must come from
  // that file.
  for (const char* name : {"Body.gltf", "Body.bin", "Skin.png", "Letter.ttf"}) {
    // The folder is emptied at the end of each round because copy fails when a target file already
    // exists.
    std::filesystem::copy("tests/packer/hero", source / "character");
    const std::string whole = engine::ReadFile(source / "character" / name);
    // Keeps the first two thirds: of 900 bytes, 600 remain. The beginning stays intact, so the
    // damage shows only further on.
    Source(std::string("character/") + name, whole.substr(0, whole.size() * 2 / 3));
    const auto errors = Pack(source, [](auto&, auto&) {}).errors;
    ASSERT_FALSE(errors.empty()) << name;
    // Body.bin is no source of its own but data of Body.gltf, so the error names the file that
    // refers to it.
    EXPECT_THAT(errors[0], HasSubstr(std::string(name) == "Body.bin" ? "Body.gltf" : name));
    std::filesystem::remove_all(source / "character");
    std::filesystem::create_directories(source / "character");
  }
}

TEST_F(PackerTest, TheSameFilesGiveTheSameBytes) {
  Source("character/a.json", R"({"name": "a"})");
  Source("character/b.json", R"({"name": "b"})");
  const auto first = Packed();
  EXPECT_EQ(first.size(), 10u);
  // Moves a.json away, writes it anew and deletes the moved one. The contents are as before, but
  // the file is a new one and the folder may list its files in another order; neither may change
  // the packed bytes.
  std::filesystem::rename(source / "character/a.json", source / "character/c.json");
  Source("character/a.json", R"({"name": "a"})");
  std::filesystem::remove(source / "character/c.json");
  EXPECT_EQ(Packed(), first);

  const auto target = folder.path / "target";
  EXPECT_EQ(PackFolder(source, target).written, 10u);
  Source("character/b.json", R"({"name": "new"})");
  std::filesystem::remove(source / "character/a.json");
  // A file the packer did not write. The second run must remove the bundle of the deleted a.json
  // yet leave this one alone.
  engine::WriteFile(target / "android/character/mine.txt", "not a bundle");
  const PackResult again = PackFolder(source, target);
  // Files whose bytes are unchanged are not written again. Of the ten, only b's bundle and the
  // manifest that lists the bundles differ.
  EXPECT_EQ(again.written, 2u) << "the bundle and the manifest";
  EXPECT_FALSE(std::filesystem::exists(target / "android/character/a.ab"));
  EXPECT_TRUE(std::filesystem::exists(target / "android/character/mine.txt"));
}

TEST_F(PackerTest, SaysWhatIsWrongAndWhere) {
  const auto at = [&](const std::string& rest) { return (source / rest).string(); };
  using namespace std::string_literals;
  // The header of a JPEG picture of 16385 x 1 pixels.
  const std::string wide =
      "\xff\xd8\xff\xc0\0\x0b\x08\0\x01\x40\x01\x01\x01\x11\0\xff\xda\0\x08\x01\x01\0\0?\0"s;
  const std::tuple<const char*, std::string, std::string> cases[] = {
      {"character/a.json", "{\n\"name\": }", at("character/a.json") + ": line 2, column 9"},
      {"character/a.json", "{\n\"name\": \"a\",\n\"x\": {\"asset\": \"None\"}}",
       at("character/a.json") + ", line 3: there is no \"None\""},
      {"character/a.json", R"({"objects": []})",
       at("character/a.json") + ": a scene needs a rule for scenes"},
      {"scenes/a.json", R"({"name": "a"})", at("scenes/a.json") + ": this is no scene"},
      {"effects/Same One.json", "{}", at("effects/same_one.json") + ": " + at("effects/Same One.json")},
      {"config/a.json", "{\n]", at("config/a.json") + ": line 2"},
      {"config/a.csv", "id,__types:id\n1,", at("config/a.csv") + ": line 1"},
      {"config/a.doc", "", at("config/a.doc") + ": a table is"},
      {"character/a.json", "{\n\"name\": \"a\",\n\"model\": \"None\"}",
       at("character/a.json") + ", line 3: there is no model \"None\""},
      {"character/a.wav", "RIFF", at("character/a.wav") + ": a damaged sound"},
      {"character/a.jpg", "\xff\xd8\xff", at("character/a.jpg") + ": a damaged JPEG"},
      {"character/a.jpg", wide, at("character/a.jpg") + ": the picture is larger"},
      {"character/a.json", R"({"children": [{"layer": "Moon"}]})", "line 1: there is no layer \"Moon\""},
      {"lua/a.lua", "local x = 1\nif x", at("lua/a.lua") + ":2: "},
      {"Resources/ResourceConfig.json", "{\n\"type\": \"Nothing\"}", "line 2: there is no type \"Nothing\""},
  };
  // The partner for "Same One.json": both names become the same once capitals and spaces are
  // replaced. It stays for all cases and must give no error by itself.
  Source("effects/same_one.json", "{}");
  for (const auto& [file, text, message] : cases) {
    Source(file, text);
    std::string errors;
    // Mistakes reach the caller in two ways, as a list or as an exception, and the cases cover
    // both. Either way the text ends up in errors.
    try {
      for (const std::string& error : Pack(source, [](auto&, auto&) {}).errors) errors += error + "\n";
    } catch (const engine::FileError& error) {
      errors = error.what();
    }
    EXPECT_THAT(errors, HasSubstr(message));
    // Listed errors get a line break each, an exception's text gets none. Equality therefore means
    // at most one message of one line, with no errors that merely follow from the first.
    EXPECT_EQ(std::ranges::count(errors, '\n'), errors.ends_with('\n')) << errors;
    // The next case must not meet this file. The rules themselves are removed after the case that
    // damages them, so that case has to stay last.
    std::filesystem::remove(source / file);
  }
}

TEST_F(PackerTest, JoinsSoundsToBanks) {
  Source("Resources/ResourceConfig.json", R"({"type": "VTPackSystem.ResourceConfig", "fields": {"configs": [
    {"resType": "AudioBank", "path": "sounds", "bundleFolder": "audio"}]}})");
  // Takes the list as JSON text, quotes included; an empty text gives an empty list. The master
  // bank is Main throughout.
  const auto settings = [&](const std::string& banks) {
    Source(
        "Resources/SoundSettings.json",
        R"({"type": "Engine.SoundSettings", "fields": {"masterBanks": ["Main"], "banks": [)" + banks + "]}}");
  };
  const auto bank = [&](const std::string& name, const std::string& event) {
    Source("sounds/" + name + ".json",
           R"({"type": "Engine.SoundBank", "fields": {"events": [)" + event + "]}}");
  };
  settings(R"("Wolves")");
  Source("sounds/Howl1.wav", engine::MakeTone(0.2));
  bank("Main", "");
  bank("Wolves", R"({"path": "event:/howl", "sounds": ["Howl1"]})");
  EXPECT_THAT(PackFolder(source, folder.path / "packed").errors, ElementsAre());

  engine::SoundSystem sound;
  // No source is called "Main.strings": the packer makes this bank itself. It is loaded along with
  // the others before an event is asked for by its path.
  for (const std::string name : {"Main.strings", "Main", "Wolves"}) {
    const auto bundle = AssetBundle::Open(folder.path / "packed/android/audio" /
                                          ResourcePathUtil::GetResAssetBundleName("SoundBank/" + name));
    EXPECT_EQ(sound.LoadBank(name, bundle->Read(bundle->GetEntries().front()), true),
              engine::SoundResult::Ok);
  }
  engine::EventInstance howl;
  EXPECT_EQ(sound.CreateInstance("event:/howl", howl), engine::SoundResult::Ok);

  const auto errors = [&] { return PackFolder(source, folder.path / "packed").errors; };
  settings(R"("Bears")");
  EXPECT_THAT(errors(), ElementsAre(HasSubstr("no sound bank \"Bears\"")));
  // Drops the missing Bears so that the next run tells just the fault in the bank.
  settings("");
  bank("Wolves", R"({"path": "event:/howl", "sounds": ["Howl2"]})");
  EXPECT_THAT(errors(), ElementsAre(HasSubstr("no sound \"Howl2\"")));
  // An event that fades out at 3 but starts fading at 9 makes no sense and is refused.
  bank("Wolves", R"({"path": "event:/howl", "sounds": ["Howl1"], "nearest": 9, "farthest": 3})");
  EXPECT_THAT(errors(), ElementsAre(HasSubstr("\"event:/howl\" ends nearer")));

  const std::string howl1 = R"({"path": "event:/howl", "sounds": ["Howl1"]})";
  const auto isTold = ElementsAre(HasSubstr("Wolves.json, line 2: there is another event \"event:/howl\""));
  settings(R"("Wolves")");
  bank("Wolves", howl1 + ",\n" + howl1);
  EXPECT_THAT(PackFolder(source, folder.path / "packed").warnings, isTold);
  bank("Main", howl1);
  bank("Wolves", "\n" + howl1);
  EXPECT_THAT(PackFolder(source, folder.path / "packed").warnings, isTold);
}

}  // namespace
}  // namespace packer
