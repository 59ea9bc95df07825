#include "authoring/TypeList.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "authoring/GameChecks.h"
#include "engine/Component.h"
#include "engine/base/Split.h"

namespace authoring {
namespace {

using testing::HasSubstr;

TEST(TypeListTest, EveryComponentSaysWhatItIsFor) {
  MakeRules();
  std::vector<std::string> silent;
  for (const std::string& line : engine::Split(ListTypes(""), '\n')) {
    const engine::Type* const type = engine::Registry::Find(line.substr(0, line.find(": ")));
    if (type && type->Is(engine::TypeOf<engine::Component>()) && line.ends_with(": ")) silent.push_back(line);
  }
  EXPECT_THAT(silent, testing::ElementsAre()) << "a sentence above the class is missing";
}

TEST(TypeListTest, FieldsAreListedWithWhatTheyTake) {
  MakeRules();
  const std::string settings = ListTypes("globalsettings");
  EXPECT_THAT(settings, HasSubstr("\n    characterOptions: "));
  EXPECT_THAT(settings, HasSubstr("\n        maxFuryValue: integer, 100 (without effect)\n"));
  const std::string camera = ListTypes("CameraPositioner");
  EXPECT_THAT(camera, testing::StartsWith("CameraPositioner: "));
  EXPECT_THAT(camera, HasSubstr("\n    originEuler: Engine.Vector3, [45,0,0]\n"));
  EXPECT_THAT(ListTypes("DistanceToTargetTrigger"), HasSubstr("compareMode: Equal or LessThan or "));
}

}  // namespace
}  // namespace authoring
