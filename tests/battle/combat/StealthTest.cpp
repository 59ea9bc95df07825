/*
 * Checks how grass, cloaking effects and mounts hide players from the side of self. The fixture is
 * both the arena and the view that fighters call: Cloak hands out a shared handle with an alpha
 * and keeps a weak one, and AlphaOf reads that alpha for as long as the fighter code holds the
 * handle. Tests set who is seen through hiddenFromSelf, then drive the grass or a player's stealth
 * object and compare alphas: 0 is unseen, 0.5 is cloaked but visible to self, 1 is not cloaked.
 */
#include "battle/fighters/CloakGrass.h"
#include "battle/fighters/EyeSight.h"
#include "battle/fighters/Weapon.h"
#include "battle/fighters/ports/CharacterView.h"
#include "engine/ObjectPool.h"
#include "engine/scene/SceneTypes.h"
#include "tests/battle/Arena.h"

namespace battle {
namespace {

using testing::ElementsAre;

// Setup does nothing, since the test judges the shadow just by whether its object is active.
class BlobShadow final : public CharacterShadow {
 public:
  static void Describe(engine::TypeBuilder<BlobShadow>& type) {
    type.Name("Test.BlobShadow").Base<CharacterShadow>();
  }
  void Setup(Character&, engine::Vector3, float) override {}
};

class Stealth : public Arena, public CharacterView {
 protected:
  // The members, players and grasses included, are built before this body runs, so self can
  // already give its network ID, but this view is not yet current while they are made.
  Stealth() {
    CharacterView::current = this;
    settings->cloakLogicSetting.characterCloakAlpha = 0.5f;
    settings->cloakLogicSetting.enableEyeSight = true;
    battleValues.selfPlayerID = self.networkID();
  }
  // Runs before the members and the Arena base are destroyed, so nothing torn down after it finds
  // a view that is half gone.
  ~Stealth() override { CharacterView::current = nullptr; }

  CloakGrass& MakeGrass(const char* name) { return world.CreateObject(name).AddComponent<CloakGrass>(); }
  // 1 for one that is shown as it is.
  float AlphaOf(const Player& player) const {
    // An entry outlasts its cloak: once the last handle is dropped the weak pointer expires and
    // the player counts as shown again.
    const auto found = alphas.find(&player.GetSceneObject());
    return found == alphas.end() || found->second.expired() ? 1 : *found->second.lock();
  }

  // While hiddenFromSelf is set, self alone decides, by its eyesight or by a grass it shares with
  // the other. Once it is cleared, the answer is true for anybody.
  bool IsInSelfTeamEyeSight(int32_t networkID) const override {
    return !hiddenFromSelf || self.stealth.IsOtherInEyesight(networkID) || self.IsOtherInMyGrass(networkID);
  }
  std::shared_ptr<void> Cloak(engine::SceneObject& object, int32_t, const std::string&,
                              float alpha) override {
    // Refuses before alphas is touched, so the caller has no handle to hold and no alpha is noted.
    if (&object == covered) return nullptr;
    const auto cloak = std::make_shared<float>(alpha);
    // Stored as a weak pointer, because a strong one would keep the cloak alive after its owner
    // let go. A later cloak of the same object replaces the entry, so AlphaOf shows the latest.
    alphas[&object] = cloak;
    cloaked = object.GetComponentsInChildren<Weapon>();
    return cloak;
  }
  void OnDamaged(FightableCharacter&) override {}
  HeadEffects* GetHeadEffects(FightableCharacter&, bool) override { return nullptr; }
  HeadInfo* GetLoadedHeadInfo(engine::SceneObject&) override { return nullptr; }
  void CastShadows(engine::SceneObject& object, bool active) override { shadows[&object] = active; }
  void AddMiniMapMark(FightableCharacter&) override {}
  void ListenClick(engine::SceneObject&, std::function<void()>) override {}

  std::map<const engine::SceneObject*, std::weak_ptr<float>> alphas;
  std::map<const engine::SceneObject*, bool> shadows;
  std::vector<Weapon*> cloaked;                  // by the last cloak, which misses inactive ones
  const engine::SceneObject* covered = nullptr;  // something else changes its look already
  bool hiddenFromSelf = true;                    // else a friend sees everybody
  // Members are initialised in the order written, so the maps and flags above exist before these
  // calls run. The last argument is the side: 1 for self and its friends, 2 for foes.
  Player& self = AddPlayer("Self", V(0, 0, 0), 1);
  Player& foe = AddPlayer("Foe", V(5, 0, 0), 2);
  CloakGrass& near = MakeGrass("Near");
  CloakGrass& far = MakeGrass("Far");
};

}  // namespace

TEST_F(Stealth, GrassHidesFromThoseOutsideIt) {
  near.AddPlayerToGrass(foe);
  // Entering the same grass twice counts once; otherwise a single removal would leave the foe
  // inside.
  near.AddPlayerToGrass(foe);
  EXPECT_EQ(foe.GetInGrassCount(), 1);
  EXPECT_EQ(AlphaOf(foe), 0);
  near.AddPlayerToGrass(self);
  EXPECT_EQ(AlphaOf(self), 0.5f);
  EXPECT_EQ(AlphaOf(foe), 0.5f);

  // Out of the grass that both were in, but still in another.
  far.AddPlayerToGrass(foe);
  EXPECT_EQ(AlphaOf(foe), 0.5f);
  // Self stands in near and the foe is now just in far, so they share no grass and the foe drops
  // from 0.5 to 0.
  near.RemovePlayerFromGrass(foe);
  EXPECT_EQ(AlphaOf(foe), 0);
  self.lockedOpponent(&foe);
  // near comes from self and far from the locked foe; the list joins the two.
  EXPECT_THAT(self.stealth.GetCurCloakGrass(true), ElementsAre(&near, &far));

  near.RemovePlayerFromGrass(self);
  EXPECT_EQ(AlphaOf(self), 1);
  far.RemovePlayerFromGrass(foe);
  EXPECT_EQ(AlphaOf(foe), 1);
}

TEST_F(Stealth, AFriendsGrassIsNotThatOfTheLockedOpponent) {
  Player& mate = AddPlayer("Mate", V(1, 0, 0), 1);
  far.AddPlayerToGrass(mate);
  // mate is on side 1 like self, so its grass is not added, and self stands in none of its own.
  self.lockedOpponent(&mate);
  EXPECT_TRUE(self.stealth.GetCurCloakGrass(true).empty());
}

TEST_F(Stealth, AnEffectGoesOnHiding) {
  near.AddPlayerToGrass(foe);
  foe.cloaking = true;
  // Leaving the grass takes away one reason to hide while the effect remains, so the alpha stays 0
  // and IsInCloakGrass stays true with no grass around the foe.
  near.RemovePlayerFromGrass(foe);
  EXPECT_EQ(AlphaOf(foe), 0);
  EXPECT_FALSE(shadows[&foe.GetSceneObject()]);
  EXPECT_TRUE(foe.IsInCloakGrass());

  // Found in the grass, but no longer seen outside it.
  near.AddPlayerToGrass(foe);
  foe.stealth.OnCloakBeFound();
  EXPECT_EQ(AlphaOf(foe), 0.5f);
  // Being found raised the alpha to 0.5 without ending the cloak. Leaving must also drop the
  // discovery, as the effect still hides the foe.
  near.RemovePlayerFromGrass(foe);
  EXPECT_EQ(AlphaOf(foe), 0);
}

TEST_F(Stealth, AVictoryCameraShowsAPlayerWhoStillHides) {
  near.AddPlayerToGrass(foe);
  foe.stealth.IgnoreCloaks(true);
  EXPECT_EQ(AlphaOf(foe), 1);
  // Entering another grass would cloak the foe anew. While cloaks are ignored it has to stay at 1,
  // yet the grass still counts, so the alpha goes to 0 as soon as the ignoring ends.
  far.AddPlayerToGrass(foe);
  EXPECT_EQ(AlphaOf(foe), 1) << "a tick went on";
  EXPECT_TRUE(foe.IsInCloakGrass());
  foe.stealth.IgnoreCloaks(false);
  EXPECT_EQ(AlphaOf(foe), 0);
}

TEST_F(Stealth, AWeaponThatShowsAgainIsHiddenWithItsPlayer) {
  Weapon& bow = world.CreateObject("Bow", &foe.GetTransform()).AddComponent<Weapon>();
  bow.player = &foe;
  foe.weapon = &bow;
  foe.equipObj = &bow;
  for (const bool byEffect : {false, true}) {
    bow.Show(false);
    foe.cloaking = byEffect;
    if (byEffect) {
      foe.stealth.StartCloak(0);
    } else {
      near.AddPlayerToGrass(foe);
    }
    // The cloak was made while the bow was inactive and so missed it. In the second pass the list
    // still held the bow from the first, so finding it empty also proves that StartCloak asked for
    // a new cloak.
    EXPECT_THAT(cloaked, testing::IsEmpty()) << byEffect;
    // Showing the bow has to bring another Cloak call, or it would be visible beside a hidden
    // player.
    bow.Show(true);
    EXPECT_THAT(cloaked, ElementsAre(&bow)) << byEffect;
    near.RemovePlayerFromGrass(foe);
  }
}

TEST_F(Stealth, ShadowAndRingShowOnlyWhileNothingHidesThePlayer) {
  engine::AddTypes<BlobShadow>();
  Player& rogue = MakeFighter<Player>("Rogue");
  rogue.enablePlanarShadow = false;
  rogue.shadowPrefab = &world.CreateBlank("Shadow").AddComponent<BlobShadow>().GetSceneObject();
  AddState<ArenaIdle>(rogue, "Idle", 20);
  AddState<ArenaIdle>(rogue, "Jump", 20).disableShadow = true;
  world.Place(rogue.GetSceneObject());
  rogue.faction(2);
  rogue.factionEffect = &world.CreateObject("Ring");
  // Each step builds on those before it, so their order matters. The ring needs rendering on, no
  // grass and no mount; the shadow needs all that and a state without disableShadow. A jump in the
  // open therefore keeps the ring and drops the shadow, while landing with rendering off brings
  // back neither.
  const struct {
    const char* name;
    std::function<void()> happen;
    bool showsRing, showsShadow;
  } steps[] = {{"jumps", [&] { Enter(rogue, "Jump"); }, true, false},
               {"is hidden", [&] { rogue.EnableRender(false); }, false, false},
               {"lands hidden", [&] { Enter(rogue, "Idle"); }, false, false},
               {"enters grass", [&] { near.AddPlayerToGrass(rogue); }, false, false},
               {"is hidden by the grass alone", [&] { rogue.EnableRender(true); }, false, false},
               {"jumps in the grass", [&] { Enter(rogue, "Jump"); }, false, false},
               {"lands in the grass", [&] { Enter(rogue, "Idle"); }, false, false},
               {"leaves the grass", [&] { near.RemovePlayerFromGrass(rogue); }, true, true},
               {"rides", [&] { rogue.IsCarried(true); }, false, false},
               {"jumps on the mount", [&] { Enter(rogue, "Jump"); }, false, false},
               {"lands on the mount", [&] { Enter(rogue, "Idle"); }, false, false},
               {"dismounts", [&] { rogue.IsCarried(false); }, true, true}};
  for (const auto& [name, happen, showsRing, showsShadow] : steps) {
    happen();
    EXPECT_EQ(rogue.factionEffect->IsActiveSelf(), showsRing) << name;
    EXPECT_EQ(rogue.shadow()->GetSceneObject().IsActiveSelf(), showsShadow) << name;
  }
}

TEST_F(Stealth, AMountHidesWhereItsRiderDid) {
  Player& mount = AddPlayer("Mount", V(5, 0, 0), 2);
  // Rider and mount share one player ID. When the foe leaves, the grass must keep that ID on
  // account of the mount, which is still inside.
  mount.playerData.playerID = foe.playerID();
  for (Player* const player : {&foe, &mount}) near.AddPlayerToGrass(*player);
  near.RemovePlayerFromGrass(foe);
  EXPECT_TRUE(mount.IsInCloakGrass());
  EXPECT_TRUE(near.IsPlayerInThere(mount.playerID()));
}

// One's own sight is not all that shows who hides.
TEST_F(Stealth, WhoLeavesOnesSightMayStillBeSeen) {
  Player& ally = AddPlayer("Ally", V(9, 0, 0), 1);
  for (Player* const hidden : {&ally, &foe}) far.AddPlayerToGrass(*hidden);
  // The view now reports both as seen, whatever self sees. OnReCloak has to ask it instead of
  // going straight to 0, so both stay at 0.5 until the flag is set again.
  hiddenFromSelf = false;
  for (Player* const hidden : {&ally, &foe}) {
    hidden->stealth.OnCloakBeFound();
    hidden->stealth.OnReCloak();
    EXPECT_EQ(AlphaOf(*hidden), 0.5f) << hidden->GetSceneObject().GetName();
  }
  hiddenFromSelf = true;
  foe.stealth.OnReCloak();
  EXPECT_EQ(AlphaOf(foe), 0);
}

TEST_F(Stealth, TheDeadLeaveEveryGrass) {
  for (CloakGrass* const grass : {&near, &far}) grass->AddPlayerToGrass(foe);
  // Death alone has to take the foe out of both grasses; nothing here calls RemovePlayerFromGrass.
  foe.OnDeadStateBegin();
  EXPECT_EQ(foe.GetInGrassCount(), 0);
  EXPECT_FALSE(near.IsPlayerInThere(foe.playerID()) || far.IsPlayerInThere(foe.playerID()));
}

TEST_F(Stealth, FoesHideAgainOnceAFriendLeavesTheirGrass) {
  Player& other = AddPlayer("Other", V(5, 0, 0), 2);
  for (const bool isCovered : {false, true}) {
    // In the second pass Cloak returns null for the grass itself. The foe's alpha must follow who
    // is inside, not whether the grass got a handle.
    covered = isCovered ? &near.GetSceneObject() : nullptr;
    for (Player* const player : {&foe, &other, &self}) near.AddPlayerToGrass(*player);
    // A foe leaving changes nothing for the one who stays: self is still inside, so the alpha
    // holds at 0.5 until self goes too.
    near.RemovePlayerFromGrass(other);
    EXPECT_EQ(AlphaOf(foe), 0.5f) << isCovered;
    near.RemovePlayerFromGrass(self);
    EXPECT_EQ(AlphaOf(foe), 0) << isCovered;
    near.RemovePlayerFromGrass(foe);
  }
}

// As when a friend calls a mount, which takes its place.
TEST_F(Stealth, GrassClosesBehindAFriendWhoIsTakenAway) {
  engine::ObjectPool& pool = engine::ObjectPool::Create("Players");
  Player& made = MakeFighter<Player, VTCharacterMoveAgent>("Friend");
  Player& friendly = *pool.Spawn(&made.GetSceneObject())->GetComponent<Player>();
  friendly.playerData.playerID = 7;
  friendly.faction(2);
  // Sides are swapped against the fixture: self joins friendly on 2 and foe moves to 1.
  self.faction(2);
  foe.faction(1);
  hiddenFromSelf = true;
  for (Player* const player : {&foe, &friendly}) near.AddPlayerToGrass(*player);
  // Self is outside, so it is friendly's presence that lifts the foe to 0.5 and gives the grass a
  // cloak of its own.
  EXPECT_EQ(AlphaOf(foe), 0.5f);
  ASSERT_FALSE(alphas[&near.GetSceneObject()].expired());
  // Despawning has to do what a normal exit does: release the cloak of the grass and hide the foe
  // again.
  pool.Despawn(friendly.GetSceneObject());
  EXPECT_TRUE(alphas[&near.GetSceneObject()].expired());
  EXPECT_EQ(AlphaOf(foe), 0);
}

TEST_F(Stealth, EachLifeSeesAsFarAsItsData) {
  engine::RegisterSceneTypes();
  // The 0 comes after the 5 so that a radius left over from the call before would show: it has to
  // give 0.5, not 5.
  for (const float distance : {3.0f, 5.0f, 0.0f}) {
    self.playerData.eyeSightDis = distance;
    self.stealth.AddEyesight();
    const auto* const sight = self.GetSceneObject().GetComponentInChildren<EyeSight>(true);
    ASSERT_TRUE(sight);
    EXPECT_EQ(sight->GetComponent<engine::CapsuleCollider>()->radius, distance == 0 ? 0.5f : distance);
  }
}

}  // namespace battle
