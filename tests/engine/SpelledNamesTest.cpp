/*
 * Checks that types and enumerators which set no name of their own are registered under their
 * spelling in the code, with dots between the scopes and without the engine's own namespaces.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/TypeBuilder.h"

// Outside the project's namespaces, so that scripts know the class as "Harbour.Crane".
namespace Harbour {
class Crane {
 public:
  // The values cover a negative one, gaps, one beyond a byte and 2^30, since no simple count from
  // zero would find them all.
  enum class Load : int32_t {
    Lost = -1,
    None,
    Crate,
    Barrel = 5,
    Whale = 100,
    Fragile = 256,
    Urgent = 1 << 30
  };
  static void Describe(engine::TypeBuilder<Crane>&) {}
};
}  // namespace Harbour

namespace engine {
namespace {

enum class Tide : uint8_t { Low, High = 128 };

TEST(SpelledNames, TypesAndEnumeratorsAreNamedAsTheCodeSpellsThem) {
  using Load = Harbour::Crane::Load;
  Registry::Add<Harbour::Crane>();
  Registry::Add<Load>();
  Registry::Add<Tide>();
  EXPECT_EQ(TypeOf<Harbour::Crane>().GetName(), "Harbour.Crane");
  EXPECT_EQ(TypeOf<Load>().GetName(), "Harbour.Crane.Load");
  EXPECT_EQ(TypeOf<Tide>().GetName(), "Tide");
  std::vector<std::string> names;
  for (const EnumName& one : TypeOf<Load>().GetEnumNames())
    names.push_back(one.name + " " + std::to_string(one.value));
  EXPECT_THAT(names, testing::ElementsAre("Lost -1", "None 0", "Crate 1", "Barrel 5", "Whale 100",
                                          "Fragile 256", "Urgent 1073741824"));
  EXPECT_EQ(TypeOf<Tide>().EnumToName(128), "High");
  EXPECT_EQ(NameOf(Load::Urgent), "Urgent");
  // A value without an enumerator has an empty name.
  EXPECT_EQ(NameOf(static_cast<Load>(3)), "");
}

}  // namespace
}  // namespace engine
