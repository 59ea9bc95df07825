/*
 * Checks what fighters and objects look like while several things change their materials at once:
 * fades, cloaks, glows, swaps, riding and grass, besides map marks, faces and aim shapes. A look
 * is an operator from RendererHolder::BuildOperator that lasts as long as the test keeps it; the
 * higher number wins. Most tests overlap such looks in an awkward order and then compare the worn
 * material with the one from the start, by its address. The riders add the fighter's stealth on
 * top, through BattleLooks as the current CharacterView.
 */
#include "battle/actors/CharacterCustomization.h"
#include "battle/actors/Types.h"
#include "battle/fighters/CloakGrass.h"
#include "engine/ObjectPool.h"
#include "engine/scene/SceneTypes.h"
#include "tests/battle/Arena.h"
#include "view/Types.h"
#include "view/aim/DrawMeshManager.h"
#include "view/looks/BattleLooks.h"
#include "view/looks/DamageGlow.h"
#include "view/looks/FaceController.h"
#include "view/looks/MaterialSwitcher.h"
#include "view/looks/RendererHolder.h"

namespace battle {
namespace {

using engine::Material;
using engine::MeshRenderer;
using engine::Vector2;
using engine::Vector3;

class LooksTest : public Arena {
 protected:
  LooksTest() {
    engine::RegisterSceneTypes();
    RegisterViewTypes();
  }
  // The manager is a static instance, so the shapes it made for one test would otherwise remain
  // for the next.
  ~LooksTest() override { DrawMeshManager::Instance.Release(); }

  // Gives each part a material of its own, solid red, so that alpha 1 means an uncovered part. The
  // fixture owns them in the order of the calls: materials[0] belongs to the part made first.
  MeshRenderer& AddPart(const std::string& name, engine::SceneObject* parent = nullptr) {
    auto& part =
        world.CreateObject(name, parent ? &parent->GetTransform() : nullptr).AddComponent<MeshRenderer>();
    Material& material = *materials.emplace_back(Material::Make(nullptr));
    material.SetColor("_Color", {1, 0, 0, 1});
    part.SetMaterial(&material);
    return part;
  }
  // Reads the material worn at the moment, which under a look isn't the part's own.
  static float AlphaOf(const MeshRenderer& part) { return part.GetSharedMaterial()->GetColor("_Color").a; }

  std::vector<std::unique_ptr<Material>> materials;
};

TEST_F(LooksTest, AnObjectWearsItsStrongestLook) {
  MeshRenderer& body = AddPart("Body");
  engine::SceneObject& object = body.GetSceneObject();
  MeshRenderer& ring = AddPart("Ring", &world.CreateObject("Circle", &object.GetTransform()));
  const Material* const own = body.GetSharedMaterial();

  // The values are the object, the strength of the look and its settings, of which the second is
  // the alpha.
  auto faded = RendererHolder::BuildOperator(object, 5, {"", 0.25f, false});
  EXPECT_EQ(AlphaOf(body), 0.25f);
  EXPECT_EQ(AlphaOf(ring), 0.25f);
  // A look of equal strength doesn't replace the one that is there: the caller gets nothing, and
  // the alpha stays 0.25.
  EXPECT_FALSE(RendererHolder::BuildOperator(object, 5, {"", 0.75f, false}));
  auto cloaked = RendererHolder::BuildOperator(object, 15, {"", 0, true});
  EXPECT_EQ(AlphaOf(body), 0);
  // The cloak leaves out what lies under Circle. The fade that had reached the ring is gone as
  // well, so it is back at 1 and not at 0.25.
  EXPECT_EQ(AlphaOf(ring), 1);
  // It was replaced; what it does now reaches nobody.
  faded->SetAlpha(0.75f);
  faded.reset();
  EXPECT_EQ(AlphaOf(body), 0);
  // The fade doesn't return after the cloak, since it ended for good when it was replaced. The
  // body wears its own material object, not an equal copy.
  cloaked.reset();
  EXPECT_EQ(body.GetSharedMaterial(), own);
}

TEST_F(LooksTest, AnOverrideNeverMakesTransparentPartsMoreSolid) {
  MeshRenderer& shadow = AddPart("Shadow");
  shadow.GetMaterial()->SetRenderQueue(3000);
  shadow.GetMaterial()->SetColor("_Color", {0, 0, 0, 0.25f});
  // The part is already at 0.25, so a look of 0.5 would make it more solid. The lower of the two
  // counts: first 0.25, then 0.125.
  const auto cloak = RendererHolder::BuildOperator(shadow.GetSceneObject(), 15, {"", 0.5f, true});
  EXPECT_EQ(AlphaOf(shadow), 0.25f);
  cloak->SetAlpha(0.125f);
  EXPECT_EQ(AlphaOf(shadow), 0.125f);
}

TEST_F(LooksTest, AFighterIsHitWhileItFades) {
  MeshRenderer& body = AddPart("Body");
  engine::SceneObject& object = body.GetSceneObject();
  const auto glow = [&] { return body.GetSharedMaterial()->GetColor("_GlowColor").r; };
  // The material needs the glow colour at 0 before the hit, so that its return can be told from a
  // glow left over.
  materials[0]->SetColor("_GlowColor", {0, 0, 0, 1});
  auto& hit = object.AddComponent<DamageGlow>();
  auto faded = RendererHolder::BuildOperator(object, 5, {"", 0.75f, false});
  hit.Begin({1, 1, 1, 1}, 1);
  // Changing the alpha in the middle of a hit must keep the glow: both live in the material that
  // covers the body.
  faded->SetAlpha(0.25f);
  EXPECT_EQ(AlphaOf(body), 0.25f);
  EXPECT_EQ(glow(), 1);
  hit.End();
  faded.reset();

  // It fades while it glows.
  hit.Begin({1, 1, 1, 1}, 1);
  // The other order: the fade begins on a body that already glows and takes the glow over. When
  // the hit ends, the glow must leave both the covering material and the one that returns after
  // the fade.
  faded = RendererHolder::BuildOperator(object, 5, {"", 0.75f, false});
  EXPECT_EQ(glow(), 1);
  hit.End();
  EXPECT_EQ(glow(), 0);
  faded.reset();
  EXPECT_EQ(glow(), 0);
}

// Scripts may hand a flag from one fighter to the next.
TEST_F(LooksTest, AnObjectHasTheLookOfItsCarrierAlone) {
  MeshRenderer& flag = AddPart("Flag");
  const Material* const own = flag.GetSharedMaterial();
  engine::Transform& object = flag.GetTransform();
  engine::SceneObject& hidden = AddPart("Hidden").GetSceneObject();
  engine::SceneObject& found = AddPart("Found").GetSceneObject();
  // Two carriers of equal strength but different alpha, so the flag's alpha tells whose look it
  // has.
  const auto cloak = RendererHolder::BuildOperator(hidden, 15, {"", 0, true});
  const auto fade = RendererHolder::BuildOperator(found, 15, {"", 0.5f, true});
  // The second round starts with a flag that was set loose, and shows that nothing of the first
  // has stuck to it.
  for (int32_t time = 0; time < 2; ++time) {
    // No frame runs here: the change of parent alone must give the flag its look. The carrier
    // needn't be the direct parent, as Hand lies between.
    object.SetParent(&world.CreateObject("Hand", &hidden.GetTransform()).GetTransform());
    EXPECT_EQ(AlphaOf(flag), 0);
    object.SetParent(&found.GetTransform());
    EXPECT_EQ(AlphaOf(flag), 0.5f);
    // A carried object follows later changes of the look too, not just its state at the moment it
    // was taken up. The value is set back for the next round.
    fade->SetAlpha(0.25f);
    EXPECT_EQ(AlphaOf(flag), 0.25f);
    fade->SetAlpha(0.5f);
    object.SetParent(nullptr);
    EXPECT_EQ(flag.GetSharedMaterial(), own);
  }
}

TEST_F(LooksTest, AWeaponPutAwayInGrassCastsAShadowOutside) {
  MeshRenderer& body = AddPart("Body");
  MeshRenderer& bow = AddPart("Bow", &body.GetSceneObject());
  BattleLooks looks;
  looks.CastShadows(body.GetSceneObject(), false);
  EXPECT_FALSE(body.castShadows || bow.castShadows);
  // The bow is inactive when the shadows come back. If inactive children were passed over, it
  // would cast none when it is taken out again.
  bow.GetSceneObject().SetActive(false);
  looks.CastShadows(body.GetSceneObject(), true);
  EXPECT_TRUE(body.castShadows && bow.castShadows);
}

// As a monster does whose fury begins or ends.
TEST_F(LooksTest, MaterialsAddedOrRemovedDuringAFadeStaySo) {
  MeshRenderer& body = AddPart("Body");
  const engine::Ref<Material> own = body.GetSharedMaterial();
  const auto fury = Material::Make(nullptr);
  // The rounds depend on each other: the one that begins the fury leaves two materials, and the
  // one that ends it removes the first of them.
  for (const bool isReplaced : {false, true}) {
    for (const bool begins : {true, false}) {
      auto look = RendererHolder::BuildOperator(body.GetSceneObject(), 5, {"", 0.5f, false});
      // Taken during the fade, so the list holds the covering materials and not the originals.
      // Written back with a change, it must still lead to the originals when the look ends.
      auto worn = body.GetSharedMaterials();
      if (begins) {
        worn.insert(worn.begin(), fury.get());
      } else {
        worn.erase(worn.begin());
      }
      body.SetMaterials(worn);
      // Here a stronger look takes over after the change, so the originals have to pass from one
      // look to the next.
      if (isReplaced) look = RendererHolder::BuildOperator(body.GetSceneObject(), 15, {"", 0, false});
      look.reset();
      const std::vector<engine::Ref<Material>> all{fury.get(), own}, rest{own};
      // Fury stands in front, as it was inserted, and the body's own material is there in either
      // case.
      EXPECT_EQ(body.GetSharedMaterials(), begins ? all : rest) << isReplaced;
    }
  }
}

TEST_F(LooksTest, ACrateInAFadingWallKeepsItsOwnLook) {
  MeshRenderer& wall = AddPart("Wall");
  MeshRenderer& crate = AddPart("Crate", &wall.GetSceneObject());
  const Material* const own = crate.GetSharedMaterial();
  auto outer = RendererHolder::BuildOperator(wall.GetSceneObject(), 5, {"", 0.5f, false});
  // The crate's look begins while the wall's already covers it. If it remembered the wall's
  // covering material as the original, that would come back at the end.
  auto inner = RendererHolder::BuildOperator(crate.GetSceneObject(), 5, {"", 0.5f, false});
  // The outer look ends first, while the inner one still holds the crate.
  outer.reset();
  inner.reset();
  EXPECT_EQ(crate.GetSharedMaterial(), own);
}

// Cloaks begin and end in any order with changes of the materials.
TEST_F(LooksTest, ChangedMaterialsStayWhateverCoversThem) {
  MeshRenderer& body = AddPart("Body");
  engine::SceneObject& object = body.GetSceneObject();
  MeshRenderer& bow = AddPart("Bow", &object);
  const auto ice = Material::Make(nullptr);
  const Material* const own = bow.GetSharedMaterial();
  auto& frost = bow.GetSceneObject().AddComponent<MaterialSwitcher>();
  frost.materials = {ice.get()};
  // Built anew for each cloak, since the tests below end it and start it again.
  const auto cloak = [&] { return RendererHolder::BuildOperator(object, 15, {"", 0, false}); };

  auto look = cloak();
  // The swap happens beneath the cloak: the bow stays invisible now and shows the ice once the
  // cloak ends.
  frost.Toggle(true);
  EXPECT_EQ(AlphaOf(bow), 0);
  look.reset();
  EXPECT_EQ(bow.GetSharedMaterial(), ice.get());
  look = cloak();
  frost.Toggle(false);
  EXPECT_EQ(AlphaOf(bow), 0);
  {
    // As long as these are kept, the parts wear their real materials and can be changed. The
    // scopes overlap, because the bow lies within the body's object; the cover returns when both
    // have ended.
    const auto outer = RendererHolder::Uncover(bow.GetSceneObject());
    const auto inner = RendererHolder::Uncover(object);
    EXPECT_EQ(bow.GetSharedMaterial(), own);
    body.GetMaterial()->SetFloat("_Brightness", 2);
    // Added while the object is uncovered. The look must take in the new part when it covers the
    // object again, which the loop below checks for body, bow and quiver alike.
    AddPart("Quiver", &object);
  }
  look->SetAlpha(0.25f);
  for (const auto* part : object.GetComponentsInChildren<MeshRenderer>()) EXPECT_EQ(AlphaOf(*part), 0.25f);
  EXPECT_EQ(body.GetSharedMaterial()->GetFloat("_Brightness"), 2);
  look.reset();
  for (const auto* part : object.GetComponentsInChildren<MeshRenderer>()) EXPECT_EQ(AlphaOf(*part), 1);
  // The brightness was set on the real material, so it shows through the cloak and remains after
  // it.
  EXPECT_EQ(body.GetSharedMaterial()->GetFloat("_Brightness"), 2);
}

// Sets up a rider and a mount, both opponents of the own player, so that a cloak hides them
// completely. Each has a CharacterCustomization, which Prepare adds while AddPlayer runs, and that
// is before the constructor's body uses the one of the mount. The tests change who sits on whom
// and who is hidden, and read the result from the one visible part, the rider's body.
class RidersTest : public LooksTest {
 protected:
  RidersTest() {
    CharacterView::current = &looks;
    battleValues.selfPlayerID = AddPlayer("Self", V(9, 0, 0), 1).networkID();
    mount.isMount = true;
    mount.GetComponent<CharacterCustomization>()->playerOfMountRoot =
        &world.CreateObject("Saddle", &mount.GetTransform()).GetTransform();
  }
  // The pointer is static and the looks belong to this fixture, so it must not remain.
  ~RidersTest() override { CharacterView::current = nullptr; }
  void Prepare(engine::SceneObject& fighter) override {
    RegisterActorTypes();
    fighter.AddComponent<CharacterCustomization>();
  }
  void GetOn() { mount.GetComponent<CharacterCustomization>()->SetPlayerPosInMount(rider.GetSceneObject()); }
  // Scripts may do this in any order.
  void GetOff(bool isFreeFirst) {
    auto& model = *rider.GetComponent<CharacterCustomization>();
    if (isFreeFirst) model.MountDead();
    rider.GetTransform().SetParent(nullptr);
    if (!isFreeFirst) model.MountDead();
  }
  // Sets the flag and the alpha together, as an effect would: 0 hides and 1 shows.
  static void HideByEffect(Player& player, bool hidden) {
    player.cloaking = hidden;
    player.stealth.StartCloak(hidden ? 0 : 1);
  }

  BattleLooks looks;
  Player& rider = AddPlayer("Rider", V(0, 0, 0), 2);
  Player& mount = AddPlayer("Mount", V(0, 0, 0), 2);
  MeshRenderer& body = AddPart("Body", &rider.GetSceneObject());
  CloakGrass& grass = world.CreateObject("Grass").AddComponent<CloakGrass>();
};

TEST_F(RidersTest, ARiderIsHiddenWithItsMountAlone) {
  // The steps are one story, and each builds on those before it. While riding, the mount's state
  // decides alone, and the rider's own is kept in the background: its effect is still running when
  // the mount leaves the grass, where the rider is shown, and hides it again as soon as it gets
  // off.
  const Material* const own = body.GetSharedMaterial();
  const struct {
    const char* name;
    std::function<void()> happen;
    bool isShown;
  } steps[] = {{"an effect hides the rider", [&] { HideByEffect(rider, true); }, false},
               {"gets on", [&] { GetOn(); }, true},
               {"is found by an opponent", [&] { rider.stealth.OnCloakBeFound(); }, true},
               {"the mount enters grass", [&] { grass.AddPlayerToGrass(mount); }, false},
               {"the rider's effect ends", [&] { HideByEffect(rider, false); }, false},
               {"another effect begins", [&] { HideByEffect(rider, true); }, false},
               {"the mount leaves the grass", [&] { grass.RemovePlayerFromGrass(mount); }, true},
               {"gets off during its effect", [&] { GetOff(false); }, false},
               {"the effect ends", [&] { HideByEffect(rider, false); }, true},
               {"an effect hides the mount", [&] { HideByEffect(mount, true); }, true},
               {"gets on the hidden mount", [&] { GetOn(); }, false},
               {"gets off the hidden mount", [&] { GetOff(false); }, true},
               {"gets on again", [&] { GetOn(); }, false},
               {"the mount's effect ends", [&] { HideByEffect(mount, false); }, true}};
  for (const auto& [name, happen, isShown] : steps) {
    happen();
    // The bool serves as the expected alpha, 1 or 0. Material, shadow and stealth must agree after
    // every step.
    EXPECT_EQ(AlphaOf(body), isShown) << name;
    EXPECT_EQ(body.castShadows, isShown) << name;
    EXPECT_EQ(rider.stealth.IsHiddenOnScreen(), !isShown) << name;
  }
  // After 14 steps the body wears the very material it began with, so no cloak has left a copy
  // behind.
  EXPECT_EQ(body.GetSharedMaterial(), own);
}

TEST_F(RidersTest, ARiderWhoGetsOffInGrassIsShownOutsideIt) {
  const Material* const own = body.GetSharedMaterial();
  for (const bool isFreeFirst : {false, true}) {
    for (const bool mountGoesFirst : {false, true}) {
      GetOn();
      grass.AddPlayerToGrass(mount);
      // The rider gets off while the mount is still hidden by the grass, so it must lose the
      // mount's cloak before it gets one of its own.
      GetOff(isFreeFirst);
      // In these rounds the mount is taken out of the grass a second time below, which must do no
      // harm to the rider who is still in it.
      if (mountGoesFirst) grass.RemovePlayerFromGrass(mount);
      grass.AddPlayerToGrass(rider);
      EXPECT_EQ(AlphaOf(body), 0);
      grass.RemovePlayerFromGrass(mount);
      // The rider stands in the grass itself by now, so the mount's leaving no longer concerns it.
      EXPECT_EQ(AlphaOf(body), 0);
      grass.RemovePlayerFromGrass(rider);
      EXPECT_EQ(body.GetSharedMaterial(), own) << isFreeFirst << mountGoesFirst;
      // Each round starts from the same material, whatever the one before has left.
      body.SetMaterial(materials[0].get());
    }
  }
}

// The mount glows with its rider.
TEST_F(RidersTest, HitsAroundTheEndsOfARideLeaveNoGlow) {
  materials[0]->SetColor("_GlowColor", {0, 0, 0, 1});
  // Looks for a full glow now and none after 10 x 0.05 = 0.5 s.
  const auto expectGlowToEnd = [&] {
    EXPECT_EQ(body.GetSharedMaterial()->GetColor("_GlowColor").r, 1);
    for (int32_t i = 0; i < 10; ++i) world.Frame(0.05);
    EXPECT_EQ(body.GetSharedMaterial()->GetColor("_GlowColor").r, 0);
  };
  looks.OnDamaged(rider);
  world.Frame(0.1);
  // The rider still glows from its own hit when it gets on, and then the mount's hit makes the
  // same body glow again. The first glow must not be taken for the body's normal colour.
  GetOn();
  looks.OnDamaged(mount);
  expectGlowToEnd();
  looks.OnDamaged(mount);
  // The same overlap at the other end: the mount's glow began with the rider on it, and the rider
  // is hit once it is off.
  GetOff(true);
  looks.OnDamaged(rider);
  expectGlowToEnd();
}

TEST_F(LooksTest, AMarkOnTheMapFollowsItsFightersSide) {
  settings->miniMapOptions.characterMark = &AddPart("Mark").GetSceneObject();
  Player& self = AddPlayer("Self", V(0, 0, 0), 1);
  Player& other = AddPlayer("Other", V(1, 0, 0), 1);
  battleValues.selfPlayerID = self.playerID();
  BattleLooks looks;
  for (const int32_t faction : {1, 2}) {
    other.faction(faction);
    // Called twice for the same player. The second call has to colour the mark that is there and
    // not add another, hence the count of one below.
    looks.AddMiniMapMark(other);
    const auto marks = other.GetSceneObject().GetComponentsInChildren<MeshRenderer>();
    ASSERT_EQ(marks.size(), 1u);
    const auto& options = settings->miniMapOptions;
    // The own player is in faction 1, so 1 is a friend and 2 an opponent.
    EXPECT_EQ(marks[0]->GetMaterial()->GetColor("_Color"),
              faction == 1 ? options.friendColor : options.opponentColor);
  }
}

// A player who joins the match has all marks coloured again.
TEST_F(LooksTest, TheMarkOfAHiddenFighterStaysHidden) {
  settings->miniMapOptions.characterMark = &AddPart("Mark").GetSceneObject();
  Player& self = AddPlayer("Self", V(0, 0, 0), 1);
  Player& other = AddPlayer("Other", V(1, 0, 0), 1);
  battleValues.selfPlayerID = self.playerID();
  BattleLooks looks;
  looks.AddMiniMapMark(other);
  const auto& mark = *other.GetSceneObject().GetComponentInChildren<MeshRenderer>();
  auto cloak = looks.Cloak(other.GetSceneObject(), 15, "", 0);
  other.faction(2);
  // Adding the own player's mark colours that of the other player again, whose side has changed
  // meanwhile. The new colour must not undo the cloak: it waits beneath it and appears when the
  // cloak ends.
  looks.AddMiniMapMark(self);
  EXPECT_EQ(AlphaOf(mark), 0);
  cloak.reset();
  EXPECT_EQ(mark.GetSharedMaterial()->GetColor("_Color"), settings->miniMapOptions.opponentColor);
  for (const bool shown : {false, true}) {
    other.EnableRender(shown);
    // The mark's renderer goes off and on with the fighter's body.
    EXPECT_EQ(mark.IsEnabled(), shown) << "a state hides the fighter";
  }
}

TEST_F(LooksTest, AFaceStepsThroughItsCells) {
  MeshRenderer& eye = AddPart("Eye");
  // A blank object isn't in the world until Place, so the controller can be filled in before it
  // starts to work.
  engine::SceneObject& head = world.CreateBlank("Head");
  auto& face = head.AddComponent<FaceController>();
  face.eye = &eye.GetSceneObject();
  face.gridEye = {4, 2};
  // Cells count from 1, row by row. In a grid of 4 by 2, cell 4 ends the upper row: offset x is 3
  // / 4 = 0.75 and y is 0.5. Cell 1 begins that row at (0, 0.5).
  face.animations = {{false, -1, {1}, {}}, {false, 7, {4, 0, 5}, {}}};
  world.Place(head);
  world.GetTime().fixedDelta = 0.1f;
  std::vector<Vector2> cells;
  face.Play(7, true);
  for (int32_t frame = 0; frame < 3; ++frame) {
    cells.push_back(eye.GetSharedMaterial()->GetTextureOffset("_MainTex"));
    world.Frame(0.01);
  }
  // The cell 0 changes nothing; after the last one the face goes back to its first animation.
  EXPECT_THAT(cells, testing::ElementsAre(Vector2{0.75f, 0.5f}, Vector2{0.75f, 0.5f}, Vector2{0, 0.5f}));
}

TEST_F(LooksTest, AFaceKeepsWhatScriptsSetBeforeItIsFirstShown) {
  MeshRenderer& mouth = AddPart("Mouth");
  engine::SceneObject& head = world.CreateBlank("Head");
  auto& face = head.AddComponent<FaceController>();
  face.mouth = &mouth.GetSceneObject();
  face.gridMouth = {4, 1};
  face.animations = {{false, -1, {}, {1}}, {false, 7, {}, {2, 3, 4}}};
  face.fps = 10;
  // Both calls come before the head is in the world. Its start must not set the face back to the
  // first animation or to normal speed.
  face.Play(7, false);
  face.SetMouthAnimSpeed(0.5f);
  world.Place(head);
  world.GetTime().fixedDelta = 0.1f;
  std::vector<float> cells;
  for (int32_t frame = 0; frame < 5; ++frame) {
    cells.push_back(mouth.GetSharedMaterial()->GetTextureOffset("_MainTex").x);
    world.Frame(0.01);
  }
  // Each frame counts as a fixed step of 0.1 s, which at 10 cells a second and half the speed is
  // half a cell, so a cell stays for two frames. Cell 2 of 4 has the offset 0.25, and cells 3 and
  // 4 follow with 0.5 and 0.75.
  EXPECT_THAT(cells, testing::ElementsAre(0.25f, 0.25f, 0.5f, 0.5f, 0.75f));
}

TEST_F(LooksTest, AimShapesLieWhereTheSkillWillLand) {
  Player& hero = AddPlayer("Hero", V(0, 0, 0), 1);
  hero.transform3D()->canSetPostion = false;
  hero.GetTransform().SetPosition({3, 0, 4});
  const MeshDrawData data{Vector3::Forward(), {3, 0, 4}, &hero.GetTransform()};
  auto& shapes = *DrawMeshManager::Instance;
  SectorInfo sector;
  sector.angle = 90;
  sector.radius = 5;
  engine::SceneObject& shape = shapes.DrawSectorSolid(data, sector);
  const engine::MeshData& mesh = shape.GetComponent<MeshRenderer>()->sharedMesh->GetData();
  // The centre and 50 points on the arc, with 49 triangles between neighbouring points.
  ASSERT_EQ(mesh.vertices.size(), 51u);
  EXPECT_EQ(mesh.triangles[0].size(), 49u * 3);
  // The first point of the arc lies half the angle, 45 degrees, to the left of straight ahead and
  // 5 away from the centre. It is relative to the shape, which stands at the hero's place, raised
  // by 0.1.
  EXPECT_EQ(mesh.vertices[1], (Vector3{-1, 0, 1} * (5 / std::sqrt(2.0f))));
  EXPECT_EQ(shape.GetTransform().GetPosition(), (Vector3{3, 0.1f, 4}));

  // The opposite way they still lie face up.
  shapes.RotateMeshs(Vector3::Forward(), -Vector3::Forward(), hero.GetTransform());
  EXPECT_EQ(shape.GetTransform().GetUp(), Vector3::Up());
  EXPECT_EQ(shape.GetTransform().GetForward(), -Vector3::Forward());

  ParabolaInfo flight;
  flight.moveRange = LFloat(10);
  flight.totalMoveTime = LFloat(1);
  flight.skillCircle = LFloat(2);
  engine::SceneObject* const circle = shapes.DrawParabola(data, flight, LFloat(1));
  // After the full time of 1 s the circle has gone the whole range: 4 + 10 = 14. At half the time
  // below it is at 4 + 5 = 9.
  EXPECT_NEAR(circle->GetTransform().GetPosition().z, 14, 0.01f);
  // A later call moves the same circle instead of making another, so a caller can draw again while
  // the player aims.
  EXPECT_EQ(shapes.DrawParabola(data, flight, LFloat(0.5f)), circle);
  EXPECT_NEAR(circle->GetTransform().GetPosition().z, 9, 0.01f);
  shapes.ClearDrawMeshs();
  EXPECT_FALSE(shape.IsAlive());
}

}  // namespace
}  // namespace battle
