/*
 * Checks that copying a tree of objects gives an independent tree. The fixture builds a template
 * of blank objects, a Captain on the root and a Soldier on its child, whose references lead into
 * the tree, out of it and nowhere. Soldier::OnCreated() checks at the moment of creation that the
 * fields are already copied, and its static hook lets a test look or interfere at that point. The
 * last test copies a single component instead of a tree.
 */
#include "engine/Instantiate.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/World.h"

namespace engine {
namespace {

using testing::ElementsAre;

// A plain value inside a vector, so that references have to be found and redirected below the top
// level of a component's fields too.
struct Aim {
  static void Describe(TypeBuilder<Aim>& type) { type.Name("Test.Aim").Fields<&Aim::at>(); }
  Ref<SceneObject> at;
};

struct Interface {
  static void Describe(TypeBuilder<Interface>& type) { type.Name("Test.Interface"); }
  virtual ~Interface() = default;
  // Gives the first base class some data of its own, which moves Component further from the start
  // of the object.
  int filler = 0;
};

// Another base class comes before `Component`, so the two have different addresses. A test fails if the
// program confuses them.
class Soldier : public Interface, public Component {
 public:
  static void Describe(TypeBuilder<Soldier>& type) {
    using Self = Soldier;
    type.Name("Test.Soldier").Base<Component>().template Base<Interface>();
    type.Fields<&Self::strength, &Self::leader, &Self::aims, &Self::data>();
  }
  void OnCreated() override {
    ++created;
    // The default is 1 and the fixture sets 7, so a callback that ran before the fields were
    // copied would fail here.
    EXPECT_EQ(strength, 7);
    // A leader that was created earlier must be complete as well.
    EXPECT_TRUE(!leader || !leader->created || leader->strength == 7);
    if (onCreated) onCreated(*this);
  }
  int32_t strength = 1;
  int32_t created = 0;
  Ref<Soldier> leader;
  std::vector<Aim> aims;
  Json data;
  static inline std::function<void(Soldier&)> onCreated;
};

class Captain : public Soldier {
 public:
  static void Describe(TypeBuilder<Captain>& type) {
    type.Name("Test.Captain").Base<Soldier>();
    type.Fields<&Captain::rank>();
  }
  std::string rank;
};

class InstantiateTest : public testing::Test {
 protected:
  InstantiateTest() {
    // The hook is static and may still hold a lambda from the test before, with references to its
    // dead locals.
    Soldier::onCreated = nullptr;
    root.SetTag("Team");
    root.GetTransform().SetLocalScale({2, 2, 2});
    member.SetLayer(3);
    captain.strength = soldier.strength = 7;
    captain.rank = "first";
    captain.data = Json::Array({1});
    soldier.leader = &captain;
    // One target inside the tree, one outside and one empty: the three cases that a copy has to
    // tell apart.
    soldier.aims = {{&root}, {&outside}, {}};
  }
  static bool Register() {
    Registry::Add<Aim>();
    Registry::Add<Captain>();
    return true;
  }
  // Members are initialized in the order of their declaration. The types have to be known before
  // the lines below add components, so this must stay above them.
  const bool registered = Register();
  World world;
  SceneObject& outside = world.CreateObject("outside");
  SceneObject& root = world.CreateBlank("team");
  SceneObject& member = world.CreateBlank("member", &root.GetTransform());
  Captain& captain = root.AddComponent<Captain>();
  Soldier& soldier = member.AddComponent<Soldier>();
};

TEST_F(InstantiateTest, CopiesTheTreeAndPointsInnerReferencesIntoTheCopy) {
  SceneObject& copy = Instantiate(root);
  EXPECT_EQ(copy.GetName(), "team(Clone)");
  EXPECT_EQ(copy.GetTag(), "Team");
  EXPECT_EQ(copy.GetTransform().GetLocalScale(), (Vector3{2, 2, 2}));
  SceneObject& below = copy.GetTransform().GetChild(0).GetSceneObject();
  EXPECT_EQ(below.GetName(), "member");
  EXPECT_EQ(below.GetLayer(), 3);
  const Soldier& first = *copy.GetComponent<Soldier>();
  const Soldier& second = *below.GetComponent<Soldier>();
  EXPECT_EQ(first.created + second.created, 2);
  // The copy has the class of the original, although it was looked up through its base class.
  EXPECT_EQ(&first.GetType(), &TypeOf<Captain>());
  EXPECT_EQ(second.leader.Get(), &first);
  EXPECT_EQ(second.aims[0].at.Get(), &copy);
  EXPECT_EQ(second.aims[1].at.Get(), &outside);
  EXPECT_FALSE(second.aims[2].at);
  // Changing the copy's JSON must not show in the template, so the array has to be copied and not
  // shared.
  first.data.Elements().Add(2);
  EXPECT_EQ(captain.data.Elements().Size(), 1u);
  // The template is made of blank objects and is never created itself.
  EXPECT_EQ(captain.created, 0);
}

TEST_F(InstantiateTest, PutsTheCopyAtItsPoseBeforeItIsCreated) {
  outside.GetTransform().SetPosition({1, 0, 0});
  outside.GetTransform().SetLocalScale({4, 4, 4});
  int calls = 0;
  Soldier::onCreated = [&](Soldier& self) {
    ++calls;
    // The copy already hangs below its parent, at its final pose, when the callback runs.
    EXPECT_EQ(self.GetTransform().GetRoot().GetSceneObject().GetName(), "outside");
    // This holds for the member too, as it has no offset from the root.
    EXPECT_EQ(self.GetTransform().GetPosition(), (Vector3{5, 6, 7}));
  };
  const Quaternion turn = Quaternion::Euler({0, 90, 0});
  // Position and rotation are meant in the world: the parent's offset of 1 and its scale of 4 do
  // not change them. The local scale of 2 is kept as it is, not divided by the parent's.
  SceneObject& copy = Instantiate(root, {5, 6, 7}, turn, &outside.GetTransform());
  EXPECT_EQ(calls, 2);
  EXPECT_EQ(copy.GetTransform().GetRotation(), turn);
  EXPECT_EQ(copy.GetTransform().GetLocalScale(), (Vector3{2, 2, 2}));
}

TEST_F(InstantiateTest, InactivePartsAreCreatedWhenTheyAreSwitchedOn) {
  member.SetActive(false);
  captain.SetEnabled(false);
  SceneObject& copy = Instantiate(root);
  SceneObject& below = copy.GetTransform().GetChild(0).GetSceneObject();
  EXPECT_FALSE(copy.GetComponent<Soldier>()->IsEnabled());
  EXPECT_EQ(below.GetComponent<Soldier>()->created, 0);
  // Creation was only put off, and it happens exactly once.
  below.SetActive(true);
  EXPECT_EQ(below.GetComponent<Soldier>()->created, 1);
}

TEST_F(InstantiateTest, CopiesOutliveTheirTemplate) {
  // The template disappears while Instantiate() is still at work. By the time callbacks run, the
  // copy must need nothing from it.
  Soldier::onCreated = [&](Soldier&) { world.DestroyNow(root); };
  const Ref<SceneObject> copy(&Instantiate(root));
  world.Frame(0.1);
  ASSERT_TRUE(copy);
  EXPECT_EQ(copy->GetTransform().GetChild(0).GetComponent<Soldier>()->leader, copy->GetComponent<Soldier>());
}

TEST_F(InstantiateTest, AComponentIsCopiedWithItsClassAndFields) {
  SceneObject& target = world.CreateObject("target");
  // The cast to a reference throws if the copy is merely a Soldier, the class that a careless copy
  // could end up with.
  const auto& copy = dynamic_cast<Captain&>(CopyComponent(captain, target));
  EXPECT_EQ(&copy.GetSceneObject(), &target);
  EXPECT_EQ(copy.rank, "first");
  EXPECT_EQ(copy.created, 1);
  // Each object has one place.
  captain.GetTransform().SetLocalPosition({1, 2, 3});
  // A Transform cannot be added a second time, so its values go into the one that the target
  // already has, and that one is returned.
  EXPECT_EQ(&CopyComponent(captain.GetTransform(), target), &target.GetTransform());
  EXPECT_EQ(target.GetComponents<Transform>().size(), 1u);
  EXPECT_EQ(target.GetTransform().GetPosition(), Vector3(1, 2, 3));
}

}  // namespace
}  // namespace engine
